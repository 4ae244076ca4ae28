#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "config/models/VeskUserProfileConfig.h"
#include "engine/core/Fields.h"

namespace quillon {

/// Where a feature stands for the player. Records know these by number.
enum class FeatureState : std::int32_t {
  None,            ///< nobody has looked yet
  Disabled,        ///< by its schedule, or for want of the servers' time or of its content; never saved
  NotEligible,     ///< the player's level is too low even to hear of it
  NotTime,         ///< no round runs, and none is announced
  EligibleTeaser,  ///< announced for a higher level
  TimeTeaser,      ///< the next round is announced
  Active,          ///< a round runs
  Started,         ///< and the player has joined it
  Finished,
};

/// The simulated opponents of a competition.
struct BotUserProfileData {
  struct BotUserProfile {
    std::string Name;
    std::int32_t Currency = 0;  ///< the score
    std::int32_t AvatarIndex = 0;
    std::optional<BotUserProfileModel> Model;  ///< none for the player

    using Members = Fields<Field<&BotUserProfile::Name>, Field<&BotUserProfile::Currency>,
                           Field<&BotUserProfile::AvatarIndex>, Field<&BotUserProfile::Model>>;
  };

  // None before the opponents are made.
  std::optional<std::vector<BotUserProfile>> SavedBotUserData;
  std::optional<std::vector<BotUserProfile>> ShownBotUserData;  ///< as the player saw them last
  // When they last moved.
  std::int64_t LastUpdatedTime = 0;
  std::int32_t LastUpdatedLevel = 0;
  std::int32_t SavedPlayerCurrency = 0;  ///< all of the player's gains that they have heard of

  using Self = BotUserProfileData;
  using Members = Fields<Field<&Self::SavedBotUserData>, Field<&Self::ShownBotUserData>, Field<&Self::LastUpdatedTime>,
                         Field<&Self::LastUpdatedLevel>, Field<&Self::SavedPlayerCurrency>>;
};

/// How far the player is in one round of a feature. Every round gets a new record.
struct FeatureEntity {
  using BotUserProfileData = quillon::BotUserProfileData;

  // Times are seconds on the feature's clock.
  std::int32_t FeatureID = 0;
  FeatureState SavedState = FeatureState::None;
  std::int64_t SavedStartSeconds = 0;           ///< of its window; tells the rounds apart
  std::int64_t SavedEndSeconds = 0;             ///< of its window; 0 in records of older versions
  std::int64_t CompetitionDurationSeconds = 0;  ///< the window of a joined round is so much longer
  std::int64_t CompetitionStartSeconds = 0;     ///< 0 until the player joins; never by the clock on his wall
  // Steps, as the feature counts them.
  std::vector<std::int32_t> EarnedRewardIndexes;
  std::vector<std::int32_t> ClaimedRewardIndexes;
  bool FinishProcessed = false;  ///< nothing is owed for this round any more
  std::int32_t Points = 0;
  std::optional<BotUserProfileData> BotUserProfileSavedData;  ///< none in records of older versions
  /// The last rounds before this record, whether over or not. They come back if the clock does.
  std::vector<std::shared_ptr<FeatureEntity>> LeftRounds;

  using Self = FeatureEntity;
  using Members = Fields<Field<&Self::FeatureID>, Field<&Self::SavedState>, Field<&Self::SavedStartSeconds>,
                         Field<&Self::CompetitionDurationSeconds>, Field<&Self::CompetitionStartSeconds>,
                         Field<&Self::EarnedRewardIndexes>, Field<&Self::ClaimedRewardIndexes>,
                         Field<&Self::FinishProcessed>, Field<&Self::Points>, Field<&Self::BotUserProfileSavedData>,
                         Field<&Self::SavedEndSeconds>, Field<&Self::LeftRounds>>;

  static FeatureEntity NewRound(std::int32_t featureID, std::int64_t startSeconds, FeatureState savedState) {
    return {.FeatureID = featureID,
            .SavedState = savedState,
            .SavedStartSeconds = startSeconds,
            .BotUserProfileSavedData = BotUserProfileData()};
  }
  /// The player could take part, or still can.
  bool HasBegun() const { return SavedState >= FeatureState::Active; }
  /// By their number alone.
  bool AreEarnedRewardsClaimed() const { return EarnedRewardIndexes.size() == ClaimedRewardIndexes.size(); }
};

}  // namespace quillon
