#include "features/FeatureRuntimeData.h"

#include <algorithm>

#include "data/Game.h"
#include "data/records/DailyChallengeEntity.h"
#include "data/records/GameplayStateEntity.h"
#include "data/records/TimedBoosterEntity.h"
#include "events/MetaEvents.h"
#include "features/FeatureSchedule.h"
#include "framework/core/LogManager.h"
#include "framework/core/MorvelBase.h"
#include "framework/utils/UtilsDate.h"

namespace quillon {

FeatureRuntimeData::FeatureRuntimeData(std::shared_ptr<const FeatureVeskConfig> remoteConfig,
                                       FeatureEndType featureEndType)
    : EndType(featureEndType), remoteConfig_(std::move(remoteConfig)) {
  if (!remoteConfig_)
    remoteConfig_ = std::make_shared<FeatureVeskConfig>(FeatureVeskConfig{.Disabled = true, .ID = -1});
}

Task<> FeatureRuntimeData::Initialize() {
  if (initialized_) co_return;
  const std::shared_ptr<quillon::FeatureEntity> saved = co_await SaveManager::LoadFeature(remoteConfig_->ID);
  if (saved) FeatureEntity = saved;
  if (FeatureEntity->HasBegun() && FeatureEntity->SavedEndSeconds == 0) TakeOverOldRound();
  const bool isTimeMissing = CalculateTimeStamps();
  if (!saved) CreateEntity();
  State = isTimeMissing || Disabled() ? FeatureState::Disabled : SavedState();
  initialized_ = true;
  // The last run may have ended before the icon could hear of it.
  if (SavedState() == FeatureState::Finished && !IsFinishProcessed()) AnnounceFinish();
}

/// Older versions noted no end of a round, and counted the time of its competition by the clock on the wall too.
void FeatureRuntimeData::TakeOverOldRound() {
  quillon::FeatureEntity& round = *FeatureEntity;
  round.SavedEndSeconds = WindowOf(*remoteConfig_, round).End;
  if (round.SavedState == FeatureState::Started) round.SavedEndSeconds -= round.CompetitionDurationSeconds;
  const Game& game = PlayedGame();
  const std::int64_t joined = round.CompetitionStartSeconds;
  if (joined != 0 && UseLocalTime() && !UseRemoteTime() && !game.TimedBoosterEntity->GetCompetition(ID(), joined)) {
    const std::int64_t zone = joined - UtilsDate::MomentOnWallClock(joined * 1000) / 1000;  // as it was when he joined
    round.CompetitionStartSeconds -= zone;
    if (round.BotUserProfileSavedData) round.BotUserProfileSavedData->LastUpdatedTime -= zone;
    std::int64_t& ofBoard = game.GameplayStateEntity->GameplayState.CompetitionStartSeconds;
    if (ofBoard == joined) ofBoard -= zone;
  }
  SaveManager::SaveFeatureEntity(FeatureEntity);
  SaveManager::SaveGameplayStateEntity();
}

const FeatureRewardModel* FeatureRuntimeData::GetRewardForStep(std::int32_t step) const {
  const auto reward = std::ranges::find(Rewards(), step, &FeatureRewardModel::ID);
  if (reward != Rewards().end()) return &*reward;
  LogManager::LogWarning("No reward data for step ", step);
  return nullptr;
}

std::string FeatureRuntimeData::ContentLabel() const { return JoinText(FEATURE_BUNDLE_PREFIX, remoteConfig_->ID); }

// Time.

std::optional<std::int64_t> FeatureRuntimeData::GetRemoteTime() { return DailyChallengeEntity::GetRemoteTime(); }

std::optional<std::int64_t> FeatureRuntimeData::GetFeatureCurrentTime() const {
  if (!UseRemoteTime()) {
    return std::int64_t(UseLocalTime() ? Game::CurrentTimeLocal() : Game::CurrentTime()) / 1000;
  }
  const std::optional<std::int64_t> remote = GetRemoteTime();
  return remote ? std::optional(*remote / 1000) : std::nullopt;
}

std::optional<std::int64_t> FeatureRuntimeData::GetCompetitionTime() const {
  if (UseRemoteTime()) return GetFeatureCurrentTime();
  if (CompetitionStartSeconds() == 0) return std::int64_t(Game::CurrentTime()) / 1000;
  const auto* own = PlayedGame().TimedBoosterEntity->GetCompetition(ID(), CompetitionStartSeconds());
  return CompetitionStartSeconds() + FeatureEntity->CompetitionDurationSeconds - (own ? own->SecondsLeft() : -1);
}

bool FeatureRuntimeData::CalculateTimeStamps() {
  const std::optional<std::int64_t> now = GetFeatureCurrentTime();
  if (!now) return true;
  SetWindow(WindowAt(*remoteConfig_, *now, FeatureEntity.get()));
  return false;
}

void FeatureRuntimeData::SetWindow(TimeWindow window) {
  StartSeconds = window.Start;
  EndSeconds = window.End;
}

std::int64_t FeatureRuntimeData::TeaserStartSeconds() const { return TeaserStart(*remoteConfig_, StartSeconds); }

// The record, and a clock that may have been set.

bool FeatureRuntimeData::FollowClock() {
  const std::optional<std::int64_t> now = GetFeatureCurrentTime();
  if (!now) return true;
  if (CompetitionStartSeconds() != 0 && (!IsFinishProcessed() || IsLostTooEarly())) {
    StayInCompetition();
    return false;
  }
  const TimeWindow own = WindowOf(*remoteConfig_, *FeatureEntity);
  if (!FeatureEntity->HasBegun()) {
    AwaitRound();
    return true;
  }
  if (own.Holds(double(*now))) {
    StayInRound(own, *now);
    return true;
  }
  if (*now >= own.End) {
    if (SavedState() != FeatureState::Finished) SetWindow(own);  // it is to end first
    return true;
  }
  // The clock stands before the round.
  if (TakeBackRound([&](TimeWindow other) { return other.Holds(double(*now)); })) return true;
  if (own.Start - *now <= UtilsDate::MostClockSlipSeconds) {
    // An earlier round would pay its rewards a second time.
    State = SavedState() == FeatureState::Active ? FeatureState::Disabled : SavedState();
    return false;
  }
  CalculateTimeStamps();
  State = FeatureState::None;
  CreateEntity();
  return true;
}

/// The schedule may have moved the next one, or the clock has reached one that was left.
void FeatureRuntimeData::AwaitRound() {
  CalculateTimeStamps();
  if (TakeBackRoundOfNow()) return;
  if (SavedStartSeconds() == StartSeconds && FeatureEntity->SavedEndSeconds == EndSeconds) return;
  FeatureEntity->SavedStartSeconds = StartSeconds;
  FeatureEntity->SavedEndSeconds = EndSeconds;
  SaveManager::SaveFeatureEntity(FeatureEntity);
}

/// A player who has joined plays to the end and takes his prize, wherever the clock is set.
void FeatureRuntimeData::StayInCompetition() {
  BeginCompetitionTime();
  if (IsLostTooEarly()) Reopen();
  SetWindow(WindowOf(*remoteConfig_, *FeatureEntity));
  State = SavedState();
}

/// For one who has just joined, or did so in an older version.
void FeatureRuntimeData::BeginCompetitionTime() {
  TimedBoosterEntity& times = *PlayedGame().TimedBoosterEntity;
  const std::int64_t start = CompetitionStartSeconds();
  if (UseRemoteTime() || times.GetCompetition(ID(), start)) return;
  const std::int64_t passed = std::int64_t(Game::CurrentTime()) / 1000 - start;
  times.BeginCompetition(ID(), start, FeatureEntity->CompetitionDurationSeconds - std::max<std::int64_t>(passed, 0));
}

void FeatureRuntimeData::StayInRound(TimeWindow own, std::int64_t now) {
  // The schedule may have been somewhere else when it began, and be back.
  const std::int64_t scheduled = WindowAt(*remoteConfig_, now).Start;
  const auto isScheduled = [&](TimeWindow other) { return other.Start == scheduled && other.Holds(double(now)); };
  if (own.Start != scheduled && TakeBackRound(isScheduled)) return;
  SetWindow(own);
  if (SavedState() == FeatureState::Finished && !IsOverEarly()) Reopen();
}

bool FeatureRuntimeData::IsCompetitionRunning() const {
  const std::optional<std::int64_t> now = GetCompetitionTime();
  if (!now || CompetitionStartSeconds() == 0) return false;
  const std::int64_t passed = *now - CompetitionStartSeconds();
  return passed >= -UtilsDate::MostClockSlipSeconds && passed < FeatureEntity->CompetitionDurationSeconds;
}

/// By a clock that was ahead. A player who has won by it keeps his prize.
bool FeatureRuntimeData::IsLostTooEarly() const {
  return SavedState() == FeatureState::Finished && FeatureEntity->EarnedRewardIndexes.empty() && IsCompetitionRunning();
}

/// The player has come to its end before its time was up.
bool FeatureRuntimeData::IsOverEarly() const { return AllRewardsClaimed() || CompetitionStartSeconds() != 0; }

/// It had ended by a clock that was ahead.
void FeatureRuntimeData::Reopen() {
  quillon::FeatureEntity& round = *FeatureEntity;
  round.FinishProcessed = false;
  State = round.SavedState = CompetitionStartSeconds() != 0 ? FeatureState::Started : FeatureState::Active;
  SaveManager::SaveFeatureEntity(FeatureEntity);
}

void FeatureRuntimeData::ChangeRound(std::shared_ptr<quillon::FeatureEntity> round) {
  constexpr std::size_t most = 4;
  auto left = std::exchange(FeatureEntity->LeftRounds, {});
  if (FeatureEntity->HasBegun()) left.push_back(FeatureEntity);
  if (left.size() > most) left.erase(left.begin());
  FeatureEntity = std::move(round);
  FeatureEntity->LeftRounds = std::move(left);
  SaveManager::SaveFeatureEntity(FeatureEntity);
}

/// Of those that were left.
bool FeatureRuntimeData::TakeBackRound(const std::function<bool(TimeWindow own)>& isWanted) {
  auto& left = FeatureEntity->LeftRounds;
  const auto found = std::ranges::find_if(
      left, [&](const auto& round) { return round && isWanted(WindowOf(*remoteConfig_, *round)); });
  if (found == left.end()) return false;
  const std::shared_ptr<quillon::FeatureEntity> round = *found;
  left.erase(found);
  ChangeRound(round);
  SetWindow(WindowOf(*remoteConfig_, *round));
  State = SavedState();
  return true;
}

/// If the schedule has made it longer since, it may be over by its own time. Even so nobody plays it twice.
bool FeatureRuntimeData::TakeBackRoundOfNow() {
  const double now = double(GetFeatureCurrentTime().value_or(0));
  return TakeBackRound([now](TimeWindow own) { return own.Holds(now); }) ||
         TakeBackRound([&](TimeWindow own) { return own.Start == StartSeconds && now >= double(own.End); });
}

void FeatureRuntimeData::CreateEntity() {
  if (TakeBackRoundOfNow()) return;
  auto round =
      std::make_shared<quillon::FeatureEntity>(FeatureEntity::NewRound(remoteConfig_->ID, StartSeconds, State));
  round->SavedEndSeconds = EndSeconds;
  ChangeRound(std::move(round));
}

// The round.

/// The level's teaser is among them: on the record of an old round it would be finished again every second.
static bool BeginsRound(FeatureState state) {
  return state == FeatureState::EligibleTeaser || state == FeatureState::TimeTeaser || state == FeatureState::Active ||
         state == FeatureState::Started;
}

void FeatureRuntimeData::SetState(FeatureState state) {
  if (state == FeatureState::Disabled || (State == FeatureState::Disabled && UseRemoteTime())) {
    State = FeatureState::Disabled;
    return;
  }
  const bool isNewWindow = StartSeconds > SavedStartSeconds();
  const bool wasFinished = SavedState() == FeatureState::Finished;
  if (wasFinished && !isNewWindow) return;
  State = state;
  if (wasFinished) {
    if (!IsFinishProcessed() && EndType != FeatureEndType::WaitForClaimDoNotCompensate) return;
    if (BeginsRound(state)) return CreateEntity();
  }
  SaveState(state);
}

void FeatureRuntimeData::SaveState(FeatureState state) {
  if (std::exchange(FeatureEntity->SavedState, state) == state) return;
  SaveManager::SaveFeatureEntity(FeatureEntity);
  if (state == FeatureState::Finished) AnnounceFinish();
}

void FeatureRuntimeData::SetFinishProcessed(bool processed) {
  if (!initialized_ || std::exchange(FeatureEntity->FinishProcessed, processed) == processed) return;
  SaveManager::SaveFeatureEntity(FeatureEntity);
}

void FeatureRuntimeData::FinishEarly() {
  SetState(FeatureState::Finished);
  SetFinishProcessed(true);
}

void FeatureRuntimeData::AnnounceFinish() {
  if (finishEvent_.IsRunning()) return;
  finishEvent_ = WaitToSendFinishEvent();
  finishEvent_.Under(MorvelBase::CancellationToken());
}

Task<> FeatureRuntimeData::WaitToSendFinishEvent() {
  co_await Until([this] { return iconInitialized_; });
  EventBus<MetaEvents::FeatureFinished>::Raise({.ID = ID()});
}

}  // namespace quillon
