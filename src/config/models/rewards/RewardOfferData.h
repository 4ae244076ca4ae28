#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "data/records/Limits.h"
#include "engine/core/types/KindField.h"
#include "events/kinds/BoosterTypes.h"
#include "events/kinds/CurrencyType.h"

namespace quillon {

/// One line of an offer: so many of something.
template <class Kind>
struct RewardLine {
  Kind Type{};
  std::int32_t Quantity = 0;
  std::int32_t Sorting = 0;  ///< its place among the offer's pictures
  bool Chest = false;        ///< shown inside the offer's chest

  using Members = Fields<KindField<&RewardLine::Type>, CountField<&RewardLine::Quantity>, Field<&RewardLine::Sorting>,
                         Field<&RewardLine::Chest>>;
};
using RewardCurrency = RewardLine<CurrencyType>;
using RewardGameplayBooster = RewardLine<GameplayBoosterType>;
using RewardPreBooster = RewardLine<PreBoosterType>;

/// One that works for a time.
struct RewardTimedBooster {
  TimedBoosterType Type{};
  std::int32_t Duration = 0;  ///< in minutes
  std::int32_t Sorting = 0;
  bool Chest = false;

  using Members = Fields<KindField<&RewardTimedBooster::Type>, CountField<&RewardTimedBooster::Duration>,
                         Field<&RewardTimedBooster::Sorting>, Field<&RewardTimedBooster::Chest>>;
};

/// What an offer or a step of the season pass gives.
struct RewardOfferData {
  static constexpr const char* Free = "FREE";

  std::int32_t ID = 0;
  std::vector<RewardCurrency> Currencies;
  std::vector<RewardGameplayBooster> GameplayBoosters;
  std::vector<RewardPreBooster> PreBoosters;
  std::vector<RewardTimedBooster> TimedBoosters;
  std::string ProductId;              ///< "FREE", or the number of the package that sells it
  std::int32_t ChestSpriteIndex = 0;  ///< below 0: no chest

  using Members = Fields<Field<&RewardOfferData::ID>, Field<&RewardOfferData::Currencies>,
                         Field<&RewardOfferData::GameplayBoosters>, Field<&RewardOfferData::PreBoosters>,
                         Field<&RewardOfferData::TimedBoosters>, Field<&RewardOfferData::ProductId>,
                         Field<&RewardOfferData::ChestSpriteIndex>>;
};

}  // namespace quillon
