/*
 * Tests how a started game gets its remote values, from the shipped ones to those a test service
 * sends, and how the rest of the game reads them. A test changes surroundings_ or puts values on
 * features_, calls StartGame where a new run has to find them, then Fetch, and reads the result
 * through Value or the config classes. The requests kept by service_ show which keys were asked
 * for and at which address.
 */
#include "config/CustomAttributes.h"
#include "config/Features.h"
#include "config/UtilsVesk.h"
#include "config/VeskClient.h"
#include "config/VeskInjector.h"
#include "config/models/VeskBalanceConfig.h"
#include "config/models/VeskGeneralEconomyConfig.h"
#include "config/models/VeskLevelConfig.h"
#include "config/models/VeskModels.h"
#include "config/models/VeskUserProfileConfig.h"
#include "config/models/events/VeskDailyChallengeConfig.h"
#include "config/models/events/VeskLeaderboardConfig.h"
#include "config/models/events/VeskSeasonPassConfig.h"
#include "config/models/events/VeskStreakConfig.h"
#include "config/vesk/VeskFixture.h"
#include "data/Game.h"
#include "data/assets/MainAssetHolder.h"
#include "data/records/UserEntity.h"
#include "data/records/services/AnalyticsEntity.h"
#include "engine/core/Log.h"
#include "engine/system/Folders.h"
#include "events/FirebaseEvents.h"
#include "framework/encoding/Base64.h"
#include "outside/MakersServers.h"
#include "program/GameComponents.h"
#include "program/GameController.h"
#include "support/Heard.h"

namespace quillon {
namespace {

/// A player's device that starts the game as the first scene does.
class VeskClientTest : public VeskFixture {
 protected:
  // The assets are a copy in the test's own folder, so a test may delete a shipped file. The two
  // domains differ only in their path, /client and /app, which lets a test tell from a request
  // which one was used. StartGame comes last because the new run has to find these settings.
  VeskClientTest() : VeskFixture(Line::Http) {
    surroundings_.Assets = folder_ / "assets";
    std::filesystem::create_directories(surroundings_.Assets);
    std::filesystem::copy(Folders::Assets() / "remote", surroundings_.Assets / "remote");
    surroundings_.Platform.AdvertisingId = "ad-1";
    surroundings_.Values.Set("vesk_client_key_prod", "prod");
    surroundings_.Values.Set("vesk_domain_proxy", address_ + "/client");
    surroundings_.Values.Set("vesk_domain_raw", address_ + "/app");
    StartGame();
  }

  // May be called again within a test, which gives a new run and a new game_. The controller has
  // its save manager and a player of level 1 before the injector is added. The wait lasts until
  // the client is initialised, so a test may use VeskClient right away.
  void StartGame() {
    Restart();
    RegisterGameComponents();
    Object& object = Object::Make("Game");
    game_ = &object.Add<GameController>();
    game_->SaveManager = object.Add<SaveManager>();
    game_->UserEntity = std::make_shared<UserEntity>(UserEntity{.Level = 1});
    object.Add<VeskInjector>();
    EXPECT_TRUE(StepUntil([] { return *VeskClient::Initialized; }));
  }
  /// What the game does once its own servers have answered.
  void Fetch() {
    VeskClient::GetFeatures([](FeatureMap*) { Features::ActivateFeatures(); });
    EXPECT_TRUE(StepUntil([] { return *VeskClient::GetFeaturesResponded; }));
    Step(5);
  }
  /// The features that the last request asked for.
  JsonValue AskedKeys() const {
    // The last part of the path is Base64 of a JSON list of keys. If it can't be decoded the
    // result is JSON null, which then fails the comparison in the test.
    const std::string path = service_.Asked().back().Path;
    return Parse(FromBase64(path.substr(path.rfind('/') + 1)).value_or("null"));
  }
  void SetBundle(int number, const std::string& text) {
    features_.SetValue(JoinText("ql_level_bundle_", number), JsonValue::Object({{"BundleString", text}}));
  }
  /// Asks for the bundles around a level, and whether it came to that.
  bool GetBundles(std::int32_t level, VeskClient::Bundles which) {
    game_->UserEntity->Level = level;
    bool isDone = false;
    const std::size_t asked = service_.Asked().size();
    VeskClient::GetLevelBundles(which, [&] { isDone = true; });
    // The result of the wait is left aside, since no answer is right when nothing had to be asked.
    // The comparison ties the two together: the callback must come if a request went out, and stay
    // away if none did.
    StepUntil([&] { return isDone; }, 3);
    EXPECT_EQ(isDone, service_.Asked().size() > asked);
    return isDone;
  }

