#pragma once
#include <string>

#include "engine/core/Task.h"
#include "engine/draw/SkeletonView.h"
#include "engine/scene/References.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace quillon {

/// A screen of the tower's own for a chest: it covers the tower, opens at a tap, and closes both at the next. The tower
/// holds it ready, but lets its chests fly to the stage that all chests share.
class StreakChestPopup : public Component {
 public:
  Ref<Text> TitleText;
  Ref<Text> ContinueText;
  Ref<Image> Background;
  Ref<SkeletonView> ChestSkeleton;
  Ref<Object> Frame;  ///< all of the tower that it covers

  using Self = StreakChestPopup;
  using Members = Fields<Field<&Self::TitleText>, Field<&Self::ContinueText>, Field<&Self::Background>,
                         Field<&Self::ChestSkeleton>, Field<&Self::Frame>>;

  Task<> ShowReward(std::string skin);
  void ClickActionChest();
  using Actions = Methods<Method<&StreakChestPopup::ClickActionChest>>;

  void OnStep() override;
  void OnDestroyed() override;

 private:
  Task<> IdleJump();
  Task<> Open();

  SkeletonTrack idle_;
  bool isOpen_ = false;
};

}  // namespace quillon
