#include <fstream>

#include "app/CombinedSceneController.h"
#include "config/models/VeskGeneralEconomyConfig.h"
#include "config/models/VeskModelMainConfig.h"
#include "config/models/events/SeasonPassJsonData.h"
#include "config/models/shop/VeskPiggyBankConfig.h"
#include "config/vesk/features/VeskAttribute.h"
#include "data/PlayerTest.h"
#include "data/records/shop/ActiveSeason.h"
#include "engine/system/Workers.h"
#include "events/kinds/TutorialFinishTrigger.h"
#include "services/StandIns.h"
#include "services/analytics/EventJsonModels.h"
#include "services/analytics/FirebaseController.h"
#include "services/attribution/AppsflyerController.h"
#include "services/attribution/PurchaseConnector.h"
#include "services/attribution/PurchaseTriggerStore.h"
#include "services/notifications/NotificationPermissionHandler.h"
#include "services/performance/PerformanceController.h"
#include "support/SmallDisk.h"

namespace quillon {
namespace {

using Events = FirebaseEvents;

// The bus is chosen by the type of the argument, so the record has to be passed as exactly the
// type that its listeners wait for.
template <class Record>
void Raise(const Record& record) {
  EventBus<Record>::Raise(record);
}

/// A player at home before level 10, and services that are brought in but not yet started.
class ReportingTest : public PlayerTest {
 protected:
  // The configuration comes before the first frames, the player's values after them, and the
  // services last. The odd numbers here are there to be found again in the expected texts, so
  // changing one means changing the catalogue below.
  ReportingTest() {
    WatchesInput = false;
    Object::Make("Shell").Add<MorvelBase>();
    Configure<VeskPiggyBankConfig>(Features::KeyPiggyBank, R"({"MinValue": 100, "MaxValue": 150})");
    // The player's level 10 falls into the chapter that starts at 5. Events repeat these values as
    // chapter_params: up_tr:4, low_tr:-3, min_it:-1, max_it:2. The version comes back as DDA:3.
    Configure<VeskDynamicDifficultyConfig>(Features::KeyDynamicDifficultyConfig, R"({"IsEnabled": true, "Version": 3,
      "Chapters": [{"StartLevel": 5, "MaxDifficultyDifferenceUp": 2, "MaxDifficultyDifferenceDown": -1,
                    "UpperThreshold": 4, "LowerThreshold": -3}]})");
    // One booster unlocks at level 11, one above the player's level. That is why the balances show
    // b4:-1 and not b4:0, which would mean unlocked but none owned.
    Configure<VeskGeneralEconomyConfig>(Features::KeyGeneralEconomyConfig,
                                        R"({"BoosterConfig": {"GameplayBoosterModels": [
      {"GameplayBoosterType": 0}, {"GameplayBoosterType": 1}, {"GameplayBoosterType": 2},
      {"GameplayBoosterType": 3, "UnlockLevel": 11}, {"GameplayBoosterType": 4}]}})");
    VeskClient::SetAnalyticsEntity(VeskClient::Start::GoOn);
    Play(0.1);

    UserEntity& user = *Controller->UserEntity;
    user.Level = 10;
    user.CurrentLevelAttempts = 3;
    user.CurrentVersionAttempts.VersionAttempts = 2;
    user.LevelEndResult = UserEntity::LevelEnd::None;
    user.DynamicDifficultyScore = 1;
    Controller->BoosterEntity->GameplayBoosterEntities = {{GameplayBoosterType::Undo, 7},
                                                          {GameplayBoosterType::PlusOne, 4}};
    Controller->MainCurrencyEntity->Lives = 5;
    Controller->RewardMechanicEntity->PiggyBank.CurrentPiggyPoint = 40;
    // Events wait while there is no level, so without this line the tests would hear nothing until
    // a level bundle is reported as loaded.
    Controller->SaveManager->LoadedData.LevelCreateData = TwoPhases();

    Hub = Object::Make("Services").Add<SDKController>();
    Hub->InjectSDKControllers();
    Hub->AnalyticsEntity->RemoteConfigEntity = RemoteConfigEntity{.Country = "FI"};
  }

  // A level 10 of two phases, with three layers in the first and one in the second. Its numbers
  // return in level_params, for example the tiles as tile:30_45 and the item counts as it:4_6.
  static std::shared_ptr<LevelCreateData> TwoPhases() {
    const std::int32_t layers[] = {3, 1};
    auto level = std::make_shared<LevelCreateData>(LevelCreateData::Instantiate(10, 2, layers));
    // All 30 entries point to one and the same tile, as do the 45 below. That is enough while only
    // their number matters; a test that changes one tile would change them all.
    level->GetLayerData(1, 2)->TileItems.assign(30, std::make_shared<TileItemData>());
    level->GetLayerData(2, 1)->TileItems.assign(45, std::make_shared<TileItemData>());
    level->TotalItemCounts = {4, 6};
    level->UpdateVersionString = "v7";
    level->CreationTimeStamp = 99;
    return level;
  }

  // The short play lets the first frames of the services pass. It is shorter than the half second
  // that one test gives the platform's check, which is how that test gets to look in between.
  void Start() {
    Hub->Initialize();
    Play(0.1);
  }

  /// How often the collector has stored an event for sending.
  int Collected(const std::string& name, const char* lane = "PendingBatches") {
    int count = 0;
    // The lane is a JSON object whose member names are themselves keys of preferences, and each of
    // those holds one batch. A lane that was never written reads as an empty object and counts as
    // zero. Critical events lie in a lane of their own, so a name has to be looked for in the
    // right one.
    const JsonValue ids = FromJson<JsonValue>(Game.Preferences().GetString(lane, "{}")).value();
    for (const auto& [id, one] : ids.Members()) {
      const JsonValue batch = FromJson<JsonValue>(Game.Preferences().GetString(id)).value();
      for (const JsonValue& event : batch["event_list"].Items()) count += event["event_name"].Text() == name;
    }
    return count;
  }

  /// What the platform hears in answer to something: "name key=value …". Texts stand in <>, without their quotes.
  std::string Heard(const std::function<void()>& cause) {
    // Calls made earlier in the test must not count, so only those from this index on are read.
    const std::size_t before = AnalyticsService().Calls().size();
    cause();
    // An event may need a few frames to arrive, so this goes on until the first one is heard. If
    // none comes within 11 frames the answer is an empty text, which is how the tests state that a
    // record is not reported.
    for (int frame = 0; frame < 11 && EventsOf(AnalyticsService(), before).empty(); ++frame) Frame();
    std::string text;
    for (const JsonValue& event : CallsOf(AnalyticsService(), "event", before)) {
      // Names follow each other without a separator, so a second, unexpected event spoils the
      // comparison instead of going unnoticed.
      text += event["name"].Text();
      JsonValue::MemberList parameters = event["parameters"].Members();
      if (parameters.empty()) continue;
      // Each event with parameters must end with its time, equal to the clock as it stands after
      // the frames above. The check is made here once, and the stamp is then taken off the local
      // copy so that the expected texts need not carry it.
      EXPECT_EQ(parameters.back(), JsonValue::MemberList::value_type("event_timestamp", Clock->UtcMilliseconds()))
          << text;
      parameters.pop_back();
      for (const auto& [key, value] : parameters) {
        // The brackets keep texts and numbers apart: duration=700 is a number, while
        // total_time=<80> is a text. A parameter that changes its kind therefore fails the test.
        text += " " + key + "=" + (value.Kind() == JsonKind::Text ? JoinText("<", value.Text(), ">") : ToJson(value));
      }
    }
    // This also strips the quotes of JSON inside a text, so {"attempt":"3"} reads {attempt:3}.
    // Whether such an inner value is a number or a text can't be seen here any more.
    std::erase(text, '"');
    return text;
  }
  template <class Record>
  std::string Of(const Record& record) {
    return Heard([&] { Raise(record); });
  }

  Ref<SDKController> Hub;
};

