/*
 * Fans a chest's rewards out over home as icons and settles which landing closes the chest. Fan
 * walks the currencies and then the boosters, giving each a slot and a start delay, and hands the
 * icons it makes a landing callback. At most one landing carries the ending; where none does,
 * StartEpisodeAnimations can tie the ending to the moment the rewards move. A landing updates
 * sound, haptics and counters first and only then reaches EndChest, which frees input, runs the
 * chest's callback and lets the popups go on. SendChestRewardsHome has to follow the spreading,
 * because its events can only reach objects that already exist.
 */
#include "rewards/flights/ChestBurst.h"

#include <algorithm>
#include <limits>

#include "data/Game.h"
#include "data/assets/AnimationData.h"
#include "data/assets/MainAssetHolder.h"
#include "data/records/Amount.h"
#include "data/records/CurrencyEntity.h"
#include "engine/scene/Instantiate.h"
#include "engine/ui/Text.h"
#include "events/CommonEvents.h"
#include "events/CoreEvents.h"
#include "framework/core/InputBlock.h"
#include "framework/utils/StableSort.h"
#include "popups/AutoPopupManager.h"
#include "rewards/RewardAnimationController.h"
#include "rewards/flights/AnimatedRewardBooster.h"
#include "rewards/flights/EpisodeFloatingText.h"
#include "rewards/flights/Landing.h"
#include "rewards/flights/RewardStage.h"

namespace quillon {
namespace {

// The end of a chest.

enum class EndedBy { Currency, Booster };
// The order depends on what landed. After a currency, input is given back and the display values
// are reset before the callback runs; after a booster, the callback runs while input is still
// held. The popup manager comes last in both cases, so the callback has finished before the next
// popup gets its turn.
void EndChest(const std::function<void()>& callback, EndedBy by) {
  Game& game = PlayedGame();
  if (by == EndedBy::Currency) {
    GiveInputBack();
    game.RewardAnimationController->ResetDisplayValues();
  }
  if (callback) callback();
  if (by == EndedBy::Booster) GiveInputBack();
  game.AutoPopupManager->GoOnAfterRewards();
}

// Landings.

/// One icon of a currency.
struct Share {
  CurrencyEpisodeReward Reward;
  Ref<Object> Target;
  int Index = 0;
  int Count = 1;
  std::int32_t Worth = 0;

  bool IsLast() const { return Index + 1 == Count; }
};

void CountOther(const Share& share) {
  const bool isCosmetic = share.Reward.Type == CurrencyType::CosmeticCurrency;
  PlaySound(isCosmetic ? Sounds::CosmeticCurrencyCollect : Sounds::LikeCollect);
  PlayHaptic(Haptic::CoinCollide);
  if (!isCosmetic) return;
  // The last icon passes a change of 0, so the final figure raised is the wallet's own amount,
  // whatever the division into shares has rounded away.
  const std::int32_t shown = ChangedAmount(Wallet().CosmeticCurrency, share.IsLast() ? 0 : share.Worth);
  EventBus<CommonEvents::CosmeticCurrencyUpdated>::Raise({.CosmeticCurrency = shown});
}

void Land(const Share& share) {
  share.Reward.Type == CurrencyType::Coin
      ? CountCoin({.Quantity = share.Reward.Quantity, .Index = share.Index, .Count = share.Count})
      : CountOther(share);
  Punch(share.Target);
  // A burst of icons leaves one hit effect, at its first landing. A lone icon has Index 0 and
  // Count 1, so it is also the last and leaves none.
  if (share.Index == 0 && !share.IsLast()) LeaveHitEffect(*RewardStage::Current().HitParticle1, share.Target);
}

/// Makes the icons of a chest, reward after reward, and chooses the one whose landing ends it.
class Fan {
 public:
  Fan(const ChestBurst& burst, const RewardTargets& targets) : burst_(burst), targets_(targets) {}

