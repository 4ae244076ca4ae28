/*
 * Answers the tracking question for a platform without one: each request is logged as unsupported,
 * and no identifier is given.
 */
#include "framework/device/AppTrackingTransparency.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "framework/utils/UtilsGeneral.h"

namespace quillon {

static void LogUnsupported() { Log::Info("Platform '", UtilsGeneral::GetPlatformName(), "' not supported"); }

std::optional<std::string> AppTrackingTransparency::IdentifierForAdvertising() {
  LogUnsupported();
  return {};
}

Task<> AppTrackingTransparency::RequestTrackingAuthorization() {
  LogUnsupported();
  // The caller gets its answer a frame later, not within the call.
  co_await NextFrame();
}

void MorvelAdvertising::OnAuthorizationRequestDone(AppTrackingTransparency::AuthorizationStatus status) {
  Log::Info("AuthorizationStatus: ", EnumName(status));
  if (status != AppTrackingTransparency::AuthorizationStatus::AUTHORIZED) return;
  // The call logs its own line first; as it returns none, this one ends after the label.
  Log::Info("ADID: ", AppTrackingTransparency::IdentifierForAdvertising().value_or(""));
}

}  // namespace quillon
