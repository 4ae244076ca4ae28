/*
 * Takes the icon of a booster from popping up to landing, as a chain of tween loops in which the
 * end of one starts the next. `Initialize` stores the flight, sets up picture and text, and calls
 * the virtual `Animate`. From the waiting list the icon arrives, shows itself and moves on by
 * itself; out of a chest it springs to its fan place and waits for `MoveEpisodeRewards`. Both ways
 * meet in `MoveToTarget`, which destroys the icon and reports the landing.
 */
#include "rewards/flights/AnimatedRewardBooster.h"

#include "engine/scene/Instantiate.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "framework/tweens/TweenSequenceController.h"
#include "rewards/AnimationHelper.h"
#include "rewards/flights/RewardStage.h"

namespace quillon {

template <class Item>
static const Item* FindStep(const AnimationLoop& loop, const std::string& name) {
  // Gives null if the loop has no step of that name, and also if the step is of another kind than
  // `Item`; callers then skip what they wanted of it.
  const Asset<AnimationItem>* step = loop.AnimationItems.Find(name);
  return step ? dynamic_cast<const Item*>(step->Shared().get()) : nullptr;
}

// From the waiting list.

void AnimatedRewardBooster::Initialize(BoosterFlight flight, std::int32_t quantity) {
  SetVariablesAndComponents(std::move(flight));
  // A single booster gets no text: it stays at the alpha of 0 from the setup, since `Animate` is
  // told not to fade it in.
  const bool hasQuantity = quantity > 1;
  if (hasQuantity) {
    QuantityText->SetContent(JoinText(flight_.NoX ? "" : "x", quantity));
    FixTextSize(30);
  }
  Animate(hasQuantity);
}

void AnimatedRewardBooster::Initialize(BoosterFlight flight, TimedBoosterType type, std::int64_t seconds) {
  SetVariablesAndComponents(std::move(flight));
  if (type == TimedBoosterType::UnlimitedLife) {
    InfinityImage->Owner().SetActive(true);
    FixTextSize(25);
    // Has to follow `FixTextSize`, which sets this to 0.
    QuantityText->SmallestSize = 16;  // hours and minutes are wider in Korean and Japanese
    QuantityText->Place().SetAnchoredPosition({0, -28.6f});
  } else {
    MiniInfinityImage->Owner().SetActive(true);
  }
  QuantityText->SetContent(AnimationHelper::GetDisplayStringFromSeconds(seconds, AnimationHelper::Days::AsHours));
  Animate(/*hasQuantity=*/true);
}

void AnimatedRewardBooster::SetVariablesAndComponents(BoosterFlight flight) {
  // The parameter is moved from here, so what follows must read `flight_`.
  flight_ = std::move(flight);
  ObjectImage->Tint.a = 0;
  QuantityText->Tint.a = 0;
  Place().SetLocalScale(0);
  if (flight_.Sprite) ObjectImage->Sprite = flight_.Sprite;
}

void AnimatedRewardBooster::FixTextSize(float size) {
  QuantityText->SmallestSize = 0;
  QuantityText->Size = size;
  QuantityText->Place().SetSize({100, 42});
}

void AnimatedRewardBooster::FadeIn(Ref<HasColor> thing) const {
  // Takes alpha and duration from the picture's own step and the same delay, so both appear
  // together. Without such a step the thing stays as transparent as it was.
  if (const auto* fade = FindStep<DoFade>(*flight_.Arrival1, "fadein")) {
    Tweens::Fade(thing, fade->alpha, fade->Duration).Delay(flight_.Delay);
  }
}

void AnimatedRewardBooster::Animate(bool hasQuantity) {
  if (hasQuantity) FadeIn(QuantityText);
  if (hasQuantity && MiniInfinityImage->Owner().IsSwitchedOn()) FadeIn(MiniInfinityImage);
  SequenceController->StartLoop(*flight_.Arrival1, Owner(), {}, ObjectImage, flight_.Target->Place().Position())
      .Delay(flight_.Delay)
      .OnCompleted([this] { ShowItself(); }, this);
}

void AnimatedRewardBooster::ShowItself() {
  auto leave = [this] {
    // Hung on the parent, because the icon itself is destroyed when it lands and would take the
    // particles along.
    if (flight_.ArrivalParticle) Instantiate(*flight_.ArrivalParticle, Owner().Parent(), Place().Position());
    MoveToTarget(0);
  };
  SequenceController->StartLoop(*flight_.Arrival2, Owner()).OnCompleted(leave, this);
}

void AnimatedRewardBooster::MoveToTarget(float delay) {
  auto land = [this] {
    // What follows still reads `flight_`, so this counts on the object outliving the call.
    Owner().Destroy();
    if (flight_.LastInTier) EventBus<AnimationEvents::AnimateNextTier>::Raise({});
    if (flight_.Callback) flight_.Callback();
  };
  // Without a target it moves to where it already is; the loop still runs, so the landing is
  // reported all the same.
  const Vec3 target = (flight_.Target ? flight_.Target->Place() : Place()).Position();
  SequenceController->StartLoop(*flight_.Move, Owner(), {}, {}, target).Delay(delay).OnCompleted(land, this);
}

void AnimatedRewardObject::Initialize(BoosterFlight flight, SpriteRef secondarySprite, std::int32_t quantity) {
  flight.LastInTier = false;
  SecondaryImage->Sprite = std::move(secondarySprite);
  SecondaryImage->Tint.a = 0;
  AnimatedRewardBooster::Initialize(std::move(flight), quantity);
  // Has to follow the base's `Initialize`, which stores the flight that `FadeIn` reads.
  FadeIn(SecondaryImage);
}

// Out of a chest.

void AnimatedEpisodeRewardBooster::Animate(bool hasQuantity) {
  Tweens::Fade(ObjectImage, 1, 0.1f);
  if (hasQuantity) Tweens::Fade(QuantityText, 1, 0.1f);
  if (MiniInfinityImage->Owner().IsSwitchedOn()) Tweens::Fade(MiniInfinityImage, 1, 0.1f);
  auto settle = [this] {
    // Brings the icon back from the point a little beyond to its spot. Kept in the same member as
    // the first throw, so that one kill stops whichever is running.
    appearing_ = MotionOf(AnimationItemLabel::EpisodeRewardMove2).StartSingle(Owner(), place_.Spot);
  };
  appearing_ = SequenceController->StartLoop(*flight_.Arrival1, Owner(), {}, ObjectImage, place_.DirectionalVector)
                   .Delay(flight_.Delay)
                   .OnCompleted(settle, this);
}

void AnimatedEpisodeRewardBooster::OnEvent(AnimationEvents::MoveEpisodeRewards) {
  // A second event is ignored, or the icon would fly and land twice.
  if (std::exchange(isMoving_, true)) return;
  // The player may be quicker than the fan: it leaves from where it is.
  appearing_.Kill();
  // The stopped throw may have left it half grown, so it gets the size that the arrival would have
  // ended with.
  if (const auto* grown = FindStep<DoScale>(*flight_.Arrival1, "scaleup")) Place().SetLocalScale(grown->scale);
  // The delay serves twice: an icon with 0.2 appears 0.2 seconds after the others' start, and
  // leaves 0.2 seconds after the event.
  MoveToTarget(flight_.Delay);
}

void AnimatedEpisodeRewardBooster::OnEvent(MetaEvents::LadderOfFameChestScreenDismissed) {
  // Leaves without a landing: with its tweens killed, neither the next tier nor the callback hears
  // of it.
  Owner().Destroy();
  Tweens::Kill(Owner());
}

}  // namespace quillon
