/*
 * Describes a day's gifts as four lists, for currencies, gameplay boosters, pre-boosters and timed
 * boosters. The first three share one template and differ only in the type of `Type`, while timed
 * boosters have a struct of their own, with a duration where the others have a quantity.
 */
#pragma once
#include <cstdint>
#include <vector>

#include "data/records/Limits.h"
#include "events/kinds/BoosterTypes.h"
#include "events/kinds/CurrencyType.h"

namespace quillon {

// What the days of the `VeskCalendarConfig` give. Nobody reads it.

/// So many of something.
template <class Kind>
struct DailyRewardLine {
  // Value-initialised, so a line never holds a random kind before it is filled.
  Kind Type{};
  std::int32_t Quantity = 0;
  std::int32_t Sorting = 0;

  using Members =
      Fields<Field<&DailyRewardLine::Type>, CountField<&DailyRewardLine::Quantity>, Field<&DailyRewardLine::Sorting>>;
};
using DailyRewardCurrency = DailyRewardLine<CurrencyType>;
using DailyRewardGameplayBooster = DailyRewardLine<GameplayBoosterType>;
using DailyRewardPreBooster = DailyRewardLine<PreBoosterType>;

/// A booster that works for a time.
struct DailyRewardTimedBooster {
  TimedBoosterType Type{};
  std::int32_t Duration = 0;
  std::int32_t Sorting = 0;

  using Members = Fields<Field<&DailyRewardTimedBooster::Type>, CountField<&DailyRewardTimedBooster::Duration>,
                         Field<&DailyRewardTimedBooster::Sorting>>;
};

/// One day.
struct DailyRewardData {
  std::int32_t ID = 0;
  bool Rewarded = false;
  // The four lists are independent: a day may fill several at once, and an empty one gives nothing
  // of its kind.
  std::vector<DailyRewardCurrency> Currencies;
  std::vector<DailyRewardGameplayBooster> GameplayBoosters;
  std::vector<DailyRewardPreBooster> PreBoosters;
  std::vector<DailyRewardTimedBooster> TimedBoosters;

  using Members = Fields<Field<&DailyRewardData::ID>, Field<&DailyRewardData::Rewarded>,
                         Field<&DailyRewardData::Currencies>, Field<&DailyRewardData::GameplayBoosters>,
                         Field<&DailyRewardData::PreBoosters>, Field<&DailyRewardData::TimedBoosters>>;
};

}  // namespace quillon
