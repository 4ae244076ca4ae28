#pragma once
#include <cstdint>
#include <string>
#include <utility>

#include "config/models/VeskBalanceConfig.h"
#include "config/models/events/FeverData.h"
#include "engine/scene/Assets.h"
#include "events/kinds/FeverType.h"
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

struct RewardOfferData;

/// What a level hands over to home: how it ended, the wins in a row that were at stake, and what is granted but still
/// on its way to the counters. It is forgotten with the end of the run. What is for a fever or for the ladder of fame
/// sleeps with them.
class RewardMechanicController : public MorvelSubscriber {
 public:
  Asset<quillon::LadderOfFameData> LadderOfFameData;
  Asset<quillon::FeverData> FeverData;
  Asset<quillon::FeverData> FeverBalloonData;
  using Members =
      Fields<Field<&RewardMechanicController::LadderOfFameData>, Field<&RewardMechanicController::FeverData>,
             Field<&RewardMechanicController::FeverBalloonData>>;

  // How the last level ended. A win takes back a loss, and the other way round.
  bool LevelWon() const { return levelWon_; }
  bool LevelLost() const { return levelLost_; }
  void SetLevelWon(bool won);
  void SetLevelLost(bool lost);

  // Wins in a row.
  std::int32_t SavedStreakAmount = 0;  ///< held aside while a level is played
  std::int32_t SavedLastShownStreakStep = 0;
  /// As home shows them.
  std::int32_t StreakPoints() const;
  /// Those that end with the game: since the first tap of a level that is left half-way, only memory has them.
  std::int32_t StreakAtStake() const;

  // What is granted, but still on its way to the counter.
  std::int32_t CoinDisplayMargin = 0;
  std::int32_t LikeDisplayMargin = 0;
  /// The wallet does it with coins that it books unseen.
  void HoldCoinsBack(std::int32_t coins);
  /// For a reward that an earlier run may have booked: the counters leave out so many coins at least.
  void HoldAtLeast(std::int32_t coins);
  /// They are there.
  void LetCoinsShow(std::int32_t coins);
  bool IsAnythingHeldBack() const { return CoinDisplayMargin > 0 || LikeDisplayMargin > 0; }
  /// Nobody will bring it any more.
  void LetAllShow();
  std::int32_t LevelCoinDisplayMargin = 0;
  // Nobody reads these two.
  std::int64_t UnlimitedLifeDisplayMargin = 0;
  std::int64_t FeverX2DisplayMargin = 0;

  /// The next chest for levels: where it waits, and what it is.
  std::pair<std::int32_t, LevelChestModel> CurrentChestGoal;
  /// Where the one before it waited. Home looks ahead to the next as soon as the player has come back with that one.
  std::int32_t LastChestLevel = 0;
  std::int32_t SavedGameplayScore = 0;  ///< what the last level has brought for a fever, until home has shown it
  bool IsLadderGemDue = false;          ///< that of the last win, until it has landed at home
  FeverType ActiveFever = FeverType::Bubble;
  bool FeverX2NotActive = false;
  bool FeverFeatureActivatable = true;
  bool SeasonPassPurchased = false;  ///< nobody reads it

  /// Grants all of an offer. A popup that shows it itself has it claimed: it is saved, and the counters follow at once.
  /// Otherwise it waits for its way home.
  enum class Claim { Now, Later };
  static void AddSeasonRewardsToEntity(const RewardOfferData& offerData, Claim claim, const std::string& trigger);

 private:
  bool levelWon_ = false;
  bool levelLost_ = false;
};

}  // namespace quillon
