#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "competitions/firework/CompetitionUserModel.h"
#include "competitions/opponents/UserProfileHandler.h"
#include "engine/core/ClassState.h"
#include "framework/popups/BasePopup.h"

namespace quillon {

class FeatureHandler;
class FeatureRuntimeData;
enum class FeaturePopupTypeEnum : std::int32_t;
struct PopupOpening;

/// The competition for fireworks. While its round is open the player can join, once; then he has an hour to collect
/// more fireworks in his levels than a few simulated opponents. Only the first wins, and a tie is lost.
///
/// The player is known by the name of his account, so he has to choose one first. Until the icon at home has called
/// `Initialize`, every answer is no and nothing is done.
class FireworkRainController {
 public:
  static constexpr std::int64_t CompetitionDurationMs = 3'600'000;
  static constexpr std::int32_t PrizeStep = 1;

  /// As it was found last.
  static inline ClassState<std::int32_t> Rank;
  /// The opponents and the player, best first.
  static inline ClassState<std::vector<BotUserProfile>> OrderedCompetitionList;

  /// With none it looks the handler up.
  static void Initialize(FeatureHandler* handler);

  // Where it stands.
  /// The player can join.
  static bool IsActive();
  static bool IsStarted();
  static bool IsFeatureFinishedAndNotClaimedReward();
  static bool IsFeatureFinishedAndNotJoined();
  static bool CanShowFireworkRain();
  static bool CanShowSubOffer();
  /// In seconds; below 0 once the hour is over.
  static std::int64_t GetCompetitionTimeLeft();
  /// The hour of a player who has joined has passed, whether or not anybody has noticed.
  static bool IsTimeUp();

  // Taking part.
  /// True if it has asked for a name instead; the caller tries again when there is one.
  static bool JoinCompetition();
  /// What a level has earned; nothing after the hour.
  static void AddPoints(std::int32_t points);
  static void UpdateBotList(std::int32_t playerGain = 0,
                            UserProfileHandler::Initialise initialise = UserProfileHandler::Initialise::No);
  enum class Winner : bool { No, Yes };
  static void FinishProcessedAndSaveFeatureEntity(Winner winner);

  // The standings.
  /// Ranks anew. From 1; 0 if the player isn't in the list.
  static std::int32_t FindRank();
  static std::int32_t GetRank() { return FindRank(); }
  /// As they were ranked last.
  static bool IsWinner();
  static void AddSelfAndOrder();
  static void RemoveSelfFromList(std::vector<BotUserProfile>& list);
  static std::vector<CompetitionUserModel> GetCompetitionUserModel();

  // Popups. Without content none opens.
  static void OpenMainPopup(ClickTrigger clickTrigger);
  /// For a player who has joined without the popup that says what to do: once the rules, and then the standings.
  static void WelcomeCompetitor(ClickTrigger clickTrigger);
  static void OpenFinishPopup(ClickTrigger clickTrigger);
  /// Whatever the state is.
  static void OpenPopup(FeaturePopupTypeEnum type, const PopupOpening& opening);

  /// From the competition's own table.
  static std::string GetText(std::string_view key);

 private:
  static FeatureRuntimeData* FeatureData();

  static inline ClassState<std::weak_ptr<FeatureHandler>> featureHandler_;
};

}  // namespace quillon
