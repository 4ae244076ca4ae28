#include "services/SDKController.h"

#include "config/VeskClient.h"

namespace quillon {

void SDKController::InjectSDKControllers() { AnalyticsEntity = VeskClient::GetAnalyticsEntity(); }

}  // namespace quillon
