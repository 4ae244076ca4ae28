#pragma once
#include <functional>
#include <string>

#include "engine/core/json/JsonValue.h"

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
  /// Switches collection on, for events and for reports of crashes.
  virtual void SetUserId(const std::string& id) = 0;
  virtual void SetUserProperty(const std::string& name, const std::string& value) = 0;
  /// The parameters are an object of whole numbers, real numbers and texts, in the order in which they are sent.
  virtual void LogEvent(const std::string& name, const JsonValue& parameters) = 0;

  /// Switches messages from outside on. The address of this device for them comes by itself, and again when it changes.
  virtual void EnablePush(std::function<void(const std::string& token)> tokenReceived,
                          std::function<void()> messageReceived) = 0;
  /// Asks for that address once.
  virtual void RequestPushToken(std::function<void(const std::string& token)> received) = 0;
};

}  // namespace quillon
