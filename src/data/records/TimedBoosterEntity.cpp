#include "data/records/TimedBoosterEntity.h"

#include <algorithm>

#include "app/GameController.h"
#include "data/records/TutorialEntity.h"
#include "data/records/UserEntity.h"
#include "engine/core/EnumNames.h"
#include "events/FirebaseEvents.h"
#include "framework/utils/UtilsDate.h"

namespace quillon {

void TimedBoosterEntity::TimedBoosterData::Reset() {
  Active = false;
  StartTimeStampMs = EndTimeStampMs = 0;
}

std::shared_ptr<TimedBoosterEntity> TimedBoosterEntity::FirstRun() {
  auto boosters = std::make_shared<TimedBoosterEntity>();
  boosters->CheckForNullTimedBoosterData();
  SaveManager::SaveTimedBoosterEntity(boosters);
  return boosters;
}

void TimedBoosterEntity::CheckForNullTimedBoosterData() {
  for (TimedBoosterType type : EnumValues<TimedBoosterType>()) {
    if (!GetTimedBoosterEntity(type)) TimedBoosterList.push_back({.Type = type});
  }
}

TimedBoosterEntity::TimedBoosterData* TimedBoosterEntity::GetTimedBoosterEntity(TimedBoosterType type) {
  auto row = std::ranges::find(TimedBoosterList, type, &TimedBoosterData::Type);
  return row == TimedBoosterList.end() ? nullptr : &*row;
}

static void ReportGain(TimedBoosterType type, std::int64_t milliseconds, const std::string& trigger) {
  constexpr std::int32_t timedBooster = 2;
  if (milliseconds <= 0 || trigger.empty()) return;
  EventBus<FirebaseEvents::BoosterGet>::Raise({.Type = timedBooster,
                                               .Id = std::int32_t(type),
                                               .Amount = std::int32_t(milliseconds / 60'000),
                                               .Trigger = trigger});
}

/// Who has an unlimited booster needs no lesson about the limited one.
static void SkipTutorials(TimedBoosterType type, TutorialEntity* tutorials) {
  if (!tutorials) return;
  if (type == TimedBoosterType::UnlimitedVacuum) tutorials->AddCompletedTutorialStep(-1, 21);
  if (type != TimedBoosterType::UnlimitedJoker) return;
  tutorials->AddCompletedTutorialStep(-1, 22);
  tutorials->AddCompletedTutorialStep(-1, 23);
}

void TimedBoosterEntity::AddTimeToBoosterEntity(TimedBoosterType type, std::int64_t milliseconds,
                                                const std::string& trigger, bool save) {
  TimedBoosterData* row = GetTimedBoosterEntity(type);
  const GameController* game = GameController::Instance();
  if (!row || !game || !game->UserEntity || !game->BoosterController) return;
  const auto description = game->BoosterController->GetBoosterData(type);
  if (!description) return;

  if (game->UserEntity->Level < description->GetUnlockLevel()) {
    ReportGain(type, milliseconds, trigger);
    row->WaitingTimeMs += milliseconds;
  } else {
    // One that ran out while the game was closed is only stopped once home stands.
    const std::int64_t now = UtilsDate::CurrentMillisecondUtc();
    if (!row->Active || row->EndTimeStampMs < now) {
      row->Active = true;
      row->StartTimeStampMs = row->EndTimeStampMs = now;
    }
    row->EndTimeStampMs += milliseconds;
    if (milliseconds > 0) SkipTutorials(type, game->TutorialEntity.get());
    ReportGain(type, milliseconds, trigger);
  }
  if (save) SaveManager::SaveTimedBoosterEntity();
}

void TimedBoosterEntity::AddWaitingTimeToBoosterEntity(TimedBoosterType type) {
  TimedBoosterData* row = GetTimedBoosterEntity(type);
  if (row) AddTimeToBoosterEntity(type, std::exchange(row->WaitingTimeMs, 0), {});
}

void TimedBoosterEntity::StartTimeOfUnlockedBoosters() {
  const GameController& game = *GameController::Instance();
  for (const TimedBoosterData& row : TimedBoosterList) {
    const auto description = row.WaitingTimeMs > 0 ? game.BoosterController->GetBoosterData(row.Type) : nullptr;
    if (description && game.UserEntity->Level >= description->GetUnlockLevel()) AddWaitingTimeToBoosterEntity(row.Type);
  }
}

bool TimedBoosterEntity::UpdateStartTimeStamps() {
  const std::int64_t now = UtilsDate::CurrentMillisecondUtc();
  bool runs = false;
  for (TimedBoosterData& row : TimedBoosterList) {
    if (!row.Active || now >= row.EndTimeStampMs) continue;
    row.StartTimeStampMs = now;
    runs = true;
  }
  return runs;
}

void TimedBoosterEntity::ResetBoosters() {
  for (TimedBoosterData& row : TimedBoosterList) row.Reset();
}

}  // namespace quillon
