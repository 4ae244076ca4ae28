#include "features/checkpoints/Prize.h"

#include <algorithm>

#include "data/Game.h"
#include "data/records/BoosterEntity.h"
#include "data/records/CurrencyEntity.h"
#include "data/records/TimedBoosterEntity.h"
#include "events/kinds/CurrencyType.h"
#include "popups/AutoPopupManager.h"
#include "rewards/flights/Landing.h"

namespace quillon {

Prizes ContentsOf(const CheckpointEntity& checkpoint) {
  Prizes all;
  if (!checkpoint.CurrencyRewards.empty()) all.push_back({CurrencyType::Coin, checkpoint.CurrencyRewards[0].Quantity});
  for (const auto& [type, count] : checkpoint.GameplayBoosterRewards) all.push_back({type, count});
  for (const auto& [type, count] : checkpoint.PreBoosterRewards) all.push_back({type, count});
  for (const auto& [type, minutes] : checkpoint.TimedBoosterRewards) all.push_back({type, minutes});
  return all;
}

static RewardType RewardTypeOf(const Prize& prize) {
  if (std::holds_alternative<CurrencyType>(prize.Kind)) return RewardType::COIN;
  if (std::holds_alternative<GameplayBoosterType>(prize.Kind)) return RewardType::GAMEPLAY_BOOSTER;
  return prize.IsTimed() ? RewardType::TIMED_BOOSTER : RewardType::PRE_BOOSTER;
}

Prizes PrizesOf(const CheckpointEntity& checkpoint) {
  Prizes all = ContentsOf(checkpoint);
  if (checkpoint.RewardType == RewardType::CHEST) return all;
  const auto first = std::ranges::find(all, checkpoint.RewardType, RewardTypeOf);
  return first == all.end() ? Prizes() : Prizes{*first};
}

void GrantPrizes(const Prizes& prizes, const std::string& trigger) {
  const Game& game = PlayedGame();
  CurrencyEntity& wallet = *game.MainCurrencyEntity;
  for (const auto& [kind, amount] : prizes) {
    const auto count = std::int32_t(amount);
    if (const auto* booster = std::get_if<GameplayBoosterType>(&kind)) {
      game.BoosterEntity->ChangeGameplayBooster(*booster, count, {.Trigger = trigger});
    } else if (const auto* preBooster = std::get_if<PreBoosterType>(&kind)) {
      game.BoosterEntity->ChangePreBooster(*preBooster, count, {.Trigger = trigger});
    } else if (const auto* timed = std::get_if<TimedBoosterType>(&kind)) {
      if (BoosterSpriteOf(kind)) game.TimedBoosterEntity->AddTimeToBoosterEntity(*timed, amount * 60'000, trigger);
    } else {
      wallet.ChangeCoin(count, {.Trigger = trigger, .UpdateDisplay = false});
    }
  }
}

void QueuePrizes(const Prizes& prizes, RewardQueueing coins) {
  RewardAnimationController& waiting = *PlayedGame().RewardAnimationController;
  for (const auto& [kind, amount] : prizes) {
    const auto count = std::int32_t(amount);
    if (const auto* booster = std::get_if<GameplayBoosterType>(&kind)) {
      waiting.AddBoosterToWaitingAnimationList(*booster, count);
    } else if (const auto* preBooster = std::get_if<PreBoosterType>(&kind)) {
      waiting.AddBoosterToWaitingAnimationList(*preBooster, count);
    } else if (const auto* timed = std::get_if<TimedBoosterType>(&kind)) {
      if (BoosterSpriteOf(kind)) waiting.AddBoosterToWaitingAnimationList(*timed, amount * 60);
    } else {
      waiting.AddCollectableToWaitingAnimationList(CurrencyType::Coin, count, coins);
    }
  }
}

void AnimateRewardsAndGoOn() {
  // At the end of a run the game may have gone first.
  const Game* game = Game::Instance();
  if (!game) return;
  RewardAnimationController& rewards = *game->RewardAnimationController;
  rewards.AnimateWaitingRewards([] { PlayedGame().AutoPopupManager->GoOnAfterRewards(); });
}

}  // namespace quillon
