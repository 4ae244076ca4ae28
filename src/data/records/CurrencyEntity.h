#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "data/records/RewardAmount.h"
#include "engine/core/Fields.h"
#include "events/kinds/CurrencyType.h"

namespace quillon {

/// A wallet, and the one way to earn and spend what is in it. Spending more than there is empties it.
struct CurrencyEntity {
  std::int32_t Index = 0;  ///< the main wallet is 0; there is no other yet
  std::int32_t Lives = 0;  ///< nobody spends one: only `LifePopup` fills them up, and nothing opens it
  std::int32_t Coins = 0;
  std::int32_t Stars = 0;
  std::int32_t Likes = 0;
  std::int32_t CosmeticCurrency = 0;
  double LifeCountdownStart = 0;  ///< when the next life began to grow; always 0, as none is spent

  using Members = Fields<Field<&CurrencyEntity::Index, "id">, Field<&CurrencyEntity::Lives, "li">,
                         Field<&CurrencyEntity::Coins, "co">, Field<&CurrencyEntity::Stars, "st">,
                         Field<&CurrencyEntity::Likes, "lk">, Field<&CurrencyEntity::CosmeticCurrency, "cc">,
                         Field<&CurrencyEntity::LifeCountdownStart, "lc">>;

  /// What a new player has. It isn't saved before its first change.
  static std::shared_ptr<CurrencyEntity> FirstRun(std::int32_t index);

  /// 0 for what isn't earned and spent here.
  std::int32_t GetCurrencyValue(CurrencyType type) const;

  /// How a change is told, and to whom.
  struct Change {
    std::string Trigger;  ///< what it is for, to analytics
    bool IsPurchase = false;
    bool DuringLevel = false;
    std::int32_t TaskIndex = 0;  ///< what stars are spent on; 0 is nothing that is reported
    std::int32_t Option = -1;
    bool Save = true;
    bool UpdateDisplay = true;  ///< the counters follow at once; else they leave out these coins until they land
    bool UpdateLeaderboard = true;
    bool IsDelayed = false;  ///< likes show when their animation has ended
  };
  void ChangeCoin(std::int32_t amount, const Change& change);
  void ChangeStar(std::int32_t amount, const Change& change);
  void ChangeLikes(std::int32_t amount, const Change& change);
  /// Only tells it: the leaderboard keeps the week's total.
  static void ChangeWeeklyLikes(std::int32_t amount, bool updateLeaderboard);
  void ChangeCosmeticCurrency(std::int32_t amount, const Change& change);
  /// Any of these. Lives aren't earned so.
  void ChangeCurrency(CurrencyType type, std::int32_t amount, const Change& change);
  /// All of a reward, saved once.
  void AddFeatureRewardCurrencies(const std::vector<RewardAmount<CurrencyType>>& currencies, const Change& change);

 private:
  void SaveIfAsked(const Change& change) const;
};

}  // namespace quillon
