#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "features/FeatureEntity.h"

namespace quillon {

using BotUserProfile = BotUserProfileData::BotUserProfile;

/// An opponent, with all that went into its last gain.
struct DebugBotUserProfile : BotUserProfile {
  float RandomCurrencyMultiplier = 0;
  float RandomConstantMultiplier = 0;
  std::int32_t Multiplier = 0;
  float LeagueCurrencyMultiplier = 0;
  float LeagueConstantMultiplier = 0;
  // The two shares of the gain, each within its cap.
  float CurrencyRelatedPoint = 0;
  float ConstantRelatedPoint = 0;
  bool IsActive = false;

  float Gain() const { return CurrencyRelatedPoint + ConstantRelatedPoint; }
};

/// Makes the simulated opponents of a competition, and lets them keep up with the player: they gain a share of what he
/// gains, and a little by themselves as the minutes pass. Their saved scores move with every update; those that the
/// player sees only follow when enough minutes or levels have gone by.
///
/// It changes the feature's record in place. Its caller saves it.
class UserProfileHandler {
 public:
  using Bots = std::vector<BotUserProfile>;
  struct PlayerUserProfileStats {
    std::int32_t Currency = 0;  ///< what he has just gained
    std::int32_t Multiplier = 0;
    std::int32_t League = 0;
  };
  enum class Initialise : bool { No, Yes };

  // Two fields of opponents to begin tuning from. The game only plays against those of the configuration.
  static FeatureUserProfileModel FireworkRainUserProfile();
  static FeatureUserProfileModel StrikeRushUserProfile();

  static void AddBots(FeatureID feature) { GetAllBotUserCurrency(feature, {}, 0, Initialise::Yes); }
  /// Answers them as they are shown; none for a feature without opponents or handler. Time counts up to
  /// `competitionEnd`, unless that is 0.
  static std::optional<Bots> GetAllBotUserCurrency(FeatureID feature, PlayerUserProfileStats stats,
                                                   std::int64_t competitionEnd, Initialise initialise);

  /// Neither the player's nor one of theirs; none if there is no other.
  static std::optional<std::string> GetRandomName(const Bots& bots);
  /// The same, as long as there are others.
  static std::int32_t GetRandomAvatar(const Bots& bots);

  // Whether the player is to see how they stand now.
  static bool CheckToUpdateByTime(const FeatureUserProfileModel& model, bool playerGained, float& timeMultiplier,
                                  std::int64_t competitionEnd, float debugElapsedMinutes);
  static bool CheckToUpdateByLevel(const FeatureUserProfileModel& model);

  static bool IsBotActive(const BotUserProfileModel& bot);
  /// Nothing in this game calls it.
  static float CalculateBotUserCurrency(const FeatureUserProfileModel& model, const BotUserProfileModel& bot,
                                        PlayerUserProfileStats stats, float timeMultiplier) {
    return CalculateBotUserCurrencyDebug(model, bot, stats, timeMultiplier).Gain();
  }

  // For those who tune them.
  struct DebugRound {
    std::vector<DebugBotUserProfile> All;
    std::vector<DebugBotUserProfile> Shown;  ///< empty unless the player would see this round
  };
  static std::optional<DebugRound> GetAllBotUserCurrencyDebug(FeatureID feature, PlayerUserProfileStats stats,
                                                              std::int64_t competitionEnd, float elapsedMinutes);
  static DebugBotUserProfile CalculateBotUserCurrencyDebug(const FeatureUserProfileModel& model,
                                                           const BotUserProfileModel& bot, PlayerUserProfileStats stats,
                                                           float timeMultiplier);
};

}  // namespace quillon
