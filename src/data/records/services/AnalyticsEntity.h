#pragma once
#include <algorithm>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "data/records/services/DifficultyTestEntity.h"
#include "data/records/services/FpsEntity.h"
#include "data/records/services/IdentifierEntity.h"
#include "data/records/services/RemoteConfigEntity.h"
#include "data/records/services/ReviewEntity.h"
#include "engine/core/Fields.h"
#include "events/kinds/FeverType.h"

namespace quillon {

/// What a server has said of the time, and the device's clocks then. All of it is in milliseconds.
struct ServerTimeAnswer {
  std::int64_t Time = 0;
  std::int64_t DeviceTime = 0;
  std::int64_t Uptime = 0;

  using Members = Fields<Field<&ServerTimeAnswer::Time, "t">, Field<&ServerTimeAnswer::DeviceTime, "d">,
                         Field<&ServerTimeAnswer::Uptime, "u">>;

  /// The servers' time at a later reading of the device's clocks, by the uptime unless the device may have been off.
  std::int64_t TimeAt(std::int64_t deviceTime, std::int64_t uptime) const {
    const std::int64_t passed = deviceTime - DeviceTime;
    const bool wasOff = uptime < Uptime || uptime <= passed;
    return Time + (wasOff ? std::max(passed, uptime) : uptime - Uptime);
  }
};

/// What the game remembers for its services: the install, sessions, ads, tests, and the servers' time. Moments are in
/// milliseconds since 1970.
struct AnalyticsEntity {
  quillon::IdentifierEntity IdentifierEntity;
  std::shared_ptr<quillon::FpsEntity> FpsEntity;  ///< the latest report; nobody reads it
  std::int64_t FirstSessionStart = 0;             ///< when the game was installed
  bool IsTester = false;
  std::int64_t SessionStart = 0;
  std::int32_t SessionCount = 0;
  std::int32_t PlayDayCount = 0;                   ///< one more than the days on which the game was played
  std::int64_t TimeBoundaryForMetricUpdate = 0;    ///< the latest start so far: only later days count
  std::int32_t SessionInterstitialImpression = 0;  ///< ads shown in this session, like the next
  std::int32_t SessionRewardedImpression = 0;
  bool IsFirstSession = false;
  std::vector<std::int64_t> RetentionSentDayList;
  std::string FirstAppOpenVersion;
  std::int32_t AdTotalRevenueIndex = 0;  ///< the next revenue to report
  bool SeenFirstAd = false;
  bool SeenFirstRewardedAd = false;
  quillon::ReviewEntity ReviewEntity;

  // Since the last start was reported.
  std::int32_t LastSessionLevelStart = 0;
  std::int32_t LastSessionLevelWin = 0;
  std::int32_t LastSessionLevelFail = 0;  ///< reports of one: also of boards that were left, and some twice
  std::int32_t LastSessionInterstitial = 0;
  std::int32_t LastSessionRewarded = 0;
  std::int32_t LastSessionBanner = 0;

  std::vector<std::int32_t> SentRevenueTargets;
  std::optional<quillon::RemoteConfigEntity> RemoteConfigEntity;
  std::optional<DifficultyTestEntity> DifficultyTest;

  double InterstitialRevenueUsd = 0;
  double RewardedRevenueUsd = 0;
  std::int64_t AvgSessionLength = 0;  ///< in seconds, like the next
  std::int64_t AvgDailyPlaytime = 0;
  std::int64_t LastServerTime = 0;  ///< it goes on while the game runs
  std::optional<ServerTimeAnswer> ServerAnswer;
  double CurrentLevelDuration = 0;  ///< in seconds, like the next
  double DailyChallengeDuration = 0;

  // How ads fared.
  std::int32_t InterstitialLoadSuccess = 0;
  std::int32_t InterstitialLoadFail = 0;
  std::int32_t RewardedLoadSuccess = 0;
  std::int32_t RewardedLoadFail = 0;
  std::int32_t BannerLoadSuccess = 0;
  std::int32_t BannerLoadFail = 0;
  std::int32_t InterstitialShowSuccess = 0;
  std::int32_t InterstitialShowFail = 0;
  std::int32_t RewardedShowSuccess = 0;
  std::int32_t RewardedShowFail = 0;

  bool CanGetRemoteTime = false;  ///< a server has told the time

