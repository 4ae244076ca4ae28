/*
 * Plays the running game through its screen to test the debug panel, and at the end the demo scene
 * of the Vesk library. A test fills in fields and presses an action by way of Tester::Use, then
 * checks the panel's answer or the records of the game. Fields keep their contents from one use to
 * the next, so a later action can pick up earlier values. Actions that restart the game have to be
 * followed by AwaitRestart before the next one is used. The demo has no player to drive it, so its
 * test steps the frames itself.
 */
#include <gtest/gtest.h>

#include "config/VeskClient.h"
#include "config/models/VeskLevelConfig.h"
#include "config/vesk/collect/TimeCorrectionService.h"
#include "data/Game.h"
#include "data/records/BoosterEntity.h"
#include "data/records/CurrencyEntity.h"
#include "data/records/MetaEntity.h"
#include "data/records/RewardMechanicEntity.h"
#include "data/records/UserEntity.h"
#include "data/records/shop/ActiveSeason.h"
#include "data/records/shop/SeasonPassEntity.h"
#include "devtools/Developer.h"
#include "devtools/debug/DebugOptions.h"
#include "devtools/debug/VeskSDKDemo.h"
#include "engine/Run.h"
#include "engine/draw/View.h"
#include "engine/scene/World.h"
#include "engine/system/Files.h"
#include "features/FeatureHandler.h"
#include "framework/utils/UtilsDate.h"
#include "gameplay/board/GameSceneController.h"
#include "outside/MakersServers.h"
#include "program/GameComponents.h"
#include "program/GameStart.h"
#include "program/ProgramOptions.h"
#include "services/SDKController.h"
#include "support/QuietHome.h"

namespace quillon {
namespace {

// A player with the developer setting, which opens the panel to him without his device being on
// the list of testers.
class Tester : public Player {
 public:
  // The inner parentheses make one argument of two steps: the setting is added first, and only
  // then is the start moved on to Player. The start is taken by value, so the caller's own stays
  // unchanged. Popups are closed because they would lie over the game.
  explicit Tester(PlayerStart start) : Player((start.Settings.emplace_back("developer", "true"), std::move(start))) {
    ClosePopups();
  }

  /// Fills in the values, and presses the action. Answers what the panel then says.
  std::string Use(std::string_view category, std::string_view action, const PlayerStart::Pairs& values = {}) {
    OpenDebugPanel(*this, category);
    for (const auto& [name, value] : values) FillIn(*this, name + "/Input", value);
    Tap(JoinText("Rows/", action));
    // Some actions close the panel or restart the game, and then there is no answer to read. An
    // empty answer therefore doesn't tell whether the action worked.
    if (!Sees("Debug options")) return "";
    const std::string answer = TextAt("Well/Answer");
    // Checked on each use that leaves the panel open, so the categories are also tested for texts
    // that don't fit.
    EXPECT_EQ(CutTexts(), std::vector<std::string>());
    Tap("DebugPanel/Card/Close");
    return answer;
  }

