/*
 * Shows the clock of a timed level, from its arrival to its last seconds. Either of two events
 * brings it in; both rewind the saved animation time and raise TimedLevelStart when their
 * animation is complete. From then on SetCountDownText writes the time and sets the clock ticking,
 * while SetClockTicking keeps the animation's place in elapsed_ across pauses and changes of look.
 * Added time flies in as an object of its own, and its landing comes back as an event that scales
 * the text.
 */
#include "gameplay/hud/GameplayCountdownParent.h"

#include "app/Feedback.h"
#include "data/assets/Motions.h"
#include "engine/scene/Instantiate.h"
#include "engine/tween/Tweens.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "framework/tweens/AnimationItems.h"
#include "framework/utils/UtilsDate.h"
#include "framework/utils/UtilsSkeleton.h"
#include "gameplay/hud/GameplayAnimatedAddedTime.h"

namespace quillon {
namespace {

constexpr Vec3 ClockCenter{0, 0.35f}, ClockTop{0, 0.44f}, AboveClock{0, 0.5f};  ///< from its place
constexpr std::int64_t LastSeconds = 9;                                         ///< that can be heard

}  // namespace

void GameplayCountdownParent::OnEnabled() {
  MorvelSubscriber::OnEnabled();
  SetInFront(false);
  // SetClockTicking takes a time scale above 0 as a sign that the clock runs, so it has to start
  // at 0.
  CountdownClock->TimeScale = 0;
  CountdownClock->Owner().SetActive(false);
  Owner().Get<CanvasGroup>()->Alpha = 0;
  CountdownParticle->Play("animation");
  UtilsSkeleton::Complete(*CountdownParticle);
  CountdownParticle->Owner().SetActive(false);
  // A scaling loop that was cut short may have left the text at another size.
  CountdownText->Place().SetLocalScale(1);
}

void GameplayCountdownParent::OnDestroyed() {
  MorvelSubscriber::OnDestroyed();
  activeCountdownScaleLoop_.Kill();
}

/// A booster darkens what it doesn't concern, but never the time.
void GameplayCountdownParent::SetInFront(bool isInFront) const {
  // Without a canvas of its own the countdown keeps its place in the drawing order.
  if (auto* canvas = Owner().Get<Canvas>()) canvas->OverridesSorting = isInFront;
}

// The clock arrives.

void GameplayCountdownParent::OnEvent(GameplayEvents::GameplayClockAnimation e) {
  elapsed_ = 0;
  // The level's time starts only once the clock has landed. The flying object is checked again, as
  // it may have been destroyed on the way.
  auto arrive = [this, clock = e.ClockObject] {
    ShowClock();
    if (clock) clock->Destroy();
    InvokeTimedLevelStart();
  };
  MotionOf(AnimationLoopLabel::TileRushClockLoop)
      .StartAnim(e.ClockObject, {}, {}, CountdownClock->Place().Position() + ClockCenter)
      .OnCompleted(arrive, this);
  FadeIn();
}

void GameplayCountdownParent::OnEvent(GameplayEvents::FullTileRushAnimation) {
  elapsed_ = 0;
  ShowClock();
  Place().SetLocalScale(0.5f);
  Tweens::Scale(&Owner(), 1, 0.35f).Ease(Curve{ClockAppearScaleCurve});
  // The start of the level hangs on the fade, not on the scaling, which takes 0.35 seconds
  // whatever the fade's duration is.
  FadeIn().OnCompleted([this] { InvokeTimedLevelStart(); }, this);
}

void GameplayCountdownParent::ShowClock() {
  PlaySound(Sounds::Collide);
  ThrowParticle(ClockHitParticle, CountdownClock->Place().Position() + ClockTop, true);
  CountdownClock->Owner().SetActive(true);
  CountdownParticle->Owner().SetActive(true);
}

Tween GameplayCountdownParent::FadeIn() {
  // The tween is returned so that a caller can wait for its end; the flying clock has its own end
  // and ignores it.
  const auto& fade = MotionOf<DoFade>(AnimationItemLabel::TileRushCountdownFadeIn);
  return Tweens::Fade(Owner().Get<CanvasGroup>(), fade.alpha, fade.Duration).Ease(fade.Ease).Delay(fade.Delay);
}

void GameplayCountdownParent::ThrowParticle(Ref<ParticleSystem> thrownParticle, Vec3 position, bool moveForward) {
  if (!thrownParticle) return;
  auto& particle = *Instantiate(thrownParticle->Owner(), nullptr, position).Get<ParticleSystem>();
  if (!moveForward) return;
  // In front of popups with a lower order, so that the hit isn't covered by them.
  particle.Layer = SortingLayer::Popup;
  particle.Order = 9900;
}

void GameplayCountdownParent::InvokeTimedLevelStart() const { EventBus<GameplayEvents::TimedLevelStart>::Raise({}); }

// It ticks.

void GameplayCountdownParent::SetCountDownText(std::int64_t seconds, bool emergency, bool keepPaused) {
  const std::int64_t shown = std::max<std::int64_t>(seconds, 0);
  // Sounds only when the number falls: 10 to 9 ticks, a second call with 9 is silent, and so is a
  // rise from 5 to 9. The first call is silent too, as seconds_ starts at 0.
  if (shown <= LastSeconds && shown < seconds_) {
    PlaySound(Sounds::OutOfTimeClockTicking);
  }
  seconds_ = shown;
  UtilsDate::SetColonTimeToText(*CountdownText, double(shown), {.KeepZeroDigit = true});
  // At zero the clock isn't started, but it isn't stopped here either; that takes SetClockTicking
  // with active false.
  if (seconds > 0 && !keepPaused) SetClockTicking(/*active=*/true, emergency);
}

void GameplayCountdownParent::SetClockTicking(bool active, bool emergency) {
  SkeletonView& clock = *CountdownClock;
  if (!active) {
    // The time scale is asked as well, because a clock started while its object was inactive runs
    // without the flag. A clock that already stands keeps the time saved before.
    if (clockTicking_ || clock.TimeScale > 0) elapsed_ = clock.Track().Time();
    clockTicking_ = false;
    clock.TimeScale = 0;
    return;
  }
  // Calls come again with each new time; without this the loop would be set up anew every time.
  if (clockTicking_ && emergency == clockEmergency_) return;
  if (clockTicking_) elapsed_ = clock.Track().Time();  // the other look goes on where this one is
  clock.TimeScale = 1;
  clock.Loop(emergency ? "_end_of_time" : "_time").SetTime(elapsed_);
  clockEmergency_ = emergency;
  // An inactive clock doesn't count as ticking, so the next call after ShowClock sets the loop up
  // again.
  clockTicking_ = clock.Owner().IsActive();
}

// More time.

void GameplayCountdownParent::OnEvent(GameplayEvents::AnimateTileRushAddedTime e) {
  // The text flies to a point 0.5 above the clock's place and runs the callback when it lands.
  e.AddedTimeObject->Initialize(e.AddedDuration, CountdownClock->Place().Position() + AboveClock, e.Callback);
}

void GameplayCountdownParent::OnEvent(GameplayEvents::SetGameplayCountdownParticle) {
  CountdownParticle->Play("animation");
  activeCountdownScaleLoop_ =
      MotionOf(AnimationLoopLabel::TileRushCountdownScaleLoop).StartAnim(&CountdownText->Owner());
}

}  // namespace quillon
