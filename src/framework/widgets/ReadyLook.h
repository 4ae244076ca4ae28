#pragma once
#include <string>

#include "engine/scene/References.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace quillon {

/// The look of a button that is green while it would do something, and grey while there is nothing to save or to buy.
/// It can be tapped either way, so that the popup can say what is missing.
class ReadyLook : public Component {
 public:
  Ref<Image> Inside, Outside;  ///< the rim may be a part of the inside's picture
  Ref<Text> Label;
  SpriteRef GreenInside, GreyInside, GreenOutside, GreyOutside;
  std::string GreenStyle, GreyStyle;  ///< of the label
  using Members = Fields<Field<&ReadyLook::Inside>, Field<&ReadyLook::Outside>, Field<&ReadyLook::Label>,
                         Field<&ReadyLook::GreenInside>, Field<&ReadyLook::GreyInside>, Field<&ReadyLook::GreenOutside>,
                         Field<&ReadyLook::GreyOutside>, Field<&ReadyLook::GreenStyle>, Field<&ReadyLook::GreyStyle>>;

  void SetReady(bool isReady) {
    Inside->Sprite = isReady ? GreenInside : GreyInside;
    if (Outside) Outside->Sprite = isReady ? GreenOutside : GreyOutside;
    Label->Style = isReady ? GreenStyle : GreyStyle;
  }
};

}  // namespace quillon
