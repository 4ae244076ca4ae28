#include "data/records/TimedBoosterEntity.h"

#include <algorithm>

#include "app/GameController.h"
#include "data/records/TutorialEntity.h"
#include "data/records/UserEntity.h"
#include "engine/core/EnumNames.h"
#include "events/FirebaseEvents.h"
#include "framework/utils/UtilsDate.h"

namespace quillon {

// One booster, and a clock that may be set.

constexpr std::int64_t ShortestRest = 5'000;  ///< with less left, a booster has run out

void TimedBoosterEntity::TimedBoosterData::Reset() { *this = {.Type = Type, .WaitingTimeMs = WaitingTimeMs}; }

/// As it was seen last. What runs out before the player's eyes may leave a moment.
std::int64_t TimedBoosterEntity::TimedBoosterData::Rest() const {
  const std::int64_t rest = EndTimeStampMs - StartTimeStampMs;
  return rest > ShortestRest ? rest : 0;
}

void TimedBoosterEntity::TimedBoosterData::AddTime(std::int64_t now, std::int64_t milliseconds) {
  // One that ran out while the game was closed is only stopped once home stands.
  if (!Active || EndTimeStampMs < now) {
    if (GivenMs > 0) Leave();
    Active = true;
    BeganMs = StartTimeStampMs = EndTimeStampMs = now;
    GivenMs = 0;
  }
  EndTimeStampMs += milliseconds;
  GivenMs += milliseconds;
}

void TimedBoosterEntity::TimedBoosterData::Leave() {
  constexpr std::size_t most = 8;
  LeftStretches.push_back({BeganMs, EndTimeStampMs, GivenMs});
  if (LeftStretches.size() > most) LeftStretches.erase(LeftStretches.begin());
}

void TimedBoosterEntity::TimedBoosterData::GoOnFrom(std::int64_t now, std::int64_t rest) {
  Leave();
  Active = true;
  BeganMs = StartTimeStampMs = now;
  EndTimeStampMs = now + rest;
  GivenMs = 0;
}

/// The clock is back where it was. All that was given meanwhile is added.
bool TimedBoosterEntity::TimedBoosterData::TakeBack(std::int64_t now) {
  const auto left = std::ranges::find_if(
      LeftStretches, [now](const LeftStretch& one) { return one.BeganMs <= now && now <= one.EndMs; });
  if (left == LeftStretches.end()) return false;
  for (auto later = left + 1; later != LeftStretches.end(); ++later) GivenMs += later->GivenMs;
  EndTimeStampMs = left->EndMs + GivenMs;
  GivenMs += left->GivenMs;
  BeganMs = left->BeganMs;
  StartTimeStampMs = now;
  LeftStretches.erase(left, LeftStretches.end());
  return Active = true;
}

bool TimedBoosterEntity::TimedBoosterData::FollowClock(std::int64_t now) {
  bool hasMoved = TakeBack(now);
  if (!hasMoved && BeganMs - now > ShortestRest && Rest() > 0) {
    GoOnFrom(now, Rest());
    hasMoved = true;
  }
  // What has run out runs again if the clock was only ahead, even if the player has watched it.
  const bool isBack = now >= BeganMs && EndTimeStampMs - now > ShortestRest;
  const bool runs = isBack || (Active && now <= EndTimeStampMs);
  if (runs) StartTimeStampMs = now;
  return std::exchange(Active, runs) != runs || hasMoved;
}

void TimedBoosterEntity::TimedBoosterData::SkipAhead(std::int64_t now, std::int64_t milliseconds) {
  const std::int64_t rest = EndTimeStampMs + milliseconds - now;
  if (!Active || rest <= ShortestRest) return;
  if (now > EndTimeStampMs) {
    GoOnFrom(now, rest);
  } else {
    EndTimeStampMs += milliseconds;
  }
}

void TimedBoosterEntity::TimedBoosterData::Delay(std::int64_t milliseconds) {
  if (!Active) return;
  if (milliseconds < -ShortestRest) {
    Leave();
    GivenMs = 0;
  }
  for (std::int64_t* moment : {&BeganMs, &StartTimeStampMs, &EndTimeStampMs}) *moment += milliseconds;
}

// All of them.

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
  if (!row) return;
  const GameController& game = PlayedGame();
  const auto description = game.BoosterController->GetBoosterData(type);
  if (!description) return;

  if (game.UserEntity->Level < description->GetUnlockLevel()) {
    ReportGain(type, milliseconds, trigger);
    row->WaitingTimeMs += milliseconds;
  } else {
    row->AddTime(UtilsDate::CurrentMillisecondUtc(), milliseconds);
    if (milliseconds > 0) SkipTutorials(type, game.TutorialEntity.get());
    ReportGain(type, milliseconds, trigger);
  }
  if (save) SaveManager::SaveTimedBoosterEntity();
}

void TimedBoosterEntity::AddWaitingTimeToBoosterEntity(TimedBoosterType type) {
  TimedBoosterData* row = GetTimedBoosterEntity(type);
  if (row) AddTimeToBoosterEntity(type, std::exchange(row->WaitingTimeMs, 0), {});
}

void TimedBoosterEntity::StartTimeOfUnlockedBoosters() {
  const GameController& game = PlayedGame();
  for (const TimedBoosterData& row : TimedBoosterList) {
    const auto description = row.WaitingTimeMs > 0 ? game.BoosterController->GetBoosterData(row.Type) : nullptr;
    if (description && game.UserEntity->Level >= description->GetUnlockLevel()) AddWaitingTimeToBoosterEntity(row.Type);
  }
}

bool TimedBoosterEntity::UpdateStartTimeStamps() {
  const std::int64_t now = UtilsDate::CurrentMillisecondUtc();
  bool runs = false;
  for (TimedBoosterData& row : TimedBoosterList) {
    if (!row.Active || now >= row.EndTimeStampMs || row.BeganMs - now > ShortestRest) continue;
    row.StartTimeStampMs = now;
    runs = true;
  }
  return runs;
}

void TimedBoosterEntity::ResetBoosters() {
  for (TimedBoosterData& row : TimedBoosterList) row.Reset();
}

}  // namespace quillon
