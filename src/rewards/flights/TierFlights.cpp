/*
 * Sends the rewards of a tier from the middle of the screen to their counters. StartTierFlights
 * gives each reward a target; one without is settled at once, the others become Flight records
 * with a spot and a delay. Start then picks the animation by kind, and each animation makes its
 * icons from the templates of the current RewardStage. Landing callbacks carry their own copy of
 * the Flight, since they run after the list is gone. The last flight alone reports to the
 * controller that the tier has arrived. AnimateObject uses the same parts for a single icon that
 * belongs to no tier.
 */
#include "rewards/flights/TierFlights.h"

#include <algorithm>

#include "data/Game.h"
#include "data/assets/AnimationData.h"
#include "data/persistence/SaveManager.h"
#include "data/records/CurrencyEntity.h"
#include "engine/core/Random.h"
#include "engine/scene/Instantiate.h"
#include "engine/ui/Text.h"
#include "events/CommonEvents.h"
#include "framework/core/LogManager.h"
#include "rewards/RewardAnimationController.h"
#include "rewards/RewardMechanicController.h"
#include "rewards/flights/Landing.h"
#include "rewards/flights/RewardSpots.h"
#include "rewards/flights/RewardStage.h"

namespace quillon {
namespace {

RewardAnimationController& Controller() { return *PlayedGame().RewardAnimationController; }

/// One reward on its way.
struct Flight {
  AnimatedRewardParameters Reward;
  RewardTargets Targets;
  Ref<Object> Target;
  // In the units of RewardTargets::Point, where 1 is 100 units of the area.
  Vec2 Spot;
  float Delay = 0;
  bool LastInTier = false;

