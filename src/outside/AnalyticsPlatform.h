#pragma once
#include <functional>
#include <string>

#include "engine/core/JsonValue.h"

namespace quillon {

/// What the player has agreed to.
struct AnalyticsConsent {
  bool AnalyticsStorage = false;
  bool AdStorage = false;
  bool AdUserData = false;
  bool AdPersonalisation = false;
};

/// The platform that gathers what players do. Every answer comes in a later frame, on the main thread.
class AnalyticsPlatform {
 public:
  virtual ~AnalyticsPlatform() = default;

  /// Asks whether the platform can be used here. Nothing else may be called before.
  virtual void Check(std::function<void(bool isAvailable)> done) = 0;
  virtual void SetConsent(const AnalyticsConsent& consent) = 0;
  virtual void SetUserId(const std::string& id) = 0;
  virtual void SetUserProperty(const std::string& name, const std::string& value) = 0;
  /// The parameters are an object of whole numbers, real numbers and texts, in the order in which they are sent.
  virtual void LogEvent(const std::string& name, const JsonValue& parameters) = 0;
  /// Switches messages from outside on, and gives the address of this device for them.
  virtual void RequestPushToken(std::function<void(const std::string& token)> received) = 0;
};

}  // namespace quillon
