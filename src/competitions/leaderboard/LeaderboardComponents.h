#pragma once

namespace quillon {

/// Enters the components of the leaderboards, so that layouts can name them.
void RegisterLeaderboardComponents();

}  // namespace quillon
