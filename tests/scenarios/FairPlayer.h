#pragma once
#include <cstdint>
#include <map>
#include <string>
#include <string_view>

#include "engine/core/Random.h"
#include "playtest/Player.h"
#include "scenarios/Ledger.h"

namespace quillon {

/// Somebody who likes the game. He thinks before he taps, but can't see through tiles, and now and then he slips. In
/// need he takes a booster; he pays to play on when he has come far, and takes part in all that he is offered. For all
/// of it he keeps a ledger, and holds the game's records and counters against it after each thing that he does.
///
/// His first day is a Monday. Between his deeds he is at home, on the main page.
class FairPlayer {
 public:
  explicit FairPlayer(std::uint64_t seed);

  /// Ends the game, and starts it at ten on the next morning.
  void Sleep(bool hasNetworkTomorrow);
  /// The gift of the day, last week's result, and the race for fireworks if one is open.
  void BeginDay();
  /// As often as it takes. Then he spends his stars, and sees what else there is at home.
  void WinLevel();
  void WinDailyChallenge();
  /// Waits for the end of the race, and takes what the season has for him.
  void EndDay();
  /// His next level is cut short by a restart.
  void ExpectACall() { isCalledAway_ = true; }

  // For money. The last two he buys as soon as they can be had.
  void BuyBundle(std::int32_t id);
  void WishForGoldPass() { wantsGoldPass_ = true; }
  void WishForPiggyBank() { wantsPiggyBank_ = true; }

  Player& Hands() { return player_; }
  const Ledger& Book() const { return ledger_; }
  std::int32_t Losses() const { return losses_; }
  std::int32_t EpisodesEnded() const { return episode_ - 1; }
  /// Where he was when he first saw a button or a text whose path ends so; 0 if he never did.
  std::int32_t LevelOfFirstSight(std::string_view path) const;
  /// The most popups that came by themselves between a win and the next thing that he could do.
  int MostPopupsInARow() const { return mostPopups_; }

 private:
  // On the board.
  void PlayUntilWon(bool isDaily);
  bool PlayBoard();
  bool HelpHimself();
  bool UseBooster(GameplayBoosterType type);
  bool PlayOn(std::int32_t timesBefore);
  void WriteWin(const Goods& pay);

  // At home.
  bool Answer(const std::string& popup);
  void OpenChest();
  void PickGift();
  void ReadRanks();
  void TakeFireworkResult(const std::string& popup);
  void ClaimSeason();
  void MakeOver();
  void DoTask();
  void WatchAd();
  void OpenPiggyBank();
  void BuyTileSet();

  void Settle();
  void LookAround();
  void Audit(const std::string& deed);
  void Earn(const std::string& cause, const Goods& goods) { ledger_.Write(Ledger::Kind::Earned, cause, goods); }
  void Spend(const std::string& cause, const Goods& goods) { ledger_.Write(Ledger::Kind::Spent, cause, goods); }

  Player player_;
  Random dice_;
  Ledger ledger_;
  std::map<std::string, std::int32_t> firstSeen_;
  int popups_ = 0, mostPopups_ = 0;

  // What he remembers.
  int day_ = 0;
  std::int32_t level_ = 1, episode_ = 1, losses_ = 0, dailyWins_ = 0;
  std::int32_t winsInARow_ = 0, bestRowOfWeek_ = 0;
  std::int32_t seasonPoints_ = 0, freePhasesClaimed_ = 0, goldPhasesClaimed_ = 0;
  bool hasNetwork_ = true, hasName_ = false, hasGoldPass_ = false, isRacing_ = false, hasWatchedAdToday_ = false;
  bool isCalledAway_ = false, wantsGoldPass_ = false, wantsPiggyBank_ = false;
};

}  // namespace quillon
