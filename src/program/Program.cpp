#include "program/Program.h"

#include <unistd.h>

#include <chrono>
#include <csignal>
#include <cstdio>
#include <thread>

#include "app/start/DataLock.h"
#include "devtools/editor/LevelCreatorScene.h"
#include "engine/Run.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/draw/Art.h"
#include "engine/draw/View.h"
#include "engine/draw/pixels/Png.h"
#include "engine/system/FrameBeat.h"
#include "engine/system/Input.h"
#include "engine/system/Window.h"
#include "engine/ui/controls/InputField.h"
#include "outside/MakersServers.h"
#include "outside/OutsideAddress.h"
#include "program/GameStart.h"
#include "program/QuietLog.h"
#include "program/SceneReplay.h"
#include "services/SDKController.h"

namespace quillon {
namespace {

using Clock = FrameBeat::Clock;

/// By a signal, as when the terminal is closed. The game then ends in order, and so saves.
volatile std::sig_atomic_t isToldToEnd = false;

void EndInOrder(int) {
  isToldToEnd = true;
  alarm(1);  // for a game that waits for its desktop, which may hang
}

/// From when there is something to save.
void HearSignals() {
  std::signal(SIGALRM, [](int) { Window::LeaveDesktop(); });
  for (int signal : {SIGHUP, SIGINT, SIGTERM}) {
    // With nohup the game is to outlive its terminal.
    if (std::signal(signal, &EndInOrder) == SIG_IGN) std::signal(signal, SIG_IGN);
  }
}

/// When there is nothing to save any more, they just end the program.
void ForgetSignals() {
  for (int signal : {SIGHUP, SIGINT, SIGTERM}) {
    if (std::signal(signal, SIG_DFL) == SIG_IGN) std::signal(signal, SIG_IGN);
  }
}

/// Waits for the moment at which the player can begin, if that is asked for.
class Goal {
 public:
  explicit Goal(bool isWanted) : isWanted_(isWanted) {}

  bool IsReached() const {
    if (!isWanted_ || !IsPlayable()) return false;
    const double seconds = std::chrono::duration<double>(Clock::now() - start_).count();
    std::printf("Playable after %.2f s of the game's time, in %.2f s\n", Time::RealNow(), seconds);
    std::fflush(stdout);
    return true;
  }

 private:
  bool isWanted_;
  Clock::time_point start_ = Clock::now();
};

/// Whose records can't be read would see a new game, as if he had lost all he has.
void RequireKnownPlayer(Run& run) {
  const std::string& fault = run.Preferences().Fault();
  if (fault.empty()) return;
  throw std::runtime_error("Your game is still there, but its file can't be read. " + fault +
                           ". Does it belong to another user?");
}

/// Frames as fast as they can be computed, on a clock that only they move. Only the picture that is asked for is drawn.
int PlayHeadless(const ProgramOptions& options) {
  HearSignals();
  const Goal goal(options.UntilPlayable);
  const RunSurroundings surroundings = Surround(options);
  MakersServers servers(surroundings);
  Run run(surroundings);
  RequireKnownPlayer(run);
  StartGame(servers, options.Scene);
  constexpr int usualFrames = 60, longestStart = 120 * 60;
  const int frames = options.Frames.value_or(options.UntilPlayable ? longestStart : usualFrames);
  bool isReached = false;
  Bitmap picture(int(surroundings.ScreenSize.x), int(surroundings.ScreenSize.y));
  for (int frame = 0; frame < frames && !run.WantsToQuit() && !isReached && !isToldToEnd; ++frame) {
    // The last few, since some things look at the frame before.
    if (!options.Shot.empty() && (options.UntilPlayable || frame + 4 >= frames)) run.SetTarget(TargetOf(picture));
    run.Step(1.0 / 60);
    isReached = goal.IsReached();
  }
  if (!options.Shot.empty()) WritePng(options.Shot, picture.View());
  if (!options.UntilPlayable || isReached) return 0;
  std::fprintf(stderr, "quillon: there was nothing to play within %d frames\n", frames);
  return 1;
}

/// How fast frames follow each other in a window.
class Pace {
 public:
  void AwaitFrame() {
    const Clock::time_point due = beat_.Next(Clock::now(), *SDKController::TargetFrameRate);
    std::this_thread::sleep_until(hasWaited_ ? last_ + std::chrono::milliseconds(8) : due);
  }

  /// Seconds since the last frame.
  double Passed() {
    const Clock::time_point last = std::exchange(last_, Clock::now());
    return std::chrono::duration<double>(last_ - last).count();
  }

  /// While nobody sees the game.
  void Rest() {
    std::this_thread::sleep_for(std::chrono::milliseconds(50));
    last_ = Clock::now();
  }

