/*
 * Keeps a season's record on the right round as clock and schedule move, and shares the claims of
 * a gold pass between rounds. SetAndCheckIfInterval lets FollowClock bring back, unite or put away
 * rounds, then gives a record without progress the scheduled times and has EnterRound find its
 * pass. Claims travel both ways: NotePass copies them from a record to its pass, TakeClaimsOfPass
 * and EnterRound from the pass to a record. So NotePasses has to run before a record's paid claims
 * are overwritten.
 */
#include <algorithm>

#include "config/models/events/SeasonPassJsonData.h"
#include "config/models/events/VeskSeasonPassConfig.h"
#include "data/Game.h"
#include "data/persistence/SaveManager.h"
#include "data/records/shop/ActiveSeason.h"
#include "data/records/shop/SeasonPassEntity.h"
#include "events/MetaEvents.h"
#include "framework/utils/RecurringWindow.h"
#include "framework/utils/UtilsDate.h"
#include "framework/utils/UtilsList.h"

// The rounds of the seasons, and clocks that were wrong. A season comes back every few weeks, and each time is a round
// with a record of its own. By a clock that is set, or travels, the player may come to rounds in any order: each waits
// for him as he left it. What a gold pass has given is noted with the pass, which may serve in several.
namespace quillon {

/// None before a season was active.
static const SeasonPassJsonData* PhasesOfActiveSeason() {
  const Game& game = PlayedGame();
  return game.ActiveSeason ? game.ActiveSeason->ActiveSeasonJsonData.get() : nullptr;
}

/// Of the round that runs, or else comes next.
static std::int64_t ScheduledStart(const VeskSeasonPassConfig& config) {
  const double clock = config.UseLocalTime ? Game::CurrentTimeLocal() : Game::CurrentTime();
  const RecurringWindow rounds{config.StartSeconds, config.DurationSeconds, config.IntervalSeconds};
  return rounds.StartAt(clock / 1000, RecurringWindow::End::Outside);
}

// One round.

bool SeasonPassItemEntity::HasProgress() const { return EarnedPoints() > 0 || !ClaimedRegularPhases.empty(); }

SeasonPassItemEntity SeasonPassItemEntity::Anew() const {
  return {.ID = ID,
          .IsOpenedBefore = IsOpenedBefore,
          .ShowEligible = ShowEligible,
          .LastSeasonStartTime = LastSeasonStartTime};
}

bool SeasonPassItemEntity::SetAndCheckIfInterval() {
  SeasonPassEntity* seasons = PlayedGame().SeasonPassEntity.get();
  const bool isKept = seasons && seasons->GetSeason(ID).get() == this;  // else it is done with
  if (isKept) seasons->FollowClock(*this);
  const SeasonPassJsonData* json = PhasesOfActiveSeason();
  if (json && CountUnclaimedRewards(json, WaitingPoints::Counted) > 0) return true;
  const auto config = VeskSeasonPassConfig::GetSeasonConfig();
  // A round with progress keeps its own times. One that is removed, or never got an end, goes on
  // and takes those of the schedule.
  if (!config || (HasProgress() && !Removed && EndSeconds != 0)) return IsInsideInterval();

  const std::int64_t start = ScheduledStart(*config);
  const bool isNew = std::exchange(StartSeconds, start) != start;
  EndSeconds = start + config->DurationSeconds;
  if (HasProgress()) return IsInsideInterval();
  if (LastSeasonStartTime != 0) LastSeasonStartTime = start;  // it is as good as a new one
  if (isKept && isNew) {
    seasons->EnterRound(*this);
    SaveManager::SaveSeasonPassEntity();
  }
  return IsInsideInterval();
}

bool SeasonPassItemEntity::IsInsideInterval() const {
  const std::int64_t now = UtilsDate::CurrentSecondUtc();
  // Progress counts as a start, so a clock set back doesn't shut a round: one from 1000 to 2000 is
  // open at 900 with points, but not without.
  return (StartSeconds <= now || HasProgress()) && now < EndSeconds;
}

bool SeasonPassItemEntity::IsIdle() const { return !HasProgress() && !IsFinished && !Removed && !IsInsideInterval(); }

bool SeasonPassItemEntity::ResetSeason() {
  if (CountUnclaimedRewards(PhasesOfActiveSeason(), WaitingPoints::Counted) > 0) return false;
  const auto dropped = PlayedGame().SeasonPassEntity->LeaveAll();  // it may be all that keeps this record alive
  const bool wasPaid = IsPaid;
  *this = Anew();
  // The list is empty by now, so this only takes the scheduled times; FollowClock and EnterRound
  // are not called.
  SetAndCheckIfInterval();
  SaveManager::SaveSeasonPassEntity();
  if (wasPaid) EventBus<MetaEvents::SeasonFinished>::Raise({});
  return true;
}

// All of them.

void SeasonPassEntity::FollowClock(SeasonPassItemEntity& round) {
  const std::int64_t now = UtilsDate::CurrentSecondUtc();
  if (round.HasProgress() && now >= round.EndSeconds) return;  // it is to end first
  if (!round.Removed) round.IsFinished = false;
  // TakeBackRound removes what it returns, and the loop goes on until no left round runs now. Once
  // one has been swapped in, the record has progress and runs, so a further one is united with it.
  while (std::optional<SeasonPassItemEntity> left = TakeBackRound(round.ID)) {
    const bool runsToo = round.HasProgress() && round.StartSeconds <= now;
    runsToo ? UniteRounds(round, std::move(*left)) : ChangeRound(round, std::move(*left));
  }
  const bool isFarAhead = round.StartSeconds - now > UtilsDate::MostClockSlipSeconds;
  if (round.HasProgress() && isFarAhead) ChangeRound(round, round.Anew());
  TakeBackRewards(round);
}

void SeasonPassEntity::TakeBackRewards(SeasonPassItemEntity& round) {
  const auto config = VeskSeasonPassConfig::GetSeasonConfig();
  if (!config || !config->SeasonPassItem.IsOn() || config->SeasonPassItem.ID != round.ID) return;
  const SeasonPassJsonData& phases = *config->SeasonPassItem.JsonData;
  const std::int64_t now = UtilsDate::CurrentSecondUtc();
  // The record holds only one round. If it is in use, the rewards of old ones are granted
  // outright; if not, the first that has any moves in.
  if (round.HasProgress()) return GrantLeftRewards(round.ID, phases, now);
  const auto over = RemoveRoundsUpToRewards(round.ID, phases, now);
  if (over == LeftRounds.end()) return;
  SeasonPassItemEntity taken = std::move(*over);
  LeftRounds.erase(over);
  ChangeRound(round, std::move(taken));
}

void SeasonPassEntity::GrantLeftRewards(std::int32_t id, const SeasonPassJsonData& phases, std::int64_t now) {
  for (;;) {
    const auto left = RemoveRoundsUpToRewards(id, phases, now);
    if (left == LeftRounds.end()) return;
    left->GrantUnclaimedRewards(phases);
    // Noted at once and handed to the listed seasons, so that what the pass has given here can't
    // be claimed with it again. Then the search starts over.
    NotePass(*left);
    for (const auto& season : Seasons) {
      if (season) TakeClaimsOfPass(*season);
    }
    SaveManager::SaveSeasonPassEntity();
  }
}

std::vector<SeasonPassItemEntity>::iterator SeasonPassEntity::RemoveRoundsUpToRewards(std::int32_t id,
                                                                                      const SeasonPassJsonData& phases,
                                                                                      std::int64_t now) {
  // The predicate changes what it rejects: a round that is over with nothing left is marked, not
  // erased, so no iterator is lost and TakeBackRound can still return it if the clock goes back.
  return std::ranges::find_if(LeftRounds, [&](SeasonPassItemEntity& left) {
    if (left.ID != id || left.Removed || now < left.EndSeconds) return false;
    NotePasses();
    TakeClaimsOfPass(left);
    if (left.CountUnclaimedRewards(&phases, WaitingPoints::Counted) > 0) return true;
    left.Removed = true;  // whatever phases are sent later
    SaveManager::SaveSeasonPassEntity();
    return false;
  });
}

// Works on a copy. The window is shifted to the start at which the round was active, with its
// length kept: 5000 to 5700 with a LastSeasonStartTime of 1000 becomes 1000 to 1700. A round
// without progress, or never active, is not kept.
void SeasonPassEntity::LeaveRound(SeasonPassItemEntity round) {
  constexpr std::size_t most = 8;
  NotePasses();
  if (!round.HasProgress() || round.LastSeasonStartTime == 0) return;
  // One that is done with may show the time of the next already.
  round.EndSeconds += round.LastSeasonStartTime - std::exchange(round.StartSeconds, round.LastSeasonStartTime);
  round.IsFinished = round.Removed = false;
  round.Phases.clear();  // if it comes back, so does its season
  LeftRounds.push_back(std::move(round));
  if (LeftRounds.size() > most) LeftRounds.erase(LeftRounds.begin());
}

std::vector<std::shared_ptr<SeasonPassItemEntity>> SeasonPassEntity::LeaveAll() {
  for (const auto& season : Seasons) {
    if (season) LeaveRound(*season);
  }
  return std::exchange(Seasons, {});
}

std::optional<SeasonPassItemEntity> SeasonPassEntity::TakeBackRound(std::int32_t id) {
  const std::int64_t now = UtilsDate::CurrentSecondUtc();
  const auto round = std::ranges::find_if(LeftRounds, [&](const SeasonPassItemEntity& one) {
    return one.ID == id && one.StartSeconds <= now && now < one.EndSeconds && one.HasProgress();
  });
  if (round == LeftRounds.end()) return std::nullopt;
  // Entered while it is still in the list, so that TurnPassTo can find the round's own paid claims
  // there before EnterRound replaces them with those of the pass.
  EnterRound(*round);
  round->Removed = false;
  SeasonPassItemEntity taken = std::move(*round);
  LeftRounds.erase(round);
  return taken;
}

void SeasonPassEntity::ChangeRound(SeasonPassItemEntity& round, SeasonPassItemEntity next) {
  // Comes first, as it notes the passes from the listed record, which is then overwritten in
  // place: whoever shares it sees the next round.
  LeaveRound(round);
  next.Phases = std::move(round.Phases);
  round = std::move(next);
  SaveManager::SaveSeasonPassEntity();
}

void SeasonPassEntity::UniteRounds(SeasonPassItemEntity& round, SeasonPassItemEntity other) {
  round.Point += other.Point;
  round.WaitingPoint += other.WaitingPoint;
  round.WaitingPopupPoint += other.WaitingPopupPoint;
  round.WaitingTokenPoint += other.WaitingTokenPoint;
  for (const std::int32_t phase : other.ClaimedRegularPhases) round.PerformClaim(phase, SeasonTrack::Free);
  // Paid claims are not merged. The side with more of them wins, together with its pass: {0, 1, 2}
  // replaces {0, 1}, while a tie keeps the round's own.
  if (!round.IsPaid || other.ClaimedPaidPhases.size() > round.ClaimedPaidPhases.size()) {
    round.IsPaid = other.IsPaid;
    round.IsPaidAnimationWaiting = other.IsPaidAnimationWaiting;
    round.PaidSeconds = other.PaidSeconds;
    round.ClaimedPaidPhases = std::move(other.ClaimedPaidPhases);
  }
  for (GoldPass& pass : GoldPasses) {  // a second one is free for another round
    if (pass.PaidSeconds == round.PaidSeconds) continue;
    std::erase(pass.UsedStarts, round.LastSeasonStartTime);
    std::erase(pass.UsedStarts, other.LastSeasonStartTime);
  }
  round.LastSeasonStartTime = round.StartSeconds = std::min(round.StartSeconds, other.StartSeconds);
  round.EndSeconds = std::max(round.EndSeconds, other.EndSeconds);
  SaveManager::SaveSeasonPassEntity();
}

// Gold passes.

template <class T>
static void AddOnce(std::vector<T>& sorted, T item) {
  // The order matters: Serves takes the earliest and the latest start from the two ends of
  // UsedStarts.
  if (std::ranges::count(sorted, item) == 0) UtilsList::InsertSorted(sorted, item);
}

// With 200 used, and 100 and 300 known, 150 lies before all use, 200 was used, 300 is known and
// 400 lies beyond 300, so these are served; 250 is not.
bool GoldPass::Serves(std::int64_t start) const {
  if (UsedStarts.empty() || start < UsedStarts.front()) return true;  // the clock was ahead
  if (std::ranges::count(UsedStarts, start) > 0) return true;
  // He had been there before he paid, or further than this has served: the clock was behind.
  return std::ranges::any_of(
      KnownStarts, [&](std::int64_t known) { return known == start || (UsedStarts.back() < known && known < start); });
}

std::int64_t SeasonPassEntity::AddPass() {
  // Has to come before the new pass is added, as NotePasses reads older records only while the
  // list is empty.
  NotePasses();
  std::int64_t moment = UtilsDate::CurrentSecondUtc();
  while (std::ranges::count(GoldPasses, moment, &GoldPass::PaidSeconds) > 0) ++moment;
  GoldPass& pass = GoldPasses.emplace_back(moment);
  pass.KnownStarts = MetStarts;
  for (const SeasonPassItemEntity& left : LeftRounds) pass.KnownStarts.push_back(left.StartSeconds);
  return moment;
}

void SeasonPassEntity::NotePasses() {
  if (GoldPasses.empty()) {  // older records have no such list
    for (const SeasonPassItemEntity& left : LeftRounds) NotePass(left);
    for (const auto& season : Seasons) {
      // A made-up round with neither number nor claims puts the second pass on the list as one
      // that has not served yet.
      if (season && season->NextPaidSeconds != 0) NotePass({.IsPaid = true, .PaidSeconds = season->NextPaidSeconds});
    }
  }
  for (const auto& season : Seasons) {
    if (season) NotePass(*season);
  }
}

void SeasonPassEntity::NotePass(const SeasonPassItemEntity& round) {
  if (!round.IsPaid) return;
  auto pass = std::ranges::find(GoldPasses, round.PaidSeconds, &GoldPass::PaidSeconds);
  if (pass == GoldPasses.end()) {
    pass = GoldPasses.insert(pass, {.PaidSeconds = round.PaidSeconds});
    const auto met = std::ranges::find(MetStarts, round.LastSeasonStartTime);
    if (met != MetStarts.end()) pass->KnownStarts.assign(MetStarts.begin(), met + 1);
  }
  if (pass->SeasonID == 0) pass->SeasonID = round.ID;
  if (pass->SeasonID == round.ID) {
    for (const std::int32_t phase : round.ClaimedPaidPhases) AddOnce(pass->ClaimedPhases, phase);
  }
  // Without points the pass is not used up: a welcome gift taken at 0 points leaves it free for
  // another round.
  const bool isUsed = round.EarnedPoints() > 0 && !round.ClaimedPaidPhases.empty();
  if (isUsed) AddOnce(pass->UsedStarts, round.LastSeasonStartTime);
}

void SeasonPassEntity::TakeClaimsOfPass(SeasonPassItemEntity& round) const {
  const auto pass = std::ranges::find(GoldPasses, round.PaidSeconds, &GoldPass::PaidSeconds);
  if (!round.IsPaid || pass == GoldPasses.end() || pass->SeasonID != round.ID) return;
  for (const std::int32_t phase : pass->ClaimedPhases) round.PerformClaim(phase, SeasonTrack::Paid);
}

// The round's own pass goes before others, else the first that serves is taken. The pointer leads
// into GoldPasses, so no pass may be added while it is in use; EnterRound calls NotePasses, which
// may add some, before it asks.
GoldPass* SeasonPassEntity::PassFor(const SeasonPassItemEntity& round) {
  const auto takesPlaceOf = [&](const SeasonPassItemEntity& left) {  // the season was sent under another number
    return left.ID != round.ID && left.StartSeconds < round.EndSeconds && round.StartSeconds < left.EndSeconds;
  };
  GoldPass* found = nullptr;
  for (GoldPass& pass : GoldPasses) {
    const bool serves =
        pass.Serves(round.StartSeconds) || std::ranges::any_of(LeftRounds, [&](const SeasonPassItemEntity& left) {
          return left.IsPaid && left.PaidSeconds == pass.PaidSeconds && takesPlaceOf(left);
        });
    if (!serves) continue;
    if (round.IsPaid && pass.PaidSeconds == round.PaidSeconds) return &pass;  // it has one
    if (!found) found = &pass;
  }
  return found;
}

void SeasonPassEntity::TurnPassTo(GoldPass& pass, std::int32_t season) {
  const std::int32_t before = std::exchange(pass.SeasonID, season);
  if (before == season || before == 0) return;
  // Only phase 0 outlasts the change of season: {0, 1, 2} becomes {0}. The loop below then adds
  // what this pass had given in left rounds of the new season.
  std::erase_if(pass.ClaimedPhases, [](std::int32_t phase) { return phase != 0; });
  for (const SeasonPassItemEntity& left : LeftRounds) {
    if (left.ID != season || !left.IsPaid || left.PaidSeconds != pass.PaidSeconds) continue;
    for (const std::int32_t phase : left.ClaimedPaidPhases) AddOnce(pass.ClaimedPhases, phase);
  }
}

void SeasonPassEntity::EnterRound(SeasonPassItemEntity& round) {
  constexpr std::size_t most = 8;
  NotePasses();
  GoldPass* pass = PassFor(round);
  if (pass) TurnPassTo(*pass, round.ID);
  const bool wasPaid = std::exchange(round.IsPaid, pass != nullptr);
  round.IsPaidAnimationWaiting = pass && (round.IsPaidAnimationWaiting || !wasPaid);
  round.PaidSeconds = pass ? pass->PaidSeconds : 0;
  // The claims of the pass replace the record's, so a phase that it gave in another round can't be
  // given again. NotePasses above has noted those that were only in the record.
  round.ClaimedPaidPhases = pass ? pass->ClaimedPhases : std::vector<std::int32_t>();

  // If he comes back to it, he has only looked at those since, by a clock that was wrong.
  MetStarts.erase(std::ranges::find(MetStarts, round.StartSeconds), MetStarts.end());
  // With 100, 200 and 300 on the list, entering 200 leaves 100 and 200.
  MetStarts.push_back(round.StartSeconds);
  if (MetStarts.size() > most) MetStarts.erase(MetStarts.begin());
}

}  // namespace quillon
