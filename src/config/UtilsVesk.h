#pragma once

namespace quillon {

/// Short questions to the remote configuration.
class UtilsVesk {
 public:
  static bool IsBalloonActive() { return true; }
  static bool IsLadderActive() { return false; }
  /// Whether the leaderboards live on the newer servers.
  static bool UseNewLeaderboardBackend() { return false; }
};

}  // namespace quillon
