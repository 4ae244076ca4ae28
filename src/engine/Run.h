#pragma once
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "engine/core/Math.h"
#include "engine/core/Time.h"
#include "engine/draw/pixels/Raster.h"
#include "engine/system/PlatformProfile.h"
#include "engine/system/Settings.h"

namespace quillon {

class Answers;
class ContentPacks;
class Files;
class Preferences;
class Screen;
class StringTables;
class Web;
class Workers;

/// What a run is given from outside. A test can decide all of it.
struct RunSurroundings {
  Settings Values;
  PlatformProfile Platform;
  std::shared_ptr<DeviceClock> Clock = std::make_shared<DeviceClock>();
  /// The clock is driven by hand: each frame first lets jobs and servers finish that would have been done by then.
  bool IsStepped = false;
  std::optional<std::uint64_t> Seed;
  Vec2 ScreenSize{720, 1280};
  bool HasSound = false;
  std::filesystem::path Assets;  ///< what designers made: layouts, texts, tuning
  std::filesystem::path Built;   ///< what the build made of it: pictures, sounds
  std::filesystem::path Data;    ///< the player's; without it nothing is remembered
};

/// One run of the game, from its start to its end. There is one at a time, but a process may see many: each test is
/// one, and so is the game's own restart. It owns all that the game gets from the machine, and walks through the
/// frames.
class Run {
 public:
  explicit Run(RunSurroundings surroundings);
  /// Ends in order: a pause, tasks while their objects still live, the objects, a last save, and what all of them stood
  /// on.
  ~Run();
  Run(const Run&) = delete;
  Run& operator=(const Run&) = delete;

  static Run& Current();
  static bool Exists() { return current_ != nullptr; }

  const quillon::Settings& Settings() const { return surroundings_.Values; }
  PlatformProfile& Platform() { return surroundings_.Platform; }
  quillon::Preferences& Preferences() { return *preferences_; }
  quillon::Files& Files() { return *files_; }
  quillon::Workers& Workers() { return *workers_; }
  quillon::Web& Web() { return *web_; }
  quillon::ContentPacks& ContentPacks() { return *contentPacks_; }
  quillon::StringTables& StringTables() { return *stringTables_; }
  /// What services outside the game have to say, delivered once a frame.
  quillon::Answers& Answers() { return *answers_; }

  /// One whole frame.
  void Step(double seconds);
  /// Shows the world as it is in these pixels from now on, with every frame; none to draw nothing.
  void SetTarget(std::optional<PixelTarget> target);
  /// What changed in the last frame.
  std::span<const PixelRect> Changed() const { return changed_; }
  void RedrawAll();
  /// For something large that comes or goes at once, like a page or a dim: the last frame fades away over the next.
  void SoftenCut();

  /// No frame runs between the two, and no time passes. Asking twice is harmless.
  void Pause();
  void Resume();

  /// Asks for the end of the run, and perhaps for the next one.
  void Quit() { wantsToQuit_ = true; }
  void Restart() { wantsToQuit_ = wantsToRestart_ = true; }
  bool WantsToQuit() const { return wantsToQuit_; }
  bool WantsToRestart() const { return wantsToRestart_; }

 private:
  void OpenServices();
  void OpenAssets();
  void OpenWorld();
  void TakeAnswers();
  void Draw(double seconds);
  void SaveAll();

  /// What is to be done when the run ends, or can't begin. The last comes first, so that each thing ends before those
  /// that it stands on.
  class Endings {
   public:
    Endings() = default;
    Endings(const Endings&) = delete;
    ~Endings();
    void Add(std::function<void()> ending) { all_.push_back(std::move(ending)); }

   private:
    std::vector<std::function<void()>> all_;
  };

  static inline Run* current_ = nullptr;

  RunSurroundings surroundings_;
  std::unique_ptr<quillon::Workers> workers_;
  std::unique_ptr<quillon::Files> files_;
  std::unique_ptr<quillon::Preferences> preferences_;
  std::unique_ptr<quillon::Web> web_;
  std::unique_ptr<quillon::ContentPacks> contentPacks_;
  std::unique_ptr<quillon::StringTables> stringTables_;
  std::unique_ptr<quillon::Answers> answers_;
  std::unique_ptr<Screen> screen_;
  std::optional<PixelTarget> target_;
  std::span<const PixelRect> changed_;
  bool isStale_ = true;  ///< the target's pixels are no longer ours
  bool isPaused_ = false;
  bool wantsToQuit_ = false;
  bool wantsToRestart_ = false;
  Endings endings_;  ///< behind all that they need
};

}  // namespace quillon
