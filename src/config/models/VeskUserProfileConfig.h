/*
 * Holds the settings of simulated opponents as nested plain data: a config has a list of entries,
 * each tied to a `FeatureID` and holding its kinds of opponent, a list of multipliers and three
 * checks, for time, level and league. Each struct names its fields a second time in `Members`, a
 * list of member pointers built at compile time, so a field added to the struct alone stays out of
 * that list. Nothing here computes a score, and the defaults leave all three checks off.
 */
#pragma once
#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

#include "data/records/Limits.h"
#include "events/kinds/FeatureID.h"

namespace quillon {

/// How simulated opponents grow with the time.
struct TimeCheckModel {
  bool UseTimeCheck = false;
  float ThresholdMinute = 0;
  float MinuteMultiplier = 0;

  using Members = Fields<Field<&TimeCheckModel::UseTimeCheck>, Field<&TimeCheckModel::ThresholdMinute>,
                         Field<&TimeCheckModel::MinuteMultiplier>>;
};
/// How they grow with the player's levels. The shipped opponents don't, nor is there a league.
struct LevelCheckModel {
  bool UseLevelCheck = false;
  float RandomThresholdMin = 0;
  float RandomThresholdMax = 0;

  using Members = Fields<Field<&LevelCheckModel::UseLevelCheck>, Field<&LevelCheckModel::RandomThresholdMin>,
                         Field<&LevelCheckModel::RandomThresholdMax>>;
};
/// How much better they are in higher leagues.
struct LeagueCheckModel {
  bool UseLeagueCheck = false;
  float ConstantMultiplier = 0;
  float CurrencyMultiplier = 0;

  using Members = Fields<Field<&LeagueCheckModel::UseLeagueCheck>, Field<&LeagueCheckModel::ConstantMultiplier>,
                         Field<&LeagueCheckModel::CurrencyMultiplier>>;
};

// Two ranges, each given by its two ends: one for the currency multiplier, one for the constant
// one. Left at the defaults, both shrink to the single value 0.
struct RandomMultiplierMinMax {
  float RandomCurrencyMultiplierMin = 0;
  float RandomCurrencyMultiplierMax = 0;
  float RandomConstantMultiplierMin = 0;
  float RandomConstantMultiplierMax = 0;

  using Members = Fields<Field<&RandomMultiplierMinMax::RandomCurrencyMultiplierMin>,
                         Field<&RandomMultiplierMinMax::RandomCurrencyMultiplierMax>,
                         Field<&RandomMultiplierMinMax::RandomConstantMultiplierMin>,
                         Field<&RandomMultiplierMinMax::RandomConstantMultiplierMax>>;
};

// Numbered by position from 0, so `Sleeper` is 0 and `Pro` is 4. A kind put in between would shift
// the numbers of those after it.
enum class BotUserProfileType : std::int32_t { Sleeper, Newbie, Medium, Veteran, Pro };

/// A kind of opponent.
struct BotUserProfileModel {
  // Value-initialised, so a model whose kind is never set counts as `Sleeper`.
  BotUserProfileType BotUserType{};
  float Constant = 0;
  RandomMultiplierMinMax RandomMultipliers;
  float MaxCurrencyRelatedPoint = 0;
  float MaxConstantRelatedPoint = 0;
  float ActivePercentage = 0;  ///< how many of them play at all

  using Members =
      Fields<Field<&BotUserProfileModel::BotUserType>, Field<&BotUserProfileModel::Constant>,
             Field<&BotUserProfileModel::RandomMultipliers>, Field<&BotUserProfileModel::MaxCurrencyRelatedPoint>,
             Field<&BotUserProfileModel::MaxConstantRelatedPoint>, Field<&BotUserProfileModel::ActivePercentage>>;
};

/// The opponents in one competition.
struct FeatureUserProfileModel {
  // The type is qualified because the member has the same name and hides it inside the struct.
  quillon::FeatureID FeatureID{};
  std::vector<BotUserProfileModel> UserProfileModels;
  // Listed in `Members` through `FactorField`, where its neighbours use plain `Field`.
  std::vector<std::int32_t> Multipliers;
  TimeCheckModel TimeModel;
  LevelCheckModel LevelModel;
  LeagueCheckModel LeagueModel;

  using Members = Fields<Field<&FeatureUserProfileModel::FeatureID>, Field<&FeatureUserProfileModel::UserProfileModels>,
                         FactorField<&FeatureUserProfileModel::Multipliers>, Field<&FeatureUserProfileModel::TimeModel>,
                         Field<&FeatureUserProfileModel::LevelModel>, Field<&FeatureUserProfileModel::LeagueModel>>;
};

/// Those whom the player meets in competitions.
struct VeskUserProfileConfig {
  bool IsDefault = false;
  std::vector<FeatureUserProfileModel> FeatureModels;

  using Members = Fields<Field<&VeskUserProfileConfig::IsDefault>, Field<&VeskUserProfileConfig::FeatureModels>>;
  std::string_view DefaultResource() const { return "default_vesk_user_profile_config"; }

  /// None before the remote configuration has begun.
  static std::shared_ptr<VeskUserProfileConfig> GetUserProfileConfig();
};

}  // namespace quillon
