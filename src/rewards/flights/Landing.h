#pragma once
#include "app/Feedback.h"
#include "engine/core/Ref.h"
#include "engine/draw/Art.h"
#include "rewards/WaitingRewards.h"

// What all rewards have in common, wherever they come from: how they look, and what is heard, felt and seen when they
// land.
namespace quillon {

class Object;
struct CurrencyEntity;

const CurrencyEntity& Wallet();

/// The picture of any booster; none for one that nobody has described.
SpriteRef BoosterSpriteOf(const RewardKind& booster);

// A target may be missing; then nothing is seen.
/// It flinches, unless it is busy with a motion of its own.
void Punch(Ref<Object> target);
Ref<Object> LeaveHitEffect(const Object& effect, Ref<Object> target);

/// A token has hit an icon, which flinches.
void LandToken(Object& icon);

/// One of the icons that bring some coins. The last brings what the others have left.
struct CoinIcon {
  std::int32_t Quantity = 0;  ///< of all together
  int Index = 0, Count = 1;

  bool IsLast() const { return Index + 1 == Count; }
  std::int32_t Worth() const { return Quantity / Count + (IsLast() ? Quantity % Count : 0); }
};
/// It lands on the counter. Every other one is heard.
void CountCoin(const CoinIcon& coin);

void LandBooster(Ref<Object> target);
void LandTimedBooster(TimedBoosterType type, Ref<Object> target);
/// The time that such a booster was given need no longer be kept from the player's eyes.
void ResetDisplayMargin(TimedBoosterType type);

}  // namespace quillon
