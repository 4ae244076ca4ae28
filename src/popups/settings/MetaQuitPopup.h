#pragma once
#include "framework/popups/BasePopup.h"

namespace quillon {

/// Asks whether the player wants to leave the game.
class MetaQuitPopup : public BasePopup {
 public:
  Ref<Image> ExclamationImage;
  using Members = Fields<BasePopup::Members, Field<&MetaQuitPopup::ExclamationImage>>;

  std::string GetName() const override { return "meta_quit"; }
  void ClickActionQuit();
  using Actions = Methods<BasePopup::Actions, Method<&MetaQuitPopup::ClickActionQuit>>;

  void OnCreated() override;
};

}  // namespace quillon
