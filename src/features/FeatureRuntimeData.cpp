#include "features/FeatureRuntimeData.h"

#include <algorithm>

#include "app/GameController.h"
#include "data/records/DailyChallengeEntity.h"
#include "features/FeatureSchedule.h"
#include "framework/core/LogManager.h"
#include "framework/core/MorvelBase.h"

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
  const bool isTimeMissing = CalculateTimeStamps();
  if (!saved) CreateEntity();
  State = isTimeMissing || Disabled() ? FeatureState::Disabled : SavedState();
  initialized_ = true;
  // The last run may have ended before the icon could hear of it.
  if (SavedState() == FeatureState::Finished && !IsFinishProcessed()) AnnounceFinish();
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
    return std::int64_t(UseLocalTime() ? GameController::CurrentTimeLocal() : GameController::CurrentTime()) / 1000;
  }
  const std::optional<std::int64_t> remote = GetRemoteTime();
  return remote ? std::optional(*remote / 1000) : std::nullopt;
}

bool FeatureRuntimeData::CalculateTimeStamps() {
  const std::optional<std::int64_t> now = GetFeatureCurrentTime();
  if (!now) return true;
  const TimeWindow window = WindowAt(*remoteConfig_, *now, FeatureEntity.get());
  StartSeconds = window.Start;
  EndSeconds = window.End;
  return false;
}

std::int64_t FeatureRuntimeData::TeaserStartSeconds() const { return TeaserStart(*remoteConfig_, StartSeconds); }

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

void FeatureRuntimeData::CreateEntity() {
  FeatureEntity =
      std::make_shared<quillon::FeatureEntity>(FeatureEntity::NewRound(remoteConfig_->ID, StartSeconds, State));
  SaveManager::SaveFeatureEntity(FeatureEntity);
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
