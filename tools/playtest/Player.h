#pragma once
#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/core/Math.h"
#include "engine/core/Ref.h"

namespace testing {
class AssertionResult;
}

namespace quillon {

class Game;
class LocalService;
class Run;
class TileItem;
struct CurrencyEntity;

/// Who a player is when the game starts for the first time. What isn't said is as for a new player.
struct PlayerStart {
  using Pairs = std::vector<std::pair<std::string, std::string>>;

  std::optional<std::int32_t> Level;
  std::optional<std::int32_t> Coins;
  std::optional<std::int32_t> Stars;
  std::optional<std::int32_t> Episode;
  std::string Date = "2027-01-04T10:00:00Z";  ///< a Monday, for the device and the servers; empty: now
  int ZoneHours = 0;                          ///< that the clock on his wall is ahead of UTC
  std::string Language = "en";
  Vec2 Size{720, 1280};
  int FramesASecond = 60;
  std::uint64_t Seed = 1;
  Pairs Settings;  ///< in place of those in assets/settings.json
  Pairs Remote;    ///< values of the remote configuration as JSON, laid over those in assets/remote/live_values.json
  /// Changes whatever else the records should hold, before anything is shown of them. They are saved afterwards.
  std::function<void(Game&)> Arrange;
  /// Steps the run in the player's stead, to show each frame in a window. No frame waits for the workers then.
  std::function<void(Run&, double seconds)> Step;
  std::filesystem::path Data;    ///< empty: a new folder, which ends with the player
  std::filesystem::path Assets;  ///< empty: the game's own
};

/// What a player was told can't be done. It ends a test, and says what was on the screen.
class CannotBeDone : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

/// Whether something has come to be so. A test that fails by it tells what was on the screen instead.
class [[nodiscard]] Outcome {
 public:
  Outcome(bool isSo, std::string screen) : isSo_(isSo), screen_(std::move(screen)) {}
  operator bool() const { return isSo_; }
  operator testing::AssertionResult() const;  // in tests/support/

 private:
  bool isSo_;
  std::string screen_;
};

/// Plays the whole game as it is shipped, without a window: with real fingers on real layouts. Frames follow each
/// other as fast as they can, and move a clock of their own.
///
///     Player player({.Level = 12, .Coins = 500});
///     player.EnterLevel();
///     player.Win();
///     player.Idle();
///     EXPECT_EQ(player.Level(), 13);
///
/// The game's warnings are on. Input that stays blocked while nothing runs is logged as an error, and any error fails
/// a test.
class Player {
 public:
  static constexpr double Minute = 60, Hour = 60 * Minute, Day = 24 * Hour;

  /// Starts the game. No frame has run yet.
  explicit Player(PlayerStart start = {});
  ~Player();

  // Time.
  void Frame();
  void Wait(double seconds);
  /// The length of all frames so far, over all runs.
  double SecondsPlayed() const;
  /// Plays on until input has been free for a second, with all rewards landed and nothing more to come at home by
  /// itself. After a minute it is enough that something can be tapped. Behind the calendar of the daily challenge home
  /// may take longer to begin: wait for what is to come, by `AwaitPopup` or `Await`.
  void Idle();
  /// Plays on until something is so, but not for more than so many seconds.
  Outcome Await(const std::function<bool()>& condition, double seconds = 30);
  /// Plays on until a popup of that name is the one on top and would answer.
  void AwaitPopup(std::string_view name);
  /// The game is paused while all clocks move on. With a negative number somebody sets the device's clock back instead.
  /// He may also set it forward or back by so much more.
  void Away(double seconds, double clockTurn = 0);
  /// The device sleeps with the window open: its clocks move on, and no frame runs and nobody tells of a pause.
  void Sleep(double seconds);
  /// The game ends, time passes as in `Away`, and a new run begins on the same data. No frame of it has run yet.
  void Restart(double seconds = 0, double clockTurn = 0);
  /// The same, but the device is off meanwhile. Only its clock, which may be wrong, says for how long.
  void Reboot(double seconds);
  /// The device loses its power, and a new run begins on what was on the disk.
  void Kill();
  /// Somebody sets the device's clock forward or back. No time passes.
  void TurnClock(double seconds);
  /// That the clock on his wall is ahead of UTC from now on.
  void SetZone(int hours);
  /// Calls it now and at the beginning of every later run, which knows nobody who listened to the one before.
  void InEveryRun(std::function<void()> prepare);

