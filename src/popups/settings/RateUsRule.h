#pragma once
#include <cstdint>
#include <functional>
#include <vector>

#include "data/records/services/ReviewEntity.h"

namespace quillon {

/// How the player is asked to rate the game.
enum class RateUs : std::uint8_t { Never, InGame, InStore };

/// Whether it is time to ask. The first three levels count: from the first on the game asks itself, once; from the
/// second on, and again from the third on, the store does; then again each time that many more levels are played.
RateUs DecideRateUs(std::int32_t level, const std::vector<std::int32_t>& rateUsLevels, const ReviewEntity& review);

/// What the player was asked already; none before his records are there.
ReviewEntity* PlayerReviews();

/// What the queue of popups does when it is the question's turn.
std::function<void()> RateUsAction(RateUs kind);

}  // namespace quillon