// The catalogue. These texts are what the servers expect.

TEST_F(ReportingTest, TheEventsOfLevels) {
  Start();
  // Only one booster is in the map. The expected text still lists all five, with b3:2 for this one
  // and 0 for those that are missing.
  const auto used = std::make_shared<std::map<GameplayBoosterType, std::int32_t>>();
  (*used)[GameplayBoosterType::Hint] = 2;
  // These pieces occur in several events. Attempts, level, shape, difficulty and balances come
  // from the fixture's player and not from the raised record. The loss piece is what leaving and
  // failing have in common.
  const std::string
      attempts = " attempts=<{attempt:3,LDS_attempt:2}>",
      boosters = " booster_used=<{b1:0,b2:0,b3:2,b4:0,b5:0}>",
      shape = " LDS=<v7> level_creation_timestamp=99 level_params=<{tile:30_45,it:4_6,st:,lay:3,top:2,obs:null}>",
      difficulty = " diff_params=<{diff_score:1,it_add:0,DDA:3}>",
      chapter = " chapter_params=<{ch:1,up_tr:4,low_tr:-3,min_it:-1,max_it:2}>",
      balances = " booster_balances=<{b1:7,b2:0,b3:0,b4:-1,b5:}>",
      end = " dc_params=<day> feature_currency_amount=<8> winstreak_params=<>",
      loss = attempts + boosters + " level=10 leo_counts=1 progression=75" + shape + " tiles_clicked_after_match=6" +
             difficulty + chapter + " enter_type=<continue> trigger=<home> level_class=<hard> duration=0";

  // The progress is cut and not rounded: 0.259 becomes 25, where rounding would give 26.
  EXPECT_EQ(Of(Events::LevelEnter{"home", "hard", 0.259f, true, true, "day"}),
            "level_enter" + attempts + " level=10" + shape + " level_class=<hard> progression=25 trigger=<home>" +
                difficulty + " enter_type=<start_rewarded>" + chapter + balances +
                " dc_params=<day> winstreak_params=<>");
  EXPECT_EQ(Of(Events::LevelEndOfferUsed{used, 2, 0.75f, 6, "hard", "coin", "day", "8"}),
            "leo_used" + attempts + boosters + " level=10 lose_condition=2 progression=75 tiles_clicked_after_match=6" +
                difficulty + chapter + " leo_type=<coin> level_class=<hard>" + balances + end);
  // Leaving tells the booster balances after the common part. Failing, just below, tells the same
  // common part without them.
  EXPECT_EQ(Of(Events::LevelExit{used, false, "home", "hard", 0.75f, 1, 6, true, "day", "8"}),
            "level_exit" + loss + balances + end);
  EXPECT_EQ(Of(Events::LevelFail{1, used, 2, 0.75f, 6, false, "home", "hard", false, "day", "8"}),
            "level_fail" + loss + end);
  // A win is told for level 9, one below the player's level of 10. Its attempts, 5 and 4, come
  // from the record and not from the player, whose 3 and 2 appear in the other events. The piggy
  // bank shows the 12 points gained from the record, the balance of 40 from the player and the
  // limits from the configuration.
  EXPECT_EQ(Of(Events::LevelWin{used, true, 1, 20, 12, "home", "hard", 5, 4, false, "day", "8"}),
            "level_win attempts=<{attempt:5,LDS_attempt:4}>" + boosters + " level=9" + shape + difficulty + chapter +
                " enter_type=<start> trigger=<home> level_class=<hard> duration=0 amounts=<{star:1,lbc:20}>"
                " piggy_progress=<{get:12,balance:40,min:100,max:150}>" +
                balances + end);

  // The ad service hears of starts and wins too, as texts and with the same levels as the
  // analytics events: 10 for the start and 9 for the win.
  EXPECT_EQ(CallsOf(AdService(), "level_start").at(0)["value"].Text(), "10");
  EXPECT_EQ(CallsOf(AdService(), "level_complete").at(0)["value"].Text(), "9");
  // Leaving and failing both count as a lost level, which makes two. The offer used in between
  // counts as nothing.
  const AnalyticsEntity& record = *Hub->AnalyticsEntity;
  EXPECT_EQ(std::tuple(record.LastSessionLevelStart, record.LastSessionLevelWin, record.LastSessionLevelFail),
            std::tuple(1, 1, 2));
  // Even numbers are texts in there.
  EXPECT_EQ((EventDifficultyJsonModel{1, -2, 3}.ToString()), R"({"diff_score":"1","it_add":"-2","DDA":"3"})");
}

