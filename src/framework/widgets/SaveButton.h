#pragma once
#include <string>

#include "engine/scene/References.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace quillon {

/// The look of a button that is green while it would do something, and grey while there is nothing to save or to buy.
/// It can be tapped either way, so that the popup can say what is missing.
class SaveButton : public Component {
 public:
  Ref<Image> SaveButtonInside, SaveButtonOutside;  ///< the rim may be a part of the inside's picture
  Ref<Text> SaveButtonText;
  SpriteRef SaveButtonInsideGreen, SaveButtonInsideGray, SaveButtonOutsideGreen, SaveButtonOutsideGray;
  std::string GreenMaterial, GrayMaterial;  ///< styles of text
  using Members = Fields<Field<&SaveButton::SaveButtonInside>, Field<&SaveButton::SaveButtonOutside>,
                         Field<&SaveButton::SaveButtonText>, Field<&SaveButton::SaveButtonInsideGreen>,
                         Field<&SaveButton::SaveButtonInsideGray>, Field<&SaveButton::SaveButtonOutsideGreen>,
                         Field<&SaveButton::SaveButtonOutsideGray>, Field<&SaveButton::GreenMaterial>,
                         Field<&SaveButton::GrayMaterial>>;

  void SetButtonStatus(bool clickable) {
    SaveButtonInside->Sprite = clickable ? SaveButtonInsideGreen : SaveButtonInsideGray;
    if (SaveButtonOutside) SaveButtonOutside->Sprite = clickable ? SaveButtonOutsideGreen : SaveButtonOutsideGray;
    SaveButtonText->Style = clickable ? GreenMaterial : GrayMaterial;
  }
};

}  // namespace quillon
