#pragma once
#include <memory>

namespace quillon {

struct AnalyticsEntity;

/// The game's way to its remote configuration. It has not begun yet.
class VeskClient {
 public:
  /// Whether this device is on the list of testers.
  static bool IsTester() { return false; }
  static std::shared_ptr<AnalyticsEntity> GetAnalyticsEntity() { return nullptr; }
};

}  // namespace quillon
