#pragma once
#include <cstdint>
#include <string>

#include "engine/core/json/JsonValue.h"
#include "engine/system/Settings.h"

namespace quillon {

class LocalService;
struct ServiceAnswer;
struct ServiceRequest;

/// The maker's configuration service: sends the features that have changed since the last time, packed and encrypted
/// for the game, plain for those who ask for all of them.
class FeaturesServer {
 public:
  /// The settings hold the keys that the game knows as well.
  FeaturesServer(LocalService& service, Settings settings);

  /// A feature with its rules, as the game reads it.
  void SetFeature(const std::string& key, JsonValue feature);
  /// One value for everybody.
  void SetValue(const std::string& key, JsonValue value);

  /// Whoever has asked since then has all of it.
  std::int64_t LastUpdate = 1'700'000'000'000;

 private:
  ServiceAnswer Answer(const ServiceRequest& request) const;

  Settings settings_;
  JsonValue features_ = JsonValue::Object();
};

}  // namespace quillon
