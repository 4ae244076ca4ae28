#pragma once
#include <gtest/gtest.h>

#include "config/models/events/VeskSeasonPassConfig.h"
#include "data/Game.h"
#include "data/records/RewardMechanicEntity.h"
#include "home/MetaScene.h"
#include "outside/OutsideServices.h"
#include "outside/local/LocalStore.h"
#include "shop/IAPController.h"
#include "support/QuietHome.h"

namespace quillon {

inline LocalStore& TestStoreOfRun() { return dynamic_cast<LocalStore&>(*OutsideServices::Current().Store); }

/// At a quiet home on a Monday, when the trendy bundle is on sale, with so much in the piggy bank.
inline PlayerStart Shopper(std::int32_t piggyCoins = 0) {
  PlayerStart start = AtQuietHome(31);
  start.Coins = 100;
  start.Arrange = [quiet = start.Arrange, piggyCoins](Game& game) {
    quiet(game);
    game.RewardMechanicEntity->PiggyBank.CurrentPiggyPoint = piggyCoins;
  };
  return start;
}

/// What a gold pass gives at once.
inline const RewardOfferData& WelcomeGift() {
  return VeskSeasonPassConfig::GetSeasonConfig()->SeasonPassItem.JsonData->FreePhase.PaidReward;
}
inline std::int32_t WelcomeCoins() { return WelcomeGift().Currencies.front().Quantity; }

inline void AwaitStore(Player& player) {
  player.Idle();
  player.ClosePopups();
  ASSERT_TRUE(player.Await([] { return IAPController::Instance()->IsInitialized(); }));
}

inline void TurnToShop(Player& player) {
  ASSERT_TRUE(player.Await([] { return *MetaScene::ArePagesInitialized; }));
  player.Tap("ShopTab");
}

/// Scrolls the list in front down to a package, and taps its price.
inline void TapPrice(Player& player, std::int32_t id) {
  const std::string price = "Package" + std::to_string(id) + "/Card/Buy";
  player.Wait(1);
  for (int drags = 0; drags < 15 && !player.CanTap(price); ++drags) {
    const std::vector<std::string> buttons = player.Buttons();
    const auto row = std::ranges::find_if(buttons, [](const std::string& path) { return path.ends_with("/Card/Buy"); });
    ASSERT_NE(row, buttons.end());
    player.Drag(*row, {0, 120});
    player.Wait(1);
  }
  player.Tap(price);
}

inline void PayAndGoOn(Player& player) {
  player.Tap("Sheet/Confirm");
  player.AwaitPopup("purchase_success");
  player.Tap("Continue");
  player.Idle();
}

}  // namespace quillon
