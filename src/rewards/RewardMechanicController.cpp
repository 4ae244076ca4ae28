#include "rewards/RewardMechanicController.h"

#include <utility>

#include "config/models/rewards/RewardOfferData.h"
#include "data/Game.h"
#include "data/records/Amount.h"
#include "data/records/BoosterEntity.h"
#include "data/records/CurrencyEntity.h"
#include "data/records/TimedBoosterEntity.h"
#include "events/CommonEvents.h"
#include "features/FeatureHandler.h"
#include "rewards/RewardAnimationController.h"
#include "shop/purchases/Grants.h"

namespace quillon {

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

void RewardMechanicController::HoldCoinsBack(std::int32_t coins) {
  CoinDisplayMargin = ChangedAmount(CoinDisplayMargin, coins);
  ShowWallet();
}

void RewardMechanicController::LetCoinsShow(std::int32_t coins) {
  CoinDisplayMargin = ChangedAmount(CoinDisplayMargin, -std::int64_t(coins));
  ShowWallet();
}

void RewardMechanicController::LetAllShow() {
  feverCoins_ = CoinDisplayMargin = LikeDisplayMargin = 0;
  ShowWallet();
  EventBus<CommonEvents::AnimateLikeCount>::Raise({});
}

void RewardMechanicController::HoldFeverCoinsBack(std::int32_t coins) {
  feverCoins_ = ChangedAmount(feverCoins_, coins);
  HoldCoinsBack(coins);
}

void RewardMechanicController::ReleaseFeverCoins() {
  if (feverCoins_ > 0) LetCoinsShow(std::exchange(feverCoins_, 0));
}

std::int32_t RewardMechanicController::StreakPoints() const {
  if (SavedStreakAmount > 0 && !levelLost_ && !levelWon_) return SavedStreakAmount;
  const FeatureHandler* streak = FeatureHandler::GetFeatureHandlerWithId(FeatureID::Streak);
  return streak && streak->FeatureRuntimeData.IsActiveOrStarted() ? streak->FeatureRuntimeData.FeatureEntity->Points
                                                                  : 0;
}

void RewardMechanicController::AddSeasonRewardsToEntity(const RewardOfferData& offerData, Claim claim,
                                                        const std::string& trigger) {
  const Game& game = PlayedGame();
  const bool isNow = claim == Claim::Now;
  RewardAnimationController* waiting = isNow ? nullptr : game.RewardAnimationController.Get();

  // Screens hear of each change as it happens. One that fails must not cost the player the rest.
  const auto book = [](const std::function<void()>& change) { Attempt("A receiver of a reward has failed: ", change); };
  const CurrencyEntity::Change change{.Trigger = trigger, .Save = isNow, .UpdateDisplay = isNow};
  for (const RewardCurrency& currency : offerData.Currencies) {
    if (currency.Type == CurrencyType::Coin) {
      book([&] { game.MainCurrencyEntity->ChangeCoin(currency.Quantity, change); });
    } else if (currency.Type == CurrencyType::CosmeticCurrency) {
      book([&] { game.MainCurrencyEntity->ChangeCosmeticCurrency(currency.Quantity, change); });
    } else {
      continue;
    }
    if (waiting) waiting->AddCollectableToWaitingAnimationList(currency.Type, currency.Quantity);
  }
  for (const RewardGameplayBooster& booster : offerData.GameplayBoosters) {
    book([&] {
      game.BoosterEntity->ChangeGameplayBooster(booster.Type, booster.Quantity, {.Trigger = trigger, .Save = isNow});
    });
    if (waiting) waiting->AddBoosterToWaitingAnimationList(booster.Type, booster.Quantity);
  }
  for (const RewardPreBooster& booster : offerData.PreBoosters) {
    book([&] {
      game.BoosterEntity->ChangePreBooster(booster.Type, booster.Quantity,
                                           {.Trigger = trigger, .Save = isNow, .ForceUpdate = isNow});
    });
    if (waiting) waiting->AddBoosterToWaitingAnimationList(booster.Type, booster.Quantity);
  }
  for (const RewardTimedBooster& booster : offerData.TimedBoosters) {
    const std::int64_t milliseconds = booster.Duration * std::int64_t(60'000);
    book([&] { game.TimedBoosterEntity->AddTimeToBoosterEntity(booster.Type, milliseconds, trigger, isNow); });
    if (waiting) waiting->AddBoosterToWaitingAnimationList(booster.Type, booster.Duration * std::int64_t(60));
  }
}

}  // namespace quillon
