/*
 * Decides when the piggy bank is open to the player and when its popup is due, and fills that
 * popup from the config and the player's record. Texts, badge and buy button follow from the coins
 * held, compared with the least and the greatest value. The bar runs from what was seen last time
 * to what is held now, and opening the popup saves the new mark. Buying goes through the package
 * controller, and the popup closes once that recognises its own purchase.
 */
#include "shop/piggy/PiggyBankPopup.h"

#include <algorithm>
#include <cmath>

#include "app/Localizer.h"
#include "config/models/shop/VeskPiggyBankConfig.h"
#include "data/Game.h"
#include "data/persistence/SaveManager.h"
#include "data/records/RewardMechanicEntity.h"
#include "data/records/UserEntity.h"
#include "engine/scene/Object.h"
#include "events/FirebaseEvents.h"
#include "framework/utils/UtilsDate.h"
#include "framework/widgets/MorvelProgressBar.h"
#include "framework/widgets/SaveButton.h"
#include "popups/CombinedPopupManager.h"
#include "popups/WarningText.h"
#include "shop/catalogue/ShopData.h"
#include "shop/views/PackageRows.h"

namespace quillon {

static PiggyBankEntity& BankOnShow() { return PlayedGame().RewardMechanicEntity->PiggyBank; }
static bool IsEnoughSaved() { return BankOnShow().IsMInValueAchieved() && BankOnShow().CurrentPiggyPoint > 0; }

// Callers rely on more than the level here: true also means that the catalogue and its piggy bank
// package exist, so they dereference both without asking again.
bool PiggyBankPopup::IsUnlocked() {
  const auto config = VeskPiggyBankConfig::GetConfig();
  if (!config || config->IsDisabled || PlayedGame().UserEntity->Level < config->UnlockLevel) return false;
  const auto catalogue = ShopData::Current();
  return catalogue && catalogue->ShopPiggyBankPackage && catalogue->IsOnSale(*catalogue->ShopPiggyBankPackage);
}

bool PiggyBankPopup::CheckForAutoPopups() {
  if (!IsUnlocked()) return false;
  const auto& record = PlayedGame().RewardMechanicEntity;
  // Points at the bank inside the record but shares ownership of the record, so the bank stays
  // alive for as long as the popup manager holds this pointer.
  const std::shared_ptr<PiggyBankEntity> bank(record, &record->PiggyBank);
  const bool isFull = bank->IsMaxValueAchieved();
  // A full bank follows the daily rule alone, whether or not the first popup was shown. The
  // distance is taken without its sign, so a clock set back by a day or more also makes the popup
  // due instead of holding it back. The marks are only read here, not moved.
  const bool isDue =
      isFull ? std::abs(Game::CurrentTime() - bank->LastShownMaxPopupTime) >= UtilsDate::OneDayInMilliSeconds
             : bank->IsMInValueAchieved() && !bank->MinPopupShown;
  if (isDue) {
    CombinedPopupManager::GetInstance()->AddPiggyBankToAutoPopup(ShopData::Current()->ShopPiggyBankPackage.Shared(),
                                                                 bank, /*isMin=*/!isFull);
  }
  return isDue;
}

void PiggyBankPopup::Initialize(const std::shared_ptr<ShopPiggyBankPackage>& package) {
  const auto config = VeskPiggyBankConfig::GetConfig();
  if (!config) return;
  if (package) SetDetail(package->GetPlatformBasedPackageID());
  EventBus<FirebaseEvents::SetShopTrigger>::Raise({.Trigger = TriggerPrefix::Hud});
  ShopBasePackageController->Initialize(package, {.IsPopup = true, .IsMeta = true, .ForcePopup = true});
  // The status follows the same test that PurchaseButtonClicked makes again on a click, where too
  // few coins lead to a warning instead of a purchase.
  BuyButton->SetButtonStatus(IsEnoughSaved());

  const std::int32_t coins = BankOnShow().CurrentPiggyPoint;
  DescriptionText->SetKey(coins >= config->MaxValue   ? "key_piggy_bank_description_max"
                          : coins >= config->MinValue ? "key_piggy_bank_description_min"
                                                      : "key_piggy_bank_description_below_min");
  UpdateProgressBar(config->MinValue, config->MaxValue);
  CoinText->SetContent(std::to_string(coins));
  MinValueText->SetContent(std::to_string(config->MinValue));
  MaxValueText->SetContent(std::to_string(config->MaxValue));
  // An empty text in the config leaves the badge with the text it already has.
  if (!config->BadgeText.empty()) BadgeText->SetContent(config->BadgeText);
  Badge->SetActive(coins >= config->MaxValue);
}

void PiggyBankPopup::SetUpSample() {
  if (const auto catalogue = ShopData::Current()) Initialize(catalogue->ShopPiggyBankPackage.Shared());
}

// The bar has two straight stretches that meet at the minimum. With a minimum of 1000 and a
// maximum of 3000, 500 coins give 0.5 * 0.64 = 32, 1000 give 64, 2000 give 0.5 * 0.36 + 0.64 = 82,
// and 3000 give 100.
std::int32_t PiggyBankPopup::CalculateSliderValue(std::int32_t coins, std::int32_t minimum, std::int32_t maximum) {
  if (coins <= 0) return 0;
  // Together with the line above, this keeps both divisions from a zero divisor: what is left is
  // either above 0 and at most the minimum, or strictly between minimum and maximum.
  if (coins > minimum && coins >= maximum) return 100;
  const float share = coins <= minimum
                          ? float(coins) / float(minimum) * MinSliderValue
                          : float(coins - minimum) / float(maximum - minimum) * (1 - MinSliderValue) + MinSliderValue;
  return std::int32_t(std::nearbyint(share * 100));
}

/// It grows by what has come since the player last looked.
void PiggyBankPopup::UpdateProgressBar(std::int32_t minimum, std::int32_t maximum) {
  PiggyBankEntity& bank = BankOnShow();
  // Must be read before the mark is overwritten below, or the bar would have nothing to grow by.
  const std::int32_t from = CalculateSliderValue(bank.LastShownPiggyPoint, minimum, maximum);
  const std::int32_t to = CalculateSliderValue(bank.CurrentPiggyPoint, minimum, maximum);
  ProgressBar->Initialize(100, from);
  if (to > 0 && to != from) ProgressBar->SetFillAmount(to);
  bank.LastShownPiggyPoint = bank.CurrentPiggyPoint;
  SaveManager::SaveRewardMechanicEntity();
}

void PiggyBankPopup::PurchaseButtonClicked() {
  if (IsEnoughSaved()) return ShopBasePackageController->PurchaseClick();
  // Not over the bar, which shows how much is missing.
  WarningText->ThrowCustomWarning(BuyButton->Place().Position(),
                                  Localizer::GetLocalizedString("key_piggy_bank_warning"));
}

void PiggyBankPopup::OnEvent(ShopEvents::PurchaseResult e) {
  if (ShopBasePackageController->WasBought(e)) ClosePopupClickNoTutorial(true);
}

}  // namespace quillon
