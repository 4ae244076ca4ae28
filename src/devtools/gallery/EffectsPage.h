#pragma once
#include "engine/core/Task.h"
#include "engine/draw/animation/SkeletonView.h"
#include "engine/scene/References.h"

namespace quillon {

/// The gallery's page of effects: a chest to open, and buttons that show each effect above it.
class EffectsPage : public Component {
 public:
  Ref<SkeletonView> Chest;
  Ref<Object> Stage;  ///< effects are seen here
  using Members = Fields<Field<&EffectsPage::Chest>, Field<&EffectsPage::Stage>>;

  void OpenChest();
  void Show(std::string effect);
  using Actions = Methods<Method<&EffectsPage::OpenChest>, Method<&EffectsPage::Show>>;

 private:
  Task<> OpenAndClose();

  Task<> opening_;
};

}  // namespace quillon
