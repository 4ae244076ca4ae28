#pragma once
#include <functional>
#include <string>

#include "engine/core/Task.h"

namespace quillon {

/// Whether the world outside answers. A network alone doesn't say so.
class Connection {
 public:
  /// Asks the maker's asset host, and if that is silent, somebody else; each gets five seconds. The action is told the
  /// same answer.
  static Task<bool> CheckInternetConnection(std::function<void(bool)> action = nullptr);

 private:
  static Task<bool> CheckInternetInternally(std::string url, double timeOut);
};

}  // namespace quillon
