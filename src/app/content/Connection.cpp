/*
 * Finds out whether the internet answers by asking up to two hosts in turn.
 */
#include "app/content/Connection.h"

#include "data/Game.h"
#include "engine/Run.h"
#include "engine/system/web/Web.h"
#include "framework/core/LogManager.h"

namespace quillon {

Task<bool> Connection::CheckInternetConnection(std::function<void(bool)> action) {
  constexpr double timeOut = 5;
  const Settings& settings = Run::Current().Settings();
  bool isConnected = false;
  if (Run::Current().Platform().IsNetworkReachable && Game::Instance()) {
    // The second host is asked only if the first fails, so two silent ones take up to ten seconds.
    // With no network, or before the game is there, the answer is no without a request.
    isConnected = co_await CheckInternetInternally(settings.Text("asset_host") + "/quillon/Web/ping.json", timeOut) ||
                  co_await CheckInternetInternally(settings.Text("ping_fallback_host") + "/users", timeOut);
  }
  if (action) action(isConnected);
  co_return isConnected;
}

/// Without the headers of the game's own requests: they are nobody else's business.
Task<bool> Connection::CheckInternetInternally(std::string url, double timeOut) {
  const WebAnswer answer = co_await WebClient(Run::Current().Web()).Ask({.Url = url, .TimeoutSeconds = timeOut});
  if (!answer.IsSuccess()) LogManager::LogWarning("No answer from ", url, ": ", answer.Error);
  co_return answer.IsSuccess();
}

}  // namespace quillon
