#include "config/vesk/helper/VeskSDKRestClient.h"

#include "config/vesk/helper/VeskExceptionHandler.h"
#include "config/vesk/helper/VeskLogger.h"
#include "config/vesk/helper/VeskUtils.h"
#include "engine/Run.h"

namespace quillon {

Task<WebAnswer> VeskSDKRestClient::Ask(WebRequest request) {
  return WebClient(Run::Current().Web()).Ask(std::move(request));
}

static void ReportFailure(const std::string& url, const WebAnswer& answer) {
  const std::string text = (answer.Status ? answer.Body : answer.Error).substr(0, 1000);
  VeskLogger::LogWarningAll("FetchFeatures Fail RequestException ", url, " : ", answer.Status, " ", text, " ");
  VeskExceptionHandler::LogFirebaseEvent(
      VeskSDKErrorName::FetchFeaturesInner,
      JoinText("FetchFeatures Fail RequestException Code: ", answer.Status, " ", text));
}

Task<WebAnswer> VeskSDKRestClient::FetchFeatures(std::string url, int timeoutSeconds) {
  const std::int64_t start = VeskUtils::CurrentMillisecond();
  auto passed = [start] { return VeskUtils::CurrentMillisecond() - start; };
  Completion<WebAnswer> answered;
  const Web::RequestId request =
      Run::Current().Web().Send({.Url = url, .TimeoutSeconds = double(timeoutSeconds)},
                                [answered](WebAnswer answer) { answered.Set(std::move(answer)); });
  co_await Until([=] { return answered.IsSet() || passed() >= timeoutSeconds * 1000; });

  if (!answered.IsSet()) {
    Run::Current().Web().Dispose(request);
    VeskLogger::Log("FetchFeatures timeout ", passed());
    co_return WebAnswer{WebResult::TimedOut, 0, {}, "timeout"};
  }
  WebAnswer answer = co_await answered;
  if (answer.IsSuccess()) {
    VeskLogger::Log("FetchFeatures Success URL: ", url);
  } else {
    ReportFailure(url, answer);
  }
  co_return answer;
}

}  // namespace quillon