TEST_F(ReportingTest, AllOtherEvents) {
  Start();
  // A purchase takes its amounts from such a list by position: 500 becomes the coins, the 9 after
  // it is not reported, and the next five become b1 to b5. The list with a single number yields no
  // event at all.
  auto list = [](std::vector<std::int32_t> numbers) { return std::make_shared<std::vector<std::int32_t>>(numbers); };
  // Long texts are tested with this. A transaction id of 203 characters is spread over three
  // parameters of 100, 100 and 3, while an error text of 200 is cut down to 99.
  const std::string balances = " booster_balances=<{b1:7,b2:0,b3:0,b4:-1,b5:}>", hundred(100, 'x');
  const std::string waterfall = " revenue_precision=<exact> waterfall_name=<fall> waterfall_test_name=<trial>";
  const auto extra = std::make_shared<std::vector<EventParam>>(1, EventParam("install_version", "1.0.0"));
  // The records are raised while the table is built, from top to bottom, as a braced list is
  // evaluated in order. Some rows rely on earlier ones: the session summary finds one
  // interstitial, one rewarded ad and one banner because those rows stand above it, and tile_set=2
  // because the tile set was changed before. Its repetition yields nothing, as does that of the
  // first scene load. A new row should be placed with this in mind.
  const std::pair<std::string, std::string> table[] = {
      {Of(Events::BoosterUsed{2, GameScreenType::DailyChallenge, 0.5f}),
       "booster_use id=2 level_type=<DailyChallenge> progression=50" + balances},
      {Of(Events::BoosterGet{0, 3, 2, "shop"}), "booster_get id=3 amount=2 trigger=<shop>" + balances},
      {Of(Events::BoosterGet{1, 0, 2, "shop"}), ""},
      {Of(Events::CurrencyGet{CurrencyType::Coin, 30, "level"}), "coin_get amount=30 trigger=<level>"},
      {Of(Events::CurrencyGet{CurrencyType::Star, 1, "level"}), "star_get amount=1 trigger=<level>"},
      {Of(Events::CurrencyGet{CurrencyType::Like, 2, "level"}), "leaderboard_currency_get amount=2 trigger=<level>"},
      {Of(Events::CurrencyGet{CurrencyType::CosmeticCurrency, 3, "level"}),
       "cosmetic_currency_get amount=3 trigger=<level>"},
      {Of(Events::CurrencyGet{CurrencyType::SeasonCurrency, 4, "level"}),
       "season_currency_get amount=4 trigger=<level> season_progress=<>"},
      {Of(Events::CurrencyGet{CurrencyType::Life, 1, "level"}), ""},
      {Of(Events::CoinSpend{-50, "leo_1"}), "coin_spend amount=-50 trigger=<leo_1>"},
      {Of(Events::StarSpend{-2, 7, 1}), "star_spend amount=-2 task_id=7 selection=<B>"},
      {Of(Events::StarSpend{2, 7, 3}), "star_spend amount=-2 task_id=7 selection=<null>"},
      {Of(Events::CosmeticCurrencySpend{"set", 30}), "cosmetic_currency_spend amount=30 trigger=<set>"},
      {Of(Events::PurchaseSuccess{"pack", list({500, 9, 1, 2, 3, 4, 5}), "shop", hundred + hundred + "end"}),
       "purchase trigger=<shop> amount=<{coin:500,b1:1,b2:2,b3:3,b4:4,b5:5}> purchase_id=<pack> transaction_id_1=<" +
           hundred + "> transaction_id_2=<" + hundred + "> transaction_id_3=<end> price=<>"},
      {Of(Events::PurchaseSuccess{"pack", list({500}), "shop", "1"}), ""},
      {Of(Events::LevelChestOpen{50, list({1, 2, 3, 4, 5})}),
       "level_chest_open level=10 amount=<{coin:50,b1:1,b2:2,b3:3,b4:4,b5:5}>"},
      {Of(Events::StreakClaim{"gift", 2, 3}), "ladder_of_fame_claim amount=<gift> reward_step=2 reward_rank=3"},
      {Of(Events::SeasonPassClaimClicked{4, true}),
       "pass_claim pass_rank=4 is_paid=1 is_afterseason=0 season_progress=<>"},
      {Of(Events::DailyGiftGet{"gift", 2, true}), "daily_gift_get amount=<gift> pick=2 rewarded_status=<True>"},
      {Of(ShopEvents::TileSetChanged{.TileSetIndex = 2, .PreviousIndex = 1}),
       "tile_set_change current_set=1 changed_set=2"},

      {Of(Events::InterstitialShown{"net", 1, "ad", "pass", "exact", "fall", "trial", "unit"}),
       "interstitial_shown adnetwork=<net> ecpm=1.0 ad_id=<ad> trigger=<pass> is_tester=0" + waterfall +
           " ad_unit_id=<unit>"},
      {Of(Events::InterstitialDismiss{"pass", "net", 0.5, "ad", "unit"}),
       "interstitial_dismiss trigger=<pass> adnetwork=<net> ecpm=0.5 ad_id=<ad> ad_unit_id=<unit>"},
      {Of(Events::InterstitialFailToShown{hundred + hundred, "net", "ad", "pass", true, "unit"}),
       "interstitial_fail_to_shown error_value=<" + hundred.substr(1) +
           "> adnetwork=<net> ad_id=<ad> trigger=<pass> is_tester=0 ad_unit_id=<unit>"},
      {Of(Events::RewardedShown{"gift", "net", 0.5, "ad", "exact", "fall", "trial", "unit"}),
       "rewarded_shown trigger=<gift> adnetwork=<net> ecpm=0.5 ad_id=<ad>" + waterfall + " ad_unit_id=<unit>"},
      {Of(Events::RewardedDismiss{"gift", "net", 0.5, true, "ad", "unit"}),
       "rewarded_dismiss is_reward_gained=1 trigger=<gift> adnetwork=<net> ecpm=0.5 ad_id=<ad> ad_unit_id=<unit>"},
      {Of(Events::RewardedFailToShown{"bad", "net", "ad", "unit"}),
       "rewarded_fail_to_shown error_value=<bad> adnetwork=<net> ad_id=<ad> ad_unit_id=<unit>"},
      {Of(Events::RewardedNotReady{"gift"}), "rewarded_not_ready trigger=<gift>"},
      {Of(Events::BannerShown{"net", "Main", 0.5, 10, "exact", "fall", "trial"}),
       "banner_shown adnetwork=<net> trigger=<Main> ecpm=0.5 refresh_rate=10.0" + waterfall},
      {Of(Events::BannerShowFailed{"bad", "Main"}), "banner_fail_to_shown trigger=<Main> error_value=<bad>"},

      {Of(Events::ScreenStatus{false, "shop", 0, "hud", "coins"}),
       "screen_shown type=<shop> trigger=<hud> detail=<coins>"},
      {Of(Events::ScreenStatus{true, "shop", 1500, "hud", "coins"}),
       "screen_dismiss type=<shop> trigger=<hud> duration=1500"},
      {Of(Events::ClickAction{Events::ClickActionType::SettingsMusic, "off"}),
       "click_action type=<SettingsMusic> detail=<off>"},
      {Of(Events::ObjectShown{"pig", "icon", "home"}), "object_shown name=<pig> type=<icon> trigger=<home>"},
      {Of(Events::ProfilePictureChangeEvent{3}), "profile_picture_change pp_selection=3"},
      {Of(Events::LeaderboardSignup{"weekly"}), "leaderboard_signup leaderboard_name=<weekly>"},
      {Of(Events::WeeklyLeaderboardEnter{"g1"}), "weekly_leaderboard_enter weekly_group=<g1>"},
      {Of(Events::RateUsPopupShown{}), "rate_us_shown"},
      {Of(Events::RateUsPrePopupShown{true}), "rate_us_prepopup_shown answer=1"},
      {Of(Events::TutorialStarted{5, 100}), "tutorial_started tutorial_id=100 feature_id=5"},
      {Of(Events::TutorialFinished{5, 100, TutorialFinishTrigger::TILE_TAP}),
       "tutorial_finished tutorial_id=100 feature_id=5 trigger=<TILE_TAP>"},

      {Of(SDKEvents::SessionSummaryEvent{300}),
       "session_start_summary meta_level=1 level=10 coin_balance=100 star_balance=3 meta_task_max=<1_1> is_tester=0"
       " last_session_duration=300 last_session_level_start_count=0 last_session_level_win_count=0"
       " last_session_level_fail_count=0 last_session_interstitial_count=1 last_session_rewarded_count=1"
       " last_session_banner_count=1 ad_load_result=<0,0,0,0,0,0> ad_show_result=<0,0,0,0>" +
           balances + " tile_set=2"},
      {Of(SDKEvents::SessionSummaryEvent{300}), ""},
      {Of(Events::SplashScreenFirstOpen{900}),
       "splash_open splash_duration=900 meta_level=1 level=10 coin_balance=100 star_balance=3 life_balance=5"
       " meta_task_max=<1_1> is_tester=0 last_updated_version=<v7> tile_set=2"},
      {Of(Events::ScreenView{"CombinedScene"}), "screen_view screen_class=<CombinedScene> screen_name=<CombinedScene>"},
      {Of(Events::ScreenLoadFinished{700}), "first_scene_load duration=700"},
      {Of(Events::ScreenLoadFinished{700}), ""},
      {Of(SDKEvents::FpsCalculated{std::make_shared<FpsEntity>(FpsEntity{60, 15, 50, 3, 2, 1})}),
       "fps fps_mean=50.0 fps_min=15.0 fps_max=60.0 fps_40_below=3 fps_30_below=2 fps_20_below=1 level=10 meta_level=1"
       " coin_balance=100 star_balance=3 life_balance=5 meta_task_max=<1_1>"},
      {Of(Events::VeskFetchResult{"success", 30}), "vesk_fetched result=<success> timeout_duration=30"},
      {Of(Events::DownloadStatus{true, "Char2", "splash", 0}), "download_start download_name=<Char2> trigger=<splash>"},
      {Of(Events::DownloadStatus{false, "Char2", "splash", 80}),
       "download_end download_name=<Char2> trigger=<splash> total_time=<80>"},
      {Of(Events::SessionStartFunnel{SessionStartFunnelStep::init_iap, 40, SessionStartFunnelStatus::finish}),
       "session_start_funnel step_name=<init_iap> step_rank=2 step_duration=<40> status=<finish>"},
      {Of(Events::ABTestEvent{"price", "B", false, "A", 1}),
       "ab_test name=<price> group=<B> is_tester=<False> level=10 country=<FI> variant_id=1"},
      {Of(Events::FeatureValueEnter{"price", true, "force"}),
       "feature_value_enter tracker_name=<price> value_source=<force> is_tester=<True> level=10 country=<FI>"},
      {Of(Events::PreDefinedAttributes{extra}), "pre_defined_attributes level=10 install_version=<1.0.0>"},
  };
  // Comparing after all records are raised lets one run show every row that differs.
  for (const auto& [heard, expected] : table) EXPECT_EQ(heard, expected);
  // These five go into the critical lane. Each is there once; for the purchase this also shows
  // that the record with the short list was not stored.
  for (const char* name : {"purchase", "interstitial_shown", "rewarded_shown", "banner_shown", "ab_test"}) {
    EXPECT_EQ(Collected(name, "PendingCriticalBatches"), 1) << name;
  }
  // The summary has told the one rewarded ad of the table and set the counter back.
  EXPECT_EQ(Hub->AnalyticsEntity->LastSessionRewarded, 0);
}

