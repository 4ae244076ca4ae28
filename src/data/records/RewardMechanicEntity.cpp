#include "data/records/RewardMechanicEntity.h"

#include <algorithm>

#include "app/GameController.h"
#include "config/Features.h"
#include "config/UtilsVesk.h"
#include "config/VeskClient.h"
#include "config/models/shop/VeskPiggyBankConfig.h"
#include "data/records/Amount.h"
#include "data/records/EventRounds.h"
#include "data/records/GameplayStateEntity.h"
#include "data/records/TimedBoosterEntity.h"
#include "data/records/UserEntity.h"
#include "events/MetaEvents.h"
#include "features/ladder/LadderClimb.h"
#include "framework/utils/UtilsList.h"
#include "rewards/RewardMechanicController.h"
#include "services/SDKController.h"

namespace quillon {

static void SaveAndCheckNotification() {
  SaveManager::SaveRewardMechanicEntity();
  EventBus<MetaEvents::CheckLadderNotification>::Raise({});
}

static void Claim(std::vector<std::int32_t>& claimed, std::int32_t step) {
  if (std::ranges::find(claimed, step) != claimed.end()) return;
  UtilsList::InsertSorted(claimed, step);
  SaveAndCheckNotification();
}

std::shared_ptr<RewardMechanicEntity> RewardMechanicEntity::FirstRun() {
  auto mechanics = std::make_shared<RewardMechanicEntity>();
  mechanics->CheckForNullEntities();
  return mechanics;
}

void RewardMechanicEntity::CheckForNullEntities() {
  if (!Fever) Fever = FeverEntity::FirstRun();
  if (!FeverBalloon) FeverBalloon = FeverEntity::FirstRun();
}

void DailyGiftEntity::ProgressReward() {
  if (!GameController::Instance()) return;
  CurrentStartTimeSecond = std::int64_t(GameController::CurrentTimeLocal() / 1000);
  TotalProgress++;
  SaveManager::SaveRewardMechanicEntity();
}

// The ladder of fame.

/// None without a ladder.
static RewardMechanicController* Ladder() {
  const GameController& game = PlayedGame();
  RewardMechanicController* controller = game.RewardMechanicController.Get();
  return controller && controller->LadderOfFameData ? controller : nullptr;
}

void LadderOfFameEntity::SetActive() {
  if (!UtilsVesk::IsLadderActive()) return;
  Active = true;
  SaveManager::SaveRewardMechanicEntity();
}

void LadderOfFameEntity::TakeBackFall() {
  CurrentLadderStep = std::max(CurrentLadderStep, std::exchange(HeldStep, 0));
  WinStreak = std::max(WinStreak, std::exchange(HeldWinStreak, 0));
}

void LadderOfFameEntity::StartNewClimb(std::int64_t currentStartDateMs) {
  RewardMechanicController* ladder = Ladder();
  if (!ladder || !UtilsVesk::IsLadderActive()) return;
  // A level that ends in another round costs nothing here.
  if (PlayedGame().GameplayStateEntity->GameplayState.HasLadderFallen) TakeBackFall();
  HeldStep = HeldWinStreak = 0;
  const LadderOfFameData& data = *ladder->LadderOfFameData;
  // Rewards of a climb before the last must not come to lie above the step that is shown with them.
  const std::int32_t previous = std::max(CurrentLadderStep, UnclaimedCheckpoints.empty() ? 0 : PreviousCurrentStep);
  for (const LadderOfFameCheckpoint& checkpoint : data.Checkpoints) {
    const bool waits = checkpoint.Step <= CurrentLadderStep && !std::ranges::count(ClaimedCheckpoints, checkpoint.Step);
    if (!waits) continue;
    UnclaimedCheckpoints.push_back(CopyCheckpoint<LadderOfFameCheckpointEntity>(checkpoint));
    UtilsList::InsertSorted(ClaimedCheckpoints, checkpoint.Step);  // the round may come back
  }
  std::vector<LadderOfFameCheckpointEntity> unclaimed = std::exchange(UnclaimedCheckpoints, {});
  if (!ChangeRound(*this, currentStartDateMs)) {
    Active = GameController::CurrentTime() >= double(currentStartDateMs) &&
             PlayedGame().UserEntity->Level >= data.UnlockLevel;
    CurrentLadderStep = WinStreak = 0;
    WaitingWin = false;
    ClaimedCheckpoints.clear();
  }
  UnclaimedCheckpoints = std::move(unclaimed);
  PreviousCurrentStep = previous;
  ladder->IsLadderGemDue = false;
  SaveManager::SaveRewardMechanicEntity();
}

/// None if the player's levels don't count for it.
static RewardMechanicController* LadderInPlay(const LadderOfFameEntity& climb) {
  RewardMechanicController* ladder = Ladder();
  if (ladder && UtilsVesk::IsLadderActive() && !LadderClimb::Now().IsRunning()) return nullptr;
  return climb.Active ? ladder : nullptr;
}

void LadderOfFameEntity::SetWin() {
  if (Active) TakeBackFall();
  RewardMechanicController* ladder = LadderInPlay(*this);
  if (!ladder) return;
  std::int32_t top = 0;
  for (const LadderOfFameCheckpoint& checkpoint : ladder->LadderOfFameData->Checkpoints)
    top = std::max(top, checkpoint.Step);
  if (CurrentLadderStep >= top) return;
  WaitingWin = ladder->IsLadderGemDue = true;
  CurrentLadderStep++;
  WinStreak++;
  SaveAndCheckNotification();
}

void LadderOfFameEntity::SetPreLose() {
  if (!Ladder()) return;
  // Who comes back to a board that he has left falls no further.
  GameplayStateEntity::StateEntity& board = PlayedGame().GameplayStateEntity->GameplayState;
  if (std::exchange(board.HasLadderFallen, true) && board.IsSet) return;
  HeldStep = HeldWinStreak = 0;  // of a level that was lost
  RewardMechanicController* ladder = LadderInPlay(*this);
  if (!ladder) return;
  WaitingWin = ladder->IsLadderGemDue = false;
  std::int32_t last = 0;
  for (const LadderOfFameCheckpoint& checkpoint : ladder->LadderOfFameData->Checkpoints) {
    if (checkpoint.Step > CurrentLadderStep) break;
    last = checkpoint.Step;
  }
  HeldWinStreak = std::exchange(WinStreak, 0);
  HeldStep = std::exchange(CurrentLadderStep, last);
  SaveAndCheckNotification();
}

bool LadderOfFameEntity::ClaimCheckpoint(std::int32_t step) {
  auto waiting = std::ranges::find(UnclaimedCheckpoints, step, &CheckpointEntity::Step);
  if (waiting != UnclaimedCheckpoints.end()) {
    UnclaimedCheckpoints.erase(waiting);
    SaveManager::SaveRewardMechanicEntity();
    return true;
  }
  if (!Active || step > CurrentLadderStep || std::ranges::count(ClaimedCheckpoints, step)) return false;
  Claim(ClaimedCheckpoints, step);
  return true;
}

// Fevers.

static bool IsAllowed(FeverType type) {
  const SDKController* services = SDKController::Instance();
  return services && services->AnalyticsEntity && AnalyticsEntity::FeverABAllows(type);
}

static void SetActive(FeverEntity& fever, FeverType type, bool isActive) {
  if (!IsAllowed(type)) return;
  fever.Active = isActive;
  SaveManager::SaveRewardMechanicEntity();
}

void FeverEntity::SetActive(FeverType type) { quillon::SetActive(*this, type, true); }
void FeverEntity::SetInactive(FeverType type) { quillon::SetActive(*this, type, false); }

void FeverEntity::StartNewClimb(std::int64_t currentStartDateMs, FeverType type) {
  const GameController& game = PlayedGame();
  if (!IsAllowed(type) || !game.UserEntity || !game.TimedBoosterEntity) return;
  const RewardMechanicController* controller = game.RewardMechanicController.Get();
  if (!controller) return;
  const Asset<FeverData>& data = type == FeverType::Balloon ? controller->FeverBalloonData : controller->FeverData;
  if (!data) return;

  std::vector<std::int32_t> toBeShown = SavedFeverCheckPoints;
  if (!ChangeRound(*this, currentStartDateMs)) {
    Active = GameController::CurrentTime() >= double(currentStartDateMs) && game.UserEntity->Level >= data->UnlockLevel;
    WaitingWin = false;
    CollectedPoints = 0;
    CurrentFeverStep = 1;
    ClaimedCheckpoints.clear();
  }
  SavedFeverCheckPoints = std::move(toBeShown);
  if (auto* doublePoints = game.TimedBoosterEntity->GetTimedBoosterEntity(TimedBoosterType::FeverX2))
    doublePoints->Reset();
  SaveManager::SaveRewardMechanicEntity();
  SaveManager::SaveTimedBoosterEntity();
  EventBus<MetaEvents::CheckLadderNotification>::Raise({});
}

void FeverEntity::ClaimCheckpoint(std::int32_t step) {
  if (Active) Claim(ClaimedCheckpoints, step);
}

// The piggy bank.

static std::shared_ptr<const VeskPiggyBankConfig> PiggyBankConfig() {
  return VeskClient::GetFeatureValue<VeskPiggyBankConfig>(Features::KeyPiggyBank);
}

void PiggyBankEntity::Reset() {
  const GameController& game = PlayedGame();
  if (!game.RewardMechanicEntity) return;
  PiggyBankEntity& bank = game.RewardMechanicEntity->PiggyBank;
  bank = {};
  EventBus<MetaEvents::SetPiggyBankIcon>::Raise({.PiggyBankEntity = {game.RewardMechanicEntity, &bank}});
  SaveManager::SaveRewardMechanicEntity();
}

std::int32_t PiggyBankEntity::PurchasePiggyBank() {
  const std::int32_t coins = CurrentPiggyPoint;
  *this = {};
  PurchasedBefore = true;
  SaveManager::SaveRewardMechanicEntity();
  return coins;
}

std::int32_t PiggyBankEntity::AddPointToPiggy(std::int32_t amount) {
  const auto config = PiggyBankConfig();
  if (!config) return 0;
  if (amount < 1) {
    const GameController& game = PlayedGame();
    const std::vector<std::int32_t>& amounts = config->CoinRewardConsecutive;
    if (amounts.empty() || !game.UserEntity || game.UserEntity->Level < config->UnlockLevel) return 0;
    if (!PurchasedBefore && CurrentPiggyPoint == 0 && config->StartCoinCount != 0)
      return ChangePiggyPoint(config->StartCoinCount, config->StartCoinCount);
    // The list may have become shorter since the last win.
    const std::size_t index = std::size_t(std::max(0, LastUsedIndex)) % amounts.size();
    amount = amounts[index];
    LastUsedIndex = std::int32_t((index + 1) % amounts.size());
  }
  return ChangePiggyPoint(config->MaxValue, ChangedAmount(CurrentPiggyPoint, amount));
}

std::int32_t PiggyBankEntity::ChangePiggyPoint(std::int32_t most, std::int32_t count) {
  // A limit that was lowered takes nothing out.
  const std::int32_t before = CurrentPiggyPoint;
  CurrentPiggyPoint = std::max(before, std::min(most, count));
  SaveManager::SaveRewardMechanicEntity();
  return CurrentPiggyPoint - before;
}

bool PiggyBankEntity::IsMInValueAchieved() const {
  const auto config = PiggyBankConfig();
  return config && CurrentPiggyPoint >= config->MinValue;
}
bool PiggyBankEntity::IsMaxValueAchieved() const {
  const auto config = PiggyBankConfig();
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