  using Members = Fields<
      Field<&AnalyticsEntity::IdentifierEntity, "ie">, Field<&AnalyticsEntity::FpsEntity, "fps">,
      Field<&AnalyticsEntity::FirstSessionStart, "fss">, Field<&AnalyticsEntity::IsTester, "it">,
      Field<&AnalyticsEntity::SessionStart, "ss">, Field<&AnalyticsEntity::SessionCount, "sc">,
      Field<&AnalyticsEntity::PlayDayCount, "pd">, Field<&AnalyticsEntity::TimeBoundaryForMetricUpdate, "bmu">,
      Field<&AnalyticsEntity::SessionInterstitialImpression, "sii">,
      Field<&AnalyticsEntity::SessionRewardedImpression, "sri">, Field<&AnalyticsEntity::IsFirstSession, "ifs">,
      Field<&AnalyticsEntity::RetentionSentDayList, "rdl">, Field<&AnalyticsEntity::FirstAppOpenVersion, "fov">,
      Field<&AnalyticsEntity::AdTotalRevenueIndex, "ari">, Field<&AnalyticsEntity::SeenFirstAd, "sfa">,
      Field<&AnalyticsEntity::SeenFirstRewardedAd, "sfr">, Field<&AnalyticsEntity::ReviewEntity, "re">,
      Field<&AnalyticsEntity::LastSessionLevelStart, "lss">, Field<&AnalyticsEntity::LastSessionLevelWin, "lsw">,
      Field<&AnalyticsEntity::LastSessionLevelFail, "lsf">, Field<&AnalyticsEntity::LastSessionInterstitial, "lsi">,
      Field<&AnalyticsEntity::LastSessionRewarded, "lsr">, Field<&AnalyticsEntity::LastSessionBanner, "lsb">,
      Field<&AnalyticsEntity::SentRevenueTargets, "srt">, Field<&AnalyticsEntity::RemoteConfigEntity, "rce">,
      Field<&AnalyticsEntity::DifficultyTest, "dte">, Field<&AnalyticsEntity::InterstitialRevenueUsd, "itu">,
      Field<&AnalyticsEntity::RewardedRevenueUsd, "rru">, Field<&AnalyticsEntity::AvgSessionLength, "asl">,
      Field<&AnalyticsEntity::AvgDailyPlaytime, "adp">, Field<&AnalyticsEntity::LastServerTime, "lst">,
      Field<&AnalyticsEntity::CurrentLevelDuration, "cld">, Field<&AnalyticsEntity::DailyChallengeDuration, "dcd">,
      Field<&AnalyticsEntity::InterstitialLoadSuccess, "ils">, Field<&AnalyticsEntity::InterstitialLoadFail, "ilf">,
      Field<&AnalyticsEntity::RewardedLoadSuccess, "rls">, Field<&AnalyticsEntity::RewardedLoadFail, "rlf">,
      Field<&AnalyticsEntity::BannerLoadSuccess, "bls">, Field<&AnalyticsEntity::BannerLoadFail, "blf">,
      Field<&AnalyticsEntity::InterstitialShowSuccess, "iss">, Field<&AnalyticsEntity::InterstitialShowFail, "isf">,
      Field<&AnalyticsEntity::RewardedShowSuccess, "rss">, Field<&AnalyticsEntity::RewardedShowFail, "rsf">,
      Field<&AnalyticsEntity::CanGetRemoteTime>, Field<&AnalyticsEntity::ServerAnswer, "sta">>;

  /// A new install, saved at once.
  static std::shared_ptr<AnalyticsEntity> FirstRun(quillon::IdentifierEntity identifier);
  /// Adds what records of older versions lack.
  void CheckForNullEntities();

  // Sessions.
  /// Counts a session that begins now; the result is when the last one began.
  std::int64_t StartSession();
  void ClearLastSession();
  /// Whole seconds spent in the level on the screen; 0 outside of levels.
  std::int64_t GetCurrentScreenLevelTime() const;
  /// Good once `CanGetRemoteTime` is set.
  std::int64_t GetLastServerTime() const;

  // Ads.
  void InterstitialLoadResult(bool success);
  void RewardedLoadResult(bool success);
  void BannerLoadResult(bool success);
  void InterstitialShowResult(bool success);
  void RewardedShowResult(bool success);
  /// In cents.
  std::int32_t GetTotalAdRevenue() const;

  // Tests.
  /// Takes the servers' file of tests, and the player into those that fit. False without a file.
  bool UpdateRemoteConfig(const UserEntity* user, const std::optional<MorvelRemoteConfig>& config,
                          const std::string& country);
  /// Levels are played with their last phase only.
  static bool IsSingleStage() { return true; }
  static bool FeverABAllows(FeverType type);
};

}  // namespace quillon
