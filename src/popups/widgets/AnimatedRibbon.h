#pragma once
#include <string>

#include "engine/draw/animation/SkeletonView.h"
#include "engine/scene/References.h"
#include "engine/ui/Text.h"

namespace quillon {

/// The title of a popup on a ribbon that unrolls. The longer the title, the more it is bent. No popup has one: their
/// titles lie on the `Ribbon` of `PopupFrame`.
class AnimatedRibbon : public Component {
 public:
  Ref<SkeletonView> RibbonAnimation;
  Ref<Text> RibbonText, RibbonTextShadow;  ///< each with a `CurvedText`
  using Members = Fields<Field<&AnimatedRibbon::RibbonAnimation>, Field<&AnimatedRibbon::RibbonText>,
                         Field<&AnimatedRibbon::RibbonTextShadow>>;

  void Enable() { SetShown(true); }
  void Disable() { SetShown(false); }
  void SetText(const std::string& text, Color color);
  void SetSkin(std::string_view skinName);
  void Animate();

 private:
  void SetShown(bool isShown);
};

}  // namespace quillon
