#pragma once
#include "engine/ui/Text.h"
#include "framework/popups/BasePopup.h"

namespace quillon {

/// Says that the player's next level isn't there yet. Nothing in this game opens it: behind the last level the others
/// come again.
class NewLevelPopup : public BasePopup {
 public:
  Ref<Text> TitleText;
  using Members = Fields<BasePopup::Members, Field<&NewLevelPopup::TitleText>>;

  std::string GetName() const override { return "new_level"; }
  void OnStarted() override;
};

}  // namespace quillon
