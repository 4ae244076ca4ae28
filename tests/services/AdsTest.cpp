#include <gtest/gtest.h>

#include <fstream>

#include "config/Features.h"
#include "data/Game.h"
#include "data/records/BoosterEntity.h"
#include "data/records/UserEntity.h"
#include "data/records/services/AnalyticsEntity.h"
#include "engine/Run.h"
#include "engine/system/Files.h"
#include "framework/core/MorvelBase.h"
#include "gameplay/board/GameplayCollectionArea.h"
#include "gameplay/board/QuadTreeManager.h"
#include "gameplay/boosters/GameplayBoosters.h"
#include "gameplay/hud/GameplaySettingsButton.h"
#include "gameplay/scene/GameplayScene.h"
#include "outside/LocalService.h"
#include "playtest/Player.h"
#include "playtest/Solver.h"
#include "services/SDKController.h"
#include "services/StandIns.h"
#include "services/ads/InterstitialPacing.h"
#include "shop/Shopping.h"
#include "support/TemporaryFolder.h"

namespace quillon {
namespace {

using Trigger = InterstitialTriggerType;
using Fault = LocalAds::Fault;

// Starts each case from a state in which a LevelPass ad is allowed and changes one thing, so a
// refusal can be traced to that gate. The messages are compared word for word.
TEST(InterstitialPacingTest, EachGateRefusesAlone) {
  UserEntity user;
  std::vector<InterstitialModel> models;
  InterstitialPacing pacing;
  const std::string tooSoon =
      "ShowInterstitial, type :LevelPass will not perform. Time limit prevents. Remaining time : 30 sec.";
  // An empty optional means that the ad may be shown. That differs from an empty string, which is
  // a refusal that has no message to give.
  const std::optional<std::string> shown;
  struct Case {
    std::function<void()> Change;
    std::optional<std::string> Refusal;
    // Whether the change also holds back the Test trigger. That trigger has no model or timer
    // here, so level, cap and model changes leave it allowed, while a missing player, the
    // purchase, the tutorial and an ad that is not loaded refuse it too.
    bool StopsTests = false;
  };
  // The caps are 60 and 120 seconds and the timer stands at 90. With no paid ads the cap is 60,
  // and a timer of exactly 60 is enough, while 30 leaves 30 to wait. One paid ad moves on to the
  // cap of 120, again 30 short, and five stay with that last cap. A trigger without a timer is not
  // held back by any cap.
  const Case cases[] = {
      {[] {}, shown},
      {[&] { pacing.Player = nullptr; }, "", true},
      {[&] { user.NoAdsPurchased = true; }, "NoAds purchased. Ad will not be shown.", true},
      {[&] { pacing.IsTutorial = true; }, "ShowInterstitial will not perform. Gameplay status: TUTORIAL", true},
      {[&] { models[0].Type = Trigger::LevelFail; }, ""},
      {[&] { user.Level = 19; }, "ShowInterstitial, type :LevelPass will not perform. Level 20 not reached yet."},
      {[&] { pacing.Timers[Trigger::LevelPass] = 60; }, shown},
      {[&] { pacing.Timers[Trigger::LevelPass] = 30; }, tooSoon},
      {[&] { pacing.PaidAds = 1; }, tooSoon},
      {[&] { pacing.PaidAds = 5; }, tooSoon},
      {[&] { pacing.PaidAds = 5, pacing.Timers.clear(); }, shown},
      {[&] { models[0].TriggerCaps.clear(); }, ""},
      {[&] { pacing.IsLoaded = false; },
       "ShowInterstitial type :LevelPass will not perform. interstitial not ready. SDK Initialized: True", true},
  };
  for (const Case& one : cases) {
    SCOPED_TRACE(&one - cases);
    // Everything is filled anew because the changes of the case before would otherwise remain. The
    // change comes after pacing is filled, so pacing has to see later edits to user and models.
    user = {.Level = 20};
    models = {{.Type = Trigger::LevelPass, .UnlockLevel = 20, .TriggerCaps = {60, 120}}};
    pacing = {
        .Player = &user, .Models = models, .Timers = {{Trigger::LevelPass, 90}}, .IsLoaded = true, .IsServiceUp = true};
    one.Change();
    EXPECT_EQ(pacing.Refusal(Trigger::LevelPass), one.Refusal);
    EXPECT_EQ(pacing.Refusal(Trigger::Test).has_value(), one.StopsTests);
  }
}

MediationSDKController& Mediation() { return *MediationSDKController::Instance(); }

/// Plays on in long frames, since ads are loaded late on purpose.
void Hurry(double seconds) {
  // A quarter of a second is exact in binary, so whole and quarter seconds take no extra step:
  // Hurry(2) is eight steps. Other lengths are rounded up to the next quarter.
  for (double left = seconds; left > 0; left -= 0.25) Run::Current().Step(0.25);
}

// A failed ASSERT leaves only this helper, so the calling test carries on after it.
void AwaitAd(Player& player) {
  ASSERT_TRUE(player.Await([&] { return player.Screen() == "outside"; }));
}

// An ad stops time, input and the unlimited countdown, and each has to be released whichever way
// it ended. The wait comes first to give the return to the level time to finish.
void ExpectAllAsBefore(Player& player) {
  player.Wait(2.5);
  EXPECT_EQ(player.Screen(), "level");
  EXPECT_EQ(Time::Scale(), 1);
  EXPECT_TRUE(MorvelBase::IsInputActive());
  EXPECT_FALSE(player.Game().UnlimitedCountdownPaused);
  EXPECT_EQ(player.Popups(), Lines());
}

// The level has lasted over six minutes, so a short wait between ads is not what keeps one away.
// The loss popup has to be the only thing in the player's way.
TEST(AdsTest, NoInterstitialStandsBetweenALossAndTheWayOn) {
  Player player({.Level = 40});
  player.EnterLevel();
  Hurry(361);
  player.Lose();
  EXPECT_FALSE(player.Await([&] { return player.Screen() == "outside"; }, 5));
  EXPECT_EQ(player.Popups(), Lines{"level_fail"});
}

// The win at level 24 has to be saved before the ad covers the game. The data folder is copied
// while the ad is still open, and a second game started from that copy must stand at level 25.
TEST(AdsTest, AnInterstitialComesWhenItsRulesSayAndTheWinIsOnTheDiskByThen) {
  const TemporaryFolder killed;
  {
    Player player({.Level = 24});
    player.EnterLevel();
    Hurry(361);
    player.Win();
    // Continue is tapped whenever it is on offer, since the way from the win to the ad may ask for
    // it more than once.
    ASSERT_TRUE(player.Await([&] {
      if (player.CanTap("Continue")) player.TapNow("Continue");
      return player.Screen() == "outside";
    }));
    EXPECT_TRUE(player.Sees("Test ad"));
    EXPECT_EQ(player.Buttons(), Lines{"TestAd/Close"});
    // What a program leaves behind that dies now.
    std::filesystem::copy(player.DataFolder(), killed.Path(), std::filesystem::copy_options::recursive);

    player.Tap("Done");
    player.Idle();
    EXPECT_EQ(Time::Scale(), 1);
    EXPECT_EQ(SDKController::Instance()->InterstitialCount, 1);
    // The level alone took 361 seconds, so a value below 30 shows that the timer began again with
    // this ad.
    EXPECT_LT(SDKController::Instance()->InterstitialTimers.at(Trigger::LevelPass), 30);
    EXPECT_EQ(player.Game().UserEntity->DailyInterstitialCount, 1);
    const std::string data(CallsOf(AdService(), "show").at(0)["data"].Text());
    EXPECT_TRUE(data.starts_with(R"({"level":"25","trigger":"LevelPass)")) << data;
    EXPECT_TRUE(data.ends_with(R"("meta_level":"1","is_rewarded":"0","meta_task_max":"1_1"})")) << data;
  }
  Player player({.Data = killed.Path()});
  player.Idle();
  EXPECT_EQ(player.Level(), 25);
}

// Each round asks for one interstitial and ends it differently: closed, left through Back,
// interrupted by leaving the game, or not shown at all. The game must then be as before, with
// exactly one more show call.
TEST(AdsTest, WhateverAnInterstitialDoesTheGameGoesOn) {
  Player player({.Level = 3});
  player.EnterLevel();
  // The Test trigger is free of the level and cap rules, so rounds can follow each other closely.
  auto ask = [] { EventBus<SDKEvents::ShowInterstitial>::Raise({.TriggerType = Trigger::Test}); };
  const std::pair<Fault, std::function<void()>> cases[] = {
      {Fault::None, [&] { player.Wait(0.5), ask(), AwaitAd(player), ask(), player.Tap("TestAd/Close"); }},
      {Fault::None, [&] { player.Away(60), AwaitAd(player), player.Back(); }},
      {Fault::None,
       [&] {
         // Coming back from a minute away must not set the game running while the ad is still
         // open, so time has to stand still until Done is tapped.
         AwaitAd(player);
         player.Away(60);
         player.Wait(6);
         EXPECT_EQ(Time::Scale(), 0);
         player.Tap("Done");
       }},
      {Fault::FailsToShow, [] {}},
      {Fault::NeverShows, [&] { player.Wait(5); }},
  };
  for (int shows = 0; const auto& [fault, meanwhile] : cases) {
    SCOPED_TRACE(shows);
    Hurry(32);
    player.ClosePopups();  // the first ad is followed by the shop's tooltip
    AdService().Trouble = fault;
    ask();
    // Time stops with the request itself, before any ad is on the screen.
    EXPECT_LT(Time::Scale(), 1e-6);
    meanwhile();
    ExpectAllAsBefore(player);
    EXPECT_EQ(AdService().CountOf("show"), ++shows);
  }
}

// Every answer is appended to one string, so a missing, doubled or wrongly ordered answer changes
// the text. The comparison follows the wait in ExpectAllAsBefore, which leaves room for a late
// second answer to show up.
TEST(AdsTest, WhateverARewardedAdDoesItIsAnsweredOnce) {
  Player player({.Level = 3});
  player.EnterLevel();
  Hurry(12);
  std::string answers;
  auto ask = [&] {
    EventBus<SDKEvents::ShowRewarded>::Raise({"test", [&](bool isEarned) { answers += isEarned ? "yes " : "no "; }});
  };
  struct Case {
    Fault Trouble;
    std::function<void()> Meanwhile;
    const char* Answers;
  };
  const Case cases[] = {
      {Fault::None, [&] { player.Tap("Done"); }, "yes "},
      {Fault::None, [&] { player.Tap("TestAd/Close"); }, "no "},
      {Fault::None, [&] { ask(), player.Away(5), player.Tap("Done"); }, "no yes "},
      {Fault::ForgetsReward, [&] { player.Tap("Done"); }, "no "},
      {Fault::ForgetsReward, [&] { Hurry(16), player.Tap("Done"); }, "yes "},
      {Fault::ForgetsReward, [&] { Hurry(16), player.TurnClock(-Player::Hour), player.Tap("Done"); }, "yes "},
      {Fault::FailsToShow, [] {}, "no "},
      {Fault::NeverShows, [&] { player.Wait(5); }, "no "},
      {Fault::NothingToLoad, [&] { player.Tap("Done"); }, "yes "},
      {Fault::NothingToLoad, [&] { Hurry(10); }, "no "},
  };
  for (const Case& one : cases) {
    SCOPED_TRACE(&one - cases);
    answers.clear();
    AdService().Trouble = one.Trouble;
    ask();
    one.Meanwhile();
    ExpectAllAsBefore(player);
    EXPECT_EQ(answers, one.Answers);
  }
}

// After a failure the next attempt waits 2 seconds, then twice as long each time up to 64, where
// it stays. Each round checks that nothing happens during the wait and that one more failure
// follows within the next quarter second.
TEST(AdsTest, LoadsThatFailAreTriedEverMoreRarely) {
  Player player({.Level = 3});
  player.EnterLevel();
  AdService().Trouble = Fault::NothingToLoad;
  // A reference, so that the loops below read the live counter and not its value at the start.
  const std::int32_t& failures = SDKController::Instance()->AnalyticsEntity->InterstitialLoadFail;
  while (failures == 0) Hurry(0.25);
  for (double wait : {2, 4, 8, 16, 32, 64, 64}) {
    const std::int32_t before = failures;
    Hurry(wait);
    EXPECT_EQ(failures, before) << wait;
    Hurry(0.25);
    EXPECT_EQ(failures, before + 1) << wait;
  }
}

/// A player who can pay for a shuffle, but not for a hint.
PlayerStart WithoutHints(PlayerStart::Pairs settings = {}) {
  // All gameplay boosters stand at zero, so using one has to be paid for with coins or an ad.
  return {.Level = 15, .Coins = 200, .Settings = std::move(settings), .Arrange = [](Game& game) {
            game.BoosterEntity->GotGameplayBoosterVeskDefaultStartCount = true;
            for (auto& booster : game.BoosterEntity->GameplayBoosterEntities) booster.Quantity = 0;
          }};
}

// Reads one JSON object per line and keeps the names of calls of the kind "event", in the order
// written and with duplicates. Other kinds of call, such as a purchase, are left out.
Lines EventsInFile(const std::filesystem::path& file) {
  Lines names;
  std::ifstream lines(file);
  for (std::string line; std::getline(lines, line);) {
    const JsonValue call = FromJson<JsonValue>(line).value();
    if (call["call"].Text() == "event") names.emplace_back(call["name"].Text());
  }
  return names;
}

/// The parameters of each event of that name.
std::vector<JsonValue> ReportsOf(std::string_view name) {
  std::vector<JsonValue> reports;
  for (const JsonValue& event : CallsOf(AnalyticsService(), "event")) {
    if (event["name"].Text() == name) reports.push_back(event["parameters"]);
  }
  return reports;
}

// Plays through an ad for a hint, a bought shuffle, a win, a purchase and a loss. The same events
// must then be found in the analytics file, in the service's recorded calls and in the batches
// sent to the collecting server.
TEST(AdsTest, AnAdPaysForABoosterAndAllOfAnEveningIsReported) {
  Player player(WithoutHints());
  player.EnterLevel();
  Hurry(12);
  player.Tap("Hint/Button");
  player.Tap("Done");
  player.Wait(3);
  player.Tap("Shuffle/Button");
  player.Wait(3);
  player.Win();
  AwaitStore(player);
  TurnToShop(player);
  TapPrice(player, 11);
  PayAndGoOn(player);
  player.EnterLevel();
  player.Lose();
  player.EnterLevel();
  player.Away(60);
  player.Wait(1);

  const Lines reported = EventsInFile(player.DataFolder() / "outside/analytics.jsonl");
  const Lines story = {
      "session_start_funnel", "level_enter", "ad_impression", "rewarded_shown", "booster_get", "booster_use",
      "coin_spend",           "level_win",   "purchase",      "level_enter",    "level_fail"};
  // The story has to occur in this order, though other events may lie between. The search resumes
  // at the last hit without stepping past it, which works because no two neighbours in the story
  // are equal.
  auto place = reported.begin();
  for (const std::string& name : story) {
    place = std::find(place, reported.end(), name);
    ASSERT_NE(place, reported.end()) << name << " in " << testing::PrintToString(reported);
  }
  for (const char* name : {"session_start_summary", "splash_open", "screen_view", "screen_shown", "coin_get",
                           "star_get", "rewarded_dismiss"}) {
    EXPECT_TRUE(std::ranges::count(reported, name)) << name;
  }
  // The purchase does not appear here because it reaches attribution as a call of its own kind,
  // which is checked further down.
  EXPECT_EQ(EventsInFile(player.DataFolder() / "outside/attribution.jsonl"),
            (Lines{"rewarded_shown_1", "af_level_achieved"}));

  ASSERT_EQ(ReportsOf("purchase").size(), 1u);
  const JsonValue purchase = ReportsOf("purchase").front();
  EXPECT_EQ(purchase["trigger"].Text(), "shop_meta");
  EXPECT_EQ(purchase["purchase_id"].Text(), "com.quillon.game.coins_1");
  EXPECT_EQ(purchase["amount"].Text(), R"({"coin":"1000","b1":"0","b2":"0","b3":"0","b4":"0","b5":"0"})");
  EXPECT_EQ(purchase["price"].Text(), R"({"local":"$1.99","global":"199"})");
  // The level is 16 since the game began at 15 and was won once before the purchase.
  EXPECT_EQ(ToJson(CallsOf(AttributionService(), "purchase").at(0)["values"]),
            R"({"trigger":"shop_meta","af_level":16})");

  Lines collected;
  for (const ServiceRequest& request : player.Servers().Asked()) {
    if (request.Path.find("/collect/event") == std::string::npos) continue;
    const JsonValue batch = FromJson<JsonValue>(request.Body).value();
    for (const JsonValue& event : batch["event_list"].Items()) collected.emplace_back(event["event_name"].Text());
  }
  // Comparing counts catches events that were sent twice as well as those that were lost on the
  // way to the server.
  for (const std::string& name : story)
    EXPECT_EQ(std::ranges::count(collected, name), std::ranges::count(reported, name)) << name;
}

TEST(AdsTest, WhatAnAdHasPaidForOutlivesAFailureOfPower) {
  Player player(WithoutHints());
  player.EnterLevel();
  Hurry(12);
  player.Tap("Hint/Button");
  player.Tap("Done");
  player.Wait(3);
  // The tiles in play and the hints owned are compared together, so neither the reward nor its
  // effect on the board may be undone by the kill.
  const auto state = [&] {
    return std::pair(GameplayScene::Instance()->TilesInPlay().size(),
                     player.Game().BoosterEntity->GetGameplayBoosterCount(GameplayBoosterType::Hint));
  };
  const auto paid = state();
  player.Kill();
  player.EnterLevel();
  EXPECT_EQ(state(), paid);
}

// Closing an ad early earns nothing but is no failure of the ad, so it brings neither the message
// nor a report. The two faults bring one of each.
TEST(AdsTest, OnlyAnAdThatFailsToAppearIsSaidNotToBeReady) {
  Player player(WithoutHints());
  player.EnterLevel();
  std::size_t reports = 0;
  for (const Fault fault : {Fault::None, Fault::FailsToShow, Fault::NeverShows}) {
    SCOPED_TRACE(EnumName(fault));
    Hurry(12);
    AdService().Trouble = fault;
    player.Tap("Hint/Button");
    if (fault == Fault::None) player.Tap("TestAd/Close");
    const bool fails = fault != Fault::None;
    EXPECT_EQ(player.Await([&] { return player.Sees("Not ready yet"); }, 6), fails);
    reports += fails;
    EXPECT_EQ(ReportsOf("rewarded_not_ready").size(), reports);
  }
  EXPECT_EQ(ReportsOf("rewarded_not_ready").at(0)["trigger"].Text(), "booster_3");
}

// The win raises the streak from 0 to 1 for the second start, and the loss brings the third back
// to 0. The loss report itself must still carry 1, so it has to use the streak from before the
// reset.
TEST(AdsTest, TheReportsOfLevelsFollowAStreak) {
  Player player(AtQuietHome(17));
  player.EnterLevel();
  player.Win();
  player.EnterLevel();
  player.Lose();
  player.EnterLevel();
  player.Wait(1);
  auto streaksAt = [](std::string_view event) {
    Lines streaks;
    for (const JsonValue& report : ReportsOf(event)) streaks.emplace_back(report["winstreak_params"].Text());
    return streaks;
  };
  const std::string none = "streak_0_lastCheckpoint_0", one = "streak_1_lastCheckpoint_0";
  EXPECT_EQ(streaksAt("level_enter"), (Lines{none, one, none}));
  EXPECT_EQ(streaksAt("level_fail").at(0), one) << "a loss tells what was lost";
}

// A loss that is played on is not reported, as the two followed by a win show. One left standing
// is reported once, even if the game is then minimised twice, restarted or killed.
TEST(AdsTest, ALossIsReportedOnceWhenThePlayerGivesUpOrMayNeverComeBack) {
  struct Case {
    int Losses, PlaysOn;
    std::function<void(Player&)> Then;
    int Reports;
  };
  auto win = [](Player& player) { player.Win(), player.Away(1); };
  auto minimise = [](Player& player) {
    player.Tap("Bar/Coins/More");  // and the shop lies over the popup
    player.Away(1), player.Away(1);
  };
  auto close = [](Player& player) { player.Back(), player.Idle(), player.Away(1); };
  const Case cases[] = {{2, 2, win, 0},
                        {1, 0, minimise, 1},
                        {1, 0, [](Player& player) { player.Restart(); }, 1},
                        {4, 3, [](Player& player) { player.Kill(); }, 1},  // nothing more could be played on
                        {1, 0, close, 2}};                                 // the popup's cross has a report of its own
  for (const Case& one : cases) {
    SCOPED_TRACE(&one - cases);
    PlayerStart start = AtQuietHome(40);
    start.Coins = 10'000;
    Player player(start);
    player.EnterLevel();
    // With four losses and three played on, the last popup stays open when the case's own action
    // begins.
    for (int losses = 0; losses < one.Losses; losses++) {
      player.Lose();
      player.AwaitPopup("level_fail");
      if (losses < one.PlaysOn) player.Tap("PlayOnCoin");
    }
    one.Then(player);
    EXPECT_EQ(std::ranges::count(EventsInFile(player.DataFolder() / "outside/analytics.jsonl"), "level_fail"),
              one.Reports);
  }
}

/// As desktops are used: the game stays open, and only the lid is closed.
TEST(AdsTest, WhoComesBackWithoutAStartIsCounted) {
  // A day spent away counts as soon as the player returns. A day of sleep counts only once the
  // player touches something, so time passing or the device waking must not add an event by
  // itself.
  Player player(AtQuietHome(17));
  player.Idle();
  auto days = [] {
    Lines days = EventsOf(AttributionService());
    std::erase_if(days, [](const std::string& event) { return event.find("_day_") == event.npos; });
    return days;
  };
  player.Away(Player::Day);
  player.Wait(1.5);
  EXPECT_EQ(days(), Lines{"retention_day_1"});
  player.Sleep(Player::Day);
  player.Wait(1.5);
  EXPECT_EQ(days(), Lines{"retention_day_1"}) << "the device has woken up by itself";
  player.Tap("ShopTab");
  player.Wait(1.5);
  EXPECT_EQ(days(), (Lines{"retention_day_1", "retention_day_2", "returning_day_2"}));
}

TEST(AdsTest, EachIconIsReportedOnceWhenHomeComesIn) {
  Player player({.Level = 60});
  for (const bool isLost : {false, true}) {
    player.EnterLevel();
    isLost ? player.Lose() : player.Win();
    if (isLost) player.Tap("Others/Home");
    // Marks the calls made so far, so that icons reported on an earlier visit to home are not
    // counted again.
    const std::size_t before = AnalyticsService().Calls().size();
    player.Idle();
    player.ClosePopups();
    player.Wait(2);
    std::map<std::string, int> icons;
    for (const JsonValue& event : CallsOf(AnalyticsService(), "event", before)) {
      if (event["name"].Text() == "object_shown") icons[std::string(event["parameters"]["name"].Text())]++;
    }
    // These two checks also make sure that the map is not empty, in which case the loop below
    // would pass without testing anything.
    EXPECT_TRUE(icons.contains("CosmeticSettings"));
    EXPECT_TRUE(icons.contains("SpecialOffer"));
    for (const auto& [name, times] : icons) EXPECT_EQ(times, 1) << name << (isLost ? " after a loss" : "");
  }
}

// Switching ads off outweighs the banner being on. The hint button then says that there is not
// enough, without reporting a chance for a rewarded ad.
TEST(AdsTest, WithoutAdsNoneIsOfferedOrLoaded) {
  Player player(WithoutHints({{"ads", "off"}, {"ads_banner", "on"}}));
  player.EnterLevel();
  Hurry(32);
  player.Tap("Hint/Button");
  player.Wait(0.3);
  EXPECT_TRUE(player.Sees("NOT ENOUGH"));
  EXPECT_EQ(AdService().CountOf("rewarded_ad_opportunity"), 0);
  EXPECT_EQ(AdService().CountOf("load"), 0);
  EXPECT_FALSE(Mediation().IsBannerAvailable());
}

// The tray's height is first measured in a game without a banner. With one it must stand 100
// higher, and after the purchase it must return to the first height.
TEST(AdsTest, TheBannerMakesRoomAndGivesItBack) {
  auto trayHeight = [] { return View::ToScreen({0, World::Find<GameplayCollectionArea>()->Place().Position().y}).y; };
  float usual = 0;
  {
    Player player({.Level = 15});
    player.EnterLevel();
    usual = trayHeight();
  }
  Player player({.Level = 15, .Settings = {{"ads_banner", "on"}}});
  player.EnterLevel();
  ASSERT_TRUE(player.Await([&] { return player.Sees("Test ad"); }));
  EXPECT_NEAR(trayHeight(), usual + 100, 1);
  Hurry(21);
  EXPECT_EQ(ReportsOf("banner_shown").size(), 3u);

  player.Tap("Counter/More");
  TapPrice(player, 1);
  PayAndGoOn(player);
  // Counted again after the purchase, so that the next 21 seconds have to add no report at all.
  const auto shown = ReportsOf("banner_shown").size();
  Hurry(21);
  EXPECT_FALSE(player.Sees("Test ad"));
  EXPECT_NEAR(trayHeight(), usual, 1);
  EXPECT_EQ(ReportsOf("banner_shown").size(), shown);

  // The restart happens offline and the network returns only inside the level, so the purchase has
  // to hold on this path too.
  player.SetNetwork(false);
  player.Restart();
  player.EnterLevel();
  player.SetNetwork(true);
  Hurry(21);
  EXPECT_NEAR(trayHeight(), usual, 1) << "the store has told again that there is to be none";
}

TEST(AdsTest, TheBoostersStandAboveTheBannerInEveryLevelAndComeDownWhenItGoes) {
  auto height = [] { return View::ToScreen({0, World::Find<UndoBooster>()->Place().Position().y}).y; };
  float usual = 0;
  {
    Player player({.Level = 15});
    player.EnterLevel();
    usual = height();
  }
  Player player({.Level = 15, .Settings = {{"ads_banner", "on"}}});
  // Entering three times shows that the lift of 100 is not added again on each visit. The last
  // round stays in the level for the steps that follow.
  for (int visit = 0; visit < 3; visit++) {
    player.EnterLevel();
    EXPECT_NEAR(height(), usual + 100, 1) << visit;
    if (visit == 2) break;
    player.Tap("TopView/Back");
    player.Idle();
  }

  // The tile is taken while the banner stands and undone after it has gone. It must return to its
  // board position and be found there in the tree, even though the layout moved in between.
  const Ref<TileItem> tile = FindWayToWin(*GameplayScene::Instance()).front();
  player.Take(tile);
  player.Tap("Counter/More");
  TapPrice(player, 1);
  PayAndGoOn(player);
  EXPECT_NEAR(height(), usual, 1);
  player.Tap("Undo/Button");
  player.Idle();
  EXPECT_LT((tile->Place().Position() - tile->BoardPosition()).Length(), 1e-3f);
  EXPECT_EQ(QuadTreeManager::FindTile(tile->BoardPosition().Flat()), tile.Get());
}

// The banner is switched on, but its rules begin at level 50 and the player is at 15, so no room
// was made. The purchase must not lower a tray that was not lifted, which is why the heights are
// compared exactly.
TEST(AdsTest, WhereNoBannerStandsNothingMovesWhenItsTimeIsOver) {
  auto trayHeight = [] { return World::Find<GameplayCollectionArea>()->Place().Position().y; };
  Player player({.Level = 15,
                 .Settings = {{"ads_banner", "on"}},
                 .Remote = {{"ql_banner_config", R"({"BannerActiveScreens": ["Gameplay"], "MinimumLevel": 50})"}}});
  player.EnterLevel();
  const float usual = trayHeight();
  const Ref<TileItem> tile = GameplayScene::Instance()->TilesInPlay().front();
  player.Tap("Counter/More");
  TapPrice(player, 1);
  PayAndGoOn(player);
  EXPECT_EQ(trayHeight(), usual);
  EXPECT_EQ(tile->Place().Position(), tile->BoardPosition());
}

TEST(AdsTest, TheTallestBoardFitsBetweenTheBarAndATrayThatTheBannerHasLifted) {
  for (const Vec2 size : {Vec2{720, 1280}, Vec2{960, 540}, Vec2{350, 1280}}) {
    Player player({.Level = 90, .Size = size, .Settings = {{"ads_banner", "on"}}});
    player.EnterLevel();
    player.Idle();
    const SpriteRenderer& tray = *World::Find<GameplayCollectionArea>()->Renderer;
    const float rim = (tray.Place().World() * tray.LocalBounds().High()).y;
    const float bar = World::Find<GameplaySettingsButton>()->Place().WorldCorners()[0].y;
    // Makes sure that the board is a large one, as a few tiles would fit on any of these screens.
    ASSERT_GT(GameplayScene::Instance()->TilesInPlay().size(), 50u);
    for (const Ref<TileItem>& tile : GameplayScene::Instance()->TilesInPlay()) {
      ASSERT_GT(tile->RestingBounds().Low().y, rim) << size.x;
      ASSERT_LT(tile->RestingBounds().High().y, bar) << size.x;
    }
  }
}

// The network's own rate of 10 seconds takes the place of the general 100. In 25 seconds that
// makes two more loads after the first, 3 in all, while LegalRefresh keeps a hidden banner at 1.
TEST(AdsTest, AHiddenBannerChangesOnlyWhereTheRulesAllowIt) {
  for (const bool isLegal : {false, true}) {
    const std::string rules =
        JoinText(R"({"BannerRefreshRateSeconds": 100, "LegalRefresh": )", isLegal,
                 R"(, "NetworkConfigList": [{"AdNetworkName": "local", "NetworkRefreshRate": 10}]})");
    Player player({.Level = 15, .Settings = {{"ads_banner", "on"}}, .Remote = {{"ql_banner_config", rules}}});
    player.EnterLevel();
    const std::int32_t& loads = SDKController::Instance()->AnalyticsEntity->BannerLoadSuccess;
    ASSERT_TRUE(player.Await([&] { return loads == 1; }));
    Hurry(25);
    EXPECT_FALSE(Mediation().IsBannerVisible());
    EXPECT_EQ(loads, isLegal ? 1 : 3);
  }
}

// With an empty set of rules, a missing refresh rate must not act as zero and load without pause.
TEST(AdsTest, NoRuleMakesTheBannerRestless) {
  Player player({.Level = 15, .Settings = {{"ads_banner", "on"}}, .Remote = {{"ql_banner_config", "{}"}}});
  player.EnterLevel();
  const std::int32_t& loads = SDKController::Instance()->AnalyticsEntity->BannerLoadSuccess;
  ASSERT_TRUE(player.Await([&] { return loads > 0; }));
  Hurry(25);
  EXPECT_LE(loads, 3);
}

// The remote rules allow an ad after a loss from level 30 and after 300 seconds, and level 31 with
// 301 seconds meets both. The loss popup must still come up behind the ad and lead into a new try.
TEST(AdsTest, AfterAnAdForALossThePlayerCanTryAgain) {
  const std::string wanted =
      R"({"InterstitialModels": [{"Type": "LevelFail", "UnlockLevel": 30, "TriggerCaps": [300]}]})";
  Player player({.Level = 31, .Remote = {{std::string(Features::KeyInterstitialConfig), wanted}}});
  player.EnterLevel();
  Hurry(301);
  player.Lose();
  player.Tap("Done");
  player.AwaitPopup("level_fail");
  player.Tap("Replay");
  player.EnterLevel();
  EXPECT_EQ(AdService().CountOf("show"), 1);
}

}  // namespace
}  // namespace quillon
