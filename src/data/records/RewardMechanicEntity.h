#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "data/records/CheckpointEntity.h"
#include "engine/core/Fields.h"
#include "events/kinds/FeverType.h"

namespace quillon {

/// One gift waits on every day of the player's calendar. A clock that is set back brings no second one. Times are local
/// ones, in seconds since 1970.
struct DailyGiftEntity {
  std::int64_t CurrentStartTimeSecond = 0;
  std::int64_t ClaimTimeSecond = 0;
  std::int32_t TotalProgress = 0;      ///< nobody counts it
  std::int64_t SetBackTimeSecond = 0;  ///< when the clock was found to be before the last claim

  using Members =
      Fields<Field<&DailyGiftEntity::CurrentStartTimeSecond, "cst">, Field<&DailyGiftEntity::ClaimTimeSecond, "ct">,
             Field<&DailyGiftEntity::TotalProgress, "tp">, Field<&DailyGiftEntity::SetBackTimeSecond, "sb">>;

  /// The next gift begins now. Nothing in this game calls it.
  void ProgressReward();
  /// It begins with a new day too.
  void FollowClock();
  bool IsWaiting() const;
  void Claim();
};

/// The ladder that wins lead up and a loss leads down. The event sleeps.
struct LadderOfFameEntity {
  bool Active = false;
  std::int64_t CurrentStartDateMs = 0;
  std::int64_t CurrentEndDateMs = 0;
  std::int32_t CurrentLadderStep = 0;
  std::vector<std::int32_t> ClaimedCheckpoints;  ///< ascending
  bool WaitingWin = false;                       ///< a win is still to be shown
  std::int32_t WinStreak = 0;
  std::int32_t PreviousCurrentStep = 0;
  std::vector<LadderOfFameCheckpointEntity> UnclaimedCheckpoints;
  std::int32_t HeldStep = 0;  ///< held aside while a level is played, like the next
  std::int32_t HeldWinStreak = 0;
  std::vector<LadderOfFameEntity> LeftRounds;  ///< what was reached in them is in none but `UnclaimedCheckpoints`

  using Members =
      Fields<Field<&LadderOfFameEntity::Active, "a">, Field<&LadderOfFameEntity::CurrentStartDateMs, "csd">,
             Field<&LadderOfFameEntity::CurrentLadderStep, "cls">, Field<&LadderOfFameEntity::ClaimedCheckpoints, "cc">,
             Field<&LadderOfFameEntity::WaitingWin, "ww">, Field<&LadderOfFameEntity::WinStreak, "str">,
             Field<&LadderOfFameEntity::PreviousCurrentStep, "pcs">,
             Field<&LadderOfFameEntity::UnclaimedCheckpoints, "uc">, Field<&LadderOfFameEntity::HeldStep, "hs">,
             Field<&LadderOfFameEntity::HeldWinStreak, "hws">, Field<&LadderOfFameEntity::LeftRounds, "lr">,
             Field<&LadderOfFameEntity::CurrentEndDateMs, "ced">>;

  void SetActive();
  /// From the ground again, or on from where the player left that round. Rewards that were reached and not taken are
  /// kept. Nothing while the ladder sleeps.
  void StartNewClimb(std::int64_t currentStartDateMs);
  // These two count for the round that runs now, also when it began during the level.
  void SetWin();
  /// With the first tap of a level, which may be lost: back to the last checkpoint. A win brings back what that has
  /// cost, also on a board that was left, and after a restart.
  void SetPreLose();
  /// False if there is nothing to claim.
  bool ClaimCheckpoint(std::int32_t step);

 private:
  void TakeBackFall();
};

/// A fever: points collected in levels lead from checkpoint to checkpoint. Both fevers sleep.
struct FeverEntity {
  bool Active = false;
  bool WaitingWin = false;
  std::int64_t CurrentStartDateMs = 0;
  std::int64_t CurrentEndDateMs = 0;
  std::int32_t CurrentFeverStep = 0;             ///< from 1
  std::vector<std::int32_t> ClaimedCheckpoints;  ///< ascending
  std::int32_t CollectedPoints = 0;
  std::int32_t PassedPoints = 0;  ///< those of them that the steps below this one have taken
  std::vector<std::int32_t> SavedFeverCheckPoints;
  std::vector<FeverEntity> LeftRounds;