TEST_F(ReportingTest, AnEventBringsThePlayersPropertiesUpToDate) {
  Start();
  // Properties are kept as calls of their own beside the events. The text starts at a given call,
  // so that what a later event adds can be seen alone.
  auto properties = [&](std::size_t from) {
    std::string text;
    for (const JsonValue& one : CallsOf(AnalyticsService(), "property", from))
      text += JoinText(one["name"].Text(), "=", one["value"].Text(), " ");
    std::erase(text, '"');
    return text;
  };
  Raise(Events::RateUsPopupShown{});
  // The first event sends the full set, although the event itself has no parameters. The order is
  // part of what is checked.
  EXPECT_EQ(
      properties(0),
      "mv_is_tester=0 coin_balance=100 cosmetic_balance=0 star_balance=3 booster_balances={b1:7,b2:0,b3:0,b4:-1,b5:4} "
      "level=10 settings={Sound:On,Music:On,Haptic:On} meta_level=1 meta_task_max=1_1 tile_set=0 "
      "leaderboard_params=ATR_0_WR_0_ATC_0_WC_0 LDS=v7 ");
  const std::size_t before = AnalyticsService().Calls().size();
  // Only the coins change, so the next event must send this one property and leave the others
  // alone.
  Controller->MainCurrencyEntity->Coins = 70;
  Raise(Events::RateUsPopupShown{});
  EXPECT_EQ(properties(before), "coin_balance=70 ");
}

