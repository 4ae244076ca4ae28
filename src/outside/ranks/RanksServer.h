#pragma once
#include <cstdint>
#include <memory>

namespace quillon {

class LocalService;
struct RunSurroundings;

/// The part of the maker's backend that keeps accounts, scores and weekly groups, in both of its generations. It checks
/// tokens and proofs as the real one would, and fills its lists with simulated players. What it knows outlives the run,
/// in a file of its own beside the player's data.
class RanksServer {
 public:
  static constexpr const char* FileName = "outside/accounts.json";
  static constexpr std::int64_t Week = 7 * 86'400'000;

  /// Weeks begin on Monday at midnight, UTC. Their length is in milliseconds.
  RanksServer(LocalService& service, const RunSurroundings& surroundings, std::int64_t weekLength = Week);
  ~RanksServer();

 private:
  class Routes;
  std::unique_ptr<Routes> routes_;
};

}  // namespace quillon
