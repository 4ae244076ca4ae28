/*
 * Keeps scoring and flight apart by giving each its own event, while a third one puts the panel's
 * sorting back after a lesson.
 */
#pragma once
#include "engine/draw/animation/ParticleSystem.h"
#include "engine/draw/animation/SkeletonView.h"
#include "events/CommonEvents.h"
#include "gameplay/fever/GameplayFeverController.h"

namespace quillon {

/// Balloons that hang on tiles fly to the score when their tiles are taken. No event of that kind runs today.
class BalloonFever final : public GameplayFeverController,
                           public IEventReceiver<GameplayEvents::IncrementFeverScore>,
                           public IEventReceiver<GameplayEvents::AnimateFeverBalloon>,
                           public IEventReceiver<CommonEvents::TutorialCompleted> {
 public:
  // This and the next name a skin and an animation inside the skeleton's data, and have to match
  // it letter for letter.
  static constexpr const char* BalloonIdleSkin = "_BALLOON/_IDLE";
  static constexpr const char* BalloonIdleAnim = "_IDLE_ANIM_2";

  // Used as it stands, not copied like the templates: Initialize switches it on and loops its idle
  // animation.
  Ref<SkeletonView> BalloonSkeleton;
  // Templates.
  Ref<ParticleSystem> BalloonBlast;
  // Copied onto each balloon that flies.
  Ref<ParticleSystem> BalloonTrail;
  // Copied at each landing, slightly above the score image.
  Ref<ParticleSystem> BalloonImpact;
  using Members = Fields<GameplayFeverController::Members, Field<&BalloonFever::BalloonSkeleton>,
                         Field<&BalloonFever::BalloonBlast>, Field<&BalloonFever::BalloonTrail>,
                         Field<&BalloonFever::BalloonImpact>>;

  void Initialize(bool initializedBySave, bool isDailyChallenge) override;
  void OnEvent(GameplayEvents::IncrementFeverScore e) override;
  void OnEvent(GameplayEvents::AnimateFeverBalloon e) override;
  void OnEvent(CommonEvents::TutorialCompleted e) override;

 private:
  // Runs at the end of each flight.
  void Land();
};

}  // namespace quillon
