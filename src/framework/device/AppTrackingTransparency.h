#pragma once
#include <cstdint>
#include <optional>
#include <string>

#include "engine/core/Task.h"
#include "engine/scene/Component.h"

namespace quillon {

/// Asks whether ads may know the player, on devices that have such a question. No device of ours has.
class AppTrackingTransparency {
 public:
  enum class AuthorizationStatus : std::int32_t { NOT_DETERMINED, RESTRICTED, DENIED, AUTHORIZED };

  static AuthorizationStatus TrackingAuthorizationStatus() { return AuthorizationStatus::NOT_DETERMINED; }
  static std::optional<std::string> IdentifierForAdvertising();
  static Task<> RequestTrackingAuthorization();
};

/// Whether ads may know the device. A desktop has nobody to ask, so they may. No layout has one.
class MorvelAdvertising : public Component {
 public:
  bool CheckIDFAAuthorizationStatus() const { return true; }
  void OnAuthorizationRequestDone(AppTrackingTransparency::AuthorizationStatus status);
};

}  // namespace quillon
