#pragma once
#include <memory>
#include <string>
#include <string_view>

#include "engine/core/ClassState.h"

namespace quillon {

/// Reads the links that open the game, and finds the environment that they name: "quillon://play?env=dev".
class DeeplinkController : public std::enable_shared_from_this<DeeplinkController> {
 public:
  static constexpr std::string_view DevEnv = "dev";
  static constexpr std::string_view ProdEnv = "prod";
  /// The link that started the game counts once.
  static inline ClassState<bool> IsInitialized;

  /// Takes that link, and listens for those that are opened later.
  void Initialize();
  void OnDeepLinkActivated(const std::string& url);

  std::string DeeplinkURL;      ///< the last link, or "[none]"
  std::string EnvironmentName;  ///< one of the two above, or empty
};

}  // namespace quillon
