#pragma once
#include <cstdint>

namespace quillon {

/// What the season's generic popup shows. In this game that is only the offer of the gold pass.
enum class SeasonPassGenericContent : std::int32_t {
  CLAIM_REWARDS,
  FINISH,
  BONUS_BANK_FINISH,
  GOLD_PASS_PURCHASE,
  START,
  SHOW_ELIGIBLE
};

}  // namespace quillon
