// Walks through all of the game in a window, as often as its argument says, and prints a line for each round: the
// seconds of its longest frame, the bytes that the process holds at its end, and where that frame was.
#include <unistd.h>

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <utility>

#include "engine/Run.h"
#include "engine/system/Window.h"
#include "engine/system/Workers.h"
#include "engine/system/web/Web.h"
#include "playtest/Player.h"
#include "program/QuietLog.h"

namespace quillon {
namespace {

constexpr const char* ChestAfterEachLevel = R"({"ShowLevel": 5, "LevelChestList": [{"Level": 61, "Interval": 1,
  "UnlockedBackgroundIndex": 7, "Reward": {"IsChest": true, "Currencies": [{"Type": "Coin", "Quantity": 180}],
  "GameplayBoosters": [{"Type": "Shuffle", "Quantity": 1}]}}]})";

/// With the pages of the program, its libraries, the fonts and the atlas that it has touched.
long ResidentBytes() {
  long all = 0, resident = 0;
  std::ifstream("/proc/self/statm") >> all >> resident;
  return resident * sysconf(_SC_PAGESIZE);
}

class Tourist {
 public:
  Tourist() { Settle(); }

  void GoRound() {
    longest_ = {};
    TurnThePages();
    SeeTheSeason();
    SeeTheRanks();
    DoATask();
    WinALevelAndItsChest();
    std::printf("%.6f %ld %s\n", longest_.first, ResidentBytes(), longest_.second);
  }

 private:
  void TurnThePages() {
    place_ = "the shop";
    Open("ShopTab");
    Scroll("ShopPage/List");
    place_ = "the visit page";
    Open("VisitTab");
    Open("HomeTab");
  }

  void SeeTheSeason() {
    place_ = "the season pass";
    Open("SeasonIcon/Inner");
    Scroll("SeasonPassMainPopup/Track");
    player_.ClosePopups();
  }

  void SeeTheRanks() {
    place_ = "the leaderboard";
    Open("LeaderboardIcon/Inner");
    if (player_.IsOpen("change_name")) Open("Save");
    if (player_.Await([&] { return player_.CanTap("Score/Like"); }, 3)) {
      while (!player_.CanTap("AllTime")) Open("Popups/Dim");
    }
    Open("AllTime");
    Scroll("List");
    player_.ClosePopups();
  }

  void DoATask() {
    place_ = "a task";
    Open("EditIcon/Inner");
    player_.ClosePopups();
    for (const std::string& button : player_.Buttons()) {
      if (button.find("/Area/") == button.npos) continue;
      Open(button);
      break;
    }
    if (player_.CanTap("Look2")) Open("Look2"), Open("Options/Confirm");
    player_.ClosePopups();
  }

  void WinALevelAndItsChest() {
    place_ = "the way into a level";
    player_.EnterLevel();
    place_ = "a level";
    player_.Win();
    place_ = "the way home";
    if (!player_.Await([&] { return player_.Screen() == "home"; })) throw CannotBeDone("the level wasn't won");
    while (!player_.IsOpen("chest_anim_popup")) {
      if (!player_.Await([&] { return !player_.Popups().empty(); })) throw CannotBeDone("there is no chest");
      player_.Idle();
      if (!player_.IsOpen("chest_anim_popup")) player_.Back();
    }
    place_ = "a chest";
    Settle();
  }

  /// Some popups take their time.
  void Settle() {
    player_.ClosePopups();
    player_.Wait(3);
    player_.ClosePopups();
  }

  void Open(std::string_view button) {
    player_.Tap(button);
    player_.Idle();
  }

  void Scroll(std::string_view list) {
    for (int flings = 0; flings < 4; ++flings) {
      player_.Drag(list, {0, 500});
      player_.Wait(0.75);
    }
  }

  void ShowFrame(Run& run, double seconds) {
    // What the workers would have done while the game waits for the screen.
    run.Workers().WaitForJobs();
    run.Web().WaitForServers();
    const auto start = std::chrono::steady_clock::now();
    window_.Poll();
    run.SetTarget(window_.Target());
    run.Step(seconds);
    window_.Show(run.Changed());
    const double took = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
    if (took > longest_.first) longest_ = {took, place_};
  }

  const char* place_ = "the start";
  std::pair<double, const char*> longest_;
  Window window_{"bench", PlayerStart().Size};
  // On a Thursday all events are on.
  Player player_{{.Level = 60,
                  .Stars = 500,
                  .Episode = 3,
                  .Date = "2027-01-07T10:00:00Z",
                  .Settings = {{"ads", "off"}},
                  .Remote = {{"ql_level_chest_config", ChestAfterEachLevel}},
                  .Step = [this](Run& run, double seconds) { ShowFrame(run, seconds); }}};
};

}  // namespace
}  // namespace quillon

int main(int count, char* words[]) try {
  const quillon::QuietLog quiet;
  quillon::Tourist tourist;
  for (int rounds = count > 1 ? std::atoi(words[1]) : 1; rounds > 0; --rounds) tourist.GoRound();
  return 0;
} catch (const std::exception& error) {
  std::fprintf(stderr, "tour: %s\n", error.what());
  return 1;
}