  using Members = Fields<Field<&FeverEntity::Active, "lfa">, Field<&FeverEntity::WaitingWin, "fww">,
                         Field<&FeverEntity::CurrentStartDateMs, "lfs">, Field<&FeverEntity::CurrentFeverStep, "lcs">,
                         Field<&FeverEntity::ClaimedCheckpoints, "lcc">, Field<&FeverEntity::CollectedPoints, "lcp">,
                         Field<&FeverEntity::SavedFeverCheckPoints, "sfc">, Field<&FeverEntity::LeftRounds, "flr">,
                         Field<&FeverEntity::CurrentEndDateMs, "lfe">, Field<&FeverEntity::PassedPoints, "lpp">>;

  static FeverEntity FirstRun() { return {.CurrentFeverStep = 1}; }

  void SetActive(FeverType type);
  void SetInactive(FeverType type);  ///< nothing in this game calls it
  /// From the first step, or on from where the player left that round.
  void StartNewClimb(std::int64_t currentStartDateMs, FeverType type);
  void ClaimCheckpoint(std::int32_t step);
};

/// The bank that fills with wins until it is bought.
struct PiggyBankEntity {
  bool MinPopupShown = false;
  double LastShownMaxPopupTime = 0;  ///< in milliseconds of the game's clock
  std::int32_t LastUsedIndex = 0;    ///< in the list of what wins are worth
  bool PurchasedBefore = false;
  std::int32_t CurrentPiggyPoint = 0;
  std::int32_t LastShownPiggyPoint = 0;

  using Members =
      Fields<Field<&PiggyBankEntity::MinPopupShown, "lmp">, Field<&PiggyBankEntity::LastShownMaxPopupTime, "lap">,
             Field<&PiggyBankEntity::LastUsedIndex, "lri">, Field<&PiggyBankEntity::PurchasedBefore, "pb">,
             Field<&PiggyBankEntity::CurrentPiggyPoint, "cpp">, Field<&PiggyBankEntity::LastShownPiggyPoint, "lpp">>;

  void Reset();  ///< for the debug panel
  /// Empties it; the result is what the player gets.
  std::int32_t PurchasePiggyBank();
  /// What a win is worth, or a certain amount. The result is what fitted in.
  std::int32_t AddPointToPiggy(std::int32_t amount = 0);
  bool IsMInValueAchieved() const;
  bool IsMaxValueAchieved() const;
  void PiggyAutoPopupOpen(bool isMin, double currentTime);

 private:
  std::int32_t ChangePiggyPoint(std::int32_t most, std::int32_t count);
};

/// How far the player is with what gives rewards again and again.
struct RewardMechanicEntity {
  DailyGiftEntity DailyGift;
  LadderOfFameEntity LadderOfFame;
  std::optional<FeverEntity> Fever;  ///< there once `CheckForNullEntities` ran, like the next
  std::optional<FeverEntity> FeverBalloon;
  std::vector<std::int32_t> ClaimedLevelGifts;  ///< levels
  PiggyBankEntity PiggyBank;
  bool StreakShown = false;

  using Members =
      Fields<Field<&RewardMechanicEntity::DailyGift, "dr">, Field<&RewardMechanicEntity::LadderOfFame, "lfe">,
             Field<&RewardMechanicEntity::Fever, "fe">, Field<&RewardMechanicEntity::FeverBalloon, "feb">,
             Field<&RewardMechanicEntity::ClaimedLevelGifts, "clg">, Field<&RewardMechanicEntity::PiggyBank, "pb">,
             Field<&RewardMechanicEntity::StreakShown, "ss">>;

  /// A new player's; not saved before its first change.
  static std::shared_ptr<RewardMechanicEntity> FirstRun();
  /// Adds what records of older versions lack.
  void CheckForNullEntities();
};

}  // namespace quillon
