/*
 * Sends the player's record to the backend after fetching the remote configuration. Both requests
 * answer through callbacks, and each callback fills a completion that the coroutine awaits, so the
 * second request isn't sent before the first is answered.
 */
#include "app/start/InitRequest.h"

#include "app/MasterApiController.h"
#include "app/time/DateAndTimeHandler.h"
#include "data/Game.h"
#include "engine/core/Text.h"
#include "framework/core/LogManager.h"

namespace quillon {

using UserInfo = std::optional<ApiModels::DataSaveResponse>;

static void ProcessDataUpdateResponse(const UserInfo& answer) {
  const bool isUpdated = answer && answer->is_updated;
  LogManager::Log("ProcessDataUpdateResponse ", isUpdated ? "success isUpdated: True" : "failed: ");
}

Task<UserInfo> SendUserInfo(std::string gzipBoard, bool isInit) {
  // A blank board ends the call before any request, and the caller gets none. With `isInit` it
  // goes out even so.
  if (!isInit && IsBlank(gzipBoard)) co_return std::nullopt;
  co_await NextFrame();
  const Ref<Game> game = Game::Instance();
  const ApiModels::DataSaveRequest request = ApiModels::DataSaveRequest::Of(gzipBoard, isInit);
  (*MasterApiController::DefaultHeaders)["KWZ"] = request.GetX();
  const Completion<std::optional<MorvelRemoteConfig>> tests;
  game->MasterApiController->SendRemoteConfigRequest([tests](const auto& answer) { tests.Set(answer); });
  co_await tests;

  const Completion<UserInfo> player;
  game->MasterApiController->SendDataSaveRequest(request, [player](const UserInfo& answer) { player.Set(answer); });
  UserInfo answer = co_await player;
  if (isInit) {
    LogManager::Log("SendInitRequest response ", answer ? "success" : "fail");
  } else {
    ProcessDataUpdateResponse(answer);
  }
  // `tests` was awaited above already, so this only reads its value again, to hand both answers
  // over as one.
  if (answer) answer->remote_config = co_await tests;
  if (answer && !isInit) game->DateAndTimeHandler->ProcessServerTime(*answer);
  co_return answer;
}

}  // namespace quillon
