#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "config/models/events/FeatureVeskConfig.h"
#include "engine/core/Task.h"
#include "events/kinds/FeatureID.h"
#include "features/FeatureEntity.h"
#include "framework/utils/RecurringWindow.h"

namespace quillon {

struct FeatureContent;

/// What becomes of a round that is over before the next one may begin.
enum class FeatureEndType : std::int32_t {
  GiveRewardsAutomatically,     ///< it counts as settled at once
  WaitForClaimOrCompensate,     ///< no round begins until the feature has settled it
  WaitForClaimDoNotCompensate,  ///< what wasn't claimed is lost
};

/// All that is known of a feature in this run: its schedule, the window that it is in, the player's record of the round
/// and its content. Times are seconds on the feature's own clock.
class FeatureRuntimeData : public OutlivesItsTasks {
 public:
  static constexpr std::string_view FEATURE_BUNDLE_PREFIX = "Feature";

  FeatureRuntimeData(std::shared_ptr<const FeatureVeskConfig> remoteConfig, FeatureEndType featureEndType);

  FeatureState State = FeatureState::None;
  FeatureEndType EndType;
  /// Each round has a new one, so it isn't to be kept. Empty until `Initialize` has ended.
  std::shared_ptr<quillon::FeatureEntity> FeatureEntity = std::make_shared<quillon::FeatureEntity>();
  // The window. It stays while the clock goes on, which is how its end is seen.
  std::int64_t StartSeconds = 0;
  std::int64_t EndSeconds = 0;
  std::int32_t WaitingPoints = 0;  ///< that home has yet to show

  /// Loads the record, or begins one.
  Task<> Initialize();
  bool IsInitialized() const { return initialized_; }

  // The schedule.
  const FeatureVeskConfig& RemoteConfig() const { return *remoteConfig_; }
  FeatureID ID() const { return FeatureID(remoteConfig_->ID); }
  bool Disabled() const { return remoteConfig_->Disabled; }
  std::int32_t UnlockLevel() const { return remoteConfig_->UnlockLevel; }
  bool UseRemoteTime() const { return remoteConfig_->UseRemoteTime; }
  bool UseLocalTime() const { return remoteConfig_->UseLocalTime; }
  quillon::DownloadPriority DownloadPriority() const { return remoteConfig_->DownloadPriority; }
  const std::vector<FeatureRewardModel>& Rewards() const { return remoteConfig_->Rewards; }
  /// By its `ID`; none, with a warning, if there is no such step.
  const FeatureRewardModel* GetRewardForStep(std::int32_t step) const;
  // Nothing in this game asks for these two.
  std::int32_t EligibilityLevel() const { return remoteConfig_->EligibilityLevel; }
  std::int64_t Duration() const { return remoteConfig_->DurationSeconds; }

  // Time.
  /// In milliseconds; none until a server has told it.
  static std::optional<std::int64_t> GetRemoteTime();
  /// None if it goes by the servers' time and there is none.
  std::optional<std::int64_t> GetFeatureCurrentTime() const;
  /// In seconds, wherever the player travels: never by the clock on his wall. Once he has joined it goes on by itself,
  /// however the device's clock is set.
  std::optional<std::int64_t> GetCompetitionTime() const;
  /// Moves on to the window that runs or comes next. True, and nothing has changed, if the time is missing.
  bool CalculateTimeStamps();
  std::int64_t TeaserStartSeconds() const;

  // The round.
  bool IsActiveOrStarted() const { return State == FeatureState::Active || State == FeatureState::Started; }
  FeatureState SavedState() const { return FeatureEntity->SavedState; }
  std::int64_t SavedStartSeconds() const { return FeatureEntity->SavedStartSeconds; }
  std::int64_t CompetitionStartSeconds() const { return FeatureEntity->CompetitionStartSeconds; }
  const std::vector<std::int32_t>& ClaimedRewardIndexes() const { return FeatureEntity->ClaimedRewardIndexes; }
  bool AreEarnedRewardsClaimed() const { return initialized_ && FeatureEntity->AreEarnedRewardsClaimed(); }
  bool AllRewardsClaimed() const { return initialized_ && ClaimedRewardIndexes().size() == Rewards().size(); }
  bool IsFinishProcessed() const { return FeatureEntity->FinishProcessed; }

  /// Saves it too, and begins a new record if a new round begins. A feature itself only sets `Started`, to join, and
  /// `Finished`.
  void SetState(FeatureState state);
  void SetFinishProcessed(bool processed);
  /// All is claimed: the round ends before its time, and is settled.
  void FinishEarly();
  /// Or takes the one back that runs now, if it was left.
  void CreateEntity();
  /// Holds the record against a clock that may have been set, and a schedule that may have been moved. False if there
  /// is nothing to decide: the round goes on whatever the clock says, or waits for it.
  bool FollowClock();

  // What it looks like.
  std::string ContentLabel() const;
  /// None until it has come.
  const std::shared_ptr<const FeatureContent>& GetContent() const { return featureContent_; }
  void SetContent(std::shared_ptr<const FeatureContent> content) { featureContent_ = std::move(content); }
  void IconInitialized(FeatureID id) { iconInitialized_ |= id == ID(); }

 private:
  void TakeOverOldRound();
  void SetWindow(TimeWindow window);
  void AwaitRound();
  void StayInRound(TimeWindow own, std::int64_t now);
  void StayInCompetition();
  void BeginCompetitionTime();
  bool IsCompetitionRunning() const;
  bool IsLostTooEarly() const;
  bool IsOverEarly() const;
  void Reopen();
  void ChangeRound(std::shared_ptr<quillon::FeatureEntity> round);
  bool TakeBackRound(const std::function<bool(TimeWindow own)>& isWanted);
  bool TakeBackRoundOfNow();
  void SaveState(FeatureState state);
  void AnnounceFinish();
  Task<> WaitToSendFinishEvent();

  std::shared_ptr<const FeatureVeskConfig> remoteConfig_;
  std::shared_ptr<const FeatureContent> featureContent_;
  bool initialized_ = false;
  bool iconInitialized_ = false;
  Task<> finishEvent_;
};

}  // namespace quillon
