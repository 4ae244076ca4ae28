#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "config/vesk/features/FeatureMap.h"
#include "engine/core/ClassState.h"
#include "engine/core/Task.h"

namespace quillon {

/// The features that the service has sent so far, kept for the next start of the game. Only those that the game knows
/// are ever read or written.
class VeskFeature {
 public:
  using KnownKeys = std::shared_ptr<const std::vector<std::string>>;

  /// Throws a runtime_error for what is no JSON object.
  static FeatureMap GetFeatureResult(std::string_view json, const std::vector<std::string>& knownKeys);

  static Task<FeatureMap> GetCachedFeatures(KnownKeys knownKeys);

  struct Saved {
    bool IsSaved = false;
    FeatureMap Features;  ///< all that is kept now
    FeatureMap Fetched;   ///< what came with this answer
  };
  /// Lays an answer over what is kept. Answers that come together are saved one after the other.
  static Task<Saved> SaveFeatures(std::string response, KnownKeys knownKeys);

 private:
  static FeatureMap GetSeparatedFeatures(const std::vector<std::string>& knownKeys);

  static inline ClassState<bool> isSaving;
};

}  // namespace quillon
