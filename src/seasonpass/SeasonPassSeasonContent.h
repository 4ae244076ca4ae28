#pragma once
#include "engine/core/Fields.h"

namespace quillon {

/// The art of one season, which comes in a pack of its own.
/// Unfinished: its pictures and colours.
struct SeasonPassSeasonContent {
  using Members = Fields<>;
};

}  // namespace quillon
