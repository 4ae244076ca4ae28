#pragma once
#include <memory>
#include <string>

#include "engine/core/Time.h"

namespace quillon {

class LocalService;

/// The maker's backend and his asset host, as far as the start of the game needs them: the time and the player's
/// country, the file of tests, and a sign of life. Accounts and scores are the `RanksServer`'s.
class BackendServer {
 public:
  BackendServer(LocalService& service, std::shared_ptr<const DeviceClock> clock);

  std::string CountryCode = "DE";
  /// What the file of tests says.
  std::string Tests = R"({"ios":{"Tests":[]},"android":{"Tests":[]}})";
};

}  // namespace quillon
