// From the first picture to home: with a network and without, and whatever the servers answer.
#include <gtest/gtest.h>

#include "app/content/ContentDownloader.h"
#include "config/Features.h"
#include "data/Game.h"
#include "data/persistence/SaveManager.h"
#include "data/records/UserEntity.h"
#include "data/records/shop/ActiveSeason.h"
#include "engine/Run.h"
#include "engine/core/Time.h"
#include "engine/system/Folders.h"
#include "framework/core/MorvelBase.h"
#include "framework/widgets/MorvelProgressBar.h"
#include "outside/LocalService.h"
#include "playtest/Player.h"
#include "support/QuietHome.h"
#include "support/TemporaryFolder.h"

namespace quillon {
namespace {

using Lines = std::vector<std::string>;

// Looked up through the current run at each call, so no test holds a reference to it across a
// restart. Clearing its Faults is how the tests make a failing host well again.
ContentPacks& Packs() { return Run::Current().ContentPacks(); }
// A pack counts as present when nothing of it is left to load, so half a download answers false.
bool IsOnDevice(const std::string& label) { return Packs().DownloadSize({label}) == 0; }

/// Plays until the splash picture has gone, and answers when that was.
double SecondsOfSplash(Player& player) {
  // EXPECT and not ASSERT, because a function that returns a value cannot be left by ASSERT. If
  // the picture is still there after 90 seconds, the test is marked as failed and goes on with the
  // time reached. The clock counts from the start of the run: after a restart that comes an hour
  // later, the answer still has to be below 3.
  EXPECT_TRUE(player.Await([&] { return player.Screen() != "splash"; }, 90));
  return Time::RealNow();
}

// The parameter goes straight into the player's "network" setting, so a TEST_P of this class is
// played once with a network and once without.
class StartTest : public testing::TestWithParam<const char*> {};
INSTANTIATE_TEST_SUITE_P(Network, StartTest, testing::Values("on", "off"));

// Two starts of one player. The first has to end in level 1; once that is won, the second, an hour
// later, has to show home and level 2 in half the time allowed to the first. What may differ
// without a network is the next person's pack and the warnings.
TEST_P(StartTest, TheFirstLeadsIntoALevelAndTheNextHome) {
  Player player({.Settings = {{"network", GetParam()}}});
  ASSERT_TRUE(player.Await([&] { return player.Sees("Loading…"); }));
  EXPECT_NEAR(Time::RealNow(), 0.63, 0.05) << "the maker's logo stays for so long";
  EXPECT_LT(SecondsOfSplash(player), 6) << "nothing waits for a time-out";
  player.EnterLevel();
  EXPECT_EQ(player.Level(), 1);
  player.Win();
  player.Idle();

  player.Restart(Player::Hour);
  EXPECT_LT(SecondsOfSplash(player), 3);
  player.Idle();
  EXPECT_EQ(player.Screen(), "home");
  EXPECT_EQ(player.Level(), 2);

  // The std::string on one side makes this compare the letters; two plain pointers would be
  // compared by address.
  const bool isOnline = GetParam() == std::string("on");
  EXPECT_EQ(IsOnDevice("Char2"), isOnline) << "the next person comes by herself";
  EXPECT_EQ(player.Warnings().empty(), isOnline);
}

TEST(Start, APlayerWhoseFirstRunEndsAtOnceHasWhatHeIsToBeginWithInTheNext) {
  Player player({.Level = 30, .Coins = 777});
  // Comes right after the first start, with no Idle between, so the first run is given no time to
  // write down what the player begins with.
  player.Restart();
  player.Idle();
  EXPECT_EQ(player.Level(), 30);
  EXPECT_EQ(player.Coins(), 777);
}

TEST(Start, ShowsAPercentageForADownloadOnly) {
  // So few bytes a second that the picture is still up at 50 percent; with a quick host the
  // download could be over between two looks.
  Player player({.Level = 30, .Episode = 3, .Settings = {{"content_bytes_a_second", "10"}}});
  ASSERT_TRUE(player.Await([&] { return player.Sees("%"); }));
  EXPECT_FALSE(player.Sees("Loading…"));
  ASSERT_TRUE(player.Await([&] { return player.Sees("50%"); }));
  EXPECT_FALSE(IsOnDevice("Char3"));

  player.Restart();  // in the middle of it
  ASSERT_TRUE(player.Await([&] { return player.Sees("50%"); })) << "half a download is none";
  player.Idle();
  EXPECT_EQ(player.Screen(), "home");
  EXPECT_TRUE(IsOnDevice("Char3"));
}

// Four starts that take their time in different ways. In each the bar may not step back, has to
// have reached 90 before the picture goes, and may not stand full for half a second or longer.
TEST(Start, ItsBarFillsUntilThePictureGoes) {
  struct Case {
    const char* Name;
    PlayerStart Start;
    double ServerSeconds;
  };
  for (const Case& one :
       {Case{"a quick start", {.Level = 30}, 0}, Case{"slow servers", {.Level = 30}, 3}, Case{"the first start", {}, 0},
        Case{"a download", {.Level = 30, .Episode = 3, .Settings = {{"content_bytes_a_second", "10"}}}, 0}}) {
    SCOPED_TRACE(one.Name);
    Player player(one.Start);
    // The servers belong to the player, so the delay can be set once he exists, and it has to be
    // set before Await plays the start.
    player.Servers().SetDelay(one.ServerSeconds);
    std::int32_t shown = 0;
    double fullSince = 0;
    // Await calls this again and again until it answers true. It passes over the time before there
    // is a shell, then compares the bar at each look with the value seen last, until the picture
    // has gone.
    const auto watch = [&] {
      const MorvelBase* shell = MorvelBase::Instance();
      if (!shell) return false;
      if (!shell->SplashImage->IsActive()) return true;
      EXPECT_GE(shell->ProgressBar->GetCurrentInt(), shown);
      shown = shell->ProgressBar->GetCurrentInt();
      // Moves along while the bar is below 97 and then stays. If 96 is seen at 2.0 seconds, 97 at
      // 2.1 and the picture goes at 2.3, the bar was full for 0.3 seconds. A bar that stops before
      // 97 passes this measure, which is why its last value is checked as well.
      if (shown < 97) fullSince = player.SecondsPlayed();
      return false;
    };
    ASSERT_TRUE(player.Await(watch));
    EXPECT_GE(shown, 90);
    EXPECT_LT(player.SecondsPlayed() - fullSince, 0.5);
  }
}

TEST(Start, AMissingPersonIsFetchedAfterAFailure) {
  // Two things stand in the way of Char3 and are taken away one after the other: the network, then
  // the failure of the pack itself. The popup has to come, stay, go and come back accordingly.
  Player player({.Level = 30, .Episode = 3, .Settings = {{"network", "off"}, {"content_failing", "Char3"}}});
  player.AwaitPopup("download");
  player.Idle();
  EXPECT_FALSE(player.CanTap("Close"));
  EXPECT_FALSE(player.Sees("Loading…"));
  // As there is no Close, Back must not lead out of the popup either; the list of popups below
  // shows that it is still there.
  player.Back();
  player.Tap("Download");
  EXPECT_TRUE(player.Sees("No connection"));
  EXPECT_EQ(player.Popups(), Lines{"download"});

  player.SetNetwork(true);
  player.Tap("Download");
  // With a network the tap is accepted, and the popup goes while the pack is being fetched.
  EXPECT_EQ(player.Popups(), Lines());
  player.AwaitPopup("download");  // it has failed once more

  Packs().Faults.clear();
  player.Tap("Download");
  player.Idle();
  EXPECT_EQ(player.Screen(), "home");
  EXPECT_TRUE(IsOnDevice("Char3"));
}

// The store is opened once. After that neither Back, nor a tap beside the popup, nor ten seconds
// of waiting may lead past the splash picture.
TEST(Start, ARequiredUpdateLeadsToTheStoreAndNowhereElse) {
  Player player({.Level = 5, .Remote = {{std::string(Features::KeyMainConfig), R"({"force_version":"2.0.0"})"}}});
  player.AwaitPopup("update_required");
  player.Tap("Update");
  EXPECT_EQ(Run::Current().Platform().OpenedUrls.size(), 1u);
  player.Back();
  player.TapAt({5, 5});
  player.Wait(10);
  EXPECT_EQ(player.Screen(), "splash");
  EXPECT_EQ(player.Popups(), Lines{"update_required"});
}

TEST(Start, AnOfferedUpdateCanWait) {
  Player player({.Level = 5, .Remote = {{std::string(Features::KeyMainConfig), R"({"max_version":"2.0.0"})"}}});
  player.Tap("Later");
  player.Idle();
  EXPECT_EQ(player.Screen(), "home");
}

// Two popups lie on one another during the splash. The update comes first and lies below; when the
// download above it is done with, its buttons must still answer.
TEST(Start, AnUpdateAnswersAlsoAfterADownloadThatLayOverIt) {
  for (const std::string version : {"max_version", "force_version"}) {
    SCOPED_TRACE(version);
    Player player({.Level = 30,
                   .Episode = 3,
                   .Settings = {{"content_failing", "Char3"}},
                   .Remote = {{std::string(Features::KeyMainConfig), JoinText("{\"", version, "\":\"9.0.0\"}")}}});
    player.AwaitPopup("download");
    EXPECT_EQ(player.Popups(), (Lines{"update_required", "download"}));
    // Has to come before the tap, or the download would fail again and its popup would cover the
    // update once more.
    Packs().Faults.clear();
    player.Tap("Continue/Download");
    player.Tap("Update");
    EXPECT_EQ(Run::Current().Platform().OpenedUrls.size(), 1u);
    // An order has no Later, so that round ends with the store opened; an offer has to let him on
    // into a level.
    if (version == "max_version") player.Tap("Later"), player.EnterLevel();
  }
}

// One data folder serves three players in turn, so each finds what the one before has stored. The
// order of the calls matters: the last player gets no config and must not be met by the offer
// stored before him.
TEST(Start, AValueThatIsTakenBackIsTheGamesOwnAgain) {
  const TemporaryFolder data;
  // Plays one start and names what it ran into. The player ends with the call, before the next one
  // opens the same folder; the answers are literals and stay valid after it.
  const auto meets = [&](const char* news) {
    PlayerStart start{.Level = 5, .Data = data.Path()};
    if (*news) start.Remote = {{std::string(Features::KeyMainConfig), news}};
    Player player(start);
    player.Idle();
    // Both kinds of update keep him from home, so the Later button is what tells an offer from an
    // order.
    return player.Screen() == "home" ? "home" : player.CanTap("Later") ? "an offer" : "an order";
  };
  EXPECT_STREQ(meets(R"({"force_version":"9.0.0"})"), "an order");
  EXPECT_STREQ(meets(R"({"max_version":"9.0.0"})"), "an offer");
  EXPECT_STREQ(meets(""), "home");
}

TEST(Start, APlayerOfTheOldGameIsToldThatItIsOver) {
  Player player({.Level = 40});
  player.Idle();
  // This field and the next turn the save into one of the old game. They have to be saved before
  // the restart, or the next run would read the save without them. Afterwards he begins at level
  // 1, not at 40.
  player.Game().UserEntity->StartedNewGame = false;
  player.Game().UserEntity->InstallVersion = "1.9.9";
  SaveManager::SaveUserEntity();
  player.Restart();
  player.AwaitPopup("made_changes");
  player.EnterLevel();
  EXPECT_EQ(player.Level(), 1);
}

TEST(Start, TheQuitSceneEndsTheGame) {
  Player player({.Level = 5});
  player.Idle();
  MorvelBase::Instance()->LoadScene(SceneName::QuitScene);
  EXPECT_TRUE(player.Await([&] { return player.HasQuit(); }, 1));
}

// Bad answers.

struct Question {
  const char* Route;
  const char* Complaint;  ///< what the log has to say when the answer is bad
  // The seconds by which a late answer may put off the end of the splash; the other bad answers
  // are granted none.
  double LongestWait;
};

// Four requests and four bad answers make sixteen starts of one player. Each has to reach home in
// about the usual time and, with one exception, to leave a single warning that names the request;
// a last start with sound answers has to add none.
TEST(Start, NoAnswerOfAServerKeepsThePlayerFromHome) {
  const Question questions[] = {{"/quillon/RemoteConfig/*", "SendRemoteConfigRequest", 5},
                                {"/backend*/user/info", "SendDataSaveRequest", 5},
                                {"/client/api/features/*", "Fetch", 30},
                                {"/quillon/Web/ping.json", "ping.json", 5}};
  // The late one is held back for a million seconds, so that the game has to give up waiting by
  // itself. The nonsense arrives whole and with code 200, but is no JSON.
  const std::pair<const char*, ServiceAnswer> answers[] = {{"missing", {404, "nothing"}},
                                                           {"late", {200, "{}", 1e6}},
                                                           {"cut", {200, "{}", 0, Arrives::Half}},
                                                           {"nonsense", {200, "<html>Please log in</html>"}}};
  Player player({.Level = 5});
  player.Idle();
  player.Restart();
  // Measured at a restart and not at the first start, since the starts compared with it are
  // restarts too.
  const double usual = SecondsOfSplash(player);
  for (const Question& question : questions) {
    for (const auto& [how, answer] : answers) {
      SCOPED_TRACE(JoinText(question.Route, " is ", how));
      player.Restart(Player::Minute);
      player.Servers().Script(question.Route, answer);
      // Warnings of earlier starts remain in the list, so that many are cut off its front below.
      // With 3 known and 4 afterwards, one line is left to examine.
      const std::size_t known = player.Warnings().size();
      // For a late remote config this allows the usual time and 5.1 seconds more, for a missing
      // one the usual time and 0.1.
      EXPECT_LT(SecondsOfSplash(player), usual + 0.1 + (answer.DelaySeconds > 0 ? question.LongestWait : 0));
      player.Idle();
      EXPECT_EQ(player.Screen(), "home");

      Lines warnings = player.Warnings();
      warnings.erase(warnings.begin(), warnings.begin() + std::ptrdiff_t(known));
      // This line can come on top of the complaint itself and would spoil the count of one.
      std::erase_if(warnings, [](const auto& line) { return line.ends_with("ProcessRemoteConfig not started"); });
      // What the ping contains makes no difference: nonsense with code 200 is an answer too, so
      // this one case expects no warning.
      const bool isUnread = question.Complaint == std::string("ping.json") && how == std::string("nonsense");
      EXPECT_EQ(warnings.size(), isUnread ? 0u : 1u) << testing::PrintToString(warnings);
      for (const std::string& line : warnings) EXPECT_NE(line.find(question.Complaint), line.npos) << line;
    }
  }
  player.Restart(Player::Minute);
  const Lines before = player.Warnings();
  player.Idle();
  EXPECT_EQ(player.Warnings(), before) << "the next start is sound";
}

TEST(Start, NoBadPackKeepsThePlayerFromHome) {
  // The present person's, the next one's, and an urgent event's.
  const PlayerStart::Pairs faults = {{"content_missing", "Char2"},        {"content_missing", "Char3"},
                                     {"content_failing", "Char3"},        {"content_failing", "Feature9"},
                                     {"content_bytes_a_second", "0.001"}, {"network", "off"}};
  for (const auto& [setting, value] : faults) {
    SCOPED_TRACE(setting + " " + value);
    Player player(
        {.Level = 30, .Episode = 2, .Remote = {{std::string(Features::KeyFireworkRain), R"({"DownloadPriority":1})"}}});
    // The first run fetches its packs from a sound host. The fault is set and the folders are
    // removed afterwards, so that it is the restart that has to cope.
    player.Idle();
    setting == "network" ? player.SetNetwork(false) : player.SetSetting(setting, value);
    // The folder of Char2 stays, so the first fault asks what happens when the host no longer has
    // a pack that is already here.
    for (const char* pack : {"char3", "feature9"}) std::filesystem::remove_all(player.DataFolder() / "packs" / pack);
    player.Restart();
    EXPECT_LT(SecondsOfSplash(player), 8);
    player.EnterLevel();
  }
}

TEST(Start, AnOlderPackWillDoUntilTheNewerOneCanBeHad) {
  const PlayerStart::Pairs faults = {
      {"content_failing", "Char2"}, {"content_bytes_a_second", "0.001"}, {"network", "off"}, {"developer", "false"}};
  for (const auto& [setting, value] : faults) {
    SCOPED_TRACE(setting);
    Player player({.Level = 30, .Episode = 2});
    player.Idle();
    const std::filesystem::path copy = player.DataFolder() / "packs/char2/Character.json";
    // One more line break makes the copy differ from the newest, while it still reads as the same
    // JSON and can be played with.
    const std::string newest = ReadWholeFile(copy).value(), older = newest + "\n";
    WriteWholeFile(copy, older);
    setting == "network" ? player.SetNetwork(false) : player.SetSetting(setting, value);
    player.Restart();
    EXPECT_LT(SecondsOfSplash(player), 8);
    player.EnterLevel();
    // With "developer" the host is sound and the newer pack has to replace the older one. The
    // other three cases must leave the older one as it was.
    EXPECT_EQ(ReadWholeFile(copy), setting == "developer" ? newest : older);
  }
}

TEST(Start, APackThatFailsBesideThePresentPersonDoesNotKeepThePlayerOut) {
  for (const std::string failing : {"Char4", "Feature9"}) {
    SCOPED_TRACE(failing);
    Player player(
        {.Level = 30, .Episode = 3, .Remote = {{std::string(Features::KeyFireworkRain), R"({"DownloadPriority":1})"}}});
    player.Idle();
    player.SetSetting("content_failing", failing);
    // The present person's pack goes too, so that Char3 and the failing pack are wanted at the
    // same start.
    std::filesystem::remove_all(player.DataFolder() / "packs");
    player.Restart();
    EXPECT_LT(SecondsOfSplash(player), 3);
    EXPECT_TRUE(IsOnDevice("Char3"));
    EXPECT_FALSE(IsOnDevice(failing));
    EXPECT_TRUE(std::ranges::any_of(player.Warnings(), [&](const std::string& line) {
      return line.find("Char3") != line.npos && line.find(failing) != line.npos;
    })) << "they were in one download";
    player.EnterLevel();
  }
}

TEST(Start, WhatCameOnceIsThereWithoutANetwork) {
  PlayerStart start = AtQuietHome(31);
  start.Episode = 3;
  Player player(start);
  // Time with a network, in which the packs of the season and the streak can arrive; after it
  // nothing more can be fetched.
  player.Wait(5);
  player.SetNetwork(false);
  player.Restart(Player::Minute);
  EXPECT_LT(SecondsOfSplash(player), 3);
  player.Wait(3);
  player.ClosePopups();
  EXPECT_TRUE(player.CanTap("SeasonIcon/Inner"));
  EXPECT_TRUE(player.CanTap("StreakIcon/Inner"));
}

TEST(Start, AFailedFetchIsLoggedWithoutTheClientsKey) {
  Player player({.Settings = {{"network", "off"}}});
  SecondsOfSplash(player);
  const std::string warnings = testing::PrintToString(player.Warnings());
  // Makes sure that a failure was logged at all; in an empty log the next check would pass without
  // meaning anything.
  EXPECT_NE(warnings.find("FetchFeatures Fail"), warnings.npos);
  EXPECT_EQ(warnings.find("qln-"), warnings.npos);
}

TEST(Start, HomeCanBeUsedWhileTheEventsAreStillComing) {
  using enum FeatureID;
  Player player(
      {.Level = 31,
       .Date = "2026-12-26T10:00:00Z",
       .Settings = {{"content_bytes_a_second", "1"}},
       .Remote = {OnlyOpens({TrendyBundle, MakeOverBundle, SuperDeal}, AutoPopupOpenRule::OpenBeforeTokensAllowTile)}});
  SecondsOfSplash(player);
  player.Wait(0.2);
  EXPECT_TRUE(player.CanTap("MakeoverBundleIcon/Inner")) << testing::PrintToString(player.Buttons());
  player.Tap("PlayButton/Play");
  // Play has to be tapped before the events are ready, or the test would not show what they do
  // when they come up during a level.
  ASSERT_FALSE(player.Game().FeaturesInitializedOnMeta);
  ASSERT_TRUE(player.Await([&] { return player.Game().FeaturesInitializedOnMeta; }, 6));
  player.Wait(3);
  EXPECT_EQ(player.Screen(), "level");
  EXPECT_EQ(player.Popups(), Lines()) << "home's popups stay at home";

  player.Win();
  player.ClosePopups();
  EXPECT_EQ(player.Screen(), "home");
  EXPECT_TRUE(player.Sees(std::to_string(player.Coins()))) << "the top bar has come";
}

TEST(Start, HomeComesAsAWholeHoweverSlowTheServersAre) {
  Player player(AtQuietHome(31));
  player.Idle();
  // The first run is still answered at once; the slow answers begin with the restart.
  player.Servers().SetDelay(4);
  player.Restart(Player::Hour);
  SecondsOfSplash(player);
  player.Wait(0.7);
  EXPECT_TRUE(player.CanTap("Settings/Button"));
  EXPECT_TRUE(player.CanTap("StreakIcon/Inner"));

  std::filesystem::remove_all(player.DataFolder() / "packs");  // as if the events were new to him
  player.Restart();
  SecondsOfSplash(player);
  player.Wait(1.5);
  EXPECT_TRUE(player.CanTap("Settings/Button"));
}

TEST(Start, ASeasonWhosePackFailsComesWhenTheHostIsWellAgain) {
  Player player({.Level = 30, .Settings = {{"content_failing", "season_pass_1"}}});
  player.ClosePopups();
  player.Wait(3);
  EXPECT_FALSE(player.CanTap("SeasonIcon/Inner"));
  EXPECT_FALSE(IsOnDevice("season_pass_1"));

  Packs().Faults.clear();
  // Nothing is tapped and nothing restarted here: the game has to ask again by itself within 70
  // seconds.
  EXPECT_TRUE(player.Await([&] { return player.Game().ActiveSeason->Available; }, 70));
  EXPECT_TRUE(IsOnDevice("season_pass_1"));
  player.ClosePopups();
  EXPECT_TRUE(player.CanTap("SeasonIcon/Inner"));
}

TEST(Start, ImpatientFingersChangeNothingBehindThePicture) {
  for (const std::int32_t level : {1, 5}) {
    SCOPED_TRACE(level);
    Player player({.Level = level});
    player.Frame();
    // The limit of ten seconds keeps a picture that stays from holding the test forever.
    while (player.Screen() == "splash" && Time::RealNow() < 10) {
      player.TapAt({360, 200});
      // The picture may go during the step before, so the screen is asked again each time: at
      // home, Back and popups have their ordinary meaning and would prove nothing.
      if (player.Screen() == "splash") player.Back();
      if (player.Screen() == "splash") ASSERT_EQ(player.Popups(), Lines()) << Time::RealNow();
    }
    player.EnterLevel();
    EXPECT_EQ(player.Level(), level);
  }
}

TEST(Start, ACatalogThatIsMissingCutOrNonsenseCostsNothingButItsPacks) {
  const TemporaryFolder assets;
  // Links all assets but the packs into a folder of its own, so that a broken catalog can be
  // written there without touching the real one.
  for (const auto& entry : std::filesystem::directory_iterator(Folders::Assets())) {
    if (entry.path().filename() != "packs")
      std::filesystem::create_symlink(entry, assets.Path() / entry.path().filename());
  }
  const std::string whole = ReadWholeFile(Folders::Assets() / "packs/catalog.json").value();
  // The empty text writes no file and has to come first, since what is written for the other two
  // stays in the folder. The last is sound JSON, but a list.
  for (const std::string& catalog : {std::string(), whole.substr(0, whole.size() / 2), std::string("[1, 2]")}) {
    SCOPED_TRACE(catalog);
    if (!catalog.empty()) WriteWholeFile(assets / "packs/catalog.json", catalog);
    Player player({.Level = 30, .Episode = 2, .Assets = assets.Path()});
    EXPECT_LT(SecondsOfSplash(player), 3);
    player.EnterLevel();
    auto namesIt = [](const std::string& line) { return line.find("catalog.json") != line.npos; };
    // The catalog is to be complained of once, and not again for each pack that is looked for in
    // it.
    EXPECT_EQ(std::ranges::count_if(player.Warnings(), namesIt), 1) << testing::PrintToString(player.Warnings());
  }
}

TEST(Start, APackThatIsDamagedOnTheDeviceIsFetchedAnew) {
  Player player({.Level = 30, .Episode = 2});
  player.Idle();
  const std::filesystem::path copy = player.DataFolder() / "packs/char2/Character.json";
  // As long as the sound file, so that its size does not betray the damage.
  const std::string sound = ReadWholeFile(copy).value(), nonsense(sound.size(), '?');
  WriteWholeFile(copy, nonsense);
  player.SetNetwork(false);
  for (int evening = 1; evening <= 2; evening++) {
    SCOPED_TRACE(evening);
    player.Restart();
    player.EnterLevel();
  }

  player.SetNetwork(true);
  player.Restart();
  // Taken after the restart, so it holds the warnings of both evenings without a network; one more
  // from here on fails the test.
  const Lines warnings = player.Warnings();
  player.EnterLevel();
  EXPECT_EQ(ReadWholeFile(copy), sound);
  EXPECT_EQ(player.Warnings(), warnings);
}

}  // namespace
}  // namespace quillon
