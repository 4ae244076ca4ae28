/*
 * Decides when the daily gift may be taken, which checkpoints can be claimed, and how the piggy
 * bank fills and empties. All of these are parts of one record, which is saved after a change. The
 * gift's FollowClock notes a clock that was set back, and IsWaiting relies on that note. Ladder
 * and fever share ClaimStep, while each way of filling the bank ends in ChangePiggyPoint.
 */
#include "data/records/RewardMechanicEntity.h"

#include <algorithm>

#include "config/models/shop/VeskPiggyBankConfig.h"
#include "data/Game.h"
#include "data/records/Amount.h"
#include "data/records/UserEntity.h"
#include "events/MetaEvents.h"
#include "framework/utils/UtilsDate.h"
#include "framework/utils/UtilsList.h"

namespace quillon {

// A step that is already there returns before the save and the event, so claiming twice does no
// harm. The sorted insert keeps the list ascending.
static void ClaimStep(std::vector<std::int32_t>& claimed, std::int32_t step) {
  if (std::ranges::find(claimed, step) != claimed.end()) return;
  UtilsList::InsertSorted(claimed, step);
  SaveManager::SaveRewardMechanicEntity();
  EventBus<MetaEvents::CheckLadderNotification>::Raise({});
}

std::shared_ptr<RewardMechanicEntity> RewardMechanicEntity::FirstRun() {
  auto mechanics = std::make_shared<RewardMechanicEntity>();
  mechanics->CheckForNullEntities();
  return mechanics;
}

// Fills just the empty ones, so the progress of a loaded fever stays.
void RewardMechanicEntity::CheckForNullEntities() {
  if (!Fever) Fever = FeverEntity::FirstRun();
  if (!FeverBalloon) FeverBalloon = FeverEntity::FirstRun();
}

// The daily gift.

static std::int64_t LocalSeconds() { return std::int64_t(Game::CurrentTimeLocal() / 1000); }

// Compares whole days by integer division: with 86,400 seconds a day, second 86,399 is in day 0
// and 86,400 in day 1. A time of 0 lies in 1970, which is why a gift never claimed is waiting.
static bool IsToday(std::int64_t second) {
  return second / UtilsDate::OneDayInSeconds == LocalSeconds() / UtilsDate::OneDayInSeconds;
}

/// If he claimed far ahead of now, the clock was wrong then.
static bool WasSetBack(const DailyGiftEntity& gift) {
  // A small lead means the clock was turned back after the claim, and the gift counts as taken. A
  // lead beyond the limit is ignored, or the player would wait for that far day.
  const std::int64_t ahead = gift.ClaimTimeSecond - LocalSeconds();
  return ahead > 0 && ahead <= UtilsDate::MostClockSlipSeconds;
}

void DailyGiftEntity::ProgressReward() {
  CurrentStartTimeSecond = LocalSeconds();
  TotalProgress++;
  SaveManager::SaveRewardMechanicEntity();
}

void DailyGiftEntity::FollowClock() {
  if (IsToday(CurrentStartTimeSecond) || WasSetBack(*this)) return;
  // Say the gift began and was claimed on day 100 and the clock now shows day 90, further back
  // than the slip allows. Day 90 is noted and brings no gift, but day 91 does.
  const std::int64_t now = LocalSeconds();
  // Whichever clock was wrong, one gift a day is enough, and the next comes tomorrow.
  if (now < CurrentStartTimeSecond && now < ClaimTimeSecond) SetBackTimeSecond = now;
  CurrentStartTimeSecond = now;
  SaveManager::SaveRewardMechanicEntity();
}

bool DailyGiftEntity::IsWaiting() const {
  return !WasSetBack(*this) && !IsToday(ClaimTimeSecond) && !IsToday(SetBackTimeSecond);
}

void DailyGiftEntity::Claim() {
  ClaimTimeSecond = LocalSeconds();
  SaveManager::SaveRewardMechanicEntity();
}

// The ladder of fame, and fevers. Their rounds, wins and losses stand in `features/ladder/LadderClimb.cpp` and
// `features/fever/FeverClimb.cpp`.

bool LadderOfFameEntity::ClaimCheckpoint(std::int32_t step) {
  // Rewards kept waiting come first and can be taken even while the ladder is inactive.
  auto waiting = std::ranges::find(UnclaimedCheckpoints, step, &CheckpointEntity::Step);
  if (waiting != UnclaimedCheckpoints.end()) {
    UnclaimedCheckpoints.erase(waiting);
    SaveManager::SaveRewardMechanicEntity();
    return true;
  }
  // ClaimStep returns nothing, so a repeated claim has to be caught here for the caller to get
  // false.
  if (!Active || step > CurrentLadderStep || std::ranges::count(ClaimedCheckpoints, step)) return false;
  ClaimStep(ClaimedCheckpoints, step);
  return true;
}

void FeverEntity::ClaimCheckpoint(std::int32_t step) {
  if (Active) ClaimStep(ClaimedCheckpoints, step);
}

// The piggy bank.

void PiggyBankEntity::Reset() {
  const Game& game = PlayedGame();
  PiggyBankEntity& bank = game.RewardMechanicEntity->PiggyBank;
  bank = {};
  EventBus<MetaEvents::SetPiggyBankIcon>::Raise({.PiggyBankEntity = {game.RewardMechanicEntity, &bank}});
  SaveManager::SaveRewardMechanicEntity();
}

std::int32_t PiggyBankEntity::PurchasePiggyBank() {
  // The points must be read before the record is wiped, and PurchasedBefore set after it, or the
  // wipe would clear it.
  const std::int32_t coins = CurrentPiggyPoint;
  *this = {};
  PurchasedBefore = true;
  SaveManager::SaveRewardMechanicEntity();
  return coins;
}

std::int32_t PiggyBankEntity::AddPointToPiggy(std::int32_t amount) {
  const auto config = VeskPiggyBankConfig::GetConfig();
  if (!config) return 0;
  // An amount below 1 stands for a win, and only then do the unlock level and the list matter.
  if (amount < 1) {
    const std::vector<std::int32_t>& amounts = config->CoinRewardConsecutive;
    if (amounts.empty() || PlayedGame().UserEntity->Level < config->UnlockLevel) return 0;
    // The first win of a bank never bought gives the start amount, limited by itself instead of
    // MaxValue, and leaves the list index where it was.
    if (!PurchasedBefore && CurrentPiggyPoint == 0 && config->StartCoinCount != 0)
      return ChangePiggyPoint(config->StartCoinCount, config->StartCoinCount);
    // The list may have become shorter since the last win.
    const std::size_t index = std::size_t(std::max(0, LastUsedIndex)) % amounts.size();
    // With the amounts 10, 20, 30 and index 2 this gives 30, and the next win starts over at 10.
    amount = amounts[index];
    LastUsedIndex = std::int32_t((index + 1) % amounts.size());
  }
  return ChangePiggyPoint(config->MaxValue, ChangedAmount(CurrentPiggyPoint, amount));
}

std::int32_t PiggyBankEntity::ChangePiggyPoint(std::int32_t most, std::int32_t count) {
  // A limit that was lowered takes nothing out.
  const std::int32_t before = CurrentPiggyPoint;
  // With 80 inside, a limit of 100 and a wanted 130, it becomes 100 and 20 is returned. With 120
  // inside it stays 120 and returns 0.
  CurrentPiggyPoint = std::max(before, std::min(most, count));
  SaveManager::SaveRewardMechanicEntity();
  return CurrentPiggyPoint - before;
}

bool PiggyBankEntity::IsMInValueAchieved() const {
  const auto config = VeskPiggyBankConfig::GetConfig();
  return config && CurrentPiggyPoint >= config->MinValue;
}
bool PiggyBankEntity::IsMaxValueAchieved() const {
  const auto config = VeskPiggyBankConfig::GetConfig();
  return config && CurrentPiggyPoint >= config->MaxValue;
}

void PiggyBankEntity::PiggyAutoPopupOpen(bool isMin, double currentTime) {
  if (isMin) {
    MinPopupShown = true;
  } else {
    LastShownMaxPopupTime = currentTime;
  }
  SaveManager::SaveRewardMechanicEntity();
}

}  // namespace quillon
