/*
 * Keeps the time left on unlimited boosters and on competitions, both run down by the same clock
 * step. New booster time either starts at once or, below the unlock level, is put aside in
 * WaitingTimeMs until StartTimeOfUnlockedBoosters releases it. FollowClock measures how far clock
 * and uptime have moved since LastReading and passes that on to each row. It has to run before
 * time is added, or the next step would charge the new time for the past.
 */
#include "data/records/TimedBoosterEntity.h"

#include <algorithm>
#include <cmath>

#include "data/Game.h"
#include "data/records/TutorialEntity.h"
#include "data/records/UserEntity.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Time.h"
#include "events/FirebaseEvents.h"
#include "framework/utils/UtilsDate.h"

namespace quillon {

// Type stays because rows are looked up by it, and WaitingTimeMs because that time has not started
// yet.
void TimedBoosterEntity::TimedBoosterData::Reset() { *this = {.Type = Type, .WaitingTimeMs = WaitingTimeMs}; }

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
  // A reading of 0 means that none was taken yet, so what follows is done once for a record.
  if (LastReading.UtcMs != 0) return;
  LastReading.UtcMs = UtilsDate::GetLastKnownGameTime();
  for (TimedBoosterData& row : TimedBoosterList) {
    // Running rows that lack UnspentMs get it from their span: a start of 1,000 and an end of
    // 61,000 give 60,000. With 0 there, a stretch left behind could not be resumed.
    if (row.Active) row.UnspentMs = std::max(row.UnspentMs, row.EndTimeStampMs - row.StartTimeStampMs);
  }
}

// The pointer leads into the vector and goes stale when a row is added.
TimedBoosterEntity::TimedBoosterData* TimedBoosterEntity::GetTimedBoosterEntity(TimedBoosterType type) {
  auto row = std::ranges::find(TimedBoosterList, type, &TimedBoosterData::Type);
  return row == TimedBoosterList.end() ? nullptr : &*row;
}

static void ReportGain(TimedBoosterType type, std::int64_t milliseconds, const std::string& trigger) {
  constexpr std::int32_t timedBooster = 2;
  // Time that was put aside is reported when it is given; on its release the trigger is empty,
  // which keeps it from being reported twice. The amount is in whole minutes, so 90,000
  // milliseconds count as 1.
  if (milliseconds <= 0 || trigger.empty()) return;
  EventBus<FirebaseEvents::BoosterGet>::Raise({.Type = timedBooster,
                                               .Id = std::int32_t(type),
                                               .Amount = std::int32_t(milliseconds / 60'000),
                                               .Trigger = trigger});
}

/// A player who has an unlimited booster needs no lesson about the limited one.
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
  const Game& game = PlayedGame();
  const auto description = game.BoosterController->GetBoosterData(type);
  if (!description) return;

  if (game.UserEntity->Level < description->GetUnlockLevel()) {
    ReportGain(type, milliseconds, trigger);
    row->WaitingTimeMs += milliseconds;
  } else {
    FollowClock(game.UnlimitedCountdownPaused);  // somebody may have just set it
    row->AddTime(UtilsDate::CurrentMillisecondUtc(), milliseconds);
    if (milliseconds > 0) SkipTutorials(type, game.TutorialEntity.get());
    ReportGain(type, milliseconds, trigger);
  }
  if (save) SaveManager::SaveTimedBoosterEntity();
}

void TimedBoosterEntity::AddWaitingTimeToBoosterEntity(TimedBoosterType type) {
  TimedBoosterData* row = GetTimedBoosterEntity(type);
  // The waiting time is emptied before the call, because a player still below the level gets it
  // added back to the same field. Clearing it afterwards would lose it.
  if (row) AddTimeToBoosterEntity(type, std::exchange(row->WaitingTimeMs, 0), {});
}

void TimedBoosterEntity::StartTimeOfUnlockedBoosters() {
  const Game& game = PlayedGame();
  for (const TimedBoosterData& row : TimedBoosterList) {
    const auto description = row.WaitingTimeMs > 0 ? game.BoosterController->GetBoosterData(row.Type) : nullptr;
    // The level is checked here as well, so that boosters still locked cause no save. The call
    // changes rows in place and adds none, which keeps this loop valid.
    if (description && game.UserEntity->Level >= description->GetUnlockLevel()) AddWaitingTimeToBoosterEntity(row.Type);
  }
}

bool TimedBoosterEntity::FollowClock(bool standStill) {
  const DeviceClock& device = Time::Device();
  // Old and new reading are swapped in one go, so each span of time is charged once however often
  // this is called.
  const ClockReading before = std::exchange(
      LastReading, {device.BootId(), device.UtcMilliseconds(), std::llround(device.UptimeSeconds() * 1000)});
  ClockStep step{.Now = UtilsDate::CurrentMillisecondUtc(),
                 .Moved = LastReading.UtcMs - before.UtcMs,
                 .WasOff = LastReading.BootId != before.BootId};
  // Nobody can set the uptime, which goes on while the device sleeps. For how long it was off, only the clock can tell.
  step.Passed = step.WasOff ? std::max<std::int64_t>(step.Moved, 0) : LastReading.UptimeMs - before.UptimeMs;
  bool hasChanged = false;
  // The |= matters: with || the first change would keep the rest from following the clock.
  for (CompetitionTime& competition : Competitions) hasChanged |= competition.FollowClock(step);
  // Competitions come before this line because a pause holds the boosters only. With nothing
  // passed, a booster's end moves along with the clock and its time left stays the same.
  if (standStill) step.Passed = 0;
  for (TimedBoosterData& row : TimedBoosterList) hasChanged |= row.FollowClock(step);
  return hasChanged;
}

// Tells whether something still runs after the step, not whether the step changed anything.
bool TimedBoosterEntity::UpdateStartTimeStamps() {
  FollowClock();
  return std::ranges::any_of(TimedBoosterList, &TimedBoosterData::Active) ||
         std::ranges::any_of(Competitions, &CompetitionTime::Active);
}

const TimedBoosterEntity::CompetitionTime* TimedBoosterEntity::GetCompetition(FeatureID feature,
                                                                              std::int64_t startSeconds) const {
  // A feature has one entry at most, so the start has to match too, or the time of an earlier
  // round would pass for this one.
  const auto found = std::ranges::find(Competitions, feature, &CompetitionTime::Feature);
  return found != Competitions.end() && found->StartSeconds == startSeconds ? &*found : nullptr;
}

void TimedBoosterEntity::BeginCompetition(FeatureID feature, std::int64_t startSeconds, std::int64_t secondsLeft) {
  FollowClock(PlayedGame().UnlimitedCountdownPaused);  // somebody may have just set it
  std::erase_if(Competitions, [feature](const CompetitionTime& last) { return last.Feature == feature; });
  CompetitionTime& competition = Competitions.emplace_back();
  competition.Feature = feature;
  competition.StartSeconds = startSeconds;
  // Without time left the entry still stands, inactive, and GetCompetition finds it.
  if (secondsLeft > 0) competition.AddTime(UtilsDate::CurrentMillisecondUtc(), secondsLeft * 1000);
  SaveManager::SaveTimedBoosterEntity();
}

// Does not save, and leaves competitions and the last reading alone.
void TimedBoosterEntity::ResetBoosters() {
  for (TimedBoosterData& row : TimedBoosterList) row.Reset();
}

}  // namespace quillon
