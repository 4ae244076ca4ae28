#pragma once
#include <functional>
#include <vector>

#include "engine/core/ClassState.h"
#include "framework/core/MorvelSubscriber.h"
#include "framework/tweens/AnimationLoop.h"

namespace quillon {

/// A light popup that needs no manager: it lies in the scene, switched off, until it is shown. The scene's own dim lies
/// behind it. The game's popups are `BasePopup`s. No layout has one of these.
class MorvelPopup : public MorvelSubscriber {
 public:
  Asset<AnimationLoop> PopupArrivalAnimation;
  using Members = Fields<Field<&MorvelPopup::PopupArrivalAnimation>>;

  /// Those that are shown, the oldest first.
  static const std::vector<Ref<MorvelPopup>>& ActivePopups() { return *activePopups_; }

  float Alpha = 0;
  bool ShowBackground = false;

  /// Input is blocked until it has arrived; then the callback is told so.
  virtual void Show(std::function<void(bool)> callback, bool showBackground, float alpha, bool dismissWithOutsideClick);
  virtual void Dismiss();
  void OnOutsideClick();
  using Actions = Methods<Method<&MorvelPopup::OnOutsideClick>>;

  void OnDestroyed() override;

 private:
  static inline ClassState<std::vector<Ref<MorvelPopup>>> activePopups_;

  Sequence arrivalSequence_;
  bool dismissWithOutsideClick_ = false;
};

}  // namespace quillon
