#pragma once
#include <cstdint>
#include <vector>

#include "config/models/rewards/FeatureRewardModel.h"
#include "data/records/Limits.h"

namespace quillon {

/// The days of the two weeks by which schedules go.
enum class Days : std::int32_t {
  Monday1,
  Tuesday1,
  Wednesday1,
  Thursday1,
  Friday1,
  Saturday1,
  Sunday1,
  Monday2,
  Tuesday2,
  Wednesday2,
  Thursday2,
  Friday2,
  Saturday2,
  Sunday2,
};

enum class DownloadPriority : std::int32_t { Background, Foreground };

/// When a feature runs, for whom, and what its steps give. Times are in seconds of the clock that it goes by.
struct FeatureVeskConfig {
  bool Disabled = false;
  std::int32_t ID = 0;  ///< a `FeatureID`, which the remote key says already
  quillon::DownloadPriority DownloadPriority{};
  std::int32_t EligibilityLevel = 0;  ///< from this level on it is announced; 0: it isn't
  std::int32_t UnlockLevel = 0;
  std::int64_t StartSeconds = 0;  ///< of the first round, since 1970
  std::int64_t DurationSeconds = 0;
  std::int64_t IntervalSeconds = 0;   ///< between two rounds
  std::int64_t TeaserGapSeconds = 0;  ///< so long before a round it is announced
  std::vector<Days> ActiveDays;       ///< rounds keep to these days instead, if there are any
  std::vector<FeatureRewardModel> Rewards;
  bool UseLocalTime = false;   ///< the clock on the player's wall
  bool UseRemoteTime = false;  ///< the servers' clock; it comes first

  using Members =
      Fields<Field<&FeatureVeskConfig::Disabled>, Field<&FeatureVeskConfig::ID>,
             Field<&FeatureVeskConfig::DownloadPriority>, CountField<&FeatureVeskConfig::EligibilityLevel>,
             CountField<&FeatureVeskConfig::UnlockLevel>, MomentField<&FeatureVeskConfig::StartSeconds>,
             SecondsField<&FeatureVeskConfig::DurationSeconds>, SecondsField<&FeatureVeskConfig::IntervalSeconds>,
             SecondsField<&FeatureVeskConfig::TeaserGapSeconds>, Field<&FeatureVeskConfig::ActiveDays>,
             Field<&FeatureVeskConfig::Rewards>, Field<&FeatureVeskConfig::UseLocalTime>,
             Field<&FeatureVeskConfig::UseRemoteTime>>;
};

}  // namespace quillon
