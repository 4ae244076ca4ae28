/*
 * Keeps a player's points and claims in each season and hands out what is still open. One walk
 * over the phases, VisitUnclaimedRewards, feeds both the lists and the count, so they agree.
 * PerformClaim notes a phase and track before the reward is given, which keeps it from being given
 * twice. ProcessFinish closes the running season, and SettleOthers pays out and removes the
 * seasons other than the given one.
 */
#include "data/records/shop/SeasonPassEntity.h"

#include <algorithm>
#include <limits>

#include "config/models/events/VeskSeasonPassConfig.h"
#include "data/Game.h"
#include "data/persistence/SaveManager.h"
#include "data/records/UserEntity.h"
#include "data/records/shop/ActiveSeason.h"
#include "engine/core/json/Json.h"
#include "events/FirebaseEvents.h"
#include "events/MetaEvents.h"
#include "events/kinds/TriggerPrefix.h"
#include "framework/core/EventBus.h"
#include "framework/utils/UtilsDate.h"
#include "rewards/RewardMechanicController.h"

namespace quillon {
namespace {

/// Calls `visit(phase, track)` for each reward that waits, in the order of the phases; the free phase comes last.
template <class Visit>
void VisitUnclaimedRewards(const SeasonPassItemEntity& saved, const SeasonPassJsonData* json, WaitingPoints waiting,
                           const Visit& visit) {
  // Phases given by the caller go first; otherwise those of the season's config serve. The config
  // is held in a local for the whole walk, as json may point into it.
  const auto config = json ? nullptr : VeskSeasonPassConfig::GetSeasonConfig();
  if (config) json = config->SeasonPassItem.JsonData.get();
  if (!json) return;
  auto offer = [&](const SeasonPassPhaseData& phase) {
    if (!saved.IsPhaseItemClaimed(phase.PhaseID, SeasonTrack::Free)) visit(phase, SeasonTrack::Free);
    // The paid track is open only to owners of the pass. Both tracks are checked on their own, so
    // one phase can be visited twice.
    if (saved.IsPaid && !saved.IsPhaseItemClaimed(phase.PhaseID, SeasonTrack::Paid)) visit(phase, SeasonTrack::Paid);
  };
  const std::int32_t reached =
      json->FindPhaseFromPoints(waiting == WaitingPoints::Counted ? saved.EarnedPoints() : saved.Point);
  for (const SeasonPassPhaseData& phase : json->Phases) {
    // Only phases before the reached one are complete: with 3 reached, 1 and 2 are offered.
    if (phase.PhaseID < reached) offer(phase);
  }
  // The free phase waits until the first phase is complete, that is, until phase 2 is reached.
  if (reached > 1) offer(json->FreePhase);
}

std::vector<std::int32_t> ClaimsOfPhase(const std::vector<std::int32_t>& claims, std::int32_t phase) {
  // Repeats the number once for each claim: claims 1, 2, 1 and phase 1 give 1, 1. Without a claim
  // the list is empty.
  return std::vector<std::int32_t>(std::size_t(std::ranges::count(claims, phase)), phase);
}

}  // namespace

void SeasonPassItemEntity::AddWaitingPoint(std::int32_t count) {
  const Game& game = PlayedGame();
  EventBus<FirebaseEvents::CurrencyGet>::Raise(
      {.Type = CurrencyType::SeasonCurrency, .Amount = count, .Trigger = JoinText("level", game.UserEntity->Level)});
  // Three counters rise by the same count, while Point itself stays as it is.
  WaitingPoint += count;
  WaitingPopupPoint += count;
  WaitingTokenPoint += count;
  // Worked out after the counters have risen, and only while a season is available, since its
  // phases cannot be relied on otherwise.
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

// Takes the same walk as GetUnclaimedRewards, so it equals the size of that list for the same
// arguments, without copying rewards.
std::int32_t SeasonPassItemEntity::CountUnclaimedRewards(const SeasonPassJsonData* json, WaitingPoints waiting) const {
  std::int32_t count = 0;
  VisitUnclaimedRewards(*this, json, waiting, [&](const SeasonPassPhaseData&, SeasonTrack) { ++count; });
  return count;
}

std::vector<std::pair<RewardOfferData, std::int32_t>> SeasonPassItemEntity::GetUnclaimedRewardsFinish(
    const SeasonPassJsonData* json, SeasonTrack track) const {
  std::vector<std::pair<RewardOfferData, std::int32_t>> rewards;
  // Waiting points are counted in here, and each reward keeps its phase number, which the claim
  // needs.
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
  // False means that this reward was claimed before, and the caller must not give it again. Saving
  // is left to the caller.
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
  // The event goes first: granting claims the phases, and a list made afterwards would leave them
  // out.
  SendClaimFirebaseEvent(season);
  return GrantUnclaimedRewards(*season.ActiveSeasonJsonData);
}

// Returns whether unlimited life was among the rewards given.
bool SeasonPassItemEntity::GrantUnclaimedRewards(const SeasonPassJsonData& phases) {
  bool hasUnlimitedLife = false;
  for (SeasonTrack track : {SeasonTrack::Paid, SeasonTrack::Free}) {
    // The list is complete before the loop starts, so the claims made inside do not disturb the
    // walk over the phases.
    for (const auto& [reward, phase] : GetUnclaimedRewardsFinish(&phases, track)) {
      if (!PerformClaim(phase, track)) continue;  // two phases of one number
      const std::string trigger =
          JoinText(TriggerPrefix::SeasonPass, "_", ID, "_", phase, "_", int(track), "_claimall");
      RewardMechanicController::AddSeasonRewardsToEntity(reward, RewardMechanicController::Claim::Later, trigger);
      // Once true it stays true, whatever the later rewards contain.
      hasUnlimitedLife |=
          std::ranges::count(reward.TimedBoosters, TimedBoosterType::UnlimitedLife, &RewardTimedBooster::Type) > 0;
    }
  }
  // One save after both tracks covers all the rewards; the claims belong to the season's own
  // record.
  SaveManager::SaveRewardMechanicEntity();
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
  if (isPaid) {
    const std::int64_t moment = PlayedGame().SeasonPassEntity->AddPass();
    // Must read IsPaid before it is set below, or the first pass would look like a second one and
    // get no moment.
    if (!IsPaid) PaidSeconds = moment;  // a second one waits for the next round
    IsPaidAnimationWaiting = true;
  }
  IsPaid = isPaid;
  SaveManager::SaveSeasonPassEntity();  // first: a screen that fails must not cost the pass
  // Comes after IsPaid is set, as the gift is given only to owners of the pass.
  GiveWelcomeGift();
  EventBus<MetaEvents::ActiveSeasonStatusChange>::Raise({});
}

void SeasonPassItemEntity::GiveWelcomeGift() {
  const auto config = VeskSeasonPassConfig::GetSeasonConfig();
  const SeasonPassJsonData* phases = config ? config->SeasonPassItem.JsonData.get() : nullptr;
  // PerformClaim stands last because it notes the claim: a missing config or one of another season
  // must not use up the gift. A second call finds it claimed and gives nothing.
  if (!IsPaid || !phases || phases->ID != ID || !PerformClaim(phases->FreePhase.PhaseID, SeasonTrack::Paid)) return;
  PlayedGame().SeasonPassEntity->IsThanksDue = true;
  // The claim and the thanks are handed to the save before the reward is given.
  SaveManager::SaveSeasonPassEntity();
  RewardMechanicController::AddSeasonRewardsToEntity(
      phases->FreePhase.PaidReward, RewardMechanicController::Claim::Now,
      JoinText(TriggerPrefix::SeasonPass, "_", Phase, "_", int(SeasonTrack::Paid)));
}

// All seasons.

std::shared_ptr<SeasonPassEntity> SeasonPassEntity::FirstRun() {
  auto seasons = std::make_shared<SeasonPassEntity>();
  SaveManager::SaveSeasonPassEntity(seasons);
  return seasons;
}

std::shared_ptr<SeasonPassItemEntity> SeasonPassEntity::AddSeason(const SeasonPassJsonData& seasonPassJsonData,
                                                                  bool showEligible) {
  // A known season comes back unchanged, and showEligible then has no effect.
  if (auto known = GetSeason(seasonPassJsonData.ID)) return known;
  return Seasons.emplace_back(std::make_shared<SeasonPassItemEntity>(
      SeasonPassItemEntity{.ID = seasonPassJsonData.ID, .ShowEligible = showEligible}));
}

std::shared_ptr<SeasonPassItemEntity> SeasonPassEntity::GetSeason(std::int32_t id) const {
  // Empty entries in the list are passed over.
  const auto found = std::ranges::find_if(Seasons, [id](const auto& season) { return season && season->ID == id; });
  return found == Seasons.end() ? nullptr : *found;
}

bool SeasonPassEntity::TakeThanks() {
  // Reads and clears the flag in one step, so each thanks is taken once.
  if (!std::exchange(IsThanksDue, false)) return false;
  SaveManager::SaveSeasonPassEntity();
  PlayedGame().SaveManager->StoreNow();
  return true;
}

void SeasonPassEntity::SettleOthers(std::int32_t id) {
  // An empty entry counts as another season, so that the erase at the end removes it too.
  const auto isOther = [id](const auto& season) { return !season || season->ID != id; };
  // With nothing to settle, no save is asked for.
  if (std::ranges::none_of(Seasons, isOther)) return;
  for (const auto& season : Seasons) {
    if (!season || !isOther(season)) continue;
    const std::string& known = season->Phases;  // none until the player has won something
    // Phases that are empty or cannot be read grant nothing, but the season still leaves its round
    // and is removed.
    const auto phases = known.empty() ? std::nullopt : FromJson<SeasonPassJsonData>(known);
    if (phases) season->GrantUnclaimedRewards(*phases);
    LeaveRound(*season);
    // The greatest possible moment sets no limit in time on what is left.
    if (phases) GrantLeftRewards(season->ID, *phases, std::numeric_limits<std::int64_t>::max());
  }
  // Erased only after the loop, since erasing inside it would break the iteration.
  std::erase_if(Seasons, isOther);
  SaveManager::SaveSeasonPassEntity();
}

std::shared_ptr<SeasonPassItemEntity> SeasonPassEntity::GetLastNonRemovedSeasonEntity() const {
  std::shared_ptr<SeasonPassItemEntity> last;
  for (const auto& season : Seasons) {
    // The highest number wins, not the last place: with 3, 5 and 4, where 5 is removed, season 4
    // is returned. None if all are removed.
    if (season && !season->Removed && (!last || season->ID > last->ID)) last = season;
  }
  return last;
}

}  // namespace quillon