  /// False if no icon will end the chest.
  bool Spread() {
    std::vector<CurrencyEpisodeReward> currencies = burst_.Rewards.Currencies;
    if (burst_.Form == ChestForm::Feature) {
      // Descending priority puts stars first, then coins, cosmetic currency and likes. The sort
      // works on a copy because the burst is held by const reference. An episode's chest keeps the
      // order of its list.
      StableSort(currencies, std::greater(), [](const auto& one) { return GetCurrencyPriority(one.Type); });
    }
    for (const CurrencyEpisodeReward& currency : currencies) {
      // In an episode's chest any currency may close, so the first that has icons claims the end.
      // In a feature's chest only the type at the back of the sorted list may: with stars and
      // likes, the like closes. If that type gets no icons, the end is left for a booster.
      AddCurrency(currency, /*isClosing=*/burst_.Form == ChestForm::Episode || currency.Type == currencies.back().Type);
      NextSlot();
    }
    for (const auto& [type, seconds] : burst_.Rewards.TimedBoosters) AddBooster({.Type = type, .Seconds = seconds});
    for (const auto& [type, count] : burst_.Rewards.GameplayBoosters) AddBooster({.Type = type, .Quantity = count});
    for (const auto& [type, count] : burst_.Rewards.PreBoosters) AddBooster({.Type = type, .Quantity = count});
    return hasEnd_;
  }

 private:
  struct Split {
    int Icons = 0;
    std::int32_t Worth = 0;
  };

  // Gives the number of icons and the worth of each; an empty Split means that the currency takes
  // up a slot but sends no icon.
  Split SplitUp(const CurrencyEpisodeReward& reward) const {
    constexpr int mostStars = 4, fewestGems = 5, mostGems = 50;
    const std::int32_t quantity = reward.Quantity;
    const int usual = std::min(RewardSpots::GetThresholdAnimatedCount(Animations(), quantity), quantity);
    // Catches a quantity or a configured count of zero before either is used as a divisor below.
    if (usual < 1) return {};
    // Worth is rounded down here: 103 coins in 10 icons give 10 each. The missing 3 are not lost,
    // since Land has CoinIcon work its worth out again from the whole quantity.
    if (reward.Type == CurrencyType::Coin) return {usual, quantity / usual};
    if (burst_.Form == ChestForm::Episode) return {};
    switch (reward.Type) {
      case CurrencyType::Star:
        // Never more than four icons: 3 stars fly as 3 icons worth 1, and 10 stars as 4 icons
        // worth 2.
        return {std::min(quantity, mostStars), quantity / std::min(quantity, mostStars)};
      case CurrencyType::Like:
        return {1, quantity};
      case CurrencyType::CosmeticCurrency:
        return {std::clamp(quantity / usual, fewestGems, mostGems), quantity / usual};
      default:
        return {};
    }
  }

  void AddCurrency(const CurrencyEpisodeReward& reward, bool isClosing) {
    const Vec2 spot = Spot() + Vec2{0, 0.1f};
    if (burst_.Form == ChestForm::Feature || reward.Type != CurrencyType::Star) {
      SpawnEpisodeFloatingText(reward.Quantity, spot);
    }
    const Split split = SplitUp(reward);
    // A currency without icons must not claim the end, because no landing would ever run the
    // callback. Once hasEnd_ is set, later currencies and boosters land without ending anything.
    const bool endsChest = isClosing && split.Icons > 0 && !hasEnd_;
    hasEnd_ |= endsChest;
    for (int i = 0; i < split.Icons; ++i) {
      const Share share{
          .Reward = reward, .Target = TargetOf(reward.Type), .Index = i, .Count = split.Icons, .Worth = split.Worth};
      AnimateEpisodeCurrency(share, spot, endsChest && share.IsLast());
    }
  }

