/*
 * Keeps the state that passes from a level to home: the outcome, the streak, and how many coins
 * and likes the counters still leave out. Coins are held back by raising a margin and shown by
 * lowering it, while the wallet itself stays as it is. Most changes of the margin are followed by
 * an event with the full number of coins, so it must be updated before the event is raised.
 */
#include "rewards/RewardMechanicController.h"

#include <algorithm>

#include "data/Game.h"
#include "data/records/Amount.h"
#include "data/records/CurrencyEntity.h"
#include "events/CommonEvents.h"
#include "features/FeatureHandler.h"
#include "rewards/RewardLists.h"

namespace quillon {

// Setting false leaves the other flag alone, so both can be false, but these setters never leave
// both true.
void RewardMechanicController::SetLevelWon(bool won) {
  levelWon_ = won;
  if (won) levelLost_ = false;
}

void RewardMechanicController::SetLevelLost(bool lost) {
  levelLost_ = lost;
  if (lost) levelWon_ = false;
}

static void ShowWallet() {
  EventBus<CommonEvents::CoinUpdated>::Raise({.Coins = PlayedGame().MainCurrencyEntity->Coins});
}

// Raises no event, unlike the methods below.
void RewardMechanicController::HoldCoinsBack(std::int32_t coins) {
  CoinDisplayMargin = ChangedAmount(CoinDisplayMargin, coins);
}

void RewardMechanicController::HoldAtLeast(std::int32_t coins) {
  // Takes the larger value instead of adding, so a repeated call changes nothing: 50 held twice is
  // 50, and a margin of 80 stays 80.
  CoinDisplayMargin = std::max(CoinDisplayMargin, coins);
  ShowWallet();
}

void RewardMechanicController::LetCoinsShow(std::int32_t coins) {
  // Widened before the sign changes, because the smallest 32-bit number has no positive
  // counterpart.
  CoinDisplayMargin = ChangedAmount(CoinDisplayMargin, -std::int64_t(coins));
  ShowWallet();
}

void RewardMechanicController::LetAllShow() {
  CoinDisplayMargin = LikeDisplayMargin = 0;
  ShowWallet();
  EventBus<CommonEvents::AnimateLikeCount>::Raise({});
}

std::int32_t RewardMechanicController::StreakPoints() const {
  // The saved wins count only while no outcome is set; after that the feature's own points do.
  if (SavedStreakAmount > 0 && !levelLost_ && !levelWon_) return SavedStreakAmount;
  const FeatureHandler* streak = FeatureHandler::GetFeatureHandlerWithId(FeatureID::Streak);
  return streak && streak->FeatureRuntimeData.IsActiveOrStarted() ? streak->FeatureRuntimeData.FeatureEntity->Points
                                                                  : 0;
}

std::int32_t RewardMechanicController::StreakAtStake() const {
  const FeatureHandler* streak = FeatureHandler::GetFeatureHandlerWithId(FeatureID::Streak);
  if (!streak || !streak->FeatureRuntimeData.IsActiveOrStarted()) return 0;
  const std::int32_t wins = StreakPoints();
  // With 5 wins saved and 0 points on the entity, 5 are at stake. If both are equal, nothing is.
  return wins > streak->FeatureRuntimeData.FeatureEntity->Points ? wins : 0;
}

void RewardMechanicController::AddSeasonRewardsToEntity(const RewardOfferData& offerData, Claim claim,
                                                        const std::string& trigger) {
  RewardLists rewards = RewardLists::Of(offerData);
  // Filters a local copy, so the offer itself keeps its other currencies.
  std::erase_if(rewards.Currencies, [](const CurrencyEpisodeReward& currency) {
    return currency.Type != CurrencyType::Coin && currency.Type != CurrencyType::CosmeticCurrency;
  });
  rewards.Give(trigger, claim == Claim::Now ? Arrival::AtOnce : Arrival::ByFlight);
}

}  // namespace quillon
