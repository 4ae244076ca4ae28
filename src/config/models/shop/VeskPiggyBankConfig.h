#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "data/records/Limits.h"

namespace quillon {

/// How the piggy bank fills.
struct VeskPiggyBankConfig {
  bool IsDefault = false;
  bool IsDisabled = false;
  std::int32_t UnlockLevel = 0;
  std::int32_t MinValue = 0;  ///< what it must hold to be sold
  std::int32_t MaxValue = 0;
  std::vector<std::int32_t> CoinRewardConsecutive;  ///< coins for each win, in turns
  std::string BadgeText;
  std::int32_t StartCoinCount = 0;  ///< lies in the very first one

  using Members =
      Fields<Field<&VeskPiggyBankConfig::IsDefault>, Field<&VeskPiggyBankConfig::IsDisabled>,
             CountField<&VeskPiggyBankConfig::UnlockLevel>, CountField<&VeskPiggyBankConfig::MinValue>,
             CountField<&VeskPiggyBankConfig::MaxValue>, CountField<&VeskPiggyBankConfig::CoinRewardConsecutive>,
             Field<&VeskPiggyBankConfig::BadgeText>, CountField<&VeskPiggyBankConfig::StartCoinCount>>;
  std::string_view DefaultResource() const { return "default_piggy_bank_config"; }

  static std::shared_ptr<VeskPiggyBankConfig> GetConfig();
};

}  // namespace quillon
