/*
 * Runs the game in steps and acts on it as a player would: it finds buttons by their paths,
 * presses them, and waits until the game is ready again. Taps, waits and Await let time pass
 * through Frame, which steps the run, restarts it if it asks for that, and watches for input that
 * stays blocked. A run lives from BeginRun to EndRun; clock, servers, data folder and log lie in
 * State and go on from one run to the next. GiveUp throws with a description of the screen.
 */
#include "playtest/Player.h"

#include <algorithm>
#include <cstdlib>
#include <map>
#include <mutex>

#include "app/CombinedSceneController.h"
#include "app/content/ContentDownloader.h"
#include "app/start/DataLock.h"
#include "config/models/VeskAutoPopupConfig.h"
#include "config/models/VeskMetaPaceConfig.h"
#include "data/Game.h"
#include "data/persistence/SaveManager.h"
#include "data/records/CurrencyEntity.h"
#include "data/records/MetaEntity.h"
#include "data/records/TutorialEntity.h"
#include "data/records/UserEntity.h"
#include "data/records/shop/SeasonPassEntity.h"
#include "engine/Run.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/json/Json.h"
#include "engine/draw/Screen.h"
#include "engine/draw/View.h"
#include "engine/draw/pixels/Png.h"
#include "engine/scene/World.h"
#include "engine/system/Input.h"
#include "engine/system/Workers.h"
#include "engine/tween/TweenPool.h"
#include "engine/ui/FirstSight.h"
#include "framework/core/MorvelBase.h"
#include "framework/popups/BasePopup.h"
#include "framework/popups/PopupManager.h"
#include "gameplay/scene/GameplayScene.h"
#include "home/HomeAtRest.h"
#include "outside/MakersServers.h"
#include "outside/OutsideWindow.h"
#include "playtest/Sight.h"
#include "playtest/Solver.h"
#include "popups/AutoPopupManager.h"
#include "popups/tutorial/TutorialController.h"
#include "program/GameStart.h"
#include "program/ProgramOptions.h"
#include "rewards/RewardAnimationController.h"

namespace quillon {
namespace {

// In seconds: how long Idle waits, and how long WatchInput puts up with work that is still
// running.
constexpr double LongestIdle = 60;

/// Remembers warnings and errors, and hands every line on to where it would have gone.
class LogWitness final : private LogSink {
 public:
  // The sink before it is kept and put back at the end, so witnesses must end in the reverse order
  // of their making.
  LogWitness() : previous_(Log::Replace(this)) {}
  ~LogWitness() { Log::Replace(previous_); }

  // Returns a copy made under the lock, as other threads may go on writing.
  std::vector<std::string> Lines(LogLevel level) const {
    const std::lock_guard lock(mutex_);
    return level == LogLevel::Error ? errors_ : warnings_;
  }

 private:
  void Write(LogLevel level, std::string_view message) override {
    // Passed on before the lock is taken, so `mutex_` isn't held while other code runs.
    previous_ ? previous_->Write(level, message) : Log::Write(level, message);
    if (level == LogLevel::Info) return;
    const std::lock_guard lock(mutex_);
    (level == LogLevel::Error ? errors_ : warnings_).emplace_back(message);
  }

  mutable std::mutex mutex_;
  std::vector<std::string> warnings_, errors_;
  LogSink* previous_;
};

/// Where the player's data lives. One that nobody has named ends with the player.
class DataPlace {
 public:
  // Asks `Path`, not `named`, which has been moved from; that works because `Path` is declared
  // first.
  explicit DataPlace(std::filesystem::path named) : Path(std::move(named)), isOwn_(Path.empty()) {
    if (!isOwn_) return;
    std::string pattern = std::filesystem::temp_directory_path() / "quillon-XXXXXX";
    if (!mkdtemp(pattern.data())) throw std::runtime_error("no folder can be made like " + pattern);
    Path = pattern;
  }
  ~DataPlace() {
    std::error_code ignored;
    if (isOwn_) std::filesystem::remove_all(Path, ignored);
  }

