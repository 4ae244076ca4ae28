#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "config/vesk/features/Feature.h"

namespace quillon {

/// Several values of a feature, tried on different users.
struct Experiment {
  std::string Key;
  JsonValue Variations;
  std::vector<double> Weights;
  double Coverage = 1;
  std::optional<quillon::Namespace> Namespace;
  std::string HashAttribute = "id";
};

/// Where a user ended up. Who isn't in the experiment would have seen the first variation.
struct ExperimentResult {
  bool InExperiment = false;
  std::int32_t VariationId = 0;
  JsonValue Value;
};

struct ExperimentAssignment {
  quillon::Experiment Experiment;
  ExperimentResult Result;
};

/// What the rules of a feature gave.
struct FeatureResult {
  JsonValue Value = {};
  std::string_view Source;  ///< one of `VeskUtils`
  std::optional<quillon::ExperimentResult> ExperimentResult = {};

  /// A feature is off when its value is none, false, 0 or an empty text; it then falls back to what the game brings.
  bool IsOn() const;
};

/// Half-open, between 0 and 1.
struct BucketRange {
  double Start = 0;
  double End = 0;

  /// The part of all users that each variation gets. What isn't covered lies behind each part.
  static std::vector<BucketRange> Of(std::size_t variations, double coverage, std::vector<double> weights);
  /// The range that the number lies in, or −1.
  static std::int32_t Choose(double number, const std::vector<BucketRange>& ranges);
};

}  // namespace quillon
