/*
 * Holds the feedback that landing rewards share: sound, haptics, the target's flinch and a hit
 * effect. It also lowers the display margins in RewardMechanicController, which hold back what the
 * counters show until the icons arrive. The chest's fan calls in here from its landing callbacks.
 */
#include "rewards/flights/Landing.h"

#include "data/Game.h"
#include "data/assets/BoosterController.h"
#include "data/records/Amount.h"
#include "data/records/CurrencyEntity.h"
#include "data/records/RewardMechanicEntity.h"
#include "engine/scene/Instantiate.h"
#include "engine/tween/Tweens.h"
#include "events/CommonEvents.h"
#include "rewards/AnimationHelper.h"
#include "rewards/RewardMechanicController.h"
#include "rewards/flights/RewardStage.h"

namespace quillon {

const CurrencyEntity& Wallet() { return *PlayedGame().MainCurrencyEntity; }

static SpriteRef TimedSprite(const Game& game, TimedBoosterType type) {
  const auto data = game.BoosterController->GetBoosterData(type);
  if (!data) return {};
  const auto* doubler = dynamic_cast<const X2BoosterData*>(data.get());
  const std::optional<FeverEntity>& balloons = game.RewardMechanicEntity->FeverBalloon;
  // The second sprite needs all three: data of the X2 kind, a balloon fever that is present, and
  // that fever being active.
  return doubler && balloons && balloons->Active ? doubler->UnlimitedSprite2 : data->UnlimitedSprite;
}

SpriteRef BoosterSpriteOf(const RewardKind& booster) {
  const Game& game = PlayedGame();
  if (const auto* timed = std::get_if<TimedBoosterType>(&booster)) return TimedSprite(game, *timed);
  std::shared_ptr<BoosterData> data;
  if (const auto* type = std::get_if<GameplayBoosterType>(&booster))
    data = game.BoosterController->GetBoosterData(*type);
  if (const auto* type = std::get_if<PreBoosterType>(&booster)) data = game.BoosterController->GetBoosterData(*type);
  // The variant holds one kind, so at most one lookup above has run. An empty sprite tells the fan
  // to leave the slot blank.
  return data ? data->BoosterSprite : SpriteRef();
}

void Punch(Ref<Object> target) {
  // Icons can land on one counter in quick succession; those that arrive during a flinch do not
  // start another on top of it.
  if (target && !Tweens::IsTweening(target)) AnimationHelper::AnimateTarget(target);
}

Ref<Object> LeaveHitEffect(const Object& effect, Ref<Object> target) {
  return target && target->IsActive() ? &Instantiate(effect, target.Get()) : nullptr;
}

void LandToken(Object& icon) {
  PlaySound(Sounds::TokenCollide);
  PlayHaptic(Haptic::TokenCollide);
  AnimationHelper::AnimateTarget(icon);
}

void CountCoin(const CoinIcon& coin) {
  if (coin.Index % 2 == 0) PlaySound(Sounds::CoinCollect);
  PlayHaptic(Haptic::CoinCollide);
  RewardMechanicController& held = *PlayedGame().RewardMechanicController;
  if (coin.IsLast()) return held.LetCoinsShow(coin.Worth());
  // Each icon but the last releases its share of the margin and announces the same amount as an
  // increment. With 103 coins in 10 icons, nine release 10 each and the last hands 13 to
  // LetCoinsShow.
  held.CoinDisplayMargin = ChangedAmount(held.CoinDisplayMargin, -coin.Worth());
  EventBus<CommonEvents::CoinUpdated>::Raise({.Coins = coin.Worth(), .Increment = true});
}

void LandBooster(Ref<Object> target) {
  Punch(target);
  PlaySound(Sounds::Collide);
  PlayHaptic(Haptic::BoosterCollide);
  LeaveHitEffect(*RewardStage::Current().HitParticle2, target);
}

void LandTimedBooster(TimedBoosterType type, Ref<Object> target) {
  ResetDisplayMargin(type);
  // The margin is reset for every timed type before this split. Lives then get their own sound,
  // haptic and particle, and the rest land like ordinary boosters.
  if (type != TimedBoosterType::UnlimitedLife) return LandBooster(target);
  Punch(target);
  PlaySound(Sounds::LifeCollect);
  PlayHaptic(Haptic::LifeCollide);
  LeaveHitEffect(*RewardStage::Current().HitParticle1, target);
}

void ResetDisplayMargin(TimedBoosterType type) {
  RewardMechanicController& state = *PlayedGame().RewardMechanicController;
  if (type == TimedBoosterType::UnlimitedLife) state.UnlimitedLifeDisplayMargin = 0;
  // Types other than these two have no margin to reset here.
  if (type != TimedBoosterType::FeverX2) return;
  state.FeverX2DisplayMargin = 0;
  state.FeverX2NotActive = false;
}

}  // namespace quillon
