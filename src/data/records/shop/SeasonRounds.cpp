#include <algorithm>

#include "app/GameController.h"
#include "config/models/events/VeskSeasonPassConfig.h"
#include "data/persistence/SaveManager.h"
#include "data/records/shop/SeasonPassEntity.h"
#include "events/MetaEvents.h"
#include "framework/utils/RecurringWindow.h"
#include "framework/utils/UtilsDate.h"
#include "seasonpass/ActiveSeason.h"

// The rounds of the seasons, and clocks that were wrong. A season comes back every few weeks, and each time is a round
// with a record of its own. By a clock that is set, or travels, the player may come to rounds in any order: each waits
// for him as he left it, and his gold pass serves in the right one.
namespace quillon {

/// None before a season was active.
static const SeasonPassJsonData* PhasesOfActiveSeason() {
  const GameController& game = PlayedGame();
  return game.ActiveSeason ? game.ActiveSeason->ActiveSeasonJsonData.get() : nullptr;
}

// One round.

bool SeasonPassItemEntity::HasProgress() const { return EarnedPoints() > 0 || !ClaimedRegularPhases.empty(); }

/// Of the round that runs, or else comes next.
static std::int64_t ScheduledStart(const VeskSeasonPassConfig& config) {
  const double clock = config.UseLocalTime ? GameController::CurrentTimeLocal() : GameController::CurrentTime();
  const RecurringWindow rounds{config.StartSeconds, config.DurationSeconds, config.IntervalSeconds};
  return rounds.StartAt(clock / 1000, RecurringWindow::End::Outside);
}

void SeasonPassItemEntity::SharePassOf(const Self& other) {
  if (!other.IsPaid) return;
  if (!IsPaid) {
    IsPaid = IsPaidAnimationWaiting = true;
    PaidSeconds = other.PaidSeconds;
    WasPaidInPast = other.WasPaidInPast;
  }
  if (ID != other.ID || PaidSeconds != other.PaidSeconds) return;
  for (const std::int32_t phase : other.ClaimedPaidPhases) PerformClaim(phase, SeasonTrack::Paid);
}

/// Where the player has been before, his clock was behind in all earlier rounds since: what he paid there serves here.
static void BringPassesHome(SeasonPassItemEntity& round, const SeasonPassEntity& seasons) {
  const std::vector<std::int64_t>& met = seasons.MetStarts;
  const auto lastTime = std::ranges::find(met, round.StartSeconds);
  for (const SeasonPassItemEntity& left : seasons.LeftRounds) {
    const bool wasBehind = left.WasPaidInPast && left.StartSeconds < round.StartSeconds;
    if (wasBehind && std::find(lastTime, met.end(), left.StartSeconds) != met.end()) round.SharePassOf(left);
  }
}

/// The player is not in this one, or has nothing left to do in it, and has left another that runs.
static std::optional<SeasonPassItemEntity> TakeBackRoundOfNow(const SeasonPassItemEntity& round,
                                                              SeasonPassEntity& seasons, std::int64_t scheduledStart) {
  const std::int64_t now = UtilsDate::CurrentSecondUtc();
  if (!round.HasProgress() || round.StartSeconds > now) return seasons.TakeBackRound(round.ID);
  if (now >= round.EndSeconds || round.StartSeconds == scheduledStart) return std::nullopt;
  const bool isDone = round.CountUnclaimedRewards(nullptr, WaitingPoints::Counted) == 0;
  return isDone ? seasons.TakeBackRound(round.ID, scheduledStart) : std::nullopt;
}

static void ChangeRound(SeasonPassItemEntity& round, SeasonPassItemEntity next, SeasonPassEntity& seasons) {
  const std::int64_t now = UtilsDate::CurrentSecondUtc();
  next.SharePassOf(round);
  for (const SeasonPassItemEntity& left : seasons.LeftRounds) {  // he may have been further ahead since he paid
    if (left.StartSeconds > now) next.SharePassOf(left);
  }
  if (round.IsPaid && round.StartSeconds > now && next.PaidSeconds != round.PaidSeconds)
    next.NextPaidSeconds = round.PaidSeconds;
  seasons.ShareClaimsOfPass(next);
  seasons.LeaveRound(round);
  round = std::move(next);
  SaveManager::SaveSeasonPassEntity();
}

/// The clock or the schedule was moved, or is back where it was.
void SeasonPassItemEntity::FollowClock(std::int64_t scheduledStart) {
  SeasonPassEntity* seasons = PlayedGame().SeasonPassEntity.get();
  if (!seasons || seasons->GetSeason(ID).get() != this) return;  // it is done with
  const std::int64_t now = UtilsDate::CurrentSecondUtc();
  if (!Removed && StartSeconds != 0) {
    BringPassesHome(*this, *seasons);
    if (seasons->MeetRound(StartSeconds)) WasPaidInPast = false;
  }
  if (!Removed && now < EndSeconds) IsFinished = false;

  if (std::optional<Self> other = TakeBackRoundOfNow(*this, *seasons, scheduledStart)) {
    ChangeRound(*this, std::move(*other), *seasons);
  } else if (HasProgress() && StartSeconds - now > UtilsDate::MostClockSlipSeconds) {
    // If this one is the active season, so is the new one.
    ChangeRound(*this, {.ID = ID, .IsOpenedBefore = IsOpenedBefore, .LastSeasonStartTime = LastSeasonStartTime},
                *seasons);
    WasPaidInPast = IsPaid;  // as far as anybody knows: the player comes from a later round
  }
}

bool SeasonPassItemEntity::SetAndCheckIfInterval() {
  const auto config = VeskSeasonPassConfig::GetSeasonConfig();
  const std::int64_t start = config ? ScheduledStart(*config) : StartSeconds;
  FollowClock(start);
  const SeasonPassJsonData* json = PhasesOfActiveSeason();
  if (json && CountUnclaimedRewards(json, WaitingPoints::Counted) > 0) return true;
  if (!config || (HasProgress() && !Removed && EndSeconds != 0)) return IsInsideInterval();

  if (LastSeasonStartTime != 0 && !HasProgress()) LastSeasonStartTime = start;  // it is as good as a new one
  if (IsPaid && start < StartSeconds) WasPaidInPast = true;                     // the player comes from a later round
  StartSeconds = start;
  EndSeconds = start + config->DurationSeconds;
  return IsInsideInterval();
}

bool SeasonPassItemEntity::IsInsideInterval() const {
  const std::int64_t now = UtilsDate::CurrentSecondUtc();
  return (StartSeconds <= now || HasProgress()) && now < EndSeconds;
}

bool SeasonPassItemEntity::IsIdle() const { return !HasProgress() && !IsFinished && !Removed && !IsInsideInterval(); }

/// This round is over, but the player had already met the one that runs now or comes next; or that is later than all
/// he has met, so that he may not have come back yet.
bool SeasonPassItemEntity::WasClockBehind() const {
  const auto config = VeskSeasonPassConfig::GetSeasonConfig();
  if (!config || !WasPaidInPast) return false;
  const std::int64_t now = UtilsDate::CurrentSecondUtc(), scheduled = ScheduledStart(*config);
  const auto& met = PlayedGame().SeasonPassEntity->MetStarts;
  if (std::ranges::all_of(met, [scheduled](std::int64_t start) { return start < scheduled; })) return true;
  return std::ranges::any_of(met, [&](std::int64_t start) {
    const TimeWindow round{start, start + config->DurationSeconds};
    return start > LastSeasonStartTime && (start == scheduled || round.Holds(double(now)));
  });
}

bool SeasonPassItemEntity::ResetSeason() {
  const GameController& game = PlayedGame();
  if (CountUnclaimedRewards(PhasesOfActiveSeason(), WaitingPoints::Counted) > 0) return false;
  Self next{.ID = ID, .PaidSeconds = NextPaidSeconds};
  next.IsPaid = next.IsPaidAnimationWaiting = next.PaidSeconds != 0;
  if (ClaimedPaidPhases.empty() || WasClockBehind()) next.SharePassOf(*this);
  game.SeasonPassEntity->ShareClaimsOfPass(next);
  const auto dropped = game.SeasonPassEntity->LeaveAll();  // it may be all that keeps this record alive
  const bool wasPaid = std::exchange(IsPaid, false);
  IsFinished = Removed = IsPaidAnimationWaiting = false;
  NextPaidSeconds = Point = Phase = WaitingPoint = WaitingPopupPoint = WaitingTokenPoint = 0;
  ClaimedRegularPhases.clear();
  ClaimedPaidPhases.clear();
  SetAndCheckIfInterval();
  if (next.IsPaid) game.SeasonPassEntity->Seasons.push_back(std::make_shared<Self>(std::move(next)));
  SaveManager::SaveSeasonPassEntity();
  if (wasPaid) EventBus<MetaEvents::SeasonFinished>::Raise({});
  return true;
}

// All that were left.

bool SeasonPassEntity::MeetRound(std::int64_t start) {
  constexpr std::size_t most = 8;
  if (!MetStarts.empty() && MetStarts.back() == start) return false;
  const bool isKnown = std::erase(MetStarts, start) > 0;
  MetStarts.push_back(start);
  if (MetStarts.size() > most) MetStarts.erase(MetStarts.begin());
  SaveManager::SaveSeasonPassEntity();
  return isKnown;
}

void SeasonPassEntity::LeaveRound(SeasonPassItemEntity round) {
  constexpr std::size_t most = 8;
  const bool isUntouched = !round.HasProgress() && round.ClaimedPaidPhases.empty();
  if (isUntouched || round.LastSeasonStartTime == 0) return;
  // One that is done with may show the time of the next already.
  round.EndSeconds += round.LastSeasonStartTime - std::exchange(round.StartSeconds, round.LastSeasonStartTime);
  round.IsFinished = round.Removed = false;
  LeftRounds.push_back(std::move(round));
  if (LeftRounds.size() > most) LeftRounds.erase(LeftRounds.begin());
}

void SeasonPassEntity::ShareClaimsOfPass(SeasonPassItemEntity& round) const {
  for (const SeasonPassItemEntity& left : LeftRounds) {
    if (round.IsPaid && round.PaidSeconds == left.PaidSeconds) round.SharePassOf(left);
  }
}

std::vector<std::shared_ptr<SeasonPassItemEntity>> SeasonPassEntity::LeaveAll() {
  for (const auto& season : Seasons) {
    if (season) LeaveRound(*season);
  }
  return std::exchange(Seasons, {});
}

std::optional<SeasonPassItemEntity> SeasonPassEntity::TakeBackRound(std::int32_t id,
                                                                    std::optional<std::int64_t> start) {
  const std::int64_t now = UtilsDate::CurrentSecondUtc();
  const auto round = std::ranges::find_if(LeftRounds, [&](const SeasonPassItemEntity& one) {
    const bool runs = one.StartSeconds <= now && now < one.EndSeconds;
    return one.ID == id && runs && one.HasProgress() && (!start || one.StartSeconds == *start);
  });
  if (round == LeftRounds.end()) return std::nullopt;
  SeasonPassItemEntity taken = std::move(*round);
  LeftRounds.erase(round);
  return taken;
}

}  // namespace quillon
