/*
 * Turns the reward rows of a checkpoint into a flat list of prizes and passes it on to the player.
 * ContentsOf collects the rows, and PrizesOf narrows them to what the checkpoint gives.
 * GrantPrizes and QueuePrizes walk the list through the same ForEach, so that what is given and
 * what flies home agree in kind and amount.
 */
#include "features/checkpoints/Prize.h"

#include <algorithm>

#include "data/Game.h"
#include "events/kinds/CurrencyType.h"
#include "popups/AutoPopupManager.h"
#include "rewards/flights/Landing.h"

namespace quillon {

Prizes ContentsOf(const CheckpointEntity& checkpoint) {
  Prizes all;
  // The order of these steps is the order of the list, and so of the slots in a bubble filled from
  // it.
  if (!checkpoint.CurrencyRewards.empty()) all.push_back({CurrencyType::Coin, checkpoint.CurrencyRewards[0].Quantity});
  for (const auto& [type, count] : checkpoint.GameplayBoosterRewards) all.push_back({type, count});
  for (const auto& [type, count] : checkpoint.PreBoosterRewards) all.push_back({type, count});
  for (const auto& [type, minutes] : checkpoint.TimedBoosterRewards) all.push_back({type, minutes});
  return all;
}

static RewardType RewardTypeOf(const Prize& prize) {
  if (std::holds_alternative<CurrencyType>(prize.Kind)) return RewardType::COIN;
  if (std::holds_alternative<GameplayBoosterType>(prize.Kind)) return RewardType::GAMEPLAY_BOOSTER;
  // Whatever is neither a coin nor a gameplay booster ends here, so a new kind of reward would
  // count as PRE_BOOSTER.
  return prize.IsTimed() ? RewardType::TIMED_BOOSTER : RewardType::PRE_BOOSTER;
}

Prizes PrizesOf(const CheckpointEntity& checkpoint) {
  Prizes all = ContentsOf(checkpoint);
  if (checkpoint.RewardType == RewardType::CHEST) return all;
  // With 100 coins and two rows of pre-boosters, a PRE_BOOSTER checkpoint gives only the first of
  // those two rows. A kind without a row gives an empty list.
  const auto first = std::ranges::find(all, checkpoint.RewardType, RewardTypeOf);
  return first == all.end() ? Prizes() : Prizes{*first};
}

/// Calls it with each prize that has a picture. The amount of one that works for a time is in seconds.
template <class Action>
static void ForEach(const Prizes& prizes, const Action& action) {
  for (const Prize& prize : prizes) {
    if (!prize.IsTimed()) action(prize.Kind, prize.Amount);
    // A prize holds minutes, but the action gets seconds: 30 becomes 1800. A timed booster without
    // a sprite is neither granted nor queued.
    if (prize.IsTimed() && BoosterSpriteOf(prize.Kind)) action(prize.Kind, prize.Amount * 60);
  }
}

void GrantPrizes(const Prizes& prizes, const std::string& trigger, Arrival arrival) {
  ForEach(prizes, [&](const RewardKind& kind, std::int64_t amount) { GiveToPlayer(kind, amount, trigger, arrival); });
}

void QueuePrizes(const Prizes& prizes, RewardQueueing queueing) {
  ForEach(prizes, [&](const RewardKind& kind, std::int64_t amount) {
    PlayedGame().RewardAnimationController->AddToWaitingList(kind, amount, queueing);
  });
}

void AnimateRewardsAndGoOn() {
  // At the end of a run the game may have gone first.
  const Game* game = Game::Instance();
  if (!game) return;
  RewardAnimationController& rewards = *game->RewardAnimationController;
  rewards.AnimateWaitingRewards([] { PlayedGame().AutoPopupManager->GoOnAfterRewards(); });
}

}  // namespace quillon
