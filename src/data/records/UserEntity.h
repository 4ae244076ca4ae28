#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "data/records/CosmeticSettingsEntity.h"
#include "data/records/DailyChallengeEntity.h"
#include "data/records/VeskDynamicDifficultyConfig.h"
#include "engine/core/ClassState.h"
#include "engine/core/Fields.h"

namespace quillon {

/// What the player has switched off.
struct SettingsEntity {
  bool IsSoundMuted = false;
  bool IsMusicMuted = false;
  bool IsVibrationDisabled = false;
  bool IsGameRated = false;  ///< nobody reads it: `ReviewEntity` knows

  using Members = Fields<Field<&SettingsEntity::IsSoundMuted, "sm">, Field<&SettingsEntity::IsMusicMuted, "mm">,
                         Field<&SettingsEntity::IsVibrationDisabled, "vd">, Field<&SettingsEntity::IsGameRated, "gr">>;
};

/// Marks a player of an old test, who goes without some features. Nobody comes into it any more.
struct BalanceTestEntityModel {
  std::int32_t SavedGroup = 0;
  std::int32_t IsDefault = 0;

  using Members = Fields<Field<&BalanceTestEntityModel::SavedGroup>, Field<&BalanceTestEntityModel::IsDefault>>;

  /// In no group yet.
  static BalanceTestEntityModel FirstRun();
};

/// The player: level, settings, attempts, and how hard the next level should be.
struct UserEntity {
  /// How often one design of a level was tried.
  struct VersionAttempt {
    std::string VersionString;
    std::int32_t VersionAttempts = 0;

    using Members = Fields<Field<&VersionAttempt::VersionString, "ve">, Field<&VersionAttempt::VersionAttempts, "va">>;

    /// One more; another design starts at 1.
    void Count(const std::string& version);
  };
  enum class LevelEnd : std::int32_t { Loss, Win, None };

  std::int32_t Level = 0;  ///< from 1; it goes on behind the last level that was made, see `GetLoopLevel`
  bool NoAdsPurchased = false;
  quillon::SettingsEntity SettingsEntity;
  std::int32_t DailyInterstitialCount = 0;  ///< of all days; nobody reads it
  std::int32_t CurrentLevelAttempts = 0;
  std::int32_t CurrentDailyAttempts = 0;
  VersionAttempt CurrentVersionAttempts;
  VersionAttempt CurrentDailyVersionAttempts;
  std::optional<BalanceTestEntityModel> BalanceTestEntity;
  LevelEnd LevelEndResult{};  ///< none once it has counted
  std::int32_t DynamicDifficultyScore = 0;
  std::int32_t DynamicDifficultyResult = 0;  ///< how many more faces the next board has
  std::vector<std::int32_t> UnlockedBackgrounds;
  std::int32_t ActiveBackground = 0;
  std::string InstallPlatform;  ///< nobody reads it
  std::string InstallVersion;
  std::int64_t InstallDate = 0;                  ///< in milliseconds since 1970; nobody reads it
  bool StartedNewGame = false;                   ///< false in the records of an old game, which is not continued
  std::int64_t LastPlayedDailyChallengeDay = 0;  ///< in seconds since 1970, by the servers' clock, like the next
  std::int64_t FirstPlayedDailyChallengeDay = 0;
  std::optional<quillon::CosmeticSettingsEntity> CosmeticSettingsEntity;  ///< there once `CheckForNullEntities` ran
  std::int32_t LastDownloadedLevelBundle = 0;
  quillon::DailyChallengeEntity DailyChallengeEntity;

  using Members =
      Fields<Field<&UserEntity::Level, "le">, Field<&UserEntity::NoAdsPurchased, "nap">,
             Field<&UserEntity::SettingsEntity, "se">, Field<&UserEntity::DailyInterstitialCount, "dic">,
             Field<&UserEntity::CurrentLevelAttempts, "la">, Field<&UserEntity::CurrentDailyAttempts, "cda">,
             Field<&UserEntity::CurrentVersionAttempts, "lva">, Field<&UserEntity::CurrentDailyVersionAttempts, "dva">,
             Field<&UserEntity::BalanceTestEntity, "bte">, Field<&UserEntity::LevelEndResult, "ler">,
             Field<&UserEntity::DynamicDifficultyScore, "dds">, Field<&UserEntity::DynamicDifficultyResult, "ddr">,
             Field<&UserEntity::UnlockedBackgrounds, "ub">, Field<&UserEntity::ActiveBackground, "ab">,
             Field<&UserEntity::InstallPlatform, "ip">, Field<&UserEntity::InstallVersion, "iv">,
             Field<&UserEntity::InstallDate, "id">, Field<&UserEntity::StartedNewGame, "sng">,
             Field<&UserEntity::LastPlayedDailyChallengeDay, "lpd">,
             Field<&UserEntity::FirstPlayedDailyChallengeDay, "dcl">, Field<&UserEntity::CosmeticSettingsEntity, "cse">,
             Field<&UserEntity::LastDownloadedLevelBundle, "llb">, Field<&UserEntity::DailyChallengeEntity, "dce">>;

  /// Whether the player has come to this run for the first time.
  static inline ClassState<bool> FirstTimeSession;

  /// A new player, who is saved at once.
  static std::shared_ptr<UserEntity> FirstRun();
  /// Adds what records of older versions lack.
  void CheckForNullEntities();

  // Levels.
  /// The level that is played as `Level`.
  std::int32_t GetLoopLevel() const;
  /// To the next level, or to a certain one. The levels behind it are loaded in time.
  void AdvanceLevel(bool save = true, std::int32_t advanceTo = 0);
  void ResetAttempts(bool save = true);
  void ResetDailyChallengeAttempts();

  // How hard the next board is, by wins and losses.
  struct DynamicDifficulty {
    std::int32_t Result = 0;                                           ///< how many more faces, or fewer
    std::optional<VeskDynamicDifficultyConfig::ChapterModel> Chapter;  ///< none: the result doesn't count
    std::int32_t ChapterIndex = 0;
  };
  /// The last level's end counts in the first call after it.
  DynamicDifficulty GetDynamicDifficultyResult();
  void SaveLevelResult(bool win);
  void ResetLevelResult();

  /// Puts a background of the home screen to use; true if it is new.
  bool UnlockBackground(std::int32_t index);
};

}  // namespace quillon