  // Members are built before the constructor's body runs, so this also captures the log of the
  // first start.
  LogCapture log_;
  GameController* game_;
};

template <class T>
std::shared_ptr<T> Value(std::string_view key) {
  return VeskClient::GetFeatureValue<T>(key);
}

TEST_F(VeskClientTest, ShippedValuesHoldUntilTheServiceSendsOthers) {
  EXPECT_FALSE(*VeskClient::GetFeaturesResponded);
  Fetch();
  EXPECT_TRUE(service_.Asked().back().Path.starts_with("/client/api/features/prod/1000/WyJxbF90ZXN0ZXJz"));
  const JsonValue asked = AskedKeys();
  for (const auto& [key, shipped] : Features::StaticFeatures()) {
    const bool isLevels = key.starts_with(Features::GenericKeyLevelBundle);  // those around the player come later
    EXPECT_EQ(std::ranges::count(asked.Items(), JsonValue(key)), isLevels ? 0 : 1) << key;
  }

  const auto economy = Value<VeskGeneralEconomyConfig>(Features::KeyGeneralEconomyConfig);
  EXPECT_GT(economy->StartingCoin, 0);
  // Shared pointers compare by address, so this asks for the same object and not for equal
  // contents.
  EXPECT_EQ(economy, Value<VeskGeneralEconomyConfig>(Features::KeyGeneralEconomyConfig)) << "all readers share it";
  EXPECT_TRUE(VeskBalanceConfig::GetBalanceConfig()->ShopConfig->GetCoinPackage(11));
  EXPECT_TRUE(VeskMetaPaceConfig::GetConfig()->MetaTaskData);
  EXPECT_FALSE(VeskStreakConfig::GetConfig()->Disabled);
  EXPECT_FALSE(UtilsVesk::LeaderboardBotNames().empty());
  EXPECT_EQ(Vesk::GetInstance()->GetFeatureValueInternalStruct<std::int32_t>(Features::AATest0), 0);
  for (std::string_view key : {Features::KeyBubbleConfig, Features::KeyTutorialConfig, Features::KeyStrikeRush}) {
    EXPECT_FALSE(Value<JsonValue>(key)) << key;
  }

  // Three outcomes are expected: the coins replace the shipped amount, the empty tutorial still
  // reads as null, and a profile that only says IsDefault still ends up with FeatureModels.
  features_.SetValue(std::string(Features::KeyGeneralEconomyConfig), Parse(R"({"StartingCoin": 7})"));
  features_.SetValue(std::string(Features::KeyTutorialConfig), Parse("{}"));
  features_.SetValue(std::string(Features::KeyUserProfileConfig), Parse(R"({"IsDefault": true})"));
  StartGame();
  Fetch();
  EXPECT_EQ(Value<VeskGeneralEconomyConfig>(Features::KeyGeneralEconomyConfig)->StartingCoin, 7);
  EXPECT_FALSE(Value<JsonValue>(Features::KeyTutorialConfig));
  EXPECT_FALSE(VeskUserProfileConfig::GetUserProfileConfig()->FeatureModels.empty());

  Vesk::Destroy();
  EXPECT_FALSE(Value<VeskGeneralEconomyConfig>(Features::KeyGeneralEconomyConfig));
  EXPECT_EQ(UtilsVesk::LeaderboardEligibilityLevel(), 0);
  EXPECT_EQ(VeskLevelConfig::GetGroup(), "A");
  EXPECT_FALSE(VeskClient::IsTester());
}

TEST_F(VeskClientTest, TheBuiltInServiceSwitchesOnWhatShippedValuesCannot) {
  surroundings_.Assets = Folders::Assets();
  MakersServers servers(surroundings_);
  // Names under .invalid never resolve, so an answer can only come from the built-in servers.
  surroundings_.Values.Set("vesk_domain_proxy", "https://quillon.invalid/client");
  StartGame();
  // Connect is given the web of the current run, so it has to follow StartGame and come before
  // Fetch.
  servers.Connect(run_->Web());
  Fetch();
  EXPECT_FALSE(Value<FireworkRainVeskConfig>(Features::KeyFireworkRain)->Disabled);
  EXPECT_TRUE(VeskSeasonPassConfig::GetSeasonConfig()->SeasonPassItem.Enabled);
  EXPECT_FALSE(VeskUserProfileConfig::GetUserProfileConfig()->FeatureModels.empty());
  // A player whose balance test is marked as default gets no season, although the service has one
  // enabled.
  game_->UserEntity->BalanceTestEntity = {.IsDefault = 1};
  EXPECT_FALSE(VeskSeasonPassConfig::GetSeasonConfig());
}

TEST_F(VeskClientTest, TheStartGoesOnWhateverIsWrongWithTheValues) {
  // Three faults at once: a shipped file is missing, the level config has nothing but a group, and
  // a shop rule gives $and a number instead of a list. None may spoil the rest: the bundle size is
  // still 50 and the shop still has package 11.
  std::filesystem::remove(surroundings_.Assets / "remote/default_daily_challenge_config.json");
  features_.SetValue(std::string(Features::KeyLevelConfig), Parse(R"({"Group": "B"})"));
  features_.SetFeature(std::string(Features::KeyShopConfig), Parse(R"({"rules": [{"condition": {"$and": 5}}]})"));
  Fetch();
  EXPECT_EQ(SaveManager::LevelBundleSize(), 50);
  EXPECT_EQ(VeskLevelConfig::GetGroup(), "B");
  EXPECT_TRUE(VeskBalanceConfig::GetBalanceConfig()->ShopConfig->GetCoinPackage(11));
  EXPECT_NE(log_.Text().find("default_daily_challenge_config"), std::string::npos);

  StartGame();
  // This callback throws and activates nothing. The client must still report its response, the
  // controller must hear of it, and the starting coins must still be readable.
  VeskClient::GetFeatures([](FeatureMap*) { throw std::runtime_error("the player's record is broken"); });
  EXPECT_TRUE(StepUntil([] { return *VeskClient::GetFeaturesResponded; }));
  EXPECT_TRUE(game_->InitRequestResponded);
  EXPECT_GT(Value<VeskGeneralEconomyConfig>(Features::KeyGeneralEconomyConfig)->StartingCoin, 0);
}

TEST_F(VeskClientTest, TheOtherGameHasAShopOfItsOwn) {
  // Fetches on each call, so the second reading is made under the new package name.
  auto noAds = [&] {
    Fetch();
    return VeskBalanceConfig::GetBalanceConfig()->ShopConfig->GetBasePackage(1)->GetPlatformBasedPackageID();
  };
  EXPECT_EQ(noAds(), "remove_ads");
  *MainAssetHolder::Current = std::make_shared<MainAssetHolder>(MainAssetHolder{.PackageName = "com.brastow.game"});
  EXPECT_EQ(noAds(), "com.brastow.game.no_ads");
}

TEST_F(VeskClientTest, TestersChooseWhoseLevelsTheyPlay) {
  struct Case {
    const char *Chosen, *Group;
  };
  // Of these choices only the single letter C is taken. Two letters, a space, a slash and an empty
  // text each lead back to group A.
  for (const Case& example : {Case{"C", "C"}, {"CD", "A"}, {" ", "A"}, {"/", "A"}, {"", "A"}}) {
    UtilsData::SaveString(VeskModels::LevelABGroupDebug, example.Chosen);
    EXPECT_EQ(VeskLevelConfig::GetGroup(), example.Group) << example.Chosen;
  }
}

TEST_F(VeskClientTest, LevelsComeInBundlesAroundThePlayer) {
  for (int number : {1, 3, 4, 13, 32}) SetBundle(number, JoinText("levels of ", number));
  Fetch();
  auto attached = [] {
    std::vector<std::int32_t> numbers;
    for (const VeskLevelBundleModel& bundle : VeskLevelConfig::GetLevelConfig()->LevelBundles) {
      EXPECT_EQ(bundle.BundleString, JoinText("levels of ", bundle.BundleIndex));
      numbers.push_back(bundle.BundleIndex);
    }
    return numbers;
  };
  using Numbers = std::vector<std::int32_t>;
  EXPECT_EQ(attached(), Numbers()) << "levels are asked for by themselves";

  // A request for bundles covers just a few keys, so it must not move the time of the last update.
  const std::string timestamp = run_->Preferences().GetString("vesksdk_last_updated_timestamp");
  // A bundle has 50 levels, counted from level 1, so level 120 lies in bundle 3 (101 to 150). The
  // one after it is fetched along with it.
  EXPECT_TRUE(GetBundles(120, VeskClient::Bundles::AtStart));
  EXPECT_EQ(AskedKeys(), Parse(R"(["ql_level_bundle_3", "ql_level_bundle_4"])"));
  EXPECT_EQ(attached(), (Numbers{3, 4}));
  EXPECT_EQ(run_->Preferences().GetString("vesksdk_last_updated_timestamp"), timestamp);
  // Level 130 lies in bundle 3 too, and both 3 and 4 are already attached.
  EXPECT_FALSE(GetBundles(130, VeskClient::Bundles::IfMissing));

  // Behind the last level, those from 600 on come again.
  EXPECT_TRUE(GetBundles(1600, VeskClient::Bundles::IfMissing));
  // Level 1600 is the last of bundle 32 (1551 to 1600). Bundle 13, which begins with level 601,
  // follows it in place of a 33.
  EXPECT_EQ(AskedKeys(), Parse(R"(["ql_level_bundle_32", "ql_level_bundle_13"])"));
  EXPECT_EQ(attached(), (Numbers{3, 4, 32, 13}));
  // This is the bundle asked for last, not the one with the highest number.
  EXPECT_EQ(game_->UserEntity->LastDownloadedLevelBundle, 13);
}

TEST_F(VeskClientTest, TheDailyChallengeGetsABundleForEachFiftyLevels) {
  for (int i = 0; i < 4; i++) {
    features_.SetValue(JoinText("ql_daily_challenge_bundle_", i), JsonValue::Object({{"BundleString", "levels"}}));
  }
  struct Case {
    int Levels, Size;
    std::size_t Bundles;
  };
  // The counts are levels divided by size, rounded up, plus one: 120 by 50 gives 3 + 1 = 4, and 0
  // gives 1. For 500 that would be 11, but the service has only the four set above. A size of 0
  // can't be divided by and leaves one bundle.
  for (const Case& example : {Case{0, 50, 1}, {50, 50, 2}, {120, 50, 4}, {500, 50, 4}, {120, 0, 1}}) {
    features_.SetValue(std::string(Features::KeyDailyChallengeConfig),
                       JsonValue::Object({{"CurrentDailyChallengeMaxLevel", example.Levels},
                                          {"DailyChallengeBundleSize", example.Size}}));
    StartGame();
    Fetch();
    const auto daily = Value<VeskDailyChallengeConfig>(Features::KeyDailyChallengeConfig);
    EXPECT_EQ(daily->DailyChallengeBundles.size(), example.Bundles) << example.Levels << " by " << example.Size;
  }
}

TEST_F(VeskClientTest, TestersAreKnownByTheirAdvertisingId) {
  features_.SetValue(std::string(Features::KeyTesters), Parse(R"({"Testers": [{"Name": "Ada", "TesterID": "ad-7"}]})"));
  Fetch();
  // Upper and lower case count, so AD-7 isn't the listed ad-7. The answer follows a new ID without
  // another fetch, and so does the attribute.
  VeskClient::SetIDFA("AD-7");
  EXPECT_FALSE(VeskClient::IsTester());
  VeskClient::SetIDFA("ad-7");
  EXPECT_TRUE(VeskClient::IsTester());
  EXPECT_EQ(*VeskAttribute::GetAttribute(CustomAttributes::IsTester), JsonValue(true));
}

TEST_F(VeskClientTest, TheDayOfTheInstallIsNotedOnce) {
  const std::int64_t first = VeskClient::GetAnalyticsEntity()->FirstSessionStart;
  Leave(1000);
  EXPECT_EQ(VeskClient::GetInstallDateOfBoardEntity(), first);
  VeskClient::FillDeviceRelatedData(game_->UserEntity.get());
  EXPECT_EQ(game_->UserEntity->InstallDate, first);

  // The two records now differ on purpose. Filling the player's record again must not overwrite
  // the date it already has, and that date wins.
  VeskClient::GetAnalyticsEntity()->FirstSessionStart += 500;
  VeskClient::FillDeviceRelatedData(game_->UserEntity.get());
  EXPECT_EQ(VeskClient::GetInstallDateOfBoardEntity(), first) << "the player's own record holds";
}

TEST_F(VeskClientTest, AnalyticsHearsWhereValuesComeFrom) {
  Heard<FirebaseEvents::VeskFetchResult> results;
  Heard<FirebaseEvents::FeatureValueEnter> values;
  Heard<FirebaseEvents::ABTestEvent> tests;
  // One value is forced by a rule and reported under its description, the other comes from an
  // experiment and is reported under its key. Values from neither source must not be reported, so
  // the list has exactly two entries.
  features_.SetFeature(std::string(Features::KeyLevelGiftConfig),
                       Parse(R"({"rules": [{"force": {"GiftList": []}, "description": "no_gifts"}]})"));
  features_.SetFeature(std::string(Features::AATest0),
                       Parse(R"({"rules": [{"variations": [1, 2], "key": "aa", "HashAttribute": "user_id"}]})"));
  Fetch();
  ASSERT_EQ(results.Events.size(), 1u);
  EXPECT_EQ(results.Events[0].Result, "success");
  ASSERT_EQ(tests.Events.size(), 1u);
  // Either variant is right as long as the letter fits it: 0 goes with A and 1 with B.
  EXPECT_EQ(tests.Events[0].TestGroup, tests.Events[0].TestVariant == 0 ? "A" : "B");
  std::vector<std::string> sources;
  for (const auto& value : values.Events) sources.push_back(value.TrackerName + " " + value.Source);
  EXPECT_EQ(sources, (std::vector<std::string>{"aa experiment", "no_gifts force"}));
}

TEST_F(VeskClientTest, ALinkChoosesTheServiceForGood) {
  struct Case {
    const char *Link, *Path;
  };
  constexpr const char *usual = "/client/api/features/prod/", *developer = "/app/api/features/dev/";
  // The order matters, since a choice outlives the run. A link without a query, without an equals
  // sign, with one too many or with env given twice changes nothing. After env=dev even a start
  // without a link stays with the developer service, and env=prod then changes the environment but
  // still uses the raw domain.
  for (const Case& example : {Case{"quillon://play", usual},
                              {"quillon://play?env", usual},
                              {"quillon://play?env=dev=1", usual},
                              {"quillon://play?env=dev&env=qa", usual},
                              {"quillon://play?env=dev", developer},
                              {"", developer},
                              {"quillon://play?x=1&env=prod", "/app/api/features/prod/"}}) {
    surroundings_.Platform.LaunchLink = example.Link;
    StartGame();
    const std::size_t before = service_.Asked().size();
    VeskClient::GetFeatures(nullptr);
    EXPECT_TRUE(StepUntil([&] { return service_.Asked().size() > before; }));
    EXPECT_TRUE(service_.Asked().back().Path.starts_with(example.Path))
        << example.Link << " led to " << service_.Asked().back().Path;
  }
}

}  // namespace
}  // namespace quillon