  std::filesystem::path Path;

 private:
  bool isOwn_;
};

RunSurroundings SurroundPlayer(const PlayerStart& start, const std::filesystem::path& data) {
  ProgramOptions options{.Headless = true, .Size = start.Size, .Seed = start.Seed, .Data = data};
  options.Language = start.Language;
  options.Level = start.Level;
  if (!start.Date.empty()) options.Date = ReadDate(start.Date);
  options.Settings = start.Settings;
  options.Settings.insert(options.Settings.begin(), {"log", "true"});
  RunSurroundings surroundings = Surround(options);
  // The clock of a headless start has to be a HandClock, for the cast isn't checked. Zones are
  // counted in minutes: 2 hours are 120.
  static_cast<HandClock&>(*surroundings.Clock).Zone = start.ZoneHours * 60;
  surroundings.IsStepped = !start.Step;
  if (!start.Assets.empty()) surroundings.Assets = start.Assets;
  if (start.Data.empty()) {  // his rivals are chosen by his device, and should be the same with the same seed
    Random random(start.Seed);
    surroundings.Platform.DeviceId = random.Guid();
    surroundings.Platform.AdvertisingId = random.Guid();
  }
  return surroundings;
}

/// With all tasks of the episodes before it done.
void SkipToEpisode(MetaEntity& story, std::int32_t episode) {
  if (episode < 1 || episode > ContentDownloader::Instance()->CharacterCount())
    throw CannotBeDone(JoinText("there is no episode ", episode));
  for (const auto& task : VeskMetaPaceConfig::GetConfig()->MetaTaskData->MetaTasks) {
    // A task that already has an option picked is left as it is, so nothing is entered twice.
    const bool isSkipped = task->Level < episode && story.GetSelectedOptionOfMetaTask(*task) < 0;
    if (isSkipped) story.CompletedMetaTaskItemEntities.emplace_back(*task);
  }
  story.MetaLevel = episode;
}

/// Those that he met on his way to where he starts.
void IntroduceBoosters(const Game& game, std::int32_t level) {
  // `type` is a pointer to a member, since the two kinds of booster name that field differently. A
  // booster that unlocks at the very level where he starts counts as met.
  const auto introduce = [&](const auto& boosters, auto type) {
    for (const auto& booster : boosters) {
      if (level >= booster->GetUnlockLevel()) game.TutorialEntity->IntroductionClaimed((*booster).*type);
    }
  };
  introduce(game.BoosterController->GameplayBoosterDataList, &GameplayBoosterData::GameplayBoosterType);
  introduce(game.BoosterController->PreGameBoosterDataList, &PreGameBoosterData::PreBoosterType);
}

void Arrange(const PlayerStart& start, Game& game) {
  if (start.Level) IntroduceBoosters(game, *start.Level);
  if (!start.Coins && !start.Stars && !start.Episode && !start.Arrange) return;
  if (start.Coins) game.MainCurrencyEntity->Coins = *start.Coins;
  if (start.Stars) game.MainCurrencyEntity->Stars = *start.Stars;
  if (start.Episode) SkipToEpisode(*game.MetaEntity, *start.Episode);
  // Comes last before saving, so it can overrule the values above.
  if (start.Arrange) start.Arrange(game);
  SaveManager::SaveAllEntities();
}

std::string Listed(const std::vector<std::string>& things) {
  std::string text;
  for (const std::string& thing : things) text += JoinText(text.empty() ? "" : ", ", thing);
  return text.empty() ? "none" : text;
}

template <class Thing>
std::vector<std::string> PathsOf(const std::vector<Thing>& things) {
  std::vector<std::string> paths;
  for (const Thing& thing : things) paths.push_back(thing.Path);
  return paths;
}

bool CanAnythingBeTapped() { return std::ranges::any_of(Sight::Targets(), &Sight::Target::Answers); }

bool CanTilesBeTapped() {
  return MorvelBase::IsGameplay() && *GameplayScene::IsStarted && MorvelBase::IsInputActive() &&
         !*GameplayScene::IsShuffling && !PopupManager::IsAnyPopupActive();
}

/// Taps a tile as soon as it is free, and again if something was in the way. False if the board doesn't take it.
bool TakeTile(Player& player, const Ref<TileItem>& tile) {
  // A tile counts as taken when it is gone altogether or no longer among those in play.
  auto isTaken = [&] { return !tile || !std::ranges::count(GameplayScene::Instance()->TilesInPlay(), tile); };
  for (int attempt = 0; attempt < 5 && !isTaken(); attempt++) {
    // Up to five seconds for the way to be clear and the tile unlocked, then half a second for the
    // board to react; if it doesn't, the place is worked out anew and tapped again.
    if (!player.Await([&] { return CanTilesBeTapped() && !tile->IsLocked; }, 5)) return false;
    player.TapAt(View::ToScreen(tile->Place().Position().Flat()));
    if (player.Await(isTaken, 0.5)) return true;
  }
  return false;
}

}  // namespace

// What outlasts a single run. The order of the members matters: the log listens before the others
// are made, the folder needs the start, the lock needs the folder, and surroundings and servers
// build on those. At the end it goes backwards, so the run is gone before the lock is released,
// and a folder of its own is removed after that.
struct Player::State {
  explicit State(PlayerStart start)
      : Start(std::move(start)), Data(Start.Data), Surroundings(SurroundPlayer(Start, Data.Path)) {}