  void AwaitRestart() {
    // The restart doesn't come at once, so a little more than a second is waited before the splash
    // screen is expected.
    Wait(1.1);
    EXPECT_EQ(Screen(), "splash");
    ClosePopups();
  }
};

// Uses a plain Player, since Tester would bring the developer setting along.
TEST(DebugPanel, IsOutOfAPlayersReachUntilHeIsATester) {
  Player player(AtQuietHome(8));
  player.Idle();
  EXPECT_FALSE(player.CanTap("FpsView"));
  auto opensToFourFingers = [&] {
    // Four fingers side by side, at 150, 300, 450 and 600. They stay down during the wait, for the
    // panel opens to a touch that is held.
    for (int finger = 0; finger < 4; finger++) Input::Press({150.0f * float(finger + 1), 900}, finger);
    player.Wait(0.2);
    Input::LetGo();
    return player.Sees("Debug options");
  };
  EXPECT_FALSE(opensToFourFingers());

  // The list of testers knows a device by its advertising id.
  const std::string device = quillon::Run::Current().Platform().AdvertisingId;
  player.SetRemote("ql_testers", JoinText(R"({"Testers":[{"TesterID":")", device, R"("}]})"));
  // The new list takes effect with the next start, and the wait gives the game time to get it.
  player.Restart();
  player.Wait(10);
  EXPECT_TRUE(player.CanTap("FpsView"));
  EXPECT_TRUE(opensToFourFingers());
  player.Back();
  player.Idle();
  EXPECT_FALSE(player.Sees("Debug options"));
  // Going back closes the panel and must not bring up a popup of the game in its place.
  EXPECT_EQ(player.Popups(), std::vector<std::string>());
}

TEST(DebugPanel, ChangesWhatThePlayerOwns) {
  Tester tester(AtQuietHome(30));
  Game& game = tester.Game();
  // Belongs to the game as it runs now. After the restart below, the records are fetched from the
  // tester again and this reference isn't used.
  const CurrencyEntity& wallet = *game.MainCurrencyEntity;
  auto balances = [&] {
    return std::vector{wallet.Coins, wallet.Stars, wallet.Likes, wallet.CosmeticCurrency,
                       game.RewardMechanicEntity->PiggyBank.CurrentPiggyPoint};
  };
  tester.Use("04-Currency", "UpdateUserCurrencies",
             {{"AddedCoin", "250"},
              {"AddedStar", "2"},
              {"AddedLikePoint", "3"},
              {"AddedCosmeticCurrencyPoint", "4"},
              {"AddedPiggyBankPoint", "5"}});
  for (const char* reset :
       {"ResetCoins", "ResetStars", "ResetLikes", "ResetCosmeticCurrency", "ResetPiggyBankPoint", "ResetBoosters"}) {
    tester.Use("04-Currency", reset);
  }
  EXPECT_EQ(balances(), std::vector(5, 0));
  // No values are passed: the fields still hold the amounts from the first use, so the same sums
  // are added to the emptied balances.
  tester.Use("04-Currency", "UpdateUserCurrencies");
  EXPECT_EQ(balances(), (std::vector{250, 2, 3, 4, 5}));

  // The names of the fields differ from the types they fill: AddedMagnet counts for Undo and
  // AddedFan for Shuffle. ResetBoosters ran before, so Hint has to stay at 0.
  tester.Use("04-Currency", "UpdateBoosters", {{"AddedMagnet", "1"}, {"AddedFan", "2"}, {"AddedPlusOne", "4"}});
  OpenDebugPanel(tester, "06-Ads");
  // Only sets the switch on the panel; UpdateNoAds is what hands it to the player.
  tester.Tap("SetNoAds");
  tester.Use("06-Ads", "UpdateNoAds");
  // What is checked next has to come from the saved game and not from memory.
  tester.Restart();
  tester.Idle();
  using enum GameplayBoosterType;
  for (const auto& [type, count] : {std::pair(Undo, 1), {Shuffle, 2}, {Hint, 0}, {PlusOne, 4}}) {
    EXPECT_EQ(tester.Game().BoosterEntity->GetGameplayBoosterCount(type), count);
  }
  EXPECT_TRUE(tester.Game().UserEntity->NoAdsPurchased);
  EXPECT_EQ(tester.Coins(), 250);

  OpenDebugPanel(tester, "04-Currency");
  tester.Tap("AddedCoin/Input");
  // A negative amount is taken away: 250 - 50 = 200. It is typed key by key, which also shows that
  // the field accepts the minus.
  tester.Type("-50");
  tester.Use("04-Currency", "UpdateUserCurrencies");
  EXPECT_EQ(tester.Coins(), 200);
}

TEST(DebugPanel, LeadsThroughLevelsAndEpisodes) {
  Tester tester(AtQuietHome(8));
  const MetaEntity& story = *tester.Game().MetaEntity;
  tester.Use("01-Gameplay", "UpdateMetaLevel", {{"SetMetaLevel", "3"}});
  tester.ClosePopups();
  EXPECT_EQ(story.MetaLevel, 3);
  // Jumping to level 3 also fills in the tasks of the levels before it, as if they had been
  // played.
  EXPECT_FALSE(story.GetCompletedMetaTaskItemEntitiesOfLevel(2).empty());
  tester.Use("01-Gameplay", "CompleteMetaTasks", {{"CompletedMetaTaskNo", "2"}});
  tester.ClosePopups();
  EXPECT_EQ(story.GetCompletedMetaTaskItemEntitiesOfCurrentLevel().size(), 2u);

  tester.Use("01-Gameplay", "UpdateGameplayLevel", {{"SetGameplayLevel", "61"}});
  tester.EnterLevel();
  EXPECT_EQ((*GameSceneController::CurrentLevelData)->LevelData->Level, 61);
  tester.Use("01-Gameplay", "WinLevel");
  // The win takes its course on the screen, so the new level is awaited and not read at once.
  ASSERT_TRUE(tester.Await([&] { return tester.Level() == 62; }));
  tester.ClosePopups();

  // The field is still empty here, which has to be answered with a message and not with a level.
  EXPECT_EQ(tester.Use("03-LD", "OpenSpecificLevel"), "Invalid level input. Must be a value bigger than 0.");
  tester.Use("03-LD", "OpenSpecificLevel", {{"GameplayLevelToOpen", "333"}});
  tester.Wait(5);
  EXPECT_EQ((*GameSceneController::CurrentLevelData)->LevelData->Level, 333);
  tester.Use("01-Gameplay", "LoseLevel");
  tester.AwaitPopup("level_fail");
}

TEST(DebugPanel, TellsOfLevelDesign) {
  PlayerStart start = AtQuietHome(30);
  // Three chapters begin at levels 1, 20 and 31. The player is at 30, so the second one applies,
  // and its thresholds are what the panel has to print.
  start.Remote = {
      {"ql_dynamic_difficulty_config",
       R"({"IsEnabled":true,"Chapters":[{"StartLevel":1},{"StartLevel":20,"UpperThreshold":7,"LowerThreshold":-2},{"StartLevel":31}]})"}};
  Tester tester(start);
  tester.Use("03-LD", "UpdateLevelABGroup", {{"LevelABGroup", "B"}});
  EXPECT_EQ(VeskLevelConfig::GetGroup(), "B");
  EXPECT_EQ(tester.Use("03-LD", "PrintLevelABGroup"), "Level AB Group is set as: B");
  EXPECT_TRUE(
      tester.Use("03-LD", "GetDailyChallengeLevelInfo").starts_with("Current daily challenge level is set with"));
  tester.Use("03-LD", "SetDailyChallengeLevel", {{"DailyChallengeLevelToSet", "7"}});
  EXPECT_EQ(tester.Use("03-LD", "GetDailyChallengeLevelInfo"),
            "Current daily challenge level is set as custom, level :7");

  EXPECT_EQ(tester.Use("03-LD", "GetDynamicDifficultyChapterInfo"),
            "Chapter: Start Level :20, UpperThreshold: 7,LowerThreshold: -2");
  // Presses the actions one after the other and answers the score from the player's record. The
  // user info is opened only to see that it can be shown; its text isn't compared.
  auto scoreAfter = [&](std::initializer_list<const char*> actions) {
    for (const char* action : actions) tester.Use("03-LD", action);
    tester.Use("03-LD", "GetDynamicDifficultyUserInfo");
    return tester.Game().UserEntity->DynamicDifficultyScore;
  };
  const std::int32_t won = scoreAfter({"AddDynamicDifficultyWin"});
  // The exact score isn't fixed here, only how the values relate: a further win and a reset lead
  // back to the score after the first win, and a loss then leads below it.
  EXPECT_EQ(scoreAfter({"AddDynamicDifficultyWin", "ResetDynamicDifficultyScore"}), won);
  EXPECT_LT(scoreAfter({"AddDynamicDifficultyLose"}), won);
  // Asked outside a level on purpose; the same action answers with the level once one is entered.
  EXPECT_EQ(tester.Use("03-LD", "GetDynamicDifficultyLevelInfo"), "Game is not loaded!");
  tester.EnterLevel();
  EXPECT_TRUE(tester.Use("03-LD", "GetDynamicDifficultyLevelInfo").ends_with(", , level no: 30"));
}

TEST(DebugPanel, MovesClocksAndWorksWhileInputIsBlocked) {
  Tester tester(AtQuietHome(8));
  tester.Use("05-Time", "LocalDateSet", {{"ChangeDay", "1"}, {"ChangeHour", "2"}, {"ChangeMinute", "3"}});
  tester.Use("05-Time", "RemoteDateSet", {{"ChangeDay", "-1"}});
  // A move that is too far is refused as a whole, so the offset set before it has to survive.
  EXPECT_EQ(tester.Use("05-Time", "LocalDateSet", {{"ChangeDay", "99999"}}), "The clock can't be moved that far.");
  tester.Restart();
  tester.ClosePopups();
  // One day, two hours and three minutes: 86400 + 7200 + 180 = 93780. It is read after a restart,
  // so it was saved.
  EXPECT_EQ(*UtilsDate::LocalDateOffsetSeconds, 93780);
  EXPECT_NE(tester.Use("05-Time", "ShowDateOffsets").find("time remote: before"), std::string::npos);
  tester.Use("05-Time", "ResetOffSets");
  EXPECT_EQ(tester.Use("05-Time", "ShowDateOffsets"), "time local: after 0 time remote: after 0");

  tester.Use("05-Time", "SetTimeScale", {{"TimeScale", "2.5"}});
  EXPECT_EQ(Time::Scale(), 2.5f);
  tester.Use("07-Morvel", "SetTargetFPS", {{"TargetFPS", "30"}});
  // A target of 0 is ignored, and the 30 stays.
  tester.Use("07-Morvel", "SetTargetFPS", {{"TargetFPS", "0"}});
  EXPECT_EQ(*SDKController::TargetFrameRate, 30);
  // Blocks the game but not the panel, or the action that lifts the block could no longer be
  // pressed.
  tester.Use("07-Morvel", "DisableInput");
  EXPECT_TRUE(tester.IsBlocked());
  tester.Use("07-Morvel", "EnableInput");
  EXPECT_FALSE(tester.IsBlocked());

  // Sets the first timer to 500 and keeps a reference to it, since an assignment yields its left
  // side. The timer runs on after the reset, so below it is compared with 5 and not with 0.
  float& sinceLastAd = SDKController::Instance()->InterstitialTimers.begin()->second = 500;
  tester.Use("06-Ads", "ResetInterstitialCooldown");
  EXPECT_LT(sinceLastAd, 5);
  tester.Use("06-Ads", "ShowApplovinDebugger");
  EXPECT_TRUE(tester.Sees("Test ads, started"));
}

TEST(DebugPanel, WipesAndRestoresAPlayer) {
  // A folder of the test's own serves as the game's assets, so that the support file can be put
  // there and changed while the game runs.
  const OwnAssets assets;
  PlayerStart start = AtQuietHome(8);
  start.Coins = 4321;
  start.Assets = assets.Path;
  Tester tester(start);
  tester.Use("07-Morvel", "PrintData");
  // The snapshot is the answer without its heading. It is taken before anything is wiped, and
  // holds the 4321 coins that are looked for at the end.
  const std::string snapshot = DebugOptions::Current().LastAnswer.substr(std::string_view("Support Data: ").size());
  EXPECT_EQ(tester.Use("07-Morvel", "LoadVeskData"), "Empty Vesk Remote Support Data");
  // A file that holds no snapshot has to lead to a message. The game isn't restarted by it, so the
  // next action can follow directly.
  WriteWholeFile(assets.Path / "remote_support_data.json", "no snapshot!");
  EXPECT_TRUE(tester.Use("07-Morvel", "LoadLocalData").starts_with("The support data can't be"));

  tester.Use("07-Morvel", "SetDevEnv");
  tester.AwaitRestart();
  EXPECT_EQ(VeskClient::CurrentClientKey(), VeskClient::ClientKeyDev());
  tester.Use("07-Morvel", "SetProdEnv");
  tester.AwaitRestart();
  EXPECT_EQ(VeskClient::CurrentClientKey(), VeskClient::ClientKeyProd());

  // The line break at the end has to be tolerated, as an editor may add one.
  WriteWholeFile(assets.Path / "remote_support_data.json", snapshot + "\n");
  // The snapshot goes between the quotes as it is, which works only as long as it contains no
  // quote or backslash.
  tester.SetRemote("ql_remote_support_data", JoinText(R"({"Value":")", snapshot, "\"}"));
  for (const char* load : {"LoadLocalData", "LoadVeskData"}) {
    // Wiping before each load makes both ways prove themselves; otherwise the second would find
    // the coins that the first brought back. Level 1 shows that nothing was left.
    tester.Use("07-Morvel", "ClearPrefs");
    tester.AwaitRestart();
    EXPECT_EQ(tester.Level(), 1);
    tester.Use("07-Morvel", load);
    tester.AwaitRestart();
    EXPECT_EQ(tester.Coins(), 4321) << load;
  }
}

TEST(DebugPanel, DrivesTheEvents) {
  Tester tester(AtQuietHome(61));
  const FeatureRuntimeData& streak = FeatureHandler::GetFeatureHandlerWithId(FeatureID::Streak)->FeatureRuntimeData;
  // Without a running event there would be no points to add to, so the test ends here if it isn't
  // active.
  ASSERT_TRUE(streak.IsActiveOrStarted());
  tester.Use("02-Feature", "UpdateFeatures", {{"AddedStreak", "1"}});
  EXPECT_FALSE(streak.AllRewardsClaimed());
  tester.Use("02-Feature", "UpdateFeatures", {{"AddedStreak", "500"}});
  // The amounts add up, 1 + 500, and the points aren't cut off at the last reward.
  EXPECT_EQ(streak.FeatureEntity->Points, 501);
  EXPECT_TRUE(streak.AllRewardsClaimed());

  // The 0 is needed because the field still holds 500, which would be added once more.
  tester.Use("02-Feature", "UpdateFeatures", {{"AddedStreak", "0"}, {"AddedSeasonPassPoint", "3"}});
  const auto season = Game::Instance()->SeasonPassEntity->GetSeason(1);
  ASSERT_TRUE(season);
  EXPECT_EQ(season->Point, 3);
}

TEST(DebugPanel, AddsFireworksAndOpensTheTestOfOpponents) {
  PlayerStart start = AtQuietHome(22);
  // A fixed date, so that the events on offer don't depend on the day on which the test runs.
  start.Date = "2027-01-07T10:00:00Z";
  Tester tester(start);
  tester.Use("08-UserProfile", "OpenUserProfileTest");
  EXPECT_TRUE(tester.CanTap("Calculate"));
  tester.Use("08-UserProfile", "CloseUserProfileTest");
  EXPECT_FALSE(tester.CanTap("Calculate"));

  // The player has to join the event by hand before points can be added to it.
  for (const char* button : {"FireworkRainIcon/Inner", "Start", "Save"}) tester.Tap(button);
  tester.EnterLevel();
  tester.Use("02-Feature", "UpdateFeatures", {{"AddedFireworkRainCurrency", "40"}});
  EXPECT_EQ(FeatureHandler::GetFeatureHandlerWithId(FeatureID::FireworkRain)->FeatureRuntimeData.FeatureEntity->Points,
            40);
}

TEST(VeskDemo, DrivesTheLibrary) {
  // Created before the run, so that errors while the scene loads are caught too.
  const LogCapture log;
  const RunSurroundings surroundings = Surround({.Headless = true, .Scene = "veskDemo"});
  MakersServers servers(surroundings);
  quillon::Run run(surroundings);
  StartGame(servers, "veskDemo");
  // One second of frames, so that the scene is there before it is searched for the demo.
  for (int frame = 0; frame < 60; frame++) run.Step(1.0 / 60);
  VeskSDKDemo& demo = *World::Find<VeskSDKDemo>();
  // Finds the button in the scene, turns its place into a point on the screen and touches that, so
  // a button that is covered or misplaced fails as it would for a finger. Half a second of frames
  // follows before the text of the value area is read.
  auto tap = [&](std::string_view button) {
    const Vec2 at = View::ToScreen(demo.Owner().FindChild(JoinText("Desk/", button))->Place().Position().Flat());
    Input::Press(at);
    Input::Release(at);
    for (int frame = 0; frame < 30; frame++) run.Step(1.0 / 60);
    return demo.ValueArea->Content();
  };

  // Each tap raises the level by one, so three of them lead to 3, in the text as well as in the
  // attribute.
  for (int i = 0; i < 3; i++) tap("Features/SetLevel");
  EXPECT_EQ(demo.LevelText->Content(), "level: 3");
  EXPECT_EQ(VeskAttribute::GetAttribute("level")->Integer(), 3);
  demo.AttributeKey->SetContent("level");
  EXPECT_EQ(tap("Features/RemovAttribute").find("level"), std::string::npos);
  EXPECT_TRUE(tap("Features/GetFeatureValue").starts_with(R"(BalanceFeature {"Group":"A"})"));

  demo.SecondsValue->SetContent("soon");
  // Text that is no number counts as nothing entered.
  EXPECT_EQ(tap("Clock/AddLocalTime"), "Enter seconds, minutes or hours first.");
  const std::int64_t before = TimeCorrectionService::GetLocalTimeMillis();
  // The seconds field still says "soon"; the hour alone is enough.
  demo.HoursValue->SetContent("1");
  tap("Clock/AddLocalTime");
  // One hour is 3600000 milliseconds, and the 30 frames of the tap add 30/60 of a second, which
  // are 500 more.
  EXPECT_NEAR(double(TimeCorrectionService::GetLocalTimeMillis() - before), 3'600'500, 50) << "and it ticks";
  EXPECT_EQ(log.Errors(), std::vector<std::string>());
}

}  // namespace
}  // namespace quillon
