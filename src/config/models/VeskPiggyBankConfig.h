#pragma once
#include <cstdint>
#include <vector>

#include "engine/core/Fields.h"

namespace quillon {

/// How the piggy bank fills.
struct VeskPiggyBankConfig {
  std::int32_t UnlockLevel = 0;
  std::int32_t MinValue = 0;  ///< what it must hold to be sold
  std::int32_t MaxValue = 0;
  std::vector<std::int32_t> CoinRewardConsecutive;  ///< coins for each win, in turns
  std::int32_t StartCoinCount = 0;

  using Members = Fields<Field<&VeskPiggyBankConfig::UnlockLevel>, Field<&VeskPiggyBankConfig::MinValue>,
                         Field<&VeskPiggyBankConfig::MaxValue>, Field<&VeskPiggyBankConfig::CoinRewardConsecutive>,
                         Field<&VeskPiggyBankConfig::StartCoinCount>>;
};

}  // namespace quillon
