/*
 * Checks what the popup manager does when a level ends, when the settings button is pressed and
 * when boosters are looked for, with small hand-written layouts instead of the real ones. The
 * fixture gives the game just the records these paths use, and EndLevel sends a result the way a
 * level does, with input blocked first. Time moves only through Play, so delays can be pinned
 * down. A separate table checks the rule that decides whether a review is asked for.
 */
#include "config/models/VeskAutoPopupConfig.h"
#include "data/assets/BoosterController.h"
#include "data/levels/LevelCreateData.h"
#include "data/records/CurrencyEntity.h"
#include "data/records/MetaEntity.h"
#include "data/records/UserEntity.h"
#include "framework/popups/PopupTest.h"
#include "gameplay/LevelResult.h"
#include "gameplay/popups/GameplaySettingsPopup.h"
#include "gameplay/popups/LevelFailPopup.h"
#include "popups/AutoPopupManager.h"
#include "popups/settings/RateUsRule.h"
#include "rewards/RewardMechanicController.h"
#include "services/SDKController.h"

namespace quillon {
namespace {

class CombinedPopupManagerTest : public PopupTest {
 protected:
  // All nine references of the fail popup point at the one child called Part, which is enough for
  // them to be found. The names in the layouts, LevelFail and Settings, are the ones Stack()
  // reports.
  CombinedPopupManagerTest()
      : PopupTest({{"LevelFailPopup", R"({"name": "LevelFail", "rect": {}, "LevelFailPopup": {
                     "Dim": "Part", "BannerText": "Part", "TitleText": "Part", "ContinueText": "Part", "PriceText": "Part",
                     "PlayerCoinText": "Part", "PlayOnOffer": "Part", "PlayOnButtonRV": "Part",
                     "PlayOnButtonCoin": "Part"}, "children": [{"name": "Part", "rect": {}, "Text": {}}]})"},
                   {"GameplaySettingsPopup", R"({"name": "Settings", "rect": {}, "GameplaySettingsPopup": {}})"}}) {
    ComponentType::Register<LevelFailPopup, GameplaySettingsPopup>();
    GameController& game = *GameController::Instance();
    game.UserEntity = std::make_shared<UserEntity>();
    game.MetaEntity = std::make_shared<MetaEntity>();
    game.MainCurrencyEntity = std::make_shared<CurrencyEntity>();
    game.RewardMechanicController = game.Owner().Add<RewardMechanicController>();
    EnterPart("Level");
  }

  // Blocks input before the result is opened, so that the tests can tell who gives it back.
  void EndLevel(ResultType type) const {
    EventBus<CoreEvents::InputStateChange>::Raise({.Block = true});
    Manager->OpenGameResultPopup({.Type = type, .LevelData = std::make_shared<LevelCreateData>()});
  }

  Heard<SDKEvents::ShowInterstitial> Ads;
};

// The popup comes after a short delay: at 0.08 the old popup A still stands and input is blocked,
// at 0.08 + 0.04 = 0.12 the fail popup has replaced it.
TEST_F(CombinedPopupManagerTest, ALostLevelEndsWithAPopup) {
  Open("A");
  EndLevel(ResultType::CapacityExceed);
  ASSERT_EQ(Ads.Events.size(), 1u);
  EXPECT_EQ(Ads.Events[0].TriggerType, InterstitialTriggerType::LevelFail);
  Play(0.08);
  EXPECT_EQ(Stack(), Names{"A"});
  EXPECT_FALSE(MorvelBase::IsInputActive());

  Play(0.04);
  EXPECT_EQ(Stack(), Names{"LevelFail"});
  EXPECT_FLOAT_EQ(Dim(), 0);
  EXPECT_TRUE(MorvelBase::IsInputActive());
  EXPECT_EQ(*PopupManager::LastTriggerPoint, TriggerPoint::LevelFail);
  EXPECT_EQ(Status(), State::GAMEPLAY_PAUSED);
  // Losing must not move the player on from level 0.
  EXPECT_EQ(Game::Instance()->UserEntity->Level, 0);
}

