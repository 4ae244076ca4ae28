#include "services/SDKController.h"

#include "config/VeskClient.h"
#include "engine/Run.h"

namespace quillon {

std::string SDKController::GetDeviceUniqueIdentifier() { return Run::Current().Platform().DeviceId; }

void SDKController::InjectSDKControllers() { AnalyticsEntity = VeskClient::GetAnalyticsEntity(); }

}  // namespace quillon
