/*
 * Moves the icons of a currency from their burst to the counter. A coin of the waiting list
 * scatters and hangs until `MoveDispersedCurrency`, which the last one to arrive, or one marked
 * for it, raises for all. Icons from a chest settle in a fan instead and leave on the same event
 * through their own `Leave`; likes don't fly, but are handed to their counter. The last icon of a
 * reward also starts the next tier, on landing or, after a level win, earlier.
 */
#include "rewards/flights/AnimatedRewardCurrency.h"

#include <cmath>
#include <numbers>

#include "data/Game.h"
#include "engine/core/Random.h"
#include "engine/draw/animation/FlipBook.h"
#include "engine/ui/Image.h"
#include "events/CommonEvents.h"
#include "framework/tweens/TweenSequenceController.h"
#include "rewards/RewardAnimationController.h"
#include "rewards/flights/RewardStage.h"

namespace quillon {

// A coin of the waiting list.

void AnimatedRewardCurrency::Initialize(CurrencyFlight flight) {
  flight_ = std::move(flight);
  StartTurning();
  Animate();
}

void AnimatedRewardCurrency::StartTurning() {
  if (!Animator) return;
  CurrencyImage->SetEnabled(false);
  Animator->Owner().SetActive(true);
  Animator->PlayFromAnywhere();
}

void AnimatedRewardCurrency::Animate() {
  Random& random = Random::Shared();
  const float across = random.Float(-50, 50), along = random.Float(-200, -150);
  // The root spreads the coins evenly over a disc; without it they would crowd in the middle. With
  // a `Burst` of 100, a random 0.25 gives a reach of 50, and the inner half gets a quarter of the
  // coins, as it has a quarter of the area.
  const float angle = random.Float(0, 2 * std::numbers::pi_v<float>), reach = Burst * std::sqrt(random.Float());
  // The disc's centre lies 150 to 200 units down and up to 50 to either side, or the same turned
  // to the left.
  const Vec2 scatter = (flight_.ScattersDown ? Vec2{across, along} : Vec2{along, across}) +
                       Vec2{std::cos(angle), std::sin(angle)} * reach;

  const Sequence arrival = SequenceController->StartLoop(*flight_.Arrival, Owner(), {}, CurrencyImage, scatter);
  // The one that sends the event bursts out at once; its delay then counts only for the way to the
  // counter.
  arrival.Delay(flight_.SendMoveEvent ? 0 : flight_.Delay);
  if (flight_.LastInSorting || flight_.SendMoveEvent) {
    arrival.OnCompleted([] { EventBus<AnimationEvents::MoveDispersedCurrency>::Raise({}); });
  }
}

void AnimatedRewardCurrency::OnEvent(AnimationEvents::MoveDispersedCurrency) {
  // One that was made in this very frame doesn't know its way yet.
  if (isMoving_ || !flight_.Move) return;
  // Set before `Leave`, because icons from a chest stop their arrival there, and `Settle` must see
  // that they are on their way.
  isMoving_ = true;
  Leave();
}

void AnimatedRewardCurrency::Leave() {
  // Without a counter it goes where it is, and still tells who waits for it.
  const Vec3 target = (flight_.Target ? flight_.Target->Place() : Place()).Position();
  SequenceController->StartLoop(*flight_.Move, Owner(), {}, {}, target)
      .Delay(flight_.Delay)
      .OnStarted([this] { StartLevelWinWait(); }, this)
      .OnCompleted([this] { Land(); }, this);
}

/// The coin may have landed by then. A tier that waits keeps the playback from ending.
static Task<> StartNextTierSoon() {
  const Ref<RewardAnimationController> rewards = PlayedGame().RewardAnimationController;
  // Asked once and remembered, so that `SetOff` and `Arrive` stay a pair even if the answer
  // changes during the wait.
  const bool isMoreToCome = rewards->IsWaitingAnimation();
  if (isMoreToCome) rewards->SetOff();
  co_await Seconds(1);
  EventBus<AnimationEvents::AnimateNextTier>::Raise({});
  // Comes after the event, so that the playback is still held when the next tier is called.
  if (isMoreToCome) rewards->Arrive();
}

void AnimatedRewardCurrency::StartLevelWinWait() const {
  if (flight_.LevelWin && flight_.LastInSorting) StartNextTierSoon();
}

void AnimatedRewardCurrency::Land() {
  Owner().Destroy();
  // After a level win `StartNextTierSoon` raises this instead, so the next tier is called once for
  // a reward, not twice.
  if (flight_.LastInSorting && !flight_.LevelWin) EventBus<AnimationEvents::AnimateNextTier>::Raise({});
  if (flight_.Callback) flight_.Callback();
}

// Out of a chest.

void AnimatedEpisodeRewardCurrency::Initialize(CurrencyFlight flight, FanPlace place, float alpha) {
  // Flight and place have to be there before `Animate`, which reads both.
  flight_ = std::move(flight);
  place_ = place;
  Animate();
  CurrencyImage->Tint.a = alpha;
}

void AnimatedEpisodeRewardCurrency::ChangeSprite(SpriteRef sprite) { CurrencyImage->Sprite = std::move(sprite); }

void AnimatedEpisodeRewardCurrency::Animate() {
  appearLoop_ = SequenceController->StartLoop(*flight_.Arrival, Owner(), {}, CurrencyImage, place_.DirectionalVector)
                    .OnEnded([this] { Settle(); }, this);
}

void AnimatedEpisodeRewardCurrency::Settle() {
  if (!Game::Instance()) return;  // the end of the game has ended its tween
  const Asset<AnimationItem>* step = flight_.Arrival->AnimationItems.Find("scaleup");
  if (const auto* grown = step ? dynamic_cast<const DoScale*>(step->Shared().get()) : nullptr) {
    // Done before the check below, so that an icon whose arrival was cut short also leaves at its
    // full size.
    Place().SetLocalScale(grown->scale);
  }
  // An icon that is leaving must not be pulled back to its fan place.
  if (isMoving_ || Owner().IsDying()) return;
  appearLoop_ = MotionOf(AnimationItemLabel::EpisodeRewardMove2)
                    .StartSingle(Owner(), place_.Spot)
                    .OnCompleted([this] { CurrencyImage->Tint.a = 1; }, this);
}

void AnimatedEpisodeRewardCurrency::StopAppearing() {
  appearLoop_.Kill();
  // Icons that lay hidden under the others have to be seen once they part.
  CurrencyImage->Tint.a = 1;
}

void AnimatedEpisodeRewardCurrency::Leave() {
  // Stops the arrival first, or its motion and the flight would pull at the same icon.
  StopAppearing();
  StartTurning();
  AnimatedRewardCurrency::Leave();
}

void AnimatedEpisodeRewardCurrency::OnEvent(MetaEvents::LadderOfFameChestScreenDismissed) {
  Owner().Destroy();
  Tweens::Kill(Owner());
}

void AnimatedEpisodeLikeReward::Leave() {
  StopAppearing();
  // Ends with the icon: if that goes during the delay, nothing is handed over.
  HandOver().Under(LifeToken());
}

Task<> AnimatedEpisodeLikeReward::HandOver() {
  co_await Seconds(flight_.Delay);
  StartLevelWinWait();
  // The counter may be done with the icon before it is done counting.
  auto counted = [icon = Ref(Owner()), flight = flight_] {
    // Holds a copy of the flight rather than `this`, since the component goes with its icon, while
    // tier and callback must still be told.
    if (icon) icon->Destroy();
    if (flight.LastInSorting && !flight.LevelWin) EventBus<AnimationEvents::AnimateNextTier>::Raise({});
    if (flight.Callback) flight.Callback();
  };
  EventBus<CommonEvents::AnimateLikeCount>::Raise(
      {.Amount = flight_.Worth, .Callback = counted, .IsFeature = true, .LikeIcon = Owner()});
}

}  // namespace quillon