TEST_F(ReportingTest, TheSeasonIsToldByItsPhases) {
  ActiveSeason& season = *Controller->ActiveSeason;
  // The points of a phase count for that phase alone, so the whole season takes 2 + 5 = 7.
  season.ActiveSeasonJsonData = std::make_shared<SeasonPassJsonData>(
      FromJson<SeasonPassJsonData>(R"({"Phases": [{"PhaseID": 1, "TotalPoint": 2}, {"PhaseID": 2, "TotalPoint": 5}]})")
          .value());
  season.SeasonPassItemEntity = std::make_shared<SeasonPassItemEntity>();
  season.SeasonPassItemEntity->ID = 7;
  season.SeasonPassItemEntity->Point = 2;
  season.SeasonPassItemEntity->WaitingPoint = 1;
  // Waiting points count as well: 2 + 1 = 3 points fill the first phase with 2 and leave 1 in the
  // second, which needs 5, so 4 are left.
  EXPECT_EQ(GetSeasonProgressParamString(), R"({"id":"7","step":"2","progress":"1","prog_left":"4"})");
  // With the waiting point this makes 7, exactly the sum of both phases. Reaching the sum is
  // enough to complete the season.
  season.SeasonPassItemEntity->Point = 6;
  EXPECT_EQ(GetSeasonProgressParamString(), R"({"id":"7","step":"completed","progress":"0","prog_left":"0"})");
}

// The way of events.

class PlatformStartTest : public ReportingTest, public testing::WithParamInterface<bool> {};
// Runs the test twice, once with a platform that can't start and once with one that can.
INSTANTIATE_TEST_SUITE_P(Available, PlatformStartTest, testing::Bool());

TEST_P(PlatformStartTest, TheCollectorGetsEveryEventOnceAndThePlatformOnlyIfItStarts) {
  // Both settings must be made before Start, which begins the check for the platform. The check
  // takes half a second, longer than the play inside Start.
  AnalyticsService().IsAvailable = GetParam();
  AnalyticsService().CheckSeconds = 0.5;
  // Raised before the services start, and still expected in both places later.
  Raise(Events::RewardedNotReady{"before"});
  Start();
  Raise(Events::RateUsPopupShown{});
  Raise(Events::StreakClaim{});  // isn't kept for later
  // The check is still running, so the platform has heard nothing yet, whatever the parameter
  // says.
  EXPECT_EQ(EventsOf(AnalyticsService()), Lines());
  // With the play in Start this passes the half second. The events that were held back go out now,
  // and the next one follows them.
  Play(0.5);
  Raise(Events::LeaderboardSignup{});

  const Lines all = {"rewarded_not_ready", "rate_us_shown", "leaderboard_signup"};
  // The comparison covers the order too: the early events come first, and the claim raised during
  // the check is missing.
  EXPECT_EQ(EventsOf(AnalyticsService()), GetParam() ? all : Lines());
  // The collector doesn't depend on the platform and has the three events in both runs. The count
  // of one shows that an event which had to wait isn't stored a second time when the platform
  // starts.
  for (const std::string& name : all) EXPECT_EQ(Collected(name), 1) << name;
}

