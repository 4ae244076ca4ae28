/*
 * Books a reward with the record that keeps its kind, then puts it on the waiting list if it is to
 * arrive by flight.
 */
#include "rewards/Giving.h"

#include "data/Game.h"
#include "data/records/BoosterEntity.h"
#include "data/records/CurrencyEntity.h"
#include "data/records/TimedBoosterEntity.h"
#include "rewards/RewardAnimationController.h"
#include "shop/purchases/Grants.h"

namespace quillon {

static void Book(const RewardKind& reward, std::int64_t amount, const std::string& trigger, bool updateDisplay) {
  const Game& game = PlayedGame();
  const auto count = std::int32_t(amount);
  if (const auto* currency = std::get_if<CurrencyType>(&reward)) {
    game.MainCurrencyEntity->ChangeCurrency(*currency, count, {.Trigger = trigger, .UpdateDisplay = updateDisplay});
  } else if (const auto* booster = std::get_if<GameplayBoosterType>(&reward)) {
    game.BoosterEntity->ChangeGameplayBooster(*booster, count, {.Trigger = trigger});
  } else if (const auto* preBooster = std::get_if<PreBoosterType>(&reward)) {
    game.BoosterEntity->ChangePreBooster(*preBooster, count, {.Trigger = trigger});
  } else {
    // These are kept in milliseconds: half an hour comes in as 1800 and is passed on as 1800000.
    // It uses the 64-bit amount, not `count`.
    game.TimedBoosterEntity->AddTimeToBoosterEntity(std::get<TimedBoosterType>(reward), amount * 1000, trigger);
  }
}

void GiveToPlayer(const RewardKind& reward, std::int64_t amount, const std::string& trigger, Arrival arrival) {
  // Screens hear of each change as it happens. One that fails must not cost the player the rest.
  Attempt("A receiver of a reward has failed: ", [&] { Book(reward, amount, trigger, arrival == Arrival::AtOnce); });
  // Queued with the default options, so a booster given during a level is booked but not put on
  // the list. Coins and stars are queued there as well.
  if (arrival == Arrival::ByFlight) PlayedGame().RewardAnimationController->AddToWaitingList(reward, amount);
}

}  // namespace quillon
