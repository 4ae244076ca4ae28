#pragma once
#include "engine/draw/animation/SkeletonView.h"
#include "framework/popups/BasePopup.h"

namespace quillon {

/// The first thing that a new player sees: a hand takes three tiles alike, and they clear. Only its button closes it.
class GameplayTutorialPopup : public BasePopup {
 public:
  Ref<SkeletonView> Skeleton;
  using Members = Fields<BasePopup::Members, Field<&GameplayTutorialPopup::Skeleton>>;

  std::string GetName() const override { return "GameplayIntro"; }
  void BackgroundAction() override {}

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  Task<> PlayLesson();
};

}  // namespace quillon
