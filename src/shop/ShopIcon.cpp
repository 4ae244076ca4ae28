#include "shop/ShopIcon.h"

#include "app/GameController.h"
#include "config/Features.h"
#include "config/VeskClient.h"
#include "config/models/VeskModels.h"
#include "config/models/VeskShopConfig.h"
#include "data/records/UserEntity.h"
#include "popups/CombinedPopupManager.h"
#include "popups/GameViewHelper.h"
#include "rewards/RewardMechanicController.h"

namespace quillon {

void ShopIcon::OnCreated() {
  MorvelSubscriber::OnCreated();
  CheckShopUnlock();
}

void ShopIcon::CheckShopUnlock() {
  const GameController* game = GameController::Instance();
  const auto config = VeskModels::GetValue(VeskClient::GetFeatureValue<VeskShopConfig>(Features::KeyShopConfig));
  InnerParent->SetActive(game && game->UserEntity && config && game->UserEntity->Level >= config->ShopUnlockLevel);
}

void ShopIcon::UpdateCoin(std::int32_t coins, bool increment) {
  const GameController* game = GameController::Instance();
  if (!increment && game && game->RewardMechanicController) coins -= game->RewardMechanicController->CoinDisplayMargin;
  GameViewHelper::UpdateCurrencyText(*CoinCount, coins, increment);
}

void ShopIcon::OnClick() {
  if (CombinedPopupManager* popups = CombinedPopupManager::GetInstance()) popups->ShowShopPopup(IsMeta);
}

}  // namespace quillon
