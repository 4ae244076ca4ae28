#pragma once
#include <string>

#include "engine/core/json/JsonValue.h"
#include "engine/system/Settings.h"

namespace quillon {

class LocalService;
struct ServiceAnswer;
struct ServiceRequest;

/// The maker's configuration service: sends the features that are asked for, packed and encrypted for the game, plain
/// for those who name none. Whoever has had the same answer last is told that nothing is new.
class FeaturesServer {
 public:
  /// The settings hold the keys that the game knows as well.
  FeaturesServer(LocalService& service, Settings settings);

  /// A feature with its rules, as the game reads it.
  void SetFeature(const std::string& key, JsonValue feature);
  /// One value for everybody.
  void SetValue(const std::string& key, JsonValue value);

 private:
  ServiceAnswer Answer(const ServiceRequest& request) const;

  Settings settings_;
  JsonValue features_ = JsonValue::Object();
};

}  // namespace quillon
