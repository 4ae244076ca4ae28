#pragma once
#include <vector>

#include "engine/scene/References.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/PointerEvent.h"
#include "framework/widgets/MorvelButton.h"

namespace quillon {

/// Shows that a button is pressed: it shrinks, and a `ColorShift` on the same object, which the layout leaves switched
/// off, changes its colours. A drag that begins on it moves the list that it stands in.
class HsvButtonEffectControllerWithDrag : public Component, public TakesPress {
 public:
  std::vector<Ref<Object>> ObjectsToScale;  ///< the button itself if there are none
  // Above 0, these take the place of the usual scales.
  float CustomScale = 0;
  float CustomReleaseScale = 0;
  using Members = Fields<Field<&HsvButtonEffectControllerWithDrag::ObjectsToScale>,
                         Field<&HsvButtonEffectControllerWithDrag::CustomScale>,
                         Field<&HsvButtonEffectControllerWithDrag::CustomReleaseScale>>;

  void PressObject();
  void ReleaseObject();
  /// Blocked, it doesn't react to fingers. Nothing blocks one, or changes its scale.
  void SetBlock(bool isBlocked) { blocked_ = isBlocked; }
  void SetDefaultScale(Vec3 scale) { defaultScale_ = scale; }

  void OnCreated() override;
  void OnPress(const PointerEvent& event) override;
  void OnRelease(const PointerEvent& event) override;
  void OnDisabled() override;
  void OnDestroyed() override;

 private:
  void Scale(float custom, Vec3 usual);

  Ref<MorvelButton> button_;
  Ref<ColorShift> hsvModifier_;
  Vec3 defaultScale_;
  bool blocked_ = false;
  bool isPressed_ = false;
};

/// The same for a button that keeps drags to itself. No layout has one.
class HsvButtonEffectController : public HsvButtonEffectControllerWithDrag, public TakesDrag {
 public:
  using Members = HsvButtonEffectControllerWithDrag::Members;

  void OnDragBegan(const PointerEvent&) override {}
  void OnDrag(const PointerEvent&) override {}
  void OnDragEnded(const PointerEvent&) override {}
};

}  // namespace quillon
