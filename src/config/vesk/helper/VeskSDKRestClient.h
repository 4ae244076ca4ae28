#pragma once
#include <cstdint>
#include <string>

#include "engine/core/Task.h"
#include "engine/system/web/Web.h"

namespace quillon {

/// What came of a plain request. Nothing in this game makes one.
struct VeskResponse {
  static constexpr std::int64_t NoConnection = 550;

  bool IsSuccess = false;
  std::int64_t StatusCode = 0;
  std::string Response;  ///< empty without success
  std::string Error;
};

/// The library's requests. They carry no headers but their own.
class VeskSDKRestClient {
 public:
  static Task<WebAnswer> Ask(WebRequest request);
  /// Asks for features. Gives up when the device's clock says that the time is over, too; what arrives later is
  /// dropped.
  static Task<WebAnswer> FetchFeatures(std::string url, int timeoutSeconds);
  /// Asks any address, with the library's time-out. The library has started, or does so in this frame. Nothing in this
  /// game calls it.
  static Task<VeskResponse> GetRequest(std::string uri);
};

}  // namespace quillon
