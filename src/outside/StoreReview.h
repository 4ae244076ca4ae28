#pragma once
#include <functional>
#include <string>

namespace quillon {

/// The store's own dialog that asks the player for a review. Every answer comes in a later frame, on the main thread;
/// an empty error means success.
class StoreReview {
 public:
  using Done = std::function<void(const std::string& error)>;

  virtual ~StoreReview() = default;

  /// Must have succeeded before each launch.
  virtual void Request(Done done) = 0;
  virtual void Launch(Done done) = 0;
};

}  // namespace quillon