  // Landings may call this without asking whether they are the last. A flight of several icons
  // must call it for its last icon only, or the tier would end more than once.
  void EndTier() const {
    if (LastInTier) Controller().Arrive();
  }
  // The template has to carry a View, as the result is dereferenced at once.
  template <class View>
  View& Make(const Object& original, Vec2 spot) const {
    return *Instantiate(original, Targets.Area.Get(), Targets.Point(spot)).Get<View>();
  }
  // Fills in what all flights of a single icon share. The caller adds a sprite or changes the
  // delay before it hands the result to Initialize.
  BoosterFlight AsSingleIcon(Asset<AnimationLoop> move, std::function<void()> landed) const {
    const RewardStage& stage = RewardStage::Current();
    return {.Arrival1 = stage.ArrivalSequence1,
            .Arrival2 = stage.ArrivalSequence2,
            .Move = std::move(move),
            .Target = Target,
            .Delay = Delay,
            .ArrivalParticle = stage.ArrivalParticle,
            .Callback = std::move(landed),
            .LastInTier = LastInTier};
  }
};

/// Of coins and stars.
int IconCount(std::int32_t quantity) {
  // Never more icons than units: if the table says 5 for a quantity of 3, 3 fly. A quantity of 0
  // gives none.
  return std::min(RewardSpots::GetThresholdAnimatedCount(Animations(), quantity), quantity);
}

/// None for a reward that shows no icon here.
Ref<Object> TargetOf(const AnimatedRewardParameters& reward, const RewardTargets& targets) {
  if (const auto* currency = std::get_if<CurrencyType>(&reward.Type)) {
    if (*currency == CurrencyType::Life) return targets.Lives;
    // Coins and stars end their flight with their last icon. With no icon nothing would ever land,
    // so such a reward must not get a target. Lives are answered before this, as they fly as one
    // icon whatever the quantity.
    if (IconCount(reward.Quantity) < 1) return nullptr;
    if (*currency == CurrencyType::Coin) return targets.Coins;
    return *currency == CurrencyType::Star ? targets.Stars : nullptr;
  }
  if (!BoosterSpriteOf(reward.Type)) return nullptr;
  // Must agree with AnimateTimedBooster, which moves unlimited life by the upward sequence and the
  // rest by the downward one.
  return reward.Type == RewardKind(TimedBoosterType::UnlimitedLife) ? targets.Lives : targets.PlayButton;
}

void ShowAllStars() { EventBus<CommonEvents::StarUpdated>::Raise({.Stars = Wallet().Stars}); }

/// A counter doesn't wait for what can't fly to it.
void ArriveUnseen(const AnimatedRewardParameters& reward) {
  if (reward.Type == RewardKind(CurrencyType::Coin))
    PlayedGame().RewardMechanicController->LetCoinsShow(reward.Quantity);
  if (reward.Type == RewardKind(CurrencyType::Star)) ShowAllStars();
  if (const auto* timed = std::get_if<TimedBoosterType>(&reward.Type)) ResetDisplayMargin(*timed);
}

// Coins.

void SpawnFloatingText(const Flight& flight) {
  const RewardStage& stage = RewardStage::Current();
  const Ref<Object> container =
      Instantiate(*stage.FloatingTextContainer, flight.Targets.Area.Get(), flight.Targets.Point(flight.Spot));
  const Ref<Text> text = container->GetInChildren<Text>();
  text->SetContent(JoinText("+", flight.Reward.Quantity));
  // The text starts 0.5 ahead of its coins, but not before now: a delay of 0.75 becomes 0.25, and
  // one of 0.2 becomes 0.
  const float delay = std::max(0.f, flight.Delay - 0.5f);
  stage.FloatingTextUp->StartSingle(container).Delay(delay);
  // Fading in leads to fading out, and that destroys the container. The references are captured by
  // value because both steps run after this function has returned.
  auto fadeOut = [container, text, out = stage.FloatingTextOut] {
    out->StartSingle(text).OnCompleted([container] { container->Destroy(); }, container);
  };
  stage.FloatingTextIn->StartSingle(text).Delay(delay).OnCompleted(fadeOut, container);
}

void LandCoin(const Flight& flight, const CoinIcon& coin) {
  CountCoin(coin);
  Punch(flight.Target);
  // The last coin leaves before the hit effect below, so a coin that is both first and last shows
  // none.
  if (coin.IsLast()) return flight.EndTier();
  LogManager::Log("coin reward animation callback log added quantity is ", coin.Worth(), " and incrementing");
  if (coin.Index == 0)
    Controller().DestroyWithNextLevel(LeaveHitEffect(*RewardStage::Current().HitParticle1, flight.Target));
}

// Both parameters are taken by value: the coroutine goes on a frame later, when the caller's
// flights no longer exist.
Task<> InstantiateCoins(Flight flight, CurrencyFlight way) {
  const Ref<AnimatedRewardCurrency> coin =
      flight.Make<AnimatedRewardCurrency>(*RewardStage::Current().AnimatedRewardCoin, flight.Spot);
  co_await NextFrame();
  // The coin may have been destroyed during the frame.
  if (!coin) co_return;
  // Worked out anew, since the area may have moved or turned in that frame.
  coin->Place().SetPosition(flight.Targets.Point(flight.Spot));
  coin->Initialize(std::move(way));
}

void AnimateCoins(const Flight& flight, bool scattersDown) {
  SpawnFloatingText(flight);
  const int count = IconCount(flight.Reward.Quantity);
  for (int i = 0; i < count; ++i) {
    const CoinIcon coin{.Quantity = flight.Reward.Quantity, .Index = i, .Count = count};
    // Coins share one spot and follow each other in time: with a delay of 0.5 and an interval of
    // 0.1, the third starts at 0.7. Only the last is marked for sorting, and only the others send
    // the move event.
    InstantiateCoins(flight, {.Arrival = RewardStage::Current().CurrencyArrivalSequence,
                              .Move = Animations().AnimationLoops.At(AnimationLoopLabel::CoinMoveUpLoop),
                              .Target = flight.Target,
                              .Delay = flight.Delay + float(i) * Animations().AnimatedCurrencyDelay,
                              .Callback = [=] { LandCoin(flight, coin); },
                              .LastInSorting = coin.IsLast(),
                              .LevelWin = flight.Reward.LevelWin,
                              .SendMoveEvent = !coin.IsLast(),
                              .ScattersDown = scattersDown});
  }
}

// Stars and lives. Nothing in this game lets any fly.

void LandStar(const Flight& flight, bool isLast) {
  // Earlier icons add one each and the last sends the wallet's total, so the counter ends right
  // even if there are fewer icons than stars. For 12 stars in 5 icons, four add one and the fifth
  // sets the total.
  isLast ? ShowAllStars() : EventBus<CommonEvents::StarUpdated>::Raise({.Stars = 1, .Increment = true});
  PlaySound(Sounds::StarCollect);
  PlayHaptic(Haptic::StarCollide);
  Punch(flight.Target);
  LeaveHitEffect(*RewardStage::Current().HitParticle1, flight.Target);
  if (isLast) flight.EndTier();
}

void AnimateStar(const Flight& flight) {
  const RewardStage& stage = RewardStage::Current();
  // Stars set off from this fixed spot and not from that of their flight.
  const Vec2 spot = RewardSpots::GetPositionByTier(0, 0, /*levelWin=*/true);
  const int count = IconCount(flight.Reward.Quantity);
  for (int i = 0; i < count; ++i) {
    const bool isLast = i == count - 1;
    // Scatters the icons by up to 0.2, which is 20 units of the area. The last one always lies at
    // the lower edge of that range.
    const Vec2 aside{Random::Shared().Float(-0.2f, 0.2f), isLast ? -0.2f : Random::Shared().Float(-0.2f, 0.2f)};
    BoosterFlight way = flight.AsSingleIcon(stage.SpinMoveSequenceUp, [=] { LandStar(flight, isLast); });
    way.Delay += float(i) * Animations().AnimatedCurrencyDelay;
    flight.Make<AnimatedRewardBooster>(*stage.AnimatedRewardStar, spot + aside).Initialize(std::move(way), 0);
  }
}

void AnimateLife(const Flight& flight) {
  const RewardStage& stage = RewardStage::Current();
  BoosterFlight way = flight.AsSingleIcon(stage.MoveSequenceUp, [flight] {
    // The wallet is read on landing, so the counter gets the number of that moment and not that of
    // the start.
    EventBus<CommonEvents::LifeUpdated>::Raise({.Lives = Wallet().Lives});
    PlaySound(Sounds::LifeCollect);
    PlayHaptic(Haptic::LifeCollide);
    Punch(flight.Target);
    LeaveHitEffect(*RewardStage::Current().HitParticle1, flight.Target);
    flight.EndTier();
  });
  way.NoX = true;
  flight.Make<AnimatedRewardBooster>(*stage.AnimatedRewardLife, flight.Spot)
      .Initialize(std::move(way), flight.Reward.Quantity);
}

// Boosters.

void AnimateBooster(const Flight& flight) {
  const RewardStage& stage = RewardStage::Current();
  BoosterFlight way = flight.AsSingleIcon(stage.MoveSequenceDown, [flight] {
    LandBooster(flight.Target);
    flight.EndTier();
  });
  // TargetOf has already turned away rewards without a sprite, so there is one here.
  way.Sprite = BoosterSpriteOf(flight.Reward.Type);
  flight.Make<AnimatedRewardBooster>(*stage.AnimatedRewardBooster, flight.Spot)
      .Initialize(std::move(way), flight.Reward.Quantity);
}

void AnimateTimedBooster(const Flight& flight, TimedBoosterType type) {
  const RewardStage& stage = RewardStage::Current();
  const bool isLife = type == TimedBoosterType::UnlimitedLife;
  BoosterFlight way = flight.AsSingleIcon(isLife ? stage.MoveSequenceUp : stage.MoveSequenceDown, [=] {
    // Saved before the landing is shown, and for these two kinds only.
    if (isLife || type == TimedBoosterType::FeverX2) SaveManager::SaveTimedBoosterEntity();
    LandTimedBooster(type, flight.Target);
    flight.EndTier();
  });
  way.Sprite = BoosterSpriteOf(type);
  flight.Make<AnimatedRewardBooster>(*stage.AnimatedRewardBooster, flight.Spot)
      .Initialize(std::move(way), type, flight.Reward.Seconds);
}

// The order matters: boosters are what remains after the other kinds. A currency other than these
// three doesn't get here, because TargetOf has no target for it.
void Start(const Flight& flight, bool coinsScatterDown) {
  const RewardKind& kind = flight.Reward.Type;
  if (kind == RewardKind(CurrencyType::Coin)) return AnimateCoins(flight, coinsScatterDown);
  if (kind == RewardKind(CurrencyType::Star)) return AnimateStar(flight);
  if (kind == RewardKind(CurrencyType::Life)) return AnimateLife(flight);
  if (const auto* timed = std::get_if<TimedBoosterType>(&kind)) return AnimateTimedBooster(flight, *timed);
  AnimateBooster(flight);
}

}  // namespace

bool StartTierFlights(const std::vector<AnimatedRewardParameters>& rewards, const RewardTargets& targets,
                      const TierStart& start) {
  std::vector<Flight> flights;
  const auto count = std::int32_t(rewards.size());
  // The index counts rewards without a target too, so they leave a gap in place and time. If the
  // second of three has none, the others take places 0 and 2 and start two intervals apart.
  for (std::int32_t index = 0; index < count; ++index) {
    const AnimatedRewardParameters& reward = rewards[std::size_t(index)];
    const Ref<Object> target = TargetOf(reward, targets);
    if (!target) {
      ArriveUnseen(reward);
      continue;
    }
    flights.push_back({.Reward = reward,
                       .Targets = targets,
                       .Target = target,
                       .Spot = RewardSpots::GetPositionByTier(count, index, reward.LevelWin, start.CustomPosition),
                       .Delay = start.Delay + float(index) * Animations().RewardSortingInterval});
  }
  // No landing will come to end the tier, so the caller has to learn it from the result.
  if (flights.empty()) return false;
  // Marked only now, as the last reward of the list may have had no target, and before Start, as
  // the callbacks copy the flight.
  flights.back().LastInTier = true;

  // Looks at the whole list, so an unlimited life that has no target also keeps the coins from
  // scattering down.
  const bool hasUnlimitedLife =
      std::ranges::count(rewards, RewardKind(TimedBoosterType::UnlimitedLife), &AnimatedRewardParameters::Type) > 0;
  for (const Flight& flight : flights) Start(flight, /*coinsScatterDown=*/!hasUnlimitedLife);
  return true;
}

void AnimateObject(const ObjectFlight& object, const RewardTargets& targets) {
  const RewardStage& stage = RewardStage::Current();
  // The reward stays empty and LastInTier false, so this landing plays its effects without telling
  // the controller of an arrival.
  const Flight flight{.Targets = targets, .Target = object.Target, .Spot = object.Spot, .Delay = object.Delay};
  BoosterFlight way = flight.AsSingleIcon(stage.MoveSequenceDown, [flight] {
    Punch(flight.Target);
    PlaySound(Sounds::Collide);
    PlayHaptic(Haptic::BoosterCollide);
    LeaveHitEffect(*RewardStage::Current().HitParticle1, flight.Target);
  });
  way.Sprite = object.Sprite;
  flight.Make<AnimatedRewardObject>(*stage.AnimatedRewardObject, object.Spot)
      .Initialize(std::move(way), object.SecondarySprite, object.Quantity);
}

}  // namespace quillon
