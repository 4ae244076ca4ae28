#pragma once
#include "engine/ui/Text.h"
#include "framework/popups/BasePopup.h"

namespace quillon {

/// Asks whether changes to the profile are to be thrown away. The popup that has them waits hidden for the answer.
class AreYouSurePopup : public BasePopup {
 public:
  Ref<Text> DescriptionText;
  using Members = Fields<BasePopup::Members, Field<&AreYouSurePopup::DescriptionText>>;

  std::string GetName() const override { return "are_you_sure"; }
  void ClickedYes() { Answer(false); }
  void ClickedNo() { Answer(true); }
  /// Without an answer the hidden popup would wait for ever.
  void BackButtonAction() override { ClickedNo(); }
  void ClosePopupClick(bool /*checkMute*/) override { BasePopup::ClosePopupClick(true); }
  using Actions =
      Methods<BasePopup::Actions, Method<&AreYouSurePopup::ClickedYes>, Method<&AreYouSurePopup::ClickedNo>>;

  void OnCreated() override;

 private:
  void Answer(bool saveChanges);
};

}  // namespace quillon