  /// Showing the frame may have taken until the screen's own beat.
  void EndFrame(bool hasWaited) {
    hasWaited_ = hasWaited && *SDKController::DisplayRefreshRate <= *SDKController::TargetFrameRate;
  }

 private:
  FrameBeat beat_;
  Clock::time_point last_ = Clock::now();
  bool hasWaited_ = false;
};

class WindowedGame {
 public:
  explicit WindowedGame(const ProgramOptions& options)
      : options_(options), window_("Quillon", options.Size.value_or(Vec2{})) {
    HearSignals();
    InputField::SetKeyboard([this](bool isWanted) { window_.SetTextInput(isWanted); });
  }

  int Play() {
    while (PlayRun()) {  // the next run goes on where this one ended
      options_.Level.reset();
      options_.Link.clear();
    }
    // The game has saved, and closing the window could take forever.
    ForgetSignals();
    if (isToldToEnd) Window::LeaveDesktop();
    return 0;
  }

 private:
  /// True when the game wants to begin anew.
  bool PlayRun() {
    const RunSurroundings surroundings = SurroundWithDesktop();
    MakersServers servers(surroundings);
    Run run(surroundings);
    RequireKnownPlayer(run);
    FollowScreen();
    StartGame(servers, options_.Scene);
    // Scenes come in at the end of a frame, so the first one has nothing to show yet.
    run.Step(0);

    Pace pace;
    for (int frame = 0; !options_.Frames || frame < *options_.Frames; ++frame) {
      pace.AwaitFrame();
      window_.Poll();
      if (window_.WantsToClose() || isToldToEnd || run.WantsToQuit()) break;
      FollowScreen();
      if (window_.IsHidden()) {
        run.Pause();
        pace.Rest();
        continue;
      }
      run.Resume();
      ShowFrame(run, pace.Passed());
      pace.EndFrame(window_.KeepsBeat() && !run.Changed().empty());
      // It takes its time, and the first picture need not wait for it.
      if (const Sprite* icon = Art::Find("app-icon"); icon && frame == 1) window_.SetIcon(icon->Pixels);
      if (goal_.IsReached()) break;
      if (run.Platform().IsDeveloperBuild && Input::WentDown(Key::Restart) && !LevelCreatorScene::HasOpenLevel())
        run.Restart();
    }
    if (!options_.Shot.empty()) TakeShot();
    return run.WantsToRestart() && !window_.WantsToClose();
  }

  RunSurroundings SurroundWithDesktop() const {
    RunSurroundings surroundings = Surround(options_);
    surroundings.HasSound = true;
    surroundings.Platform.UrlOpener = &OpenOutside;
    surroundings.Platform.ClipboardWriter = &Window::Copy;
    surroundings.Platform.ClipboardReader = &Window::CopiedText;
    surroundings.ScreenSize = window_.Size();
    return surroundings;
  }

  /// The player may move the window to another screen, with a beat of its own.
  void FollowScreen() {
    const int beat = window_.FramesASecond();
    if (std::exchange(*SDKController::DisplayRefreshRate, beat) != beat) SDKController::SetTargetFrameRate();
  }

  void ShowFrame(Run& run, double seconds) {
    if (View::ScreenSize() != window_.Size()) View::SetScreen(window_.Size());
    if (window_.TakeDamage()) run.RedrawAll();
    run.SetTarget(window_.Target());
    run.Step(seconds);
    window_.Show(run.Changed());
  }

  void TakeShot() {
    PixelTarget target = window_.Target();
    WritePng(options_.Shot, {target.Pixels, target.Width, target.Height, target.Stride, NextPictureId()});
  }

  ProgramOptions options_;
  const Goal goal_{options_.UntilPlayable};
  Window window_;
};

int PlayGame(const ProgramOptions& options) {
  const RunSurroundings surroundings = Surround(options);
  const Settings& settings = surroundings.Values;
  RequireEssentials(surroundings);
  std::optional<QuietLog> quiet;
  if (!settings.IsOn("developer") && !settings.IsOn("log")) quiet.emplace();

  if (!options.Replay.empty()) {
    ReplayInScene(options.Replay, options.Level.value_or(1), options.Seed.value_or(1));
    return 0;
  }
  const DataLock lock(surroundings.Data);
  // Whoever reads the log may end first. What is ignored would stay so for the browser that the game opens.
  std::signal(SIGPIPE, [](int) {});
  return options.Headless ? PlayHeadless(options) : WindowedGame(options).Play();
}

}  // namespace

int Play(const ProgramOptions& options) {
  try {
    return PlayGame(options);
  } catch (const WrongOption&) {
    throw;  // whoever writes options sees the terminal
  } catch (const std::exception& failure) {
    // Those who began from a menu see no terminal.
    if (!options.Headless && options.Replay.empty()) {
      ForgetSignals();
      Window::ShowFailure("Quillon", failure.what());
    }
    throw;
  }
}

}  // namespace quillon
