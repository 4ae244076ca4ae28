#pragma once
#include <cstdint>

#include "engine/draw/animation/ParticleSystem.h"
#include "engine/draw/animation/SkeletonView.h"
#include "engine/scene/References.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Text.h"
#include "events/GameplayEvents.h"
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

/// The clock of a level that has to be won in time: it arrives from the popup that introduces the level, ticks, and
/// warns when the time runs out. No level has a clock today.
class GameplayCountdownParent : public MorvelSubscriber,
                                public IEventReceiver<GameplayEvents::GameplayClockAnimation>,
                                public IEventReceiver<GameplayEvents::FullTileRushAnimation>,
                                public IEventReceiver<GameplayEvents::SetGameplayCountdownParticle>,
                                public IEventReceiver<GameplayEvents::AnimateTileRushAddedTime>,
                                public IEventReceiver<GameplayEvents::StopCountdownClock>,
                                public IEventReceiver<GameplayEvents::SetGameplayCountdownColor>,
                                public IEventReceiver<GameplayEvents::SetBoosterAnimationSorting> {
 public:
  Ref<Text> CountdownText;
  Ref<SkeletonView> CountdownClock;
  Ref<SkeletonView> CountdownParticle;
  Ref<ParticleSystem> ClockHitParticle;  ///< a template
  std::vector<float> ClockAppearScaleCurve{0, 1};
  using Members =
      Fields<Field<&GameplayCountdownParent::CountdownText>, Field<&GameplayCountdownParent::CountdownClock>,
             Field<&GameplayCountdownParent::CountdownParticle>, Field<&GameplayCountdownParent::ClockHitParticle>,
             Field<&GameplayCountdownParent::ClockAppearScaleCurve>>;

  /// The last ones can be heard. Time that is left starts the clock, unless it is paused.
  void SetCountDownText(std::int64_t seconds, bool emergency, bool keepPaused);
  void SetClockTicking(bool active, bool emergency);
  static void ThrowParticle(Ref<ParticleSystem> thrownParticle, Vec3 position, bool moveForward);
  void InvokeTimedLevelStart() const;

  void OnEnabled() override;
  void OnDestroyed() override;
  void OnEvent(GameplayEvents::GameplayClockAnimation e) override;
  void OnEvent(GameplayEvents::FullTileRushAnimation) override;
  void OnEvent(GameplayEvents::SetGameplayCountdownParticle) override;
  void OnEvent(GameplayEvents::AnimateTileRushAddedTime e) override;
  void OnEvent(GameplayEvents::StopCountdownClock) override { SetClockTicking(/*active=*/false, /*emergency=*/false); }
  void OnEvent(GameplayEvents::SetGameplayCountdownColor e) override { CountdownText->SetColor(e.Color); }
  void OnEvent(GameplayEvents::SetBoosterAnimationSorting e) override { SetInFront(!e.End); }

 private:
  void SetInFront(bool isInFront) const;
  void ShowClock();
  Tween FadeIn();

  Tween activeCountdownScaleLoop_;
  bool clockTicking_ = false;
  bool clockEmergency_ = false;
  float elapsed_ = 0;  ///< where the clock's animation stood when it stopped
  std::int64_t seconds_ = 0;
};

}  // namespace quillon
