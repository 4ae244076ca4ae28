/*
 * Keeps a wallet's balances and tells the rest of the game when they change. A change is a signed
 * amount: zero ends the call early, a gain or spending may be reported to analytics, then the
 * balance goes through `ChangedAmount`, is saved if asked, and is told to the counters through
 * events. `ChangeCurrency` picks the method by type, and `AddFeatureRewardCurrencies` runs it over
 * a whole reward with one save at its end.
 */
#include "data/records/CurrencyEntity.h"

#include "data/Game.h"
#include "data/records/Amount.h"
#include "events/CommonEvents.h"
#include "events/FirebaseEvents.h"
#include "framework/core/LogManager.h"
#include "rewards/RewardMechanicController.h"

namespace quillon {

std::shared_ptr<CurrencyEntity> CurrencyEntity::FirstRun(std::int32_t index) {
  auto wallet = std::make_shared<CurrencyEntity>();
  wallet->Index = index;
  // Without game data the wallet still comes back, with no coins and no stars.
  if (const Game& game = PlayedGame(); game.GameData) {
    wallet->Coins = game.GameData->InitialCoin;
    wallet->Stars = game.GameData->InitialStar;
  }
  return wallet;
}

std::int32_t CurrencyEntity::GetCurrencyValue(CurrencyType type) const {
  switch (type) {
    case CurrencyType::Coin:
      return Coins;
    case CurrencyType::Star:
      return Stars;
    case CurrencyType::Like:
      return Likes;
    case CurrencyType::CosmeticCurrency:
      return CosmeticCurrency;
    default:
      return 0;
  }
}

void CurrencyEntity::SaveIfAsked(const Change& change) const {
  // The save names the wallet by its index alone, so `Index` has to be right before the first
  // change.
  if (change.Save) SaveManager::SaveCurrencyEntity(Index);
}

static void ReportGain(CurrencyType type, std::int32_t amount, const std::string& trigger, bool isPurchase = false) {
  EventBus<FirebaseEvents::CurrencyGet>::Raise(
      {.Type = type, .Amount = amount, .Trigger = trigger, .IsPurchase = isPurchase});
}

static bool IsNothing(std::int32_t amount) {
  if (amount == 0) LogManager::Log("Amount is 0, returning.");
  return amount == 0;
}

void CurrencyEntity::ChangeCoin(std::int32_t amount, const Change& change) {
  if (amount == 0) return;
  // Coins without a trigger change unreported; the other currencies report a gain whatever the
  // trigger is.
  if (!change.Trigger.empty()) {
    if (amount > 0) {
      ReportGain(CurrencyType::Coin, amount, change.Trigger, change.IsPurchase);
    } else {
      EventBus<FirebaseEvents::CoinSpend>::Raise(
          {.Amount = amount, .Trigger = change.Trigger, .DuringLevel = change.DuringLevel});
    }
  }
  Coins = ChangedAmount(Coins, amount);
  // The wallet has the coins at once while the display lags: 100 coins and a gain of 50 make
  // `Coins` 150, with 50 held back. Spending is not held back.
  if (amount > 0 && !change.UpdateDisplay) PlayedGame().RewardMechanicController->HoldCoinsBack(amount);
  LogManager::Log("Coin gained. New coin count: ", Coins);
  SaveIfAsked(change);
  if (!change.UpdateDisplay) return;
  EventBus<CommonEvents::CoinUpdated>::Raise({.Coins = Coins});
  EventBus<CommonEvents::BoosterUpdated>::Raise({});
}

void CurrencyEntity::ChangeStar(std::int32_t amount, const Change& change) {
  if (IsNothing(amount)) return;
  if (amount > 0) {
    ReportGain(CurrencyType::Star, amount, change.Trigger);
  } else if (change.TaskIndex != 0) {
    EventBus<FirebaseEvents::StarSpend>::Raise(
        {.Amount = amount, .MetaTaskIndex = change.TaskIndex, .Option = change.Option});
  }
  Stars = ChangedAmount(Stars, amount);
  LogManager::Log("Star count changed. New star count: ", Stars);
  SaveIfAsked(change);
  if (change.UpdateDisplay) EventBus<CommonEvents::StarUpdated>::Raise({.Stars = Stars});
}

void CurrencyEntity::ChangeLikes(std::int32_t amount, const Change& change) {
  if (IsNothing(amount)) return;
  if (amount > 0) ReportGain(CurrencyType::Like, amount, change.Trigger);
  Likes = ChangedAmount(Likes, amount);
  // Runs even when the display is not to follow, since the week's total is kept elsewhere and
  // would miss this amount.
  ChangeWeeklyLikes(amount, change.UpdateLeaderboard);
  LogManager::Log("Like count changed. New like count: ", Likes);
  SaveIfAsked(change);
  if (!change.UpdateDisplay) return;
  EventBus<CommonEvents::LikesUpdated>::Raise({.Likes = Likes, .UpdateLeaderboard = change.UpdateLeaderboard});
}

void CurrencyEntity::ChangeWeeklyLikes(std::int32_t amount, bool updateLeaderboard) {
  // `WeeklyLikes` carries the change, not a total: a gain of 5 sends 5, whereas `LikesUpdated`
  // sends the whole balance.
  EventBus<CommonEvents::WeeklyLikesUpdated>::Raise({.WeeklyLikes = amount, .UpdateLeaderboard = updateLeaderboard});
}

void CurrencyEntity::ChangeCosmeticCurrency(std::int32_t amount, const Change& change) {
  if (IsNothing(amount)) return;
  if (amount > 0) ReportGain(CurrencyType::CosmeticCurrency, amount, change.Trigger);
  CosmeticCurrency = ChangedAmount(CosmeticCurrency, amount);
  LogManager::Log("CosmeticCurrency count changed. New CosmeticCurrency count: ", CosmeticCurrency);
  SaveIfAsked(change);
  if (!change.UpdateDisplay) return;
  EventBus<CommonEvents::CosmeticCurrencyUpdated>::Raise({.CosmeticCurrency = CosmeticCurrency});
}

void CurrencyEntity::ChangeCurrency(CurrencyType type, std::int32_t amount, const Change& change) {
  switch (type) {
    case CurrencyType::Coin:
      return ChangeCoin(amount, change);
    case CurrencyType::Star:
      // Only the trigger and the saving are passed on; the rest takes its defaults, so the star
      // counter follows at once and no task is reported.
      return ChangeStar(amount, {.Trigger = change.Trigger, .Save = change.Save});
    case CurrencyType::Like:
      ChangeLikes(amount, change);
      if (change.IsDelayed) EventBus<CommonEvents::SetDelayedLikes>::Raise({.Likes = amount});
      return;
    case CurrencyType::CosmeticCurrency:
      return ChangeCosmeticCurrency(amount, change);
    default:
      return;
  }
}

void CurrencyEntity::AddFeatureRewardCurrencies(const std::vector<RewardAmount<CurrencyType>>& currencies,
                                                const Change& change) {
  // Saving is off for the single items, so a reward of three currencies is written once, below,
  // whatever the caller's `Save` says.
  Change each = change;
  each.Save = false;
  for (const auto& [type, quantity] : currencies) ChangeCurrency(type, quantity, each);
  SaveManager::SaveCurrencyEntity(Index);
}

}  // namespace quillon