  void AnimateEpisodeCurrency(const Share& share, Vec2 spot, bool endsChest) {
    const CurrencyType type = share.Reward.Type;
    float delay = delay_ + float(share.Index) * Animations().AnimatedCurrencyDelay;
    // Both additions can apply to a like. In the first slot its delay is 0 + 0.4; in a slot that
    // starts at 0.2 it is 0.2 + 0.35 + 0.4 = 0.95.
    if (type == CurrencyType::Like && delay > 0) delay += 0.35f;
    if (type != CurrencyType::Coin) delay += 0.4f;

    auto& icon = Make<AnimatedEpisodeRewardCurrency>(TemplateOf(type), burst_.Origin);
    const auto common = MainAssetHolder::GetCommonAssetHolder();
    if (type == CurrencyType::Like && common) icon.ChangeSprite(common->LikeIcon);
    if (share.Index == 0 && burst_.AddRewardParticle) stage_.AddRewardParticle(icon.Owner());
    // Captures copies, not the Fan or the burst: the Fan is a temporary that is gone once Spread
    // returns, and the burst goes with its task, while the icons may land later.
    auto landed = [share, endsChest, callback = burst_.EndCallback] {
      Land(share);
      if (endsChest) EndChest(callback, EndedBy::Currency);
    };
    icon.Initialize({.Arrival = Arrival(),
                     .Move = Animations().AnimationLoops.At(AnimationLoopLabel::CoinMoveUpWithScaleLoop),
                     .Target = share.Target,
                     .Delay = delay,
                     .Worth = share.Worth,
                     .Callback = landed,
                     .LastInSorting = share.IsLast()},
                    PlaceAt(spot, 0.25f), share.Index == 0 ? 1 : 0);
  }

  void AddBooster(const AnimatedRewardParameters& booster) {
    // One that nobody has described leaves a gap.
    if (const SpriteRef sprite = BoosterSpriteOf(booster.Type)) AnimateEpisodeBooster(booster, sprite);
    // Advances even when no icon was made, so that slot_ stays in step with the reward lists and
    // the comparison with Count() still marks the last reward.
    NextSlot();
  }

  void AnimateEpisodeBooster(const AnimatedRewardParameters& booster, const SpriteRef& sprite) {
    const auto* timed = std::get_if<TimedBoosterType>(&booster.Type);
    const bool isLife = timed && *timed == TimedBoosterType::UnlimitedLife;
    const Ref<Object> target = isLife ? targets_.Lives : targets_.PlayButton;
    // slot_ counts from 1, so it equals Count() at the last reward. A booster ends the chest only
    // there, and only if no currency has claimed the end. If that last booster has no sprite, this
    // is not reached and Spread returns false.
    const bool endsChest = slot_ == burst_.Rewards.Count() && !hasEnd_;
    hasEnd_ |= endsChest;
    auto landed = [kind = booster.Type, target, endsChest, callback = burst_.EndCallback] {
      const auto* type = std::get_if<TimedBoosterType>(&kind);
      type ? LandTimedBooster(*type, target) : LandBooster(target);
      if (endsChest) EndChest(callback, EndedBy::Booster);
    };
    const BoosterFlight flight{.Arrival1 = Arrival(),
                               .Arrival2 = stage_.ArrivalSequence2,
                               .Move = isLife ? stage_.MoveSequenceUp : stage_.MoveSequenceDown,
                               .Sprite = sprite,
                               .Target = target,
                               .Delay = delay_,
                               .ArrivalParticle = stage_.ArrivalParticle,
                               .Callback = landed};
    auto& icon = Make<AnimatedEpisodeRewardBooster>(*stage_.AnimatedEpisodeRewardBooster, burst_.Origin);
    if (burst_.AddRewardParticle) stage_.AddRewardParticle(icon.Owner());
    icon.SetFanPlace(PlaceAt(Spot(), timed ? 0.5f : 0.25f));
    timed ? icon.Initialize(flight, *timed, booster.Seconds) : icon.Initialize(flight, booster.Quantity);
  }

  void SpawnEpisodeFloatingText(std::int32_t amount, Vec2 spot) {
    auto& text = Make<EpisodeFloatingText>(*stage_.EpisodeFloatingTextContainer, burst_.Origin - Vec2{0, 40});
    text.Owner().GetInChildren<Text>()->SetContent(std::to_string(amount));
    // The spot passed in is already 0.1 above the slot. For a slot at height 2 the icons stand at
    // 2.1 and the amount at 1.5, or at 1.45 for a daily reward.
    const Vec2 below{0.05f, burst_.Type == EpisodeAnimationType::DailyReward ? 0.65f : 0.6f};
    stage_.EpisodeArrivalSequence->StartAnim(text.Owner(), {}, {}, targets_.Point(spot - below)).Delay(delay_);
    text.Initialize(stage_.FloatingTextUp, stage_.FloatingTextOut, delay_);
  }

