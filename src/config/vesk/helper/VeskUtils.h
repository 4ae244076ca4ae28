#pragma once
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/core/json/JsonValue.h"

namespace quillon {

/// Small things that the whole configuration library shares with the game.
struct VeskUtils {
  // Where the value of a feature came from.
  static constexpr std::string_view FeatureSourceUnknown = "unknownFeature";
  static constexpr std::string_view FeatureSourceExperiment = "experiment";
  static constexpr std::string_view FeatureSourceForce = "force";
  static constexpr std::string_view FeatureSourceDefaultValue = "defaultValue";

  enum class TestEnterStatus : std::uint8_t { NOT_ENTER, ALREADY_ENTERED, NEW_ENTER, UPDATE };

  /// How the player stands in an experiment.
  struct TestDetail {
    std::string TestName;
    std::int32_t VariationID = -1;
    VeskUtils::TestEnterStatus TestEnterStatus{};
    JsonValue Value;

    /// "A" for the first variation, and nothing beyond "Z".
    static std::string GetVariationName(std::int32_t variationID);
    std::string ToString() const;
  };

  /// A feature's value comes from elsewhere than before.
  struct ForcedValueTrackingDetail {
    std::string Key;
    std::string TrackerName;
    std::string Source;

    std::string ToString() const;
  };

  /// The device's own clock, in milliseconds UTC.
  static std::int64_t CurrentMillisecond();
};

}  // namespace quillon