TEST_F(ReportingTest, EventsWaitForTheLevelInOneQueueButNotForALevelThatNeverComes) {
  Start();
  // Takes away the level that the fixture has put in, so that events have to wait.
  Controller->SaveManager->LoadedData.LevelCreateData = nullptr;
  const std::size_t tasks = Tasks::Waiting();
  for (int i = 0; i < 3; ++i) Raise(Events::RateUsPopupShown{});
  // Three waiting events add one task and not three: they share a single queue.
  EXPECT_EQ(Tasks::Waiting(), tasks + 1);
  Play(0.1);
  EXPECT_EQ(Collected("rate_us_shown"), 0);

  // The record says that loading is over, even though it brings no level. That has to release the
  // queue, or the events would wait for good.
  Raise(MetaEvents::LevelBundleLoaded{});  // without a bundle
  Frame();
  EXPECT_EQ(Collected("rate_us_shown"), 3);
}

TEST_F(ReportingTest, AnOldInstallReportsItsLostExperimentOnce) {
  Start();
  // The two lists belong together by position: the experiment is second among the names, so its
  // value is the second one below. The other pair must be ignored.
  VeskAttribute::SetAttribute(VeskAttribute::TEST_ENTERED_NAMES,
                              JsonValue::List({"other", "ql_balloon_and_ladder_active"}));
  VeskAttribute::SetAttribute(VeskAttribute::TEST_ENTERED_VALUES, JsonValue::List({"other_1", "ql_balloon_2"}));
  Hub->AnalyticsEntity->FirstAppOpenVersion = "1.3.7";
  // Version 1.3.7 is too new and reports nothing. This try must not use up the single report,
  // which is still due for 1.3.6 below.
  EXPECT_EQ(Of(CommonEvents::EntitiesLoaded{}), "");
  Hub->AnalyticsEntity->FirstAppOpenVersion = "1.3.6";
  // The variant is the number at the end of the stored value: ql_balloon_2 gives variant 2, which
  // is group C.
  EXPECT_EQ(
      Of(CommonEvents::EntitiesLoaded{}),
      "ab_test_fix name=<ql_balloon_and_ladder_active> group=<C> is_tester=<False> level=10 country=<FI> variant_id=2");
  Raise(CommonEvents::EntitiesLoaded{});
  // The record has now been raised three times, and the event is stored once.
  EXPECT_EQ(Collected("ab_test_fix", "PendingCriticalBatches"), 1);
}

TEST_F(ReportingTest, ThePermissionIsRememberedAndLeadsToTheTokenWhichNobodyWritesDown) {
  // Set before Start, so that the search of the log at the end covers a developer build as well.
  Game.Platform().IsDeveloperBuild = true;
  Start();
  Play(12);
  // The fallback of -1 tells a permission that was never stored from one that was stored as 0.
  EXPECT_EQ(Game.Preferences().GetInt(NotificationPermissionHandler::NotificationPermissionPrefs, -1), 1);
  EXPECT_EQ(Hub->AnalyticsEntity->IdentifierEntity.AndroidFCMToken, "this-desktop");
  EXPECT_EQ(NotificationService().CountOf("channel"), 2);
  // The token goes on to the attribution service exactly once, but must not show up in the log.
  EXPECT_EQ(AttributionService().CountOf("uninstall_token"), 1);
  EXPECT_EQ(Log.Text().find("this-desktop"), std::string::npos);

  // The stored permission is reported when the entities are loaded, and a second load adds
  // nothing.
  EXPECT_EQ(Of(CommonEvents::EntitiesLoaded{}), "notification_opt_in opt_in_status=1 level=10 meta_level=1");
  Raise(CommonEvents::EntitiesLoaded{});
  EXPECT_EQ(Collected("notification_opt_in"), 1);
}

TEST_F(ReportingTest, TheFrameRateIsReportedEveryTwoMinutesOfPlay) {
  Start();
  // 100 frames of 0.04 s are 4 s at 25 frames a second, the slow part of the report.
  for (int frame = 0; frame < 100; ++frame) Frame(0.04);
  // Time nearly stands still during an ad, and its frames must not count. If they did, the two
  // minutes would be over before the first check below.
  Time::SetScale(1e-7f);  // an ad
  for (int frame = 0; frame < 100; ++frame) Frame();
  Time::SetScale(1);
  // 0.1 s from Start, 4 s of slow frames and these 115 s make 119.1 s, just under two minutes. The
  // 1.5 s after the check go beyond them.
  Play(115);
  EXPECT_FALSE(Hub->AnalyticsEntity->FpsEntity);
  Play(1.5);
  const FpsEntity& report = *Hub->AnalyticsEntity->FpsEntity;
  // About 100 slow frames and 116 s at 50 a second make 5900 frames in 120 s, or 49.2 a second.
  // The mean goes by frames over time, so the short slow part hardly lowers it.
  EXPECT_NEAR(report.FpsMean, 49, 0.5);
  EXPECT_NEAR(report.FpsMin, 25, 0.1);
  EXPECT_NEAR(report.FpsMax, 50, 0.1);
  EXPECT_NEAR(report.FpsBelow30, 14, 1);
  EXPECT_EQ(report.FpsBelow20, 0);
}

TEST_F(ReportingTest, ASteadyFrameRateIsToldAsItIs) {
  Start();
  for (const int rate : {20, 30, 40, 60, 144}) {
    SCOPED_TRACE(rate);
    // No two frames of a real window take the same time.
    auto play = [&](int frame) { Frame((frame % 2 ? 1.02 : 0.98) / rate); };
    // One second at the new rate comes before the reset, so that nothing of the previous rate is
    // left in the measurement.
    for (int frame = 0; frame < rate; ++frame) play(frame);
    Hub->PerformanceController->ResetFps();
    // The old report has to go, since the loop below takes any report as the new one. That loop
    // has no other end: without a report it would run for ever.
    Hub->AnalyticsEntity->FpsEntity = nullptr;
    for (int frame = 0; !Hub->AnalyticsEntity->FpsEntity; ++frame) play(frame);
    const FpsEntity& report = *Hub->AnalyticsEntity->FpsEntity;
    EXPECT_NEAR(report.FpsMean, rate, 0.01 * rate);
    EXPECT_NEAR(report.FpsMin, rate, 0.01 * rate);
    EXPECT_NEAR(report.FpsMax, rate, 0.01 * rate);
    EXPECT_EQ(report.FpsBelow20, 0);
    // At 30 every second frame lasts 1.02/30 s, which alone is 29.4 a second. The count must still
    // be zero, so a single frame may not decide it; the same holds at 20 and at 40.
    EXPECT_EQ(report.FpsBelow30 > 0, rate < 30);
    EXPECT_EQ(report.FpsBelow40 > 0, rate < 40);
  }
}

