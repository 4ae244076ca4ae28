#pragma once
#include "engine/ui/PointerEvent.h"
#include "framework/tweens/AnimationLoop.h"

namespace quillon {

/// A panel that pops up when its object is shown, and hides as soon as the player touches something else. A button
/// shows the one in its layout:
///
///     { "name": "Chest", "MorvelButton": { "ClickAction": "AutoHideDeselectHandler.Show" } }
class AutoHideDeselectHandler : public Component, public TakesSelection {
 public:
  bool AnimateAppear = false;
  Asset<AnimationLoop> DisappearLoop;
  using Members =
      Fields<Field<&AutoHideDeselectHandler::AnimateAppear>, Field<&AutoHideDeselectHandler::DisappearLoop>>;

  /// It is meant to be seen. Set again while it disappears, it comes back.
  bool Active = false;

  void Show() { Owner().SetActive(true); }
  using Actions = Methods<Method<&AutoHideDeselectHandler::Show>>;

  void OnEnabled() override { Appear(); }
  void OnDeselected(SelectedBy by) override;
  void OnDestroyed() override { KillTweens(); }

 private:
  void Appear();
  void KillTweens();

  std::optional<Vec3> scale_;  ///< as it was when it was first shown
  Sequence appearSequence_;
  Sequence disappearSequence_;
};

}  // namespace quillon