  // Fingers and keys. A button is named by its path, or by an ending that only one of `Buttons` has.
  /// Waits until the button is there, has come to rest and would answer, and taps it.
  void Tap(std::string_view path);
  /// As soon as a finger that sees it gets there, and whether it answers or not.
  void TapNow(std::string_view path);
  /// In pixels from the bottom left.
  void TapAt(Vec2 point);
  /// By so many pixels to the right and up.
  void Drag(std::string_view path, Vec2 by);
  void Back();
  void Type(std::string_view text);
  /// Goes back until no popup or ad is open, and none comes by itself any more.
  void ClosePopups();
  /// From now on `ClosePopups` first shows each popup to `answer`, which tells whether it has dealt with it.
  void AnswerPopups(std::function<bool(const std::string& popup)> answer);

  /// From wherever the player is to a board that can be played: closes the popups, and at home taps the play button.
  void EnterLevel();

  // The level in play, by taps on tiles. Both wait for its board, and end with the last tap.
  void Win();
  void Lose();
  /// One tile, as soon as it is free.
  void Take(const Ref<TileItem>& tile);

  // The device, and the world outside.
  void SetNetwork(bool isOn);
  void Resize(Vec2 size);
  /// Writes what is seen as a PNG.
  void Shot(const std::filesystem::path& file);
  /// The maker's servers, which outlive a restart: to script their answers, and to see what they were asked.
  LocalService& Servers();
  /// As `PlayerStart::Remote`, and laid over what was set before. The game learns of it at its next start.
  void SetRemote(const std::string& key, std::string_view json);
  /// For the next start.
  void SetSetting(std::string key, std::string value);
  const std::filesystem::path& DataFolder() const;

  // What there is to see.
  /// "splash", "home", "edit", "level", "editor", or "outside" while an ad or the store's window is in front.
  std::string Screen() const;
  /// The names of those that are open, the lowest first.
  std::vector<std::string> Popups() const;
  bool IsOpen(std::string_view popup) const;
  bool IsBlocked() const;
  /// The paths of all that a finger can reach, tiles aside. Neighbours of one name are numbered: "List/Row#2/Buy".
  std::vector<std::string> Buttons() const;
  bool CanTap(std::string_view path) const;
  std::vector<std::string> Texts() const;
  /// Whether one of the texts has these words in it.
  bool Sees(std::string_view words) const;
  /// What the one text says whose path ends so.
  std::string TextAt(std::string_view path) const;
  /// The paths of the texts that don't fit their place.
  std::vector<std::string> CutTexts() const;
  /// The game has ended itself. Only `Restart` goes on from there.
  bool HasQuit() const;

  // The records. Until those are loaded, the numbers are the last run's, or 0.
  Game& Game() const;
  std::int32_t Level() const;
  std::int32_t Coins() const;
  std::int32_t Stars() const;
  std::int32_t Likes() const;

  // The log, over all runs.
  std::vector<std::string> Warnings() const;
  std::vector<std::string> Errors() const;

 private:
  struct State;

  void ArrangeStart(class Game& game);
  void BeginRun();
  void EndRun();
  void Pass(double seconds, double clockTurn);
  void WatchInput();
  bool IsFree() const;
  void AwaitBoard();
  const CurrencyEntity& Wallet() const;
  std::string DescribeScreen() const;
  [[noreturn]] void GiveUp(std::string_view why) const;

  std::unique_ptr<State> state_;
};

}  // namespace quillon
