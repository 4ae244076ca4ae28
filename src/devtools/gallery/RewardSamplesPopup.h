#pragma once
#include <functional>

#include "framework/popups/BasePopup.h"

namespace quillon {

/// The gallery's buttons for rewards that no feature gives at present: the chests of fever and ladder, and tokens that
/// jump onto an icon.
class RewardSamplesPopup : public BasePopup {
 public:
  Ref<Object> Buttons;
  using Members = Fields<BasePopup::Members, Field<&RewardSamplesPopup::Buttons>>;

  std::string GetName() const override { return ""; }

  void OpenFeverChest();
  void OpenLadderChest();
  void ThrowTokens();
  using Actions = Methods<BasePopup::Actions, Method<&RewardSamplesPopup::OpenFeverChest>,
                          Method<&RewardSamplesPopup::OpenLadderChest>, Method<&RewardSamplesPopup::ThrowTokens>>;

 private:
  void ShowChest(std::function<void()> opened, std::function<void()> left);
};

}  // namespace quillon
