/*
 * Keeps the player's leaderboard account, puts his own row into fetched lists and works out where
 * he stands in the weekly competition. A competition response enters through
 * SetWeeklyLeaderboardProfile, which updates the group, resets or recovers the week's score and
 * then lets SetWeeklyCompetitionStatus choose the state. For a running or newly ended week that
 * goes on to SetWeeklyItems, which reads his score and rank and fills the group with simulated
 * players. WeeklyId is the group last reported, while WeeklyScoreId is the group in which
 * WeeklyScore was counted; much of the logic rests on comparing the two.
 */
#include "data/records/LeaderboardEntity.h"

#include <algorithm>
#include <limits>

#include "config/UtilsVesk.h"
#include "config/VeskClient.h"
#include "data/Game.h"
#include "data/backend/Proofs.h"
#include "data/persistence/SaveManager.h"
#include "data/records/UserEntity.h"
#include "data/records/services/AnalyticsEntity.h"
#include "data/records/shop/ActiveSeason.h"
#include "engine/Run.h"
#include "engine/core/Random.h"
#include "engine/core/Text.h"
#include "events/FirebaseEvents.h"
#include "framework/core/EventBus.h"
#include "framework/core/LogManager.h"
#include "framework/utils/UtilsGeneral.h"
#include "services/SDKController.h"

