#pragma once

namespace quillon {

/// Rewards on their way to the counters.
struct AnimationEvents {
  struct AnimateNextTier {};
  struct MoveDispersedCurrency {};
  struct MoveEpisodeRewards {};
};

}  // namespace quillon
