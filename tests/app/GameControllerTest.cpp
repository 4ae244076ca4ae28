/*
 * Drives the game's controller through its start, its ticks, pauses and timed boosters, with
 * servers that answer as each test wishes. The fixture puts the injector, the save manager and the
 * scripted servers in place before Initialize is called. Start then plays through the
 * initialization and announces home, after which ticks are expected. Tests move the clock by hand
 * and look at the events heard and at the requests the servers have noted.
 */
#include "app/CombinedSceneController.h"
#include "app/MasterApiController.h"
#include "config/VeskClient.h"
#include "config/VeskInjector.h"
#include "config/models/VeskLevelConfig.h"
#include "data/Game.h"
#include "data/records/CurrencyEntity.h"
#include "data/records/TimedBoosterEntity.h"
#include "data/records/UserEntity.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/system/Preferences.h"
#include "framework/utils/UtilsDate.h"
#include "outside/LocalService.h"
#include "program/GameController.h"
#include "services/SDKController.h"
#include "support/GameTest.h"
#include "support/Heard.h"

namespace quillon {
namespace {

/// Servers that say what a test wants, after a while.
class ScriptedServers : public MasterApiController {
 public:
  // Left empty, it reaches the callback as no answer, which is how a test plays a server that
  // can't be reached.
  std::optional<ApiModels::DataSaveResponse> Player;
  std::optional<MorvelRemoteConfig> Tests;
  std::vector<ApiModels::DataSaveRequest> Asked;

  void SendDataSaveRequest(const ApiModels::DataSaveRequest& request, DataSaveCallback callback) override {
    Asked.push_back(request);
    // The request is noted at once, but the answer is copied now and given a second later. A
    // change to Player in between affects later requests only.
    Answer([callback, answer = Player] { callback(answer); });
  }
  void SendRemoteConfigRequest(RemoteConfigCallback callback) override {
    Answer([callback, answer = Tests] { callback(answer); });
  }

 private:
  // Takes the function by value: the coroutine keeps its own copy over the wait, whereas a
  // reference would outlive the caller's temporary.
  static Task<> Answer(std::function<void()> answer) {
    co_await Seconds(1);
    answer();
  }
};

class GameControllerTest : public GameTest {
 protected:
  GameControllerTest() {
    Object::Make("Vesk").Add<VeskInjector>();
    Object& object = Object::Make("GameController");
    Controller = &object.Add<GameController>();
    Controller->SaveManager = object.Add<SaveManager>();
    Servers = &object.Add<ScriptedServers>();
    Controller->MasterApiController = Servers;
    Controller->GameData = std::make_shared<GameData>();
  }

  /// To a game that is ready, with home shown for the first time.
  void Start() {
    Task<> start = Controller->Initialize();
    // Long enough for the scripted answers, which take a second each. The assertion after it stops
    // a start that hangs.
    Play(10);
    ASSERT_TRUE(start.IsDone());
    EventBus<MetaEvents::MetaDataInitialized>::Raise({});
  }
  /// One fixed step.
  void Step() { Frame(Time::FixedDelta); }

