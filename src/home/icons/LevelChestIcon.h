#pragma once

#include <optional>

#include "engine/draw/animation/SkeletonView.h"
#include "framework/widgets/MorvelProgressBar.h"
#include "home/icons/BaseHomeIcon.h"
#include "home/icons/LevelChestDataContainer.h"

namespace quillon {

/// A chest above a bar that grows with each level won. When it is full, the chest jumps to the middle of the screen and
/// opens.
class LevelChestIconInner : public BaseHomeIconInner, public IEventReceiver<MetaEvents::MetaPageEnabled> {
 public:
  Ref<MorvelProgressBar> ProgressBar;
  Ref<Text> ProgressText;
  Ref<SkeletonView> ChestObject;
  std::vector<float> AnimationCurve;  ///< of the chest's jump
  Signal<> FinishAction;              ///< the chest's rewards have flown

  using Members = Fields<Field<&LevelChestIconInner::ProgressBar>, Field<&LevelChestIconInner::ProgressText>,
                         Field<&LevelChestIconInner::ChestObject>, Field<&LevelChestIconInner::AnimationCurve>,
                         Field<&LevelChestIconInner::FinishAction>>;

  using BaseHomeIconInner::Initialize;
  void Initialize(std::shared_ptr<const VeskLevelChestConfig> config);
  Task<IconInitResponse> InitAction();
  void AnimateProgressBar(bool hide);

  void SetName() override { IconName = "LevelChest"; }
  void ClickActionIcon() override {}
  /// It has no tooltip.
  void AddOnEnableEvent(std::function<void(TutorialTriggerAction)> action, std::function<bool()> tooltipCheck) override;

  void OnEnabled() override;

 private:
  /// What a win has changed, until the icon's turn has shown it.
  struct Win {
    std::int32_t OldProgress = 0;
    std::int32_t OldGoal = 0;
    bool HasReachedChest = false;
  };

  void OnEvent(MetaEvents::MetaPageEnabled) override;

  void CheckForInputBlock();
  void QueueChest(const LevelChestModel& chest);
  Task<> AnimateLevelWin(Win win);
  void ChestEntityAction(const LevelChestModel& chest);
  void ShowStretch();

  std::optional<LevelChestDataContainer> data_;
  std::optional<Win> win_;
};

/// Shows the level chest from the level on that the configuration names.
class LevelChestIconOuter : public BaseHomeIconOuter, public IEventReceiver<MetaEvents::MetaDataInitialized> {
 public:
  Task<IconInitResponse> InitAction(IconTurn turn) override;

 private:
  void OnEvent(MetaEvents::MetaDataInitialized) override;

  bool IsUnlocked() const;
  LevelChestIconInner& Inner() const { return dynamic_cast<LevelChestIconInner&>(*InnerParent); }

  std::shared_ptr<const VeskLevelChestConfig> config_;
};

}  // namespace quillon