  HandClock& Clock() const { return static_cast<HandClock&>(*Surroundings.Clock); }

  LogWitness Log;
  PlayerStart Start;
  DataPlace Data;
  DataLock Lock{Data.Path};
  RunSurroundings Surroundings;
  MakersServers Servers{Surroundings};
  std::optional<Run> Game;
  bool IsArranged = false;  ///< the player has what his start gives him
  std::vector<std::function<void()>> Preparations;
  std::function<bool(const std::string&)> Answer;
  std::int64_t Frames = 0;
  int FramesBlocked = 0;
  // As the last run left them.
  std::int32_t LastLevel = 0;
  CurrencyEntity LastWallet;
};

Player::Player(PlayerStart start) : state_(std::make_unique<State>(std::move(start))) {
  RequireEssentials(state_->Surroundings);
  // Set before the first run begins, so it finds them at its start.
  for (const auto& [key, json] : state_->Start.Remote) SetRemote(key, json);
  BeginRun();
}

// Stands here because State has to be complete where it is destroyed.
Player::~Player() = default;

void Player::BeginRun() {
  state_->FramesBlocked = 0;
  state_->Game.emplace(state_->Surroundings);
  ++*state_->Surroundings.Seed;  // or the next run would draw the same identifiers again
  StartGame(state_->Servers);
  // Asked for again in each run until it has happened, in case one ends before its records are
  // there.
  if (!state_->IsArranged) *ArrangeRecords = [this](quillon::Game& game) { ArrangeStart(game); };
  for (const auto& prepare : state_->Preparations) prepare();
}

/// Later runs go on where the last one ended.
void Player::ArrangeStart(quillon::Game& game) {
  Arrange(state_->Start, game);
  state_->IsArranged = true;
  state_->Surroundings.Values.Set("level", "0");
}

std::string Player::DescribeScreen() const {
  return JoinText("screen: ", Screen(), IsBlocked() ? " (blocked)" : "", "\npopups: ", Listed(Popups()),
                  "\nbuttons: ", Listed(Buttons()), "\ntexts: ", Listed(Texts()));
}

// The reason stands on the first line, which is all that Obey keeps of it.
void Player::GiveUp(std::string_view why) const { throw CannotBeDone(JoinText(why, "\n", DescribeScreen())); }

// Time.

void Player::Frame() {
  if (HasQuit()) GiveUp("the game has ended");
  const double seconds = 1.0 / state_->Start.FramesASecond;
  state_->Start.Step ? state_->Start.Step(*state_->Game, seconds) : state_->Game->Step(seconds);
  state_->Frames++;
  // The old run is gone after this, so nothing may go on with it.
  if (state_->Game->WantsToRestart()) return Restart();
  if (HasQuit()) return state_->Game->Pause();
  WatchInput();
}

/// Some tasks and decorations never end, so after a long while it makes no difference whether anything runs.
void Player::WatchInput() {
  const int second = state_->Start.FramesASecond;
  int& frames = state_->FramesBlocked;
  frames = IsBlocked() ? frames + 1 : 0;
  // Looks once for each full second of blocked frames. The negative count after a report keeps it
  // quiet until input comes back and sets it to 0.
  if (frames <= 0 || frames % second != 0) return;
  const bool isBusy = Screen() == "splash" || Tasks::Waiting() > 0 || TweenPool::WillAnyEnd();
  // Running work excuses the block for a minute; a window from outside or something to tap excuses
  // it without limit, as he can still go on.
  if ((isBusy && frames < LongestIdle * second) || OutsideWindow::Front() || CanAnythingBeTapped()) return;
  Log::Error("Input stays blocked, and nothing runs that would give it back");
  frames = std::numeric_limits<int>::min();  // once is enough
}

void Player::Wait(double seconds) {
  for (long frames = std::lround(seconds * state_->Start.FramesASecond); frames > 0; frames--) Frame();
}

// Goes by frames and not by the clock, so an Away or a Sleep adds just one frame, however long it
// lasts.
double Player::SecondsPlayed() const { return double(state_->Frames) / state_->Start.FramesASecond; }

Outcome Player::Await(const std::function<bool()>& condition, double seconds) {
  // The condition is asked before each frame and once after the last, so 2 frames make up to 3
  // questions, and 0 seconds ask once. Running out isn't an error here; the caller decides.
  for (long frames = std::lround(seconds * state_->Start.FramesASecond); !condition(); frames--) {
    if (frames <= 0) return {false, DescribeScreen()};
    Frame();
  }
  return {true, ""};
}

/// Popups and tooltips wait for what is on its way to the counters.
static bool AreRewardsFlying() {
  const auto* game = Game::Instance();
  return game && game->RewardAnimationController && game->RewardAnimationController->IsAnimating();
}

/// Home rests before its last popups and its tooltip come, and before the thanks for a gold pass.
static bool IsMoreToCome() {
  const auto& game = PlayedGame();
  // While home isn't at rest this is false, and IsFree goes by its other conditions.
  return IsHomeAtRest() && (game.AutoPopupManager->GetActiveRule() != AutoPopupOpenRule::OpenAfterAllTokens ||
                            game.SeasonPassEntity->IsThanksDue);
}

/// A window from outside takes taps whatever the game's own input does, and an open chest waits for a tap with its
/// rewards still to land.
bool Player::IsFree() const {
  // With a popup up and input free he needn't wait for rewards in flight. The splash is ruled out
  // before IsMoreToCome asks for the game.
  return OutsideWindow::Front() ||
         (!IsBlocked() && (!Popups().empty() || (Screen() != "splash" && !AreRewardsFlying() && !IsMoreToCome())));
}

void Player::Idle() {
  int frames = 0;
  // One frame that isn't free starts the count again, so he wants more than a second of freedom in
  // a row. Quitting ends the wait, since another Frame would throw.
  auto hasRested = [&] { return (frames = IsFree() ? frames + 1 : 0) > state_->Start.FramesASecond || HasQuit(); };
  if (!Await(hasRested, LongestIdle) && !CanAnythingBeTapped()) GiveUp("input doesn't come free");
}

void Player::AwaitPopup(std::string_view name) {
  // Being on top isn't enough: input must be free and the first sight over, or the popup would
  // take no press yet.
  auto isOnTop = [&] {
    const std::vector<std::string> popups = Popups();
    return !popups.empty() && popups.back() == name && !IsBlocked() && FirstSight::IsOver();
  };
  if (!Await(isOnTop)) GiveUp(JoinText("the popup ", name, " doesn't come"));
}

void Player::Pass(double seconds, double clockTurn) {
  // Time that passes moves the whole clock; time that goes back turns only the wall clock. With
  // −3600 and a turn of 0, Advance isn't called and the UTC time goes back an hour.
  if (seconds > 0) state_->Clock().Advance(seconds);
  TurnClock(std::min(seconds, 0.) + clockTurn);
}

void Player::Away(double seconds, double clockTurn) {
  if (HasQuit()) GiveUp("the game has ended");
  // Time passes between pause and resume, as with an app in the background. The frame at the end
  // lets the game take notice before the caller looks.
  state_->Game->Pause();
  Pass(seconds, clockTurn);
  state_->Game->Resume();
  Frame();
}

void Player::Sleep(double seconds) {
  // Without pause and resume, so the game meets the jump in the middle of a run.
  state_->Clock().Advance(seconds);
  Frame();
}

void Player::EndRun() {
  // Noted while the records still exist; Level and Wallet answer with them until the next game has
  // its own.
  state_->LastLevel = Level();
  state_->LastWallet = Wallet();
  state_->Game.reset();
}

void Player::Restart(double seconds, double clockTurn) {
  EndRun();
  Pass(seconds, clockTurn);
  BeginRun();
}

void Player::Reboot(double seconds) {
  EndRun();
  state_->Clock().Reboot(seconds);
  BeginRun();
}

// Ends the run as if the process had been cut off: the data is copied first, so what EndRun still
// writes is thrown away when the copy is put back.
void Player::Kill() {
  namespace fs = std::filesystem;
  const fs::path data = state_->Data.Path, disk = data.string() + "-on-disk";
  state_->Game->Workers().WaitForJobs();  // or the copy would have half a file
  fs::copy(data, disk, fs::copy_options::recursive);
  fs::remove(disk / "preferences.db-wal");  // what was brought to the disk for certain is in the file itself
  EndRun();
  for (const auto& entry : fs::directory_iterator(data)) fs::remove_all(entry);  // the folder itself is locked
  fs::copy(disk, data, fs::copy_options::recursive);
  fs::remove_all(disk);
  BeginRun();
}

void Player::TurnClock(double seconds) {
  state_->Clock().SetUtc(state_->Clock().UtcMilliseconds() + std::llround(seconds * 1000));
}

void Player::SetZone(int hours) { state_->Clock().Zone = hours * 60; }

void Player::InEveryRun(std::function<void()> prepare) {
  // Runs at once for the run that is on, and again at each BeginRun.
  prepare();
  state_->Preparations.push_back(std::move(prepare));
}

// Fingers and keys.

/// It takes no press yet.
static bool IsNew(const Sight::Target& target) { return target.Taker && !FirstSight::IsOver(*target.Taker); }

void Player::Tap(std::string_view path) {
  std::optional<Vec2> last;
  int resting = 0, moving = 0;
  auto isReady = [&] {
    const std::vector<Sight::Target> named = Sight::Named(Sight::Targets(), path);
    // Missing, doubled, silent or too new: the count of quiet frames starts again.
    if (named.size() != 1 || !named[0].Answers || IsNew(named[0])) return last.reset(), resting = moving = 0, false;
    // Four sights in a row, each less than one unit from the one before, count as rest. After two
    // seconds it is tapped even if it still moves.
    resting = last && (named[0].Point - *last).Length() < 1 ? resting + 1 : 0;
    last = named[0].Point;
    return resting >= 3 || ++moving > 2 * state_->Start.FramesASecond;  // some sway for ever
  };
  // If the path names nothing or several, the message from Drag tells more.
  if (!Await(isReady) && CanTap(path)) GiveUp(JoinText(path, " doesn't answer"));
  TapNow(path);
}

void Player::TapNow(std::string_view path) { Drag(path, {}); }

void Player::TapAt(Vec2 point) {
  // Press and release get a frame each, so the game sees them apart.
  Input::Press(point);
  Frame();
  Input::Release(point);
  Frame();
}

void Player::Drag(std::string_view path, Vec2 by) {
  std::vector<Sight::Target> named = Sight::Named(Sight::Targets(), path);
  if (named.size() == 1 && IsNew(named[0])) {
    while (IsNew(named[0])) Frame();
    // Frames have passed, so the place may have changed. If the path has become unclear, the
    // earlier find is kept.
    const std::vector<Sight::Target> then = Sight::Named(Sight::Targets(), path);
    if (then.size() == 1) named = then;
  }
  if (named.empty()) GiveUp(JoinText("no button ends in ", path));
  if (named.size() > 1) GiveUp(JoinText("several buttons end in ", path, ": ", Listed(PathsOf(named))));
  const Vec2 from = named[0].Point;
  // No way to go makes it a tap; TapNow relies on that.
  if (by == Vec2{}) return TapAt(from);

  // A quarter of a second: 15 steps at 60 frames a second, the last of which ends on the goal.
  const int steps = state_->Start.FramesASecond / 4;
  Input::Press(from);
  Frame();
  for (int step = 1; step <= steps; step++) {
    Input::Move(from + by * (float(step) / float(steps)));
    Frame();
  }
  Input::Release(from + by);
  Frame();
}

void Player::Back() {
  while (!FirstSight::IsOver()) Frame();
  // Pressed only after the first sight is over, and held for one frame.
  Input::PressKey(Key::Escape);
  Frame();
  Input::ReleaseKey(Key::Escape);
  Frame();
}

void Player::Type(std::string_view text) {
  Input::Type(text);
  Frame();
}

static bool IsTooltipShown() {
  const TutorialController* tutorial = TutorialController::Instance();
  return tutorial && tutorial->ActiveStep && tutorial->TooltipParent->IsActive() &&
         (TutorialController::IsIndexTutorialTriggerAction(tutorial->ActiveStep->Index) ||
          tutorial->IsRunning(TutorialStep::ShopInLevel));
}

void Player::ClosePopups() {
  constexpr int mostPopups = 30;
  // Counted by the whole list of popups, so the same popup over another one counts anew.
  std::map<std::vector<std::string>, std::size_t> meetings, answers;
  for (int closed = 0; Idle(), !Popups().empty() || IsTooltipShown() || OutsideWindow::Front(); closed++) {
    if (closed == mostPopups) GiveUp("the popups don't close");
    if (OutsideWindow::Front()) {
      Back();
      continue;
    }
    if (IsTooltipShown()) {
      Tap("Popups/Dim");
      continue;
    }
    const std::vector<std::string> before = Popups();
    // The answer given by the caller goes first; true means that it has dealt with the popup.
    if (state_->Answer && state_->Answer(before.back())) continue;
    // Twice he goes back; from the third time on, or if nothing changes within two seconds, a
    // button is pressed.
    if (++meetings[before] < 3) {  // going back from one popup may lead to another, and from there back again
      Back();
      if (Await([&] { return Popups() != before; }, 2)) continue;
    }
    // It wants to be answered: by its foremost button, and if it comes again, by the next.
    std::vector<Sight::Target> targets = Sight::Targets();
    std::erase_if(targets, [](const Sight::Target& target) { return !target.Answers; });
    // Counts from the end: with three buttons the turns go to the third, the second, the first,
    // and then the third again.
    if (!targets.empty()) TapAt(targets.rbegin()[std::ptrdiff_t(answers[before]++ % targets.size())].Point);
  }
}

void Player::AnswerPopups(std::function<bool(const std::string&)> answer) { state_->Answer = std::move(answer); }

// The level in play.

void Player::EnterLevel() {
  ClosePopups();
  // On the edit screen a look may have to be picked first.
  for (int taps = 0; Screen() == "edit" && taps < 10; taps++) {
    const std::vector<std::string> buttons = Buttons();
    // Back is wanted first; without it the last button is taken for a look. If there are no
    // buttons at all, Tap waits for Back and complains if it doesn't come.
    Tap(CanTap("BackPlace/Back") || buttons.empty() ? "BackPlace/Back" : buttons.back());
    ClosePopups();
  }
  // A tooltip may come between his finger and the button.
  for (int taps = 0; Screen() == "home" && taps < 4; taps++) {
    const std::string_view button = CanTap("Play") ? "Play" : "HomeTab";
    if (CanTap(button)) TapNow(button);
    ClosePopups();
  }
  AwaitBoard();
}

void Player::AwaitBoard() {
  // A popup ends the wait too, so that it can be answered or reported at once.
  auto isThere = [this] { return CanTilesBeTapped() || (!Popups().empty() && !IsBlocked()); };
  if (!Await(isThere, Screen() == "home" && !IsBlocked() ? 2 : 30)) GiveUp("no level is in play");
  if (IsOpen("GameplayIntro")) {
    Tap("GameplayTutorialPopup/Content/Play");
    if (!Await(isThere)) GiveUp("the level doesn't go on after its introduction");
  }
  if (!CanTilesBeTapped()) GiveUp("a popup is in the way");
}

void Player::Win() {
  AwaitBoard();
  const GameplayScene& scene = *GameplayScene::Instance();
  for (int attempt = 0; attempt < 3; attempt++) {
    // Sought anew for each attempt, from the board as it is then. A tile that isn't taken breaks
    // the way off, because the rest counted on it.
    const TileList way = FindWayToWin(scene);
    if (way.empty()) GiveUp("there is no way to win from here");
    if (std::ranges::all_of(way, [this](const Ref<TileItem>& tile) { return TakeTile(*this, tile); })) return;
    AwaitBoard();
  }
  GiveUp("the board doesn't take the taps");
}

void Player::Lose() {
  AwaitBoard();
  const TileList way = FindWayToLose(*GameplayScene::Instance());
  if (way.empty()) GiveUp("there is no way to fill the tray from here");
  for (const Ref<TileItem>& tile : way) Take(tile);
}

void Player::Take(const Ref<TileItem>& tile) {
  if (!TakeTile(*this, tile)) GiveUp("the board doesn't take the taps");
}

// The device, and the world outside.

void Player::SetNetwork(bool isOn) {
  // Written twice: for the run that is on, and for those to come.
  state_->Surroundings.Platform.IsNetworkReachable = state_->Game->Platform().IsNetworkReachable = isOn;
}

void Player::Resize(Vec2 size) {
  View::SetScreen(state_->Surroundings.ScreenSize = size);
  Wait(3.0 / state_->Start.FramesASecond);  // some things look at the frame before
}

void Player::Shot(const std::filesystem::path& file) {
  Bitmap picture(int(View::ScreenSize().x), int(View::ScreenSize().y));
  quillon::Screen screen;
  // No Frame in between, so the game stands still while the picture gets ready.
  for (int pass = 0; pass < 100; pass++) screen.Draw(TargetOf(picture));  // what rests gets sharper, a little each time
  WritePng(file, picture.View());
}

LocalService& Player::Servers() { return state_->Servers.Service(); }

void Player::SetRemote(const std::string& key, std::string_view json) {
  const std::optional<JsonValue> value = FromJson<JsonValue>(json, {.Rules = JsonRules::Operated, .Source = key});
  // Not GiveUp, since the constructor comes here before there is a run whose screen could be
  // described.
  if (!value) throw CannotBeDone(JoinText("the value for ", key, " is no JSON"));
  state_->Servers.SetRemoteValue(key, *value);
}

void Player::SetSetting(std::string key, std::string value) {
  state_->Surroundings.Values.Set(std::move(key), std::move(value));
}

const std::filesystem::path& Player::DataFolder() const { return state_->Data.Path; }

// What there is to see.

std::string Player::Screen() const {
  // The order decides: what lies in front is asked for first. IsFree, WatchInput and EnterLevel
  // compare these words, so they can't be changed here alone.
  if (OutsideWindow::Front()) return "outside";
  const MorvelBase* shell = MorvelBase::Instance();
  if (!shell || (shell->SplashImage && shell->SplashImage->IsActive())) return "splash";
  if (MorvelBase::IsScene(SceneName::LevelCreatorScene)) return "editor";
  if (MorvelBase::IsGameplay()) return "level";
  if (!MorvelBase::IsMeta()) return "splash";
  return CombinedSceneController::IsEditOnScreen() ? "edit" : "home";
}

// AwaitPopup and ClosePopups take the last name for the popup in front, so the order of the stacks
// is kept.
std::vector<std::string> Player::Popups() const {
  std::vector<std::string> names;
  for (const PopupManager* manager : World::FindAll<PopupManager>()) {
    for (const Ref<BasePopup>& popup : manager->ActivePopups()) {
      if (popup) names.push_back(popup->GetName());
    }
  }
  // Those of the start are on nobody's stack.
  for (const BasePopup* popup : World::FindAll<BasePopup>()) {
    const bool isAlone = !popup->Owner().GetInParents<PopupManager>() && !popup->Owner().IsDying();
    if (isAlone && !std::ranges::count(names, popup->GetName())) names.push_back(popup->GetName());
  }
  return names;
}

bool Player::IsOpen(std::string_view popup) const { return std::ranges::count(Popups(), popup) > 0; }
bool Player::IsBlocked() const { return !MorvelBase::IsInputActive(); }
std::vector<std::string> Player::Buttons() const { return PathsOf(Sight::Targets()); }
// True for exactly one match, whether or not it answers a tap.
bool Player::CanTap(std::string_view path) const { return Sight::Named(Sight::Targets(), path).size() == 1; }
bool Player::HasQuit() const { return state_->Game->WantsToQuit(); }

std::vector<std::string> Player::Texts() const {
  std::vector<std::string> texts;
  for (const Sight::Writing& writing : Sight::Writings()) texts.push_back(writing.Words);
  return texts;
}

bool Player::Sees(std::string_view words) const {
  // Looks within one text at a time; words spread over two aren't found.
  return std::ranges::any_of(Texts(), [&](const std::string& text) { return text.find(words) != text.npos; });
}

std::string Player::TextAt(std::string_view path) const {
  const std::vector<Sight::Writing> all = Sight::Writings(), named = Sight::Named(all, path);
  // Lists the paths of all texts if this one fits none or several, so the right one can be picked
  // from the message.
  if (named.size() != 1) GiveUp(JoinText(named.size(), " texts end in ", path, ", of ", Listed(PathsOf(all))));
  return named[0].Words;
}

std::vector<std::string> Player::CutTexts() const {
  std::vector<Sight::Writing> writings = Sight::Writings();
  std::erase_if(writings, [](const Sight::Writing& writing) { return !writing.IsCut; });
  return PathsOf(writings);
}

// The records, and the log.

quillon::Game& Player::Game() const {
  if (!Game::Instance()) GiveUp("the game hasn't started yet");
  return *Game::Instance();
}

const CurrencyEntity& Player::Wallet() const {
  const auto* game = Game::Instance();
  // The reference may point into the running game, so it mustn't be kept over a restart.
  return game && game->MainCurrencyEntity ? *game->MainCurrencyEntity : state_->LastWallet;
}

std::int32_t Player::Level() const {
  const auto* game = Game::Instance();
  return game && game->UserEntity ? game->UserEntity->Level : state_->LastLevel;
}
std::int32_t Player::Coins() const { return Wallet().Coins; }
std::int32_t Player::Stars() const { return Wallet().Stars; }
std::int32_t Player::Likes() const { return Wallet().Likes; }

// From the making of the player on, over all its runs.
std::vector<std::string> Player::Warnings() const { return state_->Log.Lines(LogLevel::Warning); }
std::vector<std::string> Player::Errors() const { return state_->Log.Lines(LogLevel::Error); }

}  // namespace quillon