namespace quillon {

std::optional<std::int64_t> LeaderboardServerTime() {
  const SDKController* services = SDKController::Instance();
  if (!services || !services->AnalyticsEntity) return {};
  return services->AnalyticsEntity->GetLastServerTime();
}

std::int32_t WeeklyGroupSize() {
  constexpr std::int32_t largest = 200;
  // The configured number is forced into 1 to 200: 0 gives 1, and 500 gives 200.
  return std::clamp(UtilsVesk::LeaderboardWeeklyCompetitionGroupCount(), 1, largest);
}

std::vector<std::string> OpponentNames() {
  constexpr std::size_t most = 2000;
  std::vector<std::string> names = UtilsVesk::LeaderboardBotNames();
  // Cut before the cleaning, so a huge configured list costs no more than 2000 calls of PlainName.
  names.resize(std::min(names.size(), most));
  for (std::string& name : names) name = ApiModels::PlainName(name);
  return names;
}

LeaderboardEntity::LeaderboardEntity(std::string deviceId, std::string accountPassword)
    : player_id(std::move(deviceId)), password(std::move(accountPassword)), is_tester(UtilsGeneral::IsDeviceEditor()) {}

// Who he is.

const std::string& LeaderboardEntity::GetActiveToken() const {
  // Each backend has its own token, so switching between them doesn't overwrite the other's.
  return UtilsVesk::UseNewLeaderboardBackend() ? new_token : token;
}

void LeaderboardEntity::SetActiveToken(std::string activeToken) {
  (UtilsVesk::UseNewLeaderboardBackend() ? new_token : token) = std::move(activeToken);
}

bool LeaderboardEntity::IsTokenNullOrEmpty() const { return IsBlank(GetActiveToken()); }

static Proofs AccountProofs() { return Proofs(Run::Current().Settings()); }

std::int32_t LeaderboardEntity::XP_PER_LEVEL() { return AccountProofs().XpPerLevel(); }

std::string LeaderboardEntity::GetX() const { return AccountProofs().OfPassword(password); }

std::string LeaderboardEntity::GetKWZ(std::int32_t level, std::int32_t totalXp) {
  return AccountProofs().OfScore(level, totalXp, std::int64_t(Random::Shared().Bits() >> 34));
}

ApiModels::ScoreRequest LeaderboardEntity::DescribeScore(std::int32_t level, std::int32_t likes) const {
  // The same xp goes into the request and into its proof; if they were computed apart, the two
  // could disagree. The competition fields likewise belong together: the score is sent with the
  // group it was counted in, WeeklyScoreId, and not with WeeklyId.
  const auto xp = std::int32_t(std::int64_t(level) * XP_PER_LEVEL());
  return {.player_id = player_id,
          .password = password,
          .level = level,
          .is_tester = VeskClient::IsTester(),
          .xp = xp,
          .kwz = GetKWZ(level, xp),
          .score = likes,
          .competition_score = WeeklyScore,
          .competition_group = WeeklyScoreId};
}

// His rows.

bool LeaderboardEntity::IsMyRecord(const std::string& id) const {
  // A row without an id must not count as his, even while player_id is still empty.
  if (id.empty()) return false;
  // The digest is computed again only when player_id has changed since the last call, because this
  // runs for row after row of long lists.
  if (digestedId_ != player_id) {
    digestedId_ = player_id;
    digest_ = ApiModels::LeaderboardItem::HashPlayerId(player_id);
  }
  return id == player_id || EqualIgnoringCase(id, digest_);
}

// The pointer leads into `rows` and is good only until that vector grows, shrinks or is replaced.
ApiModels::LeaderboardItem* LeaderboardEntity::FindUserRecordOn(LeaderboardRows& rows) const {
  const auto own = std::ranges::find_if(rows, [this](const auto& row) { return IsMyRecord(row.GetId()); });
  return own == rows.end() ? nullptr : &*own;
}

ApiModels::LeaderboardItem* LeaderboardEntity::GetUserRecord() {
  return leaderboard_items ? FindUserRecordOn(*leaderboard_items) : nullptr;
}

ApiModels::LeaderboardItem* LeaderboardEntity::GetUserRecordCountry() {
  return country_leaderboard_items ? FindUserRecordOn(*country_leaderboard_items) : nullptr;
}

// His profile.

void LeaderboardEntity::UpdateUser(const ApiModels::LoginResponse& response, bool updateRanks) {
  // The token goes into a header, where a line end would begin another.
  const bool isPrintable =
      std::ranges::all_of(response.token, [](char letter) { return letter >= ' ' && letter <= '~'; });
  // An empty or unprintable token leaves the one he has in place.
  if (!response.token.empty() && isPrintable) SetActiveToken(response.token);
  country = ApiModels::PlainName(response.country);
  country_code = ApiModels::PlainName(response.country_code);
  is_blocked = response.is_blocked;
  is_tester = response.is_tester;
  display_name = ApiModels::PlainName(response.display_name);
  // Raised before `picture` is set, so a listener has to take the new number from the event and
  // not from this record.
  if (picture != response.picture) EventBus<FirebaseEvents::ProfilePictureChangeEvent>::Raise({response.picture});
  picture = response.picture;
  if (updateRanks) SetRanking(response.rank, response.rank_country);
  last_pass = response.last_pass;
}

void LeaderboardEntity::SetRanking(std::int32_t worldRank, std::int32_t countryRank) {
  // Negative ranks become 0, which MergeOwnRow takes as having no rank.
  rank = std::max(0, worldRank);
  rank_country = std::max(0, countryRank);
}

void LeaderboardEntity::NameChanged(const std::string& name) {
  old_display_name = std::exchange(display_name, name);
  is_display_name_changed = true;
  // Changes the rows already fetched too, so the world and country lists show the new name without
  // another request. Either pointer is null if the list is absent or he isn't on it.
  for (auto* row : {GetUserRecordCountry(), GetUserRecord()}) {
    if (row) row->display_name = name;
  }
}

void LeaderboardEntity::AvatarPictureChanged(std::int32_t index) {
  if (index == picture) return;
  picture = index;
  for (auto* row : {GetUserRecordCountry(), GetUserRecord()}) {
    if (row) row->picture = index;
  }
  EventBus<FirebaseEvents::ProfilePictureChangeEvent>::Raise({index});
}

void LeaderboardEntity::UpdateSeasonPass(std::int32_t mark) {
  last_pass = mark;
  for (auto* row : {GetUserRecordCountry(), GetUserRecord()}) {
    if (row) row->last_pass = mark;
  }
}

bool LeaderboardEntity::IsEligible() const {
  return PlayedGame().UserEntity->Level >= UtilsVesk::LeaderboardEligibilityLevel();
}

bool LeaderboardEntity::IsGoldPass() const {
  const Game& game = PlayedGame();
  if (!game.ActiveSeason) return false;
  const auto& season = game.ActiveSeason->SeasonPassItemEntity;
  return season && season->IsPaid && !season->IsFinished;
}

// The lists.

bool LeaderboardEntity::MergeOwnRow(LeaderboardRows& rows, std::int32_t ownRank, std::int32_t level,
                                    std::int32_t score) const {
  // With no rows or no rank there is nothing to place, and the list is accepted as it came.
  if (rows.empty() || ownRank <= 0) return true;
  const ApiModels::LeaderboardItem* listed = FindUserRecordOn(rows);
  // A rank beyond the end fits only if he isn't listed. With 100 rows and rank 150, finding him
  // among them means that rank and list contradict each other, and the list is refused.
  if (ownRank > std::ssize(rows)) return !listed;
  // One row goes out before one comes in, so the length stays the same. If he is listed fifth but
  // ranked third, index 4 is erased and his row inserted at index 2. If he isn't listed, the last
  // row makes room.
  rows.erase(listed ? rows.begin() + (listed - rows.data()) : rows.end() - 1);
  rows.insert(rows.begin() + (ownRank - 1), ApiModels::LeaderboardItem::Self(*this, level, score));
  return true;
}

bool LeaderboardEntity::SetLeaderboard(LeaderboardRows rows, std::int32_t level, std::int32_t score) {
  // Uses the rank held at this moment, so SetRanking has to come before the list that belongs to
  // it.
  if (!MergeOwnRow(rows, rank, level, score)) return false;
  leaderboard_items = std::move(rows);
  return true;
}

bool LeaderboardEntity::SetLeaderboardCountry(LeaderboardRows rows, std::int32_t level, std::int32_t score) {
  if (!MergeOwnRow(rows, rank_country, level, score)) return false;
  country_leaderboard_items = std::move(rows);
  return true;
}

// The week's score.

bool LeaderboardEntity::IsWeeklyActive() const {
  const std::int64_t opening = UtilsVesk::LeaderboardWeeklyStartTime();
  // Without a server time the comparison is false, since an empty optional is less than any value.
  // An opening time of 0 means that there is no competition.
  return opening != 0 && !UtilsVesk::LeaderboardWeeklyDisabled() && LeaderboardServerTime() >= opening;
}

void LeaderboardEntity::UpdateWeeklyScore(std::int32_t amount) {
  using Limits = std::numeric_limits<std::int32_t>;
  // Added in 64 bits and then clamped, so the sum stops at the limit and doesn't wrap: 2147483640
  // plus 10 gives 2147483647.
  WeeklyScore =
      std::int32_t(std::clamp<std::int64_t>(std::int64_t(WeeklyScore) + amount, Limits::min(), Limits::max()));
  SaveManager::SaveLeaderboardEntity();
}

void LeaderboardEntity::SetLastUpdatedScore(std::int32_t status) {
  // A status from 400 to 499 is a refusal, so LastUpdatedScore stays as it was.
  if (status >= 400 && status <= 499) return;
  LastUpdatedScore = WeeklyScore;
  SaveManager::SaveLeaderboardEntity();
}

std::int32_t LeaderboardEntity::DisplayScore() {
  // The backend's list may lag behind what he last saw. If 120 was shown and the list says 110, he
  // still sees 120.
  if (IsWeek(WeeklyCompetitionState::GiveReward)) return std::max(score_weekly, LastUpdatedScore);
  if (!IsWeek(WeeklyCompetitionState::Active) || WeeklyId != WeeklyScoreId) return score_weekly;
  // Showing the score also stores it in LastUpdatedScore, which the GiveReward case above relies
  // on once the week is over. It is saved only when the number has changed.
  if (std::exchange(LastUpdatedScore, WeeklyScore) != WeeklyScore) SaveManager::SaveLeaderboardEntity();
  return WeeklyScore;
}

void LeaderboardEntity::SetCurrentWeekScore() {
  // An empty WeeklyId never counts as the same group, so without a group the score is reset on
  // each call.
  if (!WeeklyId.empty() && WeeklyScoreId == WeeklyId) return;
  WeeklyScore = LastUpdatedScore = 0;
  WeeklyScoreId = WeeklyId;
  // The simulated players belong to the old group; the new one draws its own.
  ClearBotNames();
  SaveManager::SaveLeaderboardEntity();
}

void LeaderboardEntity::SetLastShownRank(std::int32_t shownRank) {
  if (std::exchange(LastShownRank, shownRank) != shownRank) SaveManager::SaveLeaderboardEntity();
}

void LeaderboardEntity::SaveLastSeenWeeklyItems() {
  if (SavedWeeklyId == WeeklyId) return;
  SavedWeeklyId = WeeklyId;
  weekly_saved_leaderboard_items = weekly_leaderboard_items;
  SaveManager::SaveLeaderboardEntity();
}

void LeaderboardEntity::SetLastSavedRewardId() {
  // Marks this group's result as seen, which keeps SetWeeklyCompetitionStatus from choosing
  // GiveReward for it again.
  LastRewardedGroupId = WeeklyId;
  SaveManager::SaveLeaderboardEntity();
}

void LeaderboardEntity::RemoveWeeklyResults() {
  // None of these fields is among Members, so there is nothing to save. WeeklyId and the counted
  // score stay.
  start_date = end_date = 0;
  rank_weekly = 0;
  weekly_leaderboard_items.clear();
}

// The week's group.

void LeaderboardEntity::SetWeeklyLeaderboardProfile(const ApiModels::CompetitionResponse& response, bool updateList) {
  LogManager::Log("SetWeeklyLeaderboardProfile: group_id: ", response.group_id, " start: ", response.start,
                  " end: ", response.end, " is_current: ", response.IsCurrent(), " items: ", response.items.empty());
  start_date = response.start;
  end_date = response.end;
  // An empty group_id leaves the known group in place.
  if (!response.group_id.empty() && response.group_id != WeeklyId) {
    WeeklyId = response.group_id;
    SaveManager::SaveLeaderboardEntity();
    EventBus<FirebaseEvents::WeeklyLeaderboardEnter>::Raise({.Group = WeeklyId});
  }
  // By a clock that was ahead he has seen this week end. Its chest can still be won, but only once.
  if (response.IsCurrent() && WeeklyId == LastRewardedGroupId && WeeklyId != LastChestGroupId)
    LastRewardedGroupId.clear();
  if (updateList) weekly_leaderboard_items = response.items;
  // Has to be read before SetCurrentWeekScore, which makes the two ids equal.
  const bool isOtherGroup = WeeklyScoreId != WeeklyId;
  SetCurrentWeekScore();
  // By a wrong clock he may have left this group, and be back.
  const auto own = std::ranges::find_if(response.items, [this](const auto& row) { return IsMyRecord(row.GetId()); });
  // The score was just reset to 0, so adding the listed score restores it exactly. The row is
  // looked up in the response because the shown list may not have been updated.
  if (isOtherGroup && own != response.items.end()) UpdateWeeklyScore(own->score);
  SetWeeklyCompetitionStatus(response.IsCurrent(), !weekly_leaderboard_items.empty());
}

void LeaderboardEntity::SetWeeklyCompetitionStatus(bool isCurrent, bool itemsPresent) {
  LogManager::Log("SetWeeklyCompetitionStatus: isCurrent=", isCurrent, ", itemPresent=", itemsPresent,
                  ", WeeklyId=", WeeklyId, ", LastRewardedGroupId=", LastRewardedGroupId, ", IsEligible=", IsEligible(),
                  ", is_display_name_changed=", is_display_name_changed);
  using enum WeeklyCompetitionState;
  const auto become = [this](WeeklyCompetitionState state, std::string_view inWords) {
    CurrentWeeklyCompetitionState = state;
    LogManager::Log("SetWeeklyCompetitionStatus: -> ", inWords);
  };
  // The order of these cases matters: eligibility goes first, then a missing group. What falls
  // through to NoSuccess is a finished week whose result he has seen, or a running one without
  // rows.
  if (!IsEligible() || !is_display_name_changed) {
    CurrentWeeklyCompetitionState = NotEligible;
  } else if (WeeklyId.empty()) {
    SetLastSavedRewardId();
    become(Join, "Join (no WeeklyId)");
  } else if (!isCurrent && itemsPresent && WeeklyId != LastRewardedGroupId) {
    // The saved list stands in only if it belongs to this very group and has rows.
    if (SavedWeeklyId == WeeklyId && !weekly_saved_leaderboard_items.empty())
      weekly_leaderboard_items = weekly_saved_leaderboard_items;
    SetWeeklyItems(weekly_leaderboard_items);
    become(GiveReward, "GiveReward");
  } else if (!isCurrent && !itemsPresent) {
    become(Join, "Join (no items)");
  } else if (isCurrent && itemsPresent) {
    SetWeeklyItems(weekly_leaderboard_items);
    become(Active, "Active");
  } else {
    become(NoSuccess, "NoSuccess");
  }
}

void LeaderboardEntity::SetWeeklyItems(LeaderboardRows rows) {
  // Score and rank are read from weekly_leaderboard_items and not from `rows`, so the member must
  // already hold the same list, as it does at both calls above.
  SetWeeklyScore();
  SetWeeklyRank();
  SetWeeklyLeaderboard(std::move(rows));
}

void LeaderboardEntity::SetWeeklyScore() {
  if (const auto* own = FindUserRecordOn(weekly_leaderboard_items)) score_weekly = own->score;
}

void LeaderboardEntity::SetWeeklyRank() {
  // The list is in order of rank, so index 4 is rank 5. If he isn't on it, the former rank stays.
  if (const auto* own = FindUserRecordOn(weekly_leaderboard_items))
    rank_weekly = std::int32_t(own - weekly_leaderboard_items.data()) + 1;
}

void LeaderboardEntity::SetWeeklyLeaderboard(LeaderboardRows rows) {
  // An empty list stays empty, because SetWeeklyLeaderboardProfile takes emptiness as having no
  // items.
  if (!rows.empty()) AddBotsToWeekly(rows, FindUserRecordOn(rows) != nullptr);
  weekly_leaderboard_items = std::move(rows);
}

void LeaderboardEntity::AddBotsToWeekly(LeaderboardRows& rows, bool selfPresent) {
  std::vector<std::string> names = OpponentNames();
  if (names.empty()) return;
  // If he isn't listed, a place is kept for him: with a group size of 50, 49 rows without him are
  // already full.
  const auto isFull = [&] { return std::ssize(rows) + !selfPresent >= WeeklyGroupSize(); };

  // Those drawn earlier for this group come first, so he meets the same opponents again. The name
  // check skips those already in the list, which may have been filled before.
  for (const auto& [name, avatar] : BotNames) {
    if (!isFull() && !std::ranges::count(rows, name, &ApiModels::LeaderboardItem::display_name))
      rows.push_back({.display_name = name, .picture = avatar});
  }
  Random& random = Random::Shared();
  while (!isFull() && !names.empty()) {
    // Draws without putting back: the chosen name is swapped to the end and removed, so the loop
    // ends even when the names run out before the group is full. The index must stay below
    // names.size(), so this relies on Int leaving out its upper bound.
    std::swap(names[std::size_t(random.Int(0, std::int32_t(names.size())))], names.back());
    const std::string name = std::move(names.back());
    names.pop_back();
    // Already among the saved players, so it was dealt with above.
    if (BotNames.Find(name)) continue;
    const std::int32_t avatar = random.Int(1, 16);
    BotNames[name] = avatar;
    rows.push_back({.display_name = name, .picture = avatar});
  }
  // BotNames is part of the saved record; without this, the next run would draw other opponents
  // for the same week.
  SaveManager::SaveLeaderboardEntity();
}

}  // namespace quillon
