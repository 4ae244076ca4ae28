#pragma once
#include "outside/StandIn.h"
#include "outside/StoreReview.h"

namespace quillon {

class Run;

/// Stands in for the store's question for a review: a window says what would happen, and closing it counts as asked.
class LocalReview final : public StoreReview, public StandIn {
 public:
  explicit LocalReview(Run& run);

  void Request(Done done) override;
  void Launch(Done done) override;

 private:
  bool isRequested_ = false;
};

}  // namespace quillon
