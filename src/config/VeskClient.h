#pragma once
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <utility>

#include "engine/core/ClassState.h"
#include "engine/core/Task.h"

namespace quillon {

struct AnalyticsEntity;

/// The game's way to its remote configuration. It has not begun yet: nothing is fetched, and only what the game itself
/// puts there has a value.
class VeskClient {
 public:
  static constexpr std::string_view PrefsKeyClientKey = "vesksdk_client_key";
  static constexpr std::string_view ClientKeyDev = "quillon-development";

  /// Whether this device is on the list of testers.
  static bool IsTester() { return false; }

  /// What the game remembers for its services; none until it is loaded.
  static const std::shared_ptr<AnalyticsEntity>& GetAnalyticsEntity() { return *analyticsEntity; }
  /// Whether the library begins anew. Only when it goes on do the outside services take the record over.
  enum class Start { Anew, GoOn };
  /// Loads it, or makes a new one.
  static Task<> SetAnalyticsEntity(Start start);

  /// The value of one of the `Features`, which all its readers share; none if it isn't known.
  template <class T>
  static std::shared_ptr<const T> GetFeatureValue(std::string_view key) {
    auto found = features->find(key);
    return found == features->end() ? nullptr : std::static_pointer_cast<const T>(found->second);
  }
  template <class T>
  static void SetFeatureValue(std::string_view key, T value) {
    features->insert_or_assign(std::string(key), std::make_shared<const T>(std::move(value)));
  }

 private:
  static inline ClassState<std::shared_ptr<AnalyticsEntity>> analyticsEntity;
  static inline ClassState<std::map<std::string, std::shared_ptr<const void>, std::less<>>> features;
};

}  // namespace quillon