TEST_F(ReportingTest, TheHubIsOneAndKeepsToSixtyFramesUnlessTheDisplayLiesBetween) {
  // Keeps a reference to the object and not to the controller, to see that the whole object is
  // gone after a frame and the first hub stays the instance.
  const Ref<Object> second = Object::Make("Second").Add<SDKController>().Owner();
  Frame();
  EXPECT_FALSE(second);
  EXPECT_EQ(SDKController::Instance(), Hub.Get());
  // A display above 60 and below 120 sets the target itself, as 90 and 119 show. From 120 on the
  // target falls back to 60, and a slower display of 50 gets 60 too.
  for (auto [display, target] : {std::pair(50, 60), {60, 60}, {90, 90}, {119, 119}, {120, 60}, {144, 60}}) {
    *SDKController::DisplayRefreshRate = display;
    SDKController::SetTargetFrameRate();
    EXPECT_EQ(*SDKController::TargetFrameRate, target) << display;
  }
}

// Attribution.

TEST_F(ReportingTest, EachDayOfComingBackIsToldOnce) {
  // The rows build on each other, because what was told is remembered from one to the next. Only
  // whole days count, so 7.9 is day 7, and 1.5 is day 1 again and silent. Days without a step of
  // their own, such as 8 or 29, tell nothing, and skipped days are not made up for.
  const std::pair<double, Lines> days[] = {{0.9, {}},
                                           {1, {"retention_day_1"}},
                                           {1.5, {}},
                                           {2, {"retention_day_2", "returning_day_2"}},
                                           {4, {"retention_day_4"}},
                                           {7.9, {"retention_day_7"}},
                                           {8, {}},
                                           {14.2, {"retention_day_14"}},
                                           {29, {}},
                                           {30, {"retention_day_30"}},
                                           {31, {}}};
  for (const auto& [day, expected] : days) {
    Clock->SetUtc(Hub->AnalyticsEntity->FirstSessionStart + std::int64_t(day * 86'400'000));
    const std::size_t before = AttributionService().Calls().size();
    // Initializing again stands for another start of the app on that day. The events are sent from
    // within this call, so no frame is needed.
    Hub->AppsflyerController->Initialize(Hub->AnalyticsEntity);
    EXPECT_EQ(EventsOf(AttributionService(), before), expected) << day;
  }
}

TEST_F(ReportingTest, WhatAdsPayClimbsItsLadders) {
  Start();
  auto told = [&](const auto& record) {
    const std::size_t before = AttributionService().Calls().size();
    Raise(record);
    return EventsOf(AttributionService(), before);
  };
  // The value of an ad is taken per thousand: 0.05 is 50 and below the first step, 0.08 is 80 and
  // reaches 75. The flag marks a rewarded ad, which has its own steps: 300 reaches 250 there.
  EXPECT_EQ(told(MetaEvents::FirstAdSeen{false, 0.05}), Lines());
  EXPECT_EQ(told(MetaEvents::FirstAdSeen{false, 0.08}), Lines{"interstitial_firstcpm_75"});
  EXPECT_EQ(told(MetaEvents::FirstAdSeen{true, 0.3}), Lines{"rewarded_firstcpm_250"});

  AnalyticsEntity& record = *Hub->AnalyticsEntity;
  record.SessionInterstitialImpression = 20;
  // For the first ad only the highest step is told: 350 gives 300 and not the lower ones too. The
  // sum of revenue works differently: 0.35 passes 10, 20 and 30 cents at once, and each is told.
  EXPECT_EQ(told(SDKEvents::InterstitialShown{"net", 0.35, 0.35}),
            (Lines{"interstitial_firstcpm_300", "ad_rev_10", "ad_rev_20", "ad_rev_30", "interstitial_shown_20"}));
  record.SessionInterstitialImpression = 21;
  // The sum is now 0.45, so only 40 is new. The steps already told, the first ad's value and the
  // count of 20 are not repeated.
  EXPECT_EQ(told(SDKEvents::InterstitialShown{"", 0.1, 0.45}), Lines{"ad_rev_40"});
  EXPECT_DOUBLE_EQ(record.InterstitialRevenueUsd, 0.45);
  EXPECT_EQ(AttributionService().CountOf("ad_revenue"), 1);
  EXPECT_EQ(Hub->InterstitialCount, 2);
}

TEST_F(ReportingTest, BecomingATesterSwitchesTheDebugMode) {
  Configure<VeskModelTesters>(Features::KeyTesters, R"({"Testers": [{"TesterID": "me"}]})");
  VeskClient::ArrangeTesterStatus("somebody");
  // Only this id is in the list of testers. The first call changes nothing and must not reach the
  // attribution service, so a single switch to on remains.
  VeskClient::ArrangeTesterStatus("me");
  EXPECT_EQ(CallsOf(AttributionService(), "debug"), std::vector{JsonValue::Object({{"on", true}})});
}

