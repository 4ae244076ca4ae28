#pragma once
#include <memory>

#include "events/ShopEvents.h"
#include "framework/popups/BaseFeaturePopup.h"

namespace quillon {

class MorvelProgressBar;
class PiggyBankOffer;
class SaveButton;
class Text;
class WarningText;
struct ShopPiggyBankPackage;

/// Shows how full the piggy bank is, and sells what has gathered in it once that is enough.
class PiggyBankPopup : public BaseFeaturePopup, public IEventReceiver<ShopEvents::PurchaseResult> {
 public:
  /// Where on the bar the least stands that can be bought.
  static constexpr float MinSliderValue = 0.64f;

  Ref<PiggyBankOffer> ShopBasePackageController;
  Ref<Text> MinValueText, DescriptionText, MaxValueText, BadgeText, CoinText;
  Ref<quillon::WarningText> WarningText;
  Ref<Object> Badge;
  Ref<MorvelProgressBar> ProgressBar;
  Ref<SaveButton> BuyButton;

  using Self = PiggyBankPopup;
  using Members =
      Fields<BaseFeaturePopup::Members, Field<&Self::ShopBasePackageController>, Field<&Self::MinValueText>,
             Field<&Self::DescriptionText>, Field<&Self::MaxValueText>, Field<&Self::BadgeText>, Field<&Self::CoinText>,
             Field<&Self::WarningText>, Field<&Self::Badge>, Field<&Self::ProgressBar>, Field<&Self::BuyButton>>;

  std::string GetName() const override { return "piggy_bank"; }
  static bool IsUnlocked();
  /// It opens by itself once when the bank can be bought, and once a day while it is full.
  static bool CheckForAutoPopups();
  void Initialize(const std::shared_ptr<ShopPiggyBankPackage>& package);
  void SetUpSample() override;
  /// From 0 to 100.
  static std::int32_t CalculateSliderValue(std::int32_t coins, std::int32_t minimum, std::int32_t maximum);

  void PurchaseButtonClicked();
  using Actions = Methods<BaseFeaturePopup::Actions, Method<&PiggyBankPopup::PurchaseButtonClicked>>;

 private:
  void OnEvent(ShopEvents::PurchaseResult e) override;
  void UpdateProgressBar(std::int32_t minimum, std::int32_t maximum);
};

}  // namespace quillon