  template <class View>
  View& Make(const Object& original, Vec2 at) const {
    // `at` is in canvas units like Origin, while Point takes spots, hence the division.
    return *Instantiate(original, targets_.Area.Get(), targets_.Point(at / RewardTargets::SpotSize)).Get<View>();
  }

  // The last branch also catches types that are not named here, but SplitUp gives those no icons,
  // so they do not get this far.
  const Object& TemplateOf(CurrencyType type) const {
    if (type == CurrencyType::Coin) return *stage_.AnimatedEpisodeRewardCoin;
    if (type == CurrencyType::Star) return *stage_.AnimatedEpisodeRewardStar;
    return type == CurrencyType::Like ? *stage_.AnimatedEpisodeLikeReward
                                      : *stage_.AnimatedEpisodeRewardCosmeticCurrency;
  }

  // Likes have no counter to hit and get a null target, which Punch and LeaveHitEffect accept.
  Ref<Object> TargetOf(CurrencyType type) const {
    if (type == CurrencyType::Coin) return targets_.Coins;
    if (type == CurrencyType::Star) return targets_.StarIcon;
    return type == CurrencyType::CosmeticCurrency ? targets_.CosmeticCurrency : nullptr;
  }

  const Asset<AnimationLoop>& Arrival() const {
    if (burst_.Type == EpisodeAnimationType::EpisodeChest) return stage_.EpisodeArrivalSequence;
    return burst_.Type == EpisodeAnimationType::LevelChest ? stage_.LevelArrivalSequence
                                                           : stage_.DailyRewardArrivalSequence;
  }

  Vec2 Spot() const { return burst_.Position(burst_.Rewards.Count(), slot_) * stage_.FanSpread; }

  FanPlace PlaceAt(Vec2 spot, float beyond) const {
    const Vec2 far = RewardSpots::GetDirectionalOffsetVector(burst_.Origin / RewardTargets::SpotSize, spot, beyond);
    return {.Spot = targets_.Point(spot), .DirectionalVector = targets_.Point(far)};
  }

  void NextSlot() {
    ++slot_;
    delay_ += Animations().EpisodeRewardSortingInterval;
  }

  const ChestBurst& burst_;
  const RewardTargets& targets_;
  RewardStage& stage_ = RewardStage::Current();
  // Starts at 1 because the position functions count from 1.
  std::int32_t slot_ = 1;
  float delay_ = 0;
  bool hasEnd_ = false;
};

}  // namespace

bool CanShowChest() { return RewardTargets::AtHome().has_value(); }

Task<> StartEpisodeAnimations(ChestBurst burst) {
  // The tap that opened the chest has blocked input, and nothing else would give it back.
  auto allowTap = [] { EventBus<CoreEvents::InputStateChange>::Raise({.Prioritized = true, .IgnoreScroll = true}); };
  // Covers the ways out before the end, such as value() throwing when home is not there. Callers
  // can ask CanShowChest first.
  Guard failure(allowTap);
  const RewardTargets targets = RewardTargets::AtHome().value();
  // Spread must stay the left operand: it makes the icons, and with EndsItself tested first a
  // chest that leaves its ending to its screen would show no fan.
  if (!Fan(burst, targets).Spread() && burst.EndsItself) {
    RewardStage::Current().WhenRewardsMove([callback = burst.EndCallback] { EndChest(callback, EndedBy::Currency); });
  }
  co_await Seconds(0.3);
  if (!burst.DisableParticle) RewardStage::Current().LightChestGlow(targets, burst.ParticleOffset);
  // Disarmed before the explicit call, so that the normal way out raises the event once.
  failure.Disarm();
  allowTap();
}

void SendChestRewardsHome() {
  EventBus<AnimationEvents::MoveDispersedCurrency>::Raise({});
  EventBus<AnimationEvents::MoveEpisodeRewards>::Raise({});
}

std::int32_t GetCurrencyPriority(CurrencyType type) {
  switch (type) {
    case CurrencyType::Like:
      return 0;
    case CurrencyType::CosmeticCurrency:
      return 1;
    case CurrencyType::Coin:
      return 2;
    case CurrencyType::Star:
      return 3;
    default:
      // An unlisted type sorts to the front of a feature's fan, so it does not become the closing
      // type unless nothing else is there.
      return std::numeric_limits<std::int32_t>::max();
  }
}

}  // namespace quillon