TEST_F(ReportingTest, APurchaseIsFoundHoweverTheStoreDescribesIt) {
  // Both purchases are of the same product, so the product alone can't tell them apart. The second
  // has level 0, and its parameters come without af_level.
  PurchaseTriggerStore::Put("order1", "coins", "shop", 5);
  PurchaseTriggerStore::Put("order2", "coins", "leo_1", 0);
  const char *first = R"({"trigger":"shop","af_level":5})", *second = R"({"trigger":"leo_1"})",
             *unknown = R"({"trigger":"pc_unresolved"})";
  // A known order id decides, even if the product is given too. With only the product the purchase
  // stored last wins, here order2. The id is also found in JSON packed into a text, as a plain
  // text, or one object further down, but not two. If nothing fits, the purchase is still
  // reported, with pc_unresolved as its trigger.
  const std::pair<const char*, const char*> cases[] = {{R"([{"sku": "coins", "orderId": "order1"}])", first},
                                                       {R"([{"orderId": "secret-token", "skus": ["coins"]}])", second},
                                                       {R"(["{\"transaction_id\": \"order1\"}"])", first},
                                                       {R"([5, "secret-token", "order1"])", first},
                                                       {R"([{"purchase": {"orderId": "order1"}}])", first},
                                                       {R"([{"a": {"b": {"orderId": "order1"}}}])", unknown},
                                                       {"[]", unknown}};
  for (const auto& [set, expected] : cases) {
    // Looking up does not use up an entry: order1 is found in several rows and once more through
    // the service below.
    EXPECT_EQ(ToJson(ResolveConnectorPurchaseParams({}, FromJson<JsonValue>(set).value(), "sk2")), expected) << set;
  }
  EXPECT_EQ(Log.Text().find("secret-token"), std::string::npos);

  Start();
  // The same purchase again, now by the whole way from the service's observer to the values it
  // gets back.
  AttributionService().ObservePurchase("order1", "coins");
  Frame();
  EXPECT_EQ(ToJson(CallsOf(AttributionService(), "purchase").at(0)["values"]), first);
}

TEST_F(ReportingTest, PurchasesAreForgottenWhenOldOrTooMany) {
  PurchaseTriggerStore::Put("old", "", "shop", 1);
  // Pins the stored form, since entries have to be readable after an update. The time is kept in
  // seconds, while the clock counts in milliseconds.
  EXPECT_EQ(
      Game.Preferences().GetString(PurchaseTriggerStore::PrefsKey),
      JoinText(R"({"items":[{"key":"old","trigger":"shop","level":1,"ts":)", Clock->UtcMilliseconds() / 1000, "}]}"));
  // After 15 days the entry is too old, and it isn't found any more.
  Clock->Advance(15 * 86'400);
  PurchaseTriggerStore::Put("0", "", "shop", 1);
  EXPECT_FALSE(PurchaseTriggerStore::TryResolve("old", ""));
  // Together with "0" these are 201 entries. The oldest one has to make room and "1" stays, so the
  // store holds 200.
  for (int i = 1; i <= 200; ++i) PurchaseTriggerStore::Put(std::to_string(i), "", "shop", 1);
  EXPECT_FALSE(PurchaseTriggerStore::TryResolve("0", ""));
  EXPECT_TRUE(PurchaseTriggerStore::TryResolve("1", ""));
}

// The files.

TEST(JournalTest, KeepsTheLatestLinesWithinItsLimit) {
  TemporaryFolder folder;
  quillon::Run run({.Data = folder.Path()});
  // The limit is in bytes and holds for each of the two files by itself. The journal is declared
  // after the run it uses and is therefore destroyed before it.
  Journal journal(run, "test", 1000);
  for (int i = 0; i < 500; ++i) journal.Write("count", {{"number", i}});
  // The files are read only after the pause, when the lines are expected on the disk.
  run.Pause();

  std::vector<std::int64_t> numbers;
  // The older file comes first, so that the numbers are collected in the order in which they were
  // written.
  for (const char* name : {"outside/test.old.jsonl", "outside/test.jsonl"}) {
    EXPECT_LE(std::filesystem::file_size(folder / name), 1000u);
    std::ifstream file(folder / name);
    for (std::string line; std::getline(file, line);)
      numbers.push_back(FromJson<JsonValue>(line).value()["number"].Integer());
  }
  ASSERT_GT(numbers.size(), 15u);
  // What is left must be the end of the count without a gap, also across the two files. With 20
  // lines, for example, they have to run from 480 to 499.
  for (std::size_t i = 0; i < numbers.size(); ++i) EXPECT_EQ(numbers[i], std::int64_t(500 - numbers.size() + i));
}

TEST(JournalTest, AFullDiskLeavesNoHalfALine) {
  const SmallDisk disk(1);
  if (!disk.IsThere()) GTEST_SKIP() << "a full disk: only an administrator can make a small one";
  quillon::Run run({.Data = disk.Path()});
  Journal journal(run, "test");
  for (int i = 0; i < 300; ++i) {
    // The first line is written while there is room. The disk is then full for all others until 64
    // KiB are freed just before the last one.
    if (i == 1) disk.Fill();
    if (i == 299) disk.Free(1 << 16);
    journal.Write("count", {{"number", i}});
    // Pausing after each line makes the journal meet the full disk again and again, and not just
    // once at the end.
    run.Pause();
    run.Resume();
  }
  std::vector<std::int64_t> numbers;
  std::ifstream file(disk.Path() / "outside/test.jsonl");
  for (std::string line; std::getline(file, line);)
    numbers.push_back(FromJson<JsonValue>(line).value_or(nullptr)["number"].Integer());
  ASSERT_FALSE(numbers.empty());
  // The last line must arrive once there is room again, so the failures before it may not stop the
  // journal.
  EXPECT_EQ(numbers.back(), 299);
  // Numbers may be missing, as lines can be lost while the disk is full, but those that are there
  // must keep their order.
  EXPECT_TRUE(std::ranges::is_sorted(numbers)) << testing::PrintToString(numbers);
}

}  // namespace
}  // namespace quillon
