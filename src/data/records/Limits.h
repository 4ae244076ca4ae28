#pragma once
#include <cstdint>

#include "engine/core/types/Bounded.h"

// What the numbers of the remote configuration can be. They come from outside, so each stands in its record's `Members`
// as one of these, and nobody who reads it needs to doubt it: none is below 0, and neither sums of many nor a time in
// milliseconds turn over. 0 is still possible, so whoever divides has to look.

namespace quillon {

/// Coins, likes, boosters, points; a price; a level; how often.
template <auto Member, FixedText Key = "">
using CountField = Bounded<Member, 0, 1'000'000, Key>;
/// What an amount is multiplied by.
template <auto Member, FixedText Key = "">
using FactorField = Bounded<Member, 0, 1'000, Key>;
/// How long something lasts: ten years at most.
template <auto Member, FixedText Key = "">
using SecondsField = Bounded<Member, 0, 3650LL * 24 * 60 * 60, Key>;
/// When something begins, in seconds since 1970: by the year 9999.
template <auto Member, FixedText Key = "">
using MomentField = Bounded<Member, 0, 253'370'764'800, Key>;

}  // namespace quillon