TEST_F(CombinedPopupManagerTest, AWonLevelLeavesTheScreenToTheBoard) {
  *SDKController::PreventInterstitial = true;
  WatchesInput = false;  // the board gives input back
  EndLevel(ResultType::Win);
  EXPECT_TRUE(Ads.Events.empty());
  EXPECT_EQ(*PopupManager::LastTriggerPoint, TriggerPoint::LevelWin);
  // The flag set above must be cleared by the win, or it would go on holding back later ads.
  EXPECT_FALSE(*SDKController::PreventInterstitial);
  EXPECT_FALSE(MorvelBase::IsInputActive());
  EXPECT_EQ(Status(), State::GAMEPLAY_PAUSED);
  EXPECT_EQ(Stack(), Names());
}

// Throws while the ad event is being handled, in the middle of opening the result.
class Troublemaker : public IEventReceiver<SDKEvents::ShowInterstitial> {
  void OnEvent(SDKEvents::ShowInterstitial) override { throw std::runtime_error("no ad, but trouble"); }
};

TEST_F(CombinedPopupManagerTest, TheResultCountsWhateverFails) {
  LogCapture log;
  Troublemaker trouble;
  EventBus<>::Register(trouble);
  EndLevel(ResultType::OutOfMoves);
  Play(0.12);
  // The exception ends as one logged error, and the popup and the input still come as usual.
  EXPECT_EQ(log.Errors().size(), 1u);
  EXPECT_EQ(Stack(), Names{"LevelFail"});
  EXPECT_TRUE(MorvelBase::IsInputActive());
}

TEST_F(CombinedPopupManagerTest, GoesOnWhenNoPopupWaits) {
  GameController& game = *GameController::Instance();
  game.BoosterController = game.Owner().Add<BoosterController>();
  bool hasGoneOn = false;
  // The action must have run by the time Raise returns, for no frame is played in between.
  EventBus<MetaEvents::CheckBoosterUnlocks>::Raise({.Action = [&] { hasGoneOn = true; }});
  EXPECT_TRUE(hasGoneOn);
  EXPECT_EQ(game.AutoPopupManager->GetActiveRule(), AutoPopupOpenRule::OpenAfterAllTokens);
}

TEST_F(CombinedPopupManagerTest, TheSettingsButtonOpensAndCloses) {
  Heard<GameplayEvents::ChangeCountdownClockStatusOnSetting> clock;
  Manager->OpenGameplaySettings({});
  EXPECT_EQ(Stack(), Names{"Settings"});
  // The same call closes the popup when it is already open.
  Manager->OpenGameplaySettings({});
  EXPECT_EQ(Stack(), Names());
  // Only the first and the last event matter: the clock is hidden on opening and shown again at
  // the end.
  ASSERT_GE(clock.Events.size(), 2u);
  EXPECT_FALSE(clock.Events.front().IsVisible);
  EXPECT_TRUE(clock.Events.back().IsVisible);
}

TEST(RateUsRuleTest, AsksAtTheRightLevels) {
  const std::vector<std::int32_t> levels = {10, 30, 60};
  // A level from the list must lie between the last review and now: from 12 to 40 passes 30, but
  // from 35 to 40 passes none. Beyond the end of the list the distance counts: 130 - 65 = 65 is
  // enough, 124 - 65 = 59 is not. One showing rules out asking in the game again, and three
  // requests end it altogether.
  const struct {
    std::int32_t Level, LastReview, Shown, Requests;
    RateUs Answer;
  } cases[] = {
      {9, 0, 0, 0, RateUs::Never},      {15, 0, 0, 0, RateUs::InGame},  {15, 0, 1, 0, RateUs::Never},
      {40, 12, 0, 0, RateUs::InStore},  {40, 35, 0, 0, RateUs::Never},  {70, 40, 0, 0, RateUs::InStore},
      {130, 65, 0, 0, RateUs::InStore}, {100, 65, 0, 0, RateUs::Never}, {124, 65, 0, 0, RateUs::Never},
      {15, 0, 0, 3, RateUs::Never},     {130, 65, 0, 3, RateUs::Never},
  };
  for (const auto& c : cases) {
    // The record takes its numbers in another order than the table: shown, requests, last review.
    ReviewEntity review{c.Shown, c.Requests, c.LastReview};
    EXPECT_EQ(DecideRateUs(c.Level, levels, review), c.Answer)
        << "level " << c.Level << ", last asked at " << c.LastReview << ", shown " << c.Shown << " times";
  }
  EXPECT_EQ(DecideRateUs(15, {10, 30}, {}), RateUs::Never) << "the list is too short";
}

}  // namespace
}  // namespace quillon
