/*
 * Sends the library's web requests and turns their outcomes into values. FetchFeatures watches the
 * device's clock beside the request's own time-out, and reports failed answers to the log and to
 * VeskExceptionHandler. GetRequest depends on the Vesk instance for its time-out, and throws if
 * there is none after one frame.
 */
#include "config/vesk/helper/VeskSDKRestClient.h"

#include <stdexcept>

#include "config/vesk/Vesk.h"
#include "config/vesk/helper/VeskExceptionHandler.h"
#include "config/vesk/helper/VeskLogger.h"
#include "config/vesk/helper/VeskUtils.h"
#include "engine/Run.h"

namespace quillon {

Task<WebAnswer> VeskSDKRestClient::Ask(WebRequest request) {
  return WebClient(Run::Current().Web()).Ask(std::move(request));
}

Task<VeskResponse> VeskSDKRestClient::GetRequest(std::string uri) {
  if (!Vesk::GetInstance()) co_await NextFrame();
  if (!Vesk::GetInstance()) throw std::logic_error("Vesk not initialized");
  // Being offline is answered with a status of its own, and no request is sent.
  if (!Run::Current().Platform().IsNetworkReachable) {
    co_return VeskResponse{false, VeskResponse::NoConnection, {}, "VeskResponse Error: No internet connection"};
  }
  WebRequest request{.Url = std::move(uri), .TimeoutSeconds = double(Vesk::GetInstance()->Timeout)};
  WebAnswer answer = co_await Ask(std::move(request));
  if (!answer.IsSuccess()) answer.Body.clear();
  co_return VeskResponse{answer.IsSuccess(), answer.Status, std::move(answer.Body), std::move(answer.Error)};
}

/// For the log: the client's key comes next in the address, and then a long list of names.
static std::string_view UpToTheKey(std::string_view url) {
  constexpr std::string_view route = "/api/features/";
  const std::size_t at = url.find(route);
  // From "/api/features/abc" this leaves "/api/features/"; an address without the route is
  // returned whole.
  return at == url.npos ? url : url.substr(0, at + route.size());
}

static void ReportFailure(const std::string& url, const WebAnswer& answer) {
  // Status 0 means that no HTTP answer came, so the transport's error is taken instead of the
  // body. The cut at 1000 characters keeps a long error page from filling the log.
  const std::string text = (answer.Status ? answer.Body : answer.Error).substr(0, 1000);
  VeskLogger::LogWarningAll("FetchFeatures Fail RequestException ", UpToTheKey(url), " : ", answer.Status, " ", text,
                            " ");
  VeskExceptionHandler::LogFirebaseEvent(
      VeskSDKErrorName::FetchFeaturesInner,
      JoinText("FetchFeatures Fail RequestException Code: ", answer.Status, " ", text));
}

Task<WebAnswer> VeskSDKRestClient::FetchFeatures(std::string url, int timeoutSeconds) {
  const std::int64_t start = VeskUtils::CurrentMillisecond();
  auto passed = [start] { return VeskUtils::CurrentMillisecond() - start; };
  Completion<WebAnswer> answered;
  // The callback holds its own handle to the completion, so it doesn't depend on this coroutine's
  // variables.
  const Web::RequestId request =
      Run::Current().Web().Send({.Url = url, .TimeoutSeconds = double(timeoutSeconds)},
                                [answered](WebAnswer answer) { answered.Set(std::move(answer)); });
  // The clock counts milliseconds, so a time-out of 10 seconds ends at 10000.
  co_await Until([=] { return answered.IsSet() || passed() >= timeoutSeconds * 1000; });

  // The answer is looked for first, so one that has arrived by the time the wait ends still
  // counts, however late it is.
  if (!answered.IsSet()) {
    Run::Current().Web().Dispose(request);
    VeskLogger::Log("FetchFeatures timeout ", passed());
    // The caller gets an ordinary failed answer with status 0; ReportFailure is not called on this
    // path.
    co_return WebAnswer{WebResult::TimedOut, 0, {}, "timeout"};
  }
  WebAnswer answer = co_await answered;
  if (answer.IsSuccess()) {
    VeskLogger::Log("FetchFeatures Success URL: ", UpToTheKey(url));
  } else {
    ReportFailure(url, answer);
  }
  co_return answer;
}

}  // namespace quillon
