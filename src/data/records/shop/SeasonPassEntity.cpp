#include "data/records/shop/SeasonPassEntity.h"

#include <algorithm>

#include "app/GameController.h"
#include "config/models/events/VeskSeasonPassConfig.h"
#include "data/persistence/SaveManager.h"
#include "data/records/UserEntity.h"
#include "events/FirebaseEvents.h"
#include "events/MetaEvents.h"
#include "events/kinds/TriggerPrefix.h"
#include "framework/core/EventBus.h"
#include "framework/utils/RecurringWindow.h"
#include "framework/utils/UtilsDate.h"
#include "rewards/RewardMechanicController.h"
#include "seasonpass/ActiveSeason.h"

namespace quillon {
namespace {

/// None before a season was active.
const SeasonPassJsonData* PhasesOfActiveSeason() {
  const GameController& game = PlayedGame();
  return game.ActiveSeason ? game.ActiveSeason->ActiveSeasonJsonData.get() : nullptr;
}

/// Calls `visit(phase, track)` for each reward that waits, in the order of the phases; the free phase comes last.
template <class Visit>
void VisitUnclaimedRewards(const SeasonPassItemEntity& saved, const SeasonPassJsonData* json, WaitingPoints waiting,
                           const Visit& visit) {
  const auto config = json ? nullptr : VeskSeasonPassConfig::GetSeasonConfig();
  if (config) json = config->SeasonPassItem.JsonData.get();
  if (!json) return;
  auto offer = [&](const SeasonPassPhaseData& phase) {
    if (!saved.IsPhaseItemClaimed(phase.PhaseID, SeasonTrack::Free)) visit(phase, SeasonTrack::Free);
    if (saved.IsPaid && !saved.IsPhaseItemClaimed(phase.PhaseID, SeasonTrack::Paid)) visit(phase, SeasonTrack::Paid);
  };
  const std::int32_t reached =
      json->FindPhaseFromPoints(waiting == WaitingPoints::Counted ? saved.EarnedPoints() : saved.Point);
  for (const SeasonPassPhaseData& phase : json->Phases) {
    if (phase.PhaseID < reached) offer(phase);
  }
  if (reached > 1) offer(json->FreePhase);
}

std::vector<std::int32_t> ClaimsOfPhase(const std::vector<std::int32_t>& claims, std::int32_t phase) {
  return std::vector<std::int32_t>(std::size_t(std::ranges::count(claims, phase)), phase);
}

}  // namespace

void SeasonPassItemEntity::AddWaitingPoint(std::int32_t count) {
  const GameController& game = PlayedGame();
  EventBus<FirebaseEvents::CurrencyGet>::Raise(
      {.Type = CurrencyType::SeasonCurrency, .Amount = count, .Trigger = JoinText("level", game.UserEntity->Level)});
  WaitingPoint += count;
  WaitingPopupPoint += count;
  WaitingTokenPoint += count;
  if (game.ActiveSeason->Available)
    Phase = game.ActiveSeason->ActiveSeasonJsonData->FindPhaseFromPoints(EarnedPoints());
  SaveManager::SaveSeasonPassEntity();
}

// Rewards.

std::vector<RewardOfferData> SeasonPassItemEntity::GetUnclaimedRewards(const SeasonPassJsonData* json,
                                                                       WaitingPoints waiting) const {
  std::vector<RewardOfferData> rewards;
  VisitUnclaimedRewards(*this, json, waiting, [&](const SeasonPassPhaseData& phase, SeasonTrack track) {
    rewards.push_back(phase.RewardOf(track));
  });
  return rewards;
}

std::int32_t SeasonPassItemEntity::CountUnclaimedRewards(const SeasonPassJsonData* json, WaitingPoints waiting) const {
  std::int32_t count = 0;
  VisitUnclaimedRewards(*this, json, waiting, [&](const SeasonPassPhaseData&, SeasonTrack) { ++count; });
  return count;
}

std::vector<std::pair<RewardOfferData, std::int32_t>> SeasonPassItemEntity::GetUnclaimedRewardsFinish(
    const SeasonPassJsonData* json, SeasonTrack track) const {
  std::vector<std::pair<RewardOfferData, std::int32_t>> rewards;
  VisitUnclaimedRewards(*this, json, WaitingPoints::Counted, [&](const SeasonPassPhaseData& phase, SeasonTrack its) {
    if (its == track) rewards.emplace_back(phase.RewardOf(track), phase.PhaseID);
  });
  return rewards;
}

std::vector<std::int32_t> SeasonPassItemEntity::GetUnclaimedRewardsFinishPhases(const SeasonPassJsonData* json,
                                                                                SeasonTrack track) const {
  std::vector<std::int32_t> phases;
  for (const auto& [reward, phase] : GetUnclaimedRewardsFinish(json, track)) phases.push_back(phase);
  return phases;
}

// Claims.

bool SeasonPassItemEntity::PerformClaim(std::int32_t phaseID, SeasonTrack track) {
  if (IsPhaseItemClaimed(phaseID, track)) return false;
  (track == SeasonTrack::Paid ? ClaimedPaidPhases : ClaimedRegularPhases).push_back(phaseID);
  return true;
}

bool SeasonPassItemEntity::IsPhaseItemClaimed(std::int32_t phaseID, SeasonTrack track) const {
  return std::ranges::count(track == SeasonTrack::Paid ? ClaimedPaidPhases : ClaimedRegularPhases, phaseID) > 0;
}

std::vector<std::int32_t> SeasonPassItemEntity::GetClaimedPhases(std::int32_t phase) const {
  return ClaimsOfPhase(ClaimedRegularPhases, phase);
}

std::vector<std::int32_t> SeasonPassItemEntity::GetClaimedPaidRewardsOfPhase(std::int32_t phase) const {
  return ClaimsOfPhase(ClaimedPaidPhases, phase);
}

bool SeasonPassItemEntity::ProcessFinish() {
  const ActiveSeason& season = *PlayedGame().ActiveSeason;
  SendClaimFirebaseEvent(season);
  bool hasUnlimitedLife = false;
  for (SeasonTrack track : {SeasonTrack::Paid, SeasonTrack::Free}) {
    for (const auto& [reward, phase] : GetUnclaimedRewardsFinish(season.ActiveSeasonJsonData.get(), track)) {
      if (!PerformClaim(phase, track)) continue;  // two phases of one number
      const std::string trigger =
          JoinText(TriggerPrefix::SeasonPass, "_", ID, "_", phase, "_", int(track), "_claimall");
      RewardMechanicController::AddSeasonRewardsToEntity(reward, RewardMechanicController::Claim::Now, trigger);
      hasUnlimitedLife |=
          std::ranges::count(reward.TimedBoosters, TimedBoosterType::UnlimitedLife, &RewardTimedBooster::Type) > 0;
    }
  }
  SaveManager::SaveRewardMechanicEntity();
  SaveManager::SaveCurrencyEntity(0);
  SaveManager::SaveBoosterEntity();
  SaveManager::SaveTimedBoosterEntity();
  return hasUnlimitedLife;
}

void SeasonPassItemEntity::SendClaimFirebaseEvent(const ActiveSeason& activeSeason) const {
  auto ranksOf = [&](SeasonTrack track) {
    return std::make_shared<std::vector<std::int32_t>>(
        GetUnclaimedRewardsFinishPhases(activeSeason.ActiveSeasonJsonData.get(), track));
  };
  EventBus<FirebaseEvents::SeasonPassClaimFinish>::Raise(
      {.PassRanksFree = ranksOf(SeasonTrack::Free), .PassRanksPaid = ranksOf(SeasonTrack::Paid)});
}

void SeasonPassItemEntity::ArrangePayStatus(bool isPaid) {
  IsPaid = isPaid;
  if (isPaid) {
    IsPaidAnimationWaiting = true;
    PaidSeconds = UtilsDate::CurrentSecondUtc();
    WasPaidInPast = std::ranges::any_of(PlayedGame().SeasonPassEntity->MetStarts,
                                        [this](std::int64_t start) { return start > StartSeconds; });
  }
  SaveManager::SaveSeasonPassEntity();  // first: a screen that fails must not cost the pass
  EventBus<MetaEvents::ActiveSeasonStatusChange>::Raise({});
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

// Its time.

bool SeasonPassItemEntity::HasProgress() const { return EarnedPoints() > 0 || !ClaimedRegularPhases.empty(); }

/// Of the round that runs, or else comes next.
static std::int64_t ScheduledStart(const VeskSeasonPassConfig& config) {
  const double clock = config.UseLocalTime ? GameController::CurrentTimeLocal() : GameController::CurrentTime();
  const RecurringWindow rounds{config.StartSeconds, config.DurationSeconds, config.IntervalSeconds};
  return rounds.StartAt(clock / 1000, RecurringWindow::End::Outside);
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

/// The clock or the schedule was moved, or is back where it was.
void SeasonPassItemEntity::FollowClock(std::int64_t scheduledStart) {
  const GameController& game = PlayedGame();
  SeasonPassEntity* seasons = game.SeasonPassEntity.get();
  if (!seasons || seasons->GetSeason(ID).get() != this) return;  // it is done with
  if (!Removed && StartSeconds != 0) {
    BringPassesHome(*this, *seasons);
    if (seasons->MeetRound(StartSeconds)) WasPaidInPast = false;
  }
  const std::int64_t now = UtilsDate::CurrentSecondUtc();
  if (!Removed && now < EndSeconds) IsFinished = false;

  std::optional<Self> other;
  if (!HasProgress() || StartSeconds > now) {
    other = seasons->TakeBackRound(ID);
  } else if (now < EndSeconds && CountUnclaimedRewards(nullptr, WaitingPoints::Counted) == 0) {
    if (StartSeconds != scheduledStart) other = seasons->TakeBackRound(ID, scheduledStart);
  }
  const bool isFarAhead = HasProgress() && StartSeconds - now > UtilsDate::MostClockSlipSeconds;
  if (!other && !isFarAhead) return;
  // If this one is the active season, so is the next.
  Self next =
      other.value_or(Self{.ID = ID, .IsOpenedBefore = IsOpenedBefore, .LastSeasonStartTime = LastSeasonStartTime});
  next.SharePassOf(*this);
  for (const Self& left : seasons->LeftRounds) {  // he may have been further ahead since he paid
    if (left.StartSeconds > now) next.SharePassOf(left);
  }
  if (!other) next.WasPaidInPast = next.IsPaid;  // as far as anybody knows: the player comes from a later round
  if (IsPaid && StartSeconds > now && next.PaidSeconds != PaidSeconds) next.NextPaidSeconds = PaidSeconds;
  seasons->ShareClaimsOfPass(next);
  seasons->LeaveRound(*this);
  *this = std::move(next);
  SaveManager::SaveSeasonPassEntity();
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

// All seasons.

std::shared_ptr<SeasonPassEntity> SeasonPassEntity::FirstRun() {
  auto seasons = std::make_shared<SeasonPassEntity>();
  SaveManager::SaveSeasonPassEntity(seasons);
  return seasons;
}

std::shared_ptr<SeasonPassItemEntity> SeasonPassEntity::AddSeason(const SeasonPassJsonData& seasonPassJsonData,
                                                                  bool showEligible) {
  if (auto known = GetSeason(seasonPassJsonData.ID)) return known;
  auto added = std::make_shared<SeasonPassItemEntity>(
      SeasonPassItemEntity{.ID = seasonPassJsonData.ID, .ShowEligible = showEligible});
  for (const auto& season : Seasons) {
    if (season && season->ClaimedPaidPhases.empty()) added->SharePassOf(*season);
  }
  return Seasons.emplace_back(std::move(added));
}

std::shared_ptr<SeasonPassItemEntity> SeasonPassEntity::GetSeason(std::int32_t id) const {
  const auto found = std::ranges::find_if(Seasons, [id](const auto& season) { return season && season->ID == id; });
  return found == Seasons.end() ? nullptr : *found;
}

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
    return one.ID == id && one.StartSeconds <= now && now < one.EndSeconds && (!start || one.StartSeconds == *start);
  });
  if (round == LeftRounds.end()) return std::nullopt;
  SeasonPassItemEntity taken = std::move(*round);
  LeftRounds.erase(round);
  return taken;
}

std::shared_ptr<SeasonPassItemEntity> SeasonPassEntity::GetLastNonRemovedSeasonEntity() const {
  std::shared_ptr<SeasonPassItemEntity> last;
  for (const auto& season : Seasons) {
    if (season && !season->Removed && (!last || season->ID > last->ID)) last = season;
  }
  return last;
}

}  // namespace quillon
