#pragma once
#include <string>
#include <string_view>

#include "engine/core/ClassState.h"

namespace quillon {

/// Reads the link that opened the game, and finds the environment that it names: "quillon://play?env=dev".
class DeeplinkController {
 public:
  static constexpr std::string_view DevEnv = "dev";
  static constexpr std::string_view ProdEnv = "prod";
  /// The link that started the game counts once.
  static inline ClassState<bool> IsInitialized;

  void Initialize();
  void OnDeepLinkActivated(const std::string& url);

  std::string DeeplinkURL;      ///< the last link, or "[none]"; nobody reads it
  std::string EnvironmentName;  ///< one of the two above, or empty
};

}  // namespace quillon
