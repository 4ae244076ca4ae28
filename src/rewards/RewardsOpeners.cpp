#include "app/GameController.h"
#include "config/Features.h"
#include "config/VeskClient.h"
#include "config/models/VeskAutoPopupConfig.h"
#include "data/records/RewardMechanicEntity.h"
#include "popups/CombinedPopupManager.h"
#include "rewards/DailyGiftPopup.h"
#include "rewards/PiggyBankPopup.h"

namespace quillon {

void CombinedPopupManager::ShowDailyGift(const std::shared_ptr<const VeskDailyGiftConfig>& config) {
  Show<DailyGiftPopup>({.DisableBackground = true}, config);
}

void CombinedPopupManager::ShowPiggyBank(const std::shared_ptr<ShopPiggyBankPackage>& package) {
  ShowLayout<PiggyBankPopup>("PiggyBank", {.DisableBackground = true}, package);
}

void CombinedPopupManager::AddPiggyBankToAutoPopup(const std::shared_ptr<ShopPiggyBankPackage>& package,
                                                   const std::shared_ptr<PiggyBankEntity>& piggyBank, bool isMin) {
  auto* popup = Template<BaseFeaturePopup>("PiggyBank");
  auto config = VeskClient::GetFeatureValue<VeskAutoPopupConfig>(Features::KeyAutoPopupConfig);
  if (!popup || !config) return;
  auto open = [package, piggyBank, isMin] {
    if (CombinedPopupManager* manager = GetInstance()) manager->ShowPiggyBank(package);
    if (piggyBank) piggyBank->PiggyAutoPopupOpen(isMin, GameController::CurrentTime());
  };
  config->InsertFeatureAutoPopup(*popup, open, false, "");
}

}  // namespace quillon
