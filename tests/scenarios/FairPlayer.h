#pragma once
#include <array>
#include <cstdint>
#include <map>
#include <string>
#include <string_view>

#include "engine/core/Random.h"
#include "features/daily/Calendar.h"
#include "playtest/Player.h"
#include "scenarios/Ledger.h"

namespace quillon {

/// How much somebody plays, how well, and what he cares for.
struct Habits {
  std::array<int, 7> Minutes{10, 10, 10, 10, 10, 10, 10};  ///< a day, from Monday on
  int MostLevels = 1000;                                   ///< a day
  int MovesToASlip = 12;
  int MostBoosters = 2;   ///< a board
  bool Saves = true;      ///< keeps coins to play on, and does so only where much is at stake
  bool TakesPart = true;  ///< in events, and in whatever else home offers him
  bool Pays = false;      ///< for the welcome bundle, a gold pass and a piggy bank
};

/// Somebody who likes the game. He thinks before he taps, but can't see through tiles, and now and then he slips. In
/// need he takes a booster; he pays to play on when he has come far, and takes part in all that he is offered. For all
/// of it he keeps a ledger, and holds the game's records and counters against it after each thing that he does.
///
/// His first day is a Monday. Between his deeds he is at home, on the main page.
class FairPlayer {
 public:
  explicit FairPlayer(std::uint64_t seed, const Habits& habits = {});

  /// Whatever his habits ask of him today, from the gift of the day to the season's track.
  void PlayDay();

  /// Ends the game, and starts it at ten on the next morning, or some mornings later.
  void Sleep(bool hasNetworkThen, int nights = 1);
  /// The gift of the day, last week's result, and the race for fireworks if one is open.
  void BeginDay();
  /// As often as it takes. Then he spends his stars, and sees what else there is at home.
  void WinLevel();
  void WinDailyChallenge();
  /// Waits for the end of the race, and takes what the season has for him.
  void EndDay();
  /// His next level is cut short by a restart.
  void ExpectACall() { isCalledAway_ = true; }

  Player& Hands() { return player_; }
  const Ledger& Book() const { return ledger_; }
  std::int32_t Losses() const { return losses_; }
  /// At the level that took him longest. A board that he paid to play on counts, too.
  std::int32_t MostLossesOfALevel() const { return mostLosses_; }
  std::int32_t EpisodesEnded() const { return episode_ - 1; }
  /// Where he was when he first saw a button or a text whose path ends so; 0 if he never did.
  std::int32_t LevelOfFirstSight(std::string_view path) const;
  /// The most popups that came by themselves between a win and the next thing that he could do.
  int MostPopupsInARow() const { return mostPopups_; }
  /// The most bundles and deals that opened by themselves on one day.
  int MostOffersOfADay() const { return mostOffers_; }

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
  void BuyTileSets();

  // For money.
  void BuyBundle(std::int32_t id);
  void OpenPiggyBank();

  void Settle();
  void LookAround();
  void Audit(const std::string& deed);
  void Earn(const std::string& cause, const Goods& goods) { ledger_.Write(Ledger::Kind::Earned, cause, goods); }
  void Spend(const std::string& cause, const Goods& goods) { ledger_.Write(Ledger::Kind::Spent, cause, goods); }

  Habits habits_;
  Player player_;
  Random dice_;
  Ledger ledger_;
  std::map<std::string, std::int32_t> firstSeen_;
  int popups_ = 0, mostPopups_ = 0, offers_ = 0, mostOffers_ = 0;

  // What he remembers.
  int day_ = 0, tileSets_ = 0;
  std::map<CalendarMonth, std::int32_t> dailyWins_;
  std::int32_t level_ = 1, episode_ = 1, losses_ = 0, mostLosses_ = 0;
  std::int32_t winsInARow_ = 0, bestRowOfWeek_ = 0;
  std::int32_t seasonPoints_ = 0, freePhasesClaimed_ = 0, goldPhasesClaimed_ = 0;
  bool hasNetwork_ = true, hasName_ = false, hasGoldPass_ = false, isRacing_ = false, hasWatchedAdToday_ = false;
  bool isCalledAway_ = false, hasBundle_ = false, hasPiggyBank_ = false;
};

}  // namespace quillon
