#include "popups/CombinedPopupManager.h"
#include "rewards/DailyGiftPopup.h"

namespace quillon {

void CombinedPopupManager::ShowDailyGift(const std::shared_ptr<const VeskDailyGiftConfig>& config) {
  Show<DailyGiftPopup>({.DisableBackground = true}, config);
}

}  // namespace quillon
