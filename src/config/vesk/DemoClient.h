#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "config/vesk/Vesk.h"

namespace quillon {

/// Shows how the configuration library is used, with three small features of its own. A screen for developers runs it,
/// apart from the game.
class DemoClient {
 public:
  static constexpr std::string_view KeyBalanceFeature = "sdk_test_balance";
  static constexpr std::string_view KeyFeature1 = "sdk_test_feature_1";
  static constexpr std::string_view KeyFeature2 = "sdk_test_feature_2";

  struct BalanceFeature {
    std::string Group = "A";
    using Members = Fields<Field<&BalanceFeature::Group>>;
  };
  struct TestFeature1 {
    std::string ID = "1";
    std::int32_t Variant = 0;
    using Members = Fields<Field<&TestFeature1::ID>, Field<&TestFeature1::Variant>>;
  };
  struct TestFeature2 {
    std::string ID = "2";
    std::int32_t Value = 0;
    using Members = Fields<Field<&TestFeature2::ID>, Field<&TestFeature2::Value>>;
  };

  /// The features with the values that hold without the service.
  static FeatureMap LocalFeatures();
  /// Starts the library and fetches its features once. Does nothing while the game uses the library itself.
  static void InitializeVesk(FeatureMap localFeatures, Vesk::FeaturesCallback fetched);
  static void FetchFeatures(Vesk::FeaturesCallback fetched = nullptr);

  /// None for other keys than the three.
  template <class T>
  static std::shared_ptr<T> GetFeatureValue(std::string_view key) {
    return Vesk::HasFeature(key) ? Vesk::GetInstance()->GetFeatureValueInternal<T>(key) : nullptr;
  }
};

}  // namespace quillon
