/*
 * Opens a small level and checks the bars around its board: level number and coins, the settings
 * button, the background and the way back home. Each test calls OpenLevel before it uses the
 * scene, since Bar reads the top view of the scene that is open. Changes to the player's records
 * then have to show in the bar.
 */
#include "data/records/CurrencyEntity.h"
#include "gameplay/hud/GameplayGameView.h"
#include "gameplay/hud/GameplaySettingsButton.h"
#include "gameplay/hud/GameplayTopView.h"
#include "gameplay/scene/FingerTest.h"
#include "rewards/RewardMechanicController.h"
#include "shop/ShopIcon.h"

namespace quillon {
namespace {

/// The bars around the board.
class HudTest : public FingerTest {
 protected:
  void OpenLevel() {
    Player->UserEntity->Level = 20;
    Places places;
    // Two steps apart no tile covers another, so all six are free.
    for (int i = 0; i < 6; i++) places.push_back({i * 2, 0});
    Open(Make({places}, 2));
    Play(0.5);
  }
  GameplayTopView& Bar() const { return *Scene().GameplayTopView; }
};

TEST_F(HudTest, ShowsLevelAndCoins) {
  OpenLevel();
  EXPECT_EQ(Bar().LevelText->Content(), "Level 20");
  EXPECT_GT(Bar().LevelText->GetColor().a, 0.9f);
  for (const Ref<Object>& button : Bar().Buttons) EXPECT_EQ(button->Place().LocalScale().x, 1) << button->Path();
  EXPECT_EQ(Bar().ShopCoin->CoinCount->Content(), "1000");
  Player->RewardMechanicController->CoinDisplayMargin = 50;
  Player->MainCurrencyEntity->ChangeCoin(100, {});
  // 1000 and 100 make 1100, less the margin of 50 that is held back from the display.
  EXPECT_EQ(Bar().ShopCoin->CoinCount->Content(), "1050") << "the rest is still on its way";
}

TEST_F(HudTest, CoinsShowOnceThereIsAShop) {
  OpenLevel();
  for (std::int32_t level : {1, 2}) {
    Player->UserEntity->Level = level;
    // Asked again by hand for each level, because the scene opened at level 20.
    Bar().ShopCoin->CheckShopUnlock();
    EXPECT_EQ(Bar().ShopCoin->InnerParent->IsActive(), level == 2);
  }
}

TEST_F(HudTest, TheSettingsButtonCanArriveFromOutside) {
  OpenLevel();
  auto& button = *Bar().Owner().GetInChildren<GameplaySettingsButton>();
  // Taken before Animate moves the button away, so that its return can be measured.
  const float rest = button.Place().Position().y;
  button.Animate(0.5f);
  Play(1);
  EXPECT_GT(std::abs(button.Place().Position().y - rest), 0.1f);
  Play(3);
  EXPECT_NEAR(button.Place().Position().y, rest, 1e-3);
}

TEST_F(HudTest, TheBackgroundCanHideTheBoard) {
  OpenLevel();
  const Ref<GameplayBackgroundController> background =
      Scene().Owner().GetInChildren<GameplayGameView>()->GameplayBackground;
  ASSERT_TRUE(background);
  background->BringForward();
  EXPECT_EQ(background->Canvas->Layer, SortingLayer::Popup);
}

TEST_F(HudTest, TheWayBackLosesTheLevelUnlessItIsKept) {
  for (bool isKept : {false, true}) {
    VeskLevelConfig::GetLevelConfig()->SaveEnabled = isKept;
    OpenLevel();
    // The first round leaves the level lost; without clearing that, the second couldn't show that
    // a kept level stays unlost.
    Player->RewardMechanicController->SetLevelLost(false);
    Touch(Bar(), "Back");
    Play(4);
    EXPECT_EQ(Player->RewardMechanicController->LevelLost(), !isKept);
  }
  // Both rounds lead home, whether the level is kept or not.
  EXPECT_EQ(Home.Visits, 2);
}

}  // namespace
}  // namespace quillon
