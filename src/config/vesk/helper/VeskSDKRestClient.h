#pragma once
#include <string>

#include "engine/core/Task.h"
#include "engine/system/web/Web.h"

namespace quillon {

/// The library's requests. They carry no headers but their own.
class VeskSDKRestClient {
 public:
  static Task<WebAnswer> Ask(WebRequest request);
  /// Asks for features. Gives up when the device's clock says that the time is over, too; what arrives later is
  /// dropped.
  static Task<WebAnswer> FetchFeatures(std::string url, int timeoutSeconds);
};

}  // namespace quillon