  LogCapture Log;
  GameController* Controller;
  ScriptedServers* Servers;
  Heard<CommonEvents::EntitiesLoaded> Loaded;
  Heard<CommonEvents::UpdateTickSecond> Seconds;
  Heard<CommonEvents::UpdateTickMinute> Minutes;
};

TEST_F(GameControllerTest, TicksOnceHomeIsThere) {
  Step();
  EXPECT_TRUE(Loaded.Events.empty() && Seconds.Events.empty()) << "the game has not started";
  Start();
  Step();
  EXPECT_EQ(Loaded.Events.size(), 1u);
  // The first step announces the loaded records alone; the ticks begin with the second, where the
  // second and the minute both fire.
  EXPECT_TRUE(Seconds.Events.empty() && Minutes.Events.empty());
  Step();
  EXPECT_EQ(Seconds.Events.size(), 1u);
  EXPECT_EQ(Minutes.Events.size(), 1u);
  Play(2);
  // One tick before and two in these 2 seconds make three, while the minute isn't over yet.
  EXPECT_EQ(Seconds.Events.size(), 3u);
  EXPECT_EQ(Minutes.Events.size(), 1u);

  // An hour passes without a frame. The ticks missed are not made up for, so the count goes from 3
  // to 4 and not up by 3600.
  Clock->Advance(3600);
  GameController::SetCurrentTime();
  Step();
  Step();
  EXPECT_EQ(Seconds.Events.size(), 4u) << "a jump of the clock is one tick";

  EventBus<MetaEvents::MetaDataInitialized>::Raise({});
  Step();
  EXPECT_EQ(Loaded.Events.size(), 2u) << "home is entered again";
}

TEST_F(GameControllerTest, TestersMoveTheClockButNotItsTicks) {
  GameController::SetCurrentTime();
  const double now = Game::CurrentTime();
  *UtilsDate::LocalDateOffsetSeconds = -3600;
  // The offset is in seconds and the game's time in milliseconds, so -3600 takes off 3,600,000.
  // After one more second the difference is 3,599,000: the clock keeps running from where it was
  // moved.
  EXPECT_EQ(Game::CurrentTime(), now - 3'600'000);
  Play(1);
  EXPECT_NEAR(Game::CurrentTime(), now - 3'599'000, 1);
}

TEST_F(GameControllerTest, HearsOfOnePauseOnce) {
  Start();
  Object::Make("Services").Add<SDKController>();
  // Forgets the requests of the start, so the one counted below belongs to the pause.
  Servers->Asked.clear();
  Heard<SDKEvents::ShowInterstitial> ads;
  Controller->OnPause(true);
  Clock->Advance(30);
  Controller->OnPause(false);
  // The second report of the same return must change nothing: one ad, one request, and a timer
  // that still holds the 30 seconds away.
  Controller->OnPause(false);
  ASSERT_EQ(ads.Events.size(), 1u);
  EXPECT_EQ(ads.Events[0].TriggerType, InterstitialTriggerType::ApplicationUnpause);
  EXPECT_NEAR(SDKController::Instance()->InterstitialTimers[InterstitialTriggerType::ApplicationUnpause], 30, 0.1f);
  EXPECT_EQ(Servers->Asked.size(), 1u);
}

TEST_F(GameControllerTest, BoostersRunDownButForTheTimeOfAds) {
  Start();
  Play(0.1);
  auto* booster = Controller->TimedBoosterEntity->GetTimedBoosterEntity(TimedBoosterType::FeverX2);
  booster->Active = true;
  // Half a second is left. The pause of 1 second must move the end along, or the booster would be
  // over; afterwards it lives through 0.4 seconds and is gone after 0.6.
  booster->EndTimeStampMs = std::int64_t(Game::CurrentTime()) + 500;
  Controller->UnlimitedCountdownPaused = true;
  Play(1);
  EXPECT_TRUE(booster->Active);
  Controller->UnlimitedCountdownPaused = false;
  Play(0.4);
  EXPECT_TRUE(booster->Active);
  Play(0.2);
  EXPECT_FALSE(booster->Active);
}

TEST_F(GameControllerTest, ItsClockGoesOnBehindAnAdThatStopsTheGame) {
  Start();
  Play(0.1);
  auto* booster = Controller->TimedBoosterEntity->GetTimedBoosterEntity(TimedBoosterType::FeverX2);
  booster->Active = true;
  booster->EndTimeStampMs = Clock->UtcMilliseconds() + 2000;
  Controller->UnlimitedCountdownPaused = true;
  // With a scale of 0 the game's own time stands still, so the clock can't be driven by it.
  Time::SetScale(0);
  Play(30);
  // The device's clock jumps an hour ahead as well, and the game's time has to follow it to within
  // 300 milliseconds.
  Clock->SetUtc(Clock->UtcMilliseconds() + 3'600'000);
  Play(1);
  EXPECT_NEAR(Game::CurrentTime(), double(Clock->UtcMilliseconds()), 300);
  Controller->UnlimitedCountdownPaused = false;
  Time::SetScale(1);
  // The booster had 2 seconds when the pause began. After 1 second it must still be active, and
  // after 3 it must not.
  Play(1);
  EXPECT_TRUE(booster->Active) << "it didn't run down meanwhile";
  Play(2);
  EXPECT_FALSE(booster->Active);
}

TEST_F(GameControllerTest, HomeSlidesInUnlessTheLevelIsInFrontAlready) {
  Start();
  Controller->UserEntity->Level = 2;
  Heard<MetaEvents::SetUIElementTransition> transitions;
  // The transitions add up over both rounds, so the level has to come first: it leaves the count
  // at 0, and home then brings it to 1.
  for (GameScreenType screen : {GameScreenType::Gameplay, GameScreenType::Main}) {
    CombinedSceneController::SetCurrentScreen(screen);
    EventBus<MetaEvents::MetaDataInitialized>::Raise({});
    EventBus<CommonEvents::OpenSplashScreen>::Raise({});
    Controller->FeaturesInitializedOnMeta = true;
    Play(0.2);
    EXPECT_EQ(transitions.Events.size(), screen == GameScreenType::Main ? 1u : 0u);
  }
}

// The start.

TEST_F(GameControllerTest, StartsWithoutServers) {
  // Player and Tests are empty, so each request is answered with nothing, and the game must become
  // ready as a first session.
  Start();
  EXPECT_TRUE(Controller->IsFirstSession() && Controller->InitRequestResponded);
  EXPECT_FALSE(Controller->OpenMadeChangesPopup);
  ASSERT_EQ(Servers->Asked.size(), 1u);
  EXPECT_TRUE(Servers->Asked[0].is_init);
  EXPECT_EQ((*MasterApiController::DefaultHeaders)["Version"], "100");
  // The header that later requests carry must equal what the first request itself works out.
  EXPECT_EQ((*MasterApiController::DefaultHeaders)["KWZ"], Servers->Asked[0].GetX());
}

TEST_F(GameControllerTest, StartsInSpiteOfADamagedFileOfTests) {
  Object::Make("Services").Add<SDKController>();
  Servers->Player.emplace();
  ABTest broken;
  // A version that isn't a number. The start must get past it, which the loaded records show.
  broken.MinVersion = "one";
  Servers->Tests = MorvelRemoteConfig{.android = MorvelRemoteConfigPlatform{{broken}}};
  Start();
  Step();
  EXPECT_EQ(Loaded.Events.size(), 1u);
}

/// What the configuration service answers at the start.
class ConfigurationAnswerTest : public GameControllerTest, public testing::WithParamInterface<ServiceAnswer> {};

TEST_P(ConfigurationAnswerTest, TheGameStartsWithinHalfAMinute) {
  LocalService service;
  service.Script("/client/api/features/*", GetParam());
  service.Connect(Game.Web());
  const std::string address = JoinText("https://", LocalService::Host, "/client");
  // Set before Initialize, so that the client turns to the scripted service for its features.
  Game.Preferences().SetString(VeskClient::PrefsKeyApiUrl, address);
  Task<> start = Controller->Initialize();
  Play(35);  // the other servers take some of it
  EXPECT_TRUE(start.IsDone());
  // If the service had not been asked, its answer would have been tested by nobody.
  ASSERT_FALSE(service.Asked().empty());
  // Holds even for the answer that sets the highest level to -5.
  EXPECT_EQ(Controller->UserEntity->GetLoopLevel(), 1);
}

// The answers are a login page instead of JSON, a negative highest level, a server error, a body
// that breaks off half-way, one that comes after 30 seconds, and one too late to arrive in the
// time played.
INSTANTIATE_TEST_SUITE_P(
    Start, ConfigurationAnswerTest,
    testing::Values(ServiceAnswer{200, "<html>Please log in to this network</html>"},
                    ServiceAnswer{200,
                                  R"({"features":{"ql_level_config":{"rules":[{"force":{"CurrentMaxLevel":-5}}]}}})"},
                    ServiceAnswer{500, "{}"}, ServiceAnswer{200, "{}", 0, Arrives::Half}, ServiceAnswer{200, "{}", 30},
                    ServiceAnswer{200, "{}", 1e6}));

}  // namespace
}  // namespace quillon
