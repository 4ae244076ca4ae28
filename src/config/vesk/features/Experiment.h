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
  // No rule of the service sets these; whoever runs an experiment of his own may.
  bool Active = true;
  JsonValue Condition = {};                ///< on the user's attributes; null for everybody
  std::optional<std::int32_t> Force = {};  ///< the variation of all who take part
};

/// Where a user ended up. A user who isn't in the experiment would have seen the first variation.
struct ExperimentResult {
  bool InExperiment = false;
  std::int32_t VariationId = 0;
  JsonValue Value;
  // Nobody reads these.
  bool HashUsed = false;  ///< chance decided, and nobody's word
  std::string HashAttribute;
  std::string HashValue;  ///< that attribute of the user
};

/// The variation of an experiment that a user was given.
struct ExperimentAssignment {
  quillon::Experiment Experiment;  ///< nobody reads it
  ExperimentResult Result;
};

/// What the rules of a feature gave.
struct FeatureResult {
  JsonValue Value = {};
  std::string_view Source;  ///< one of `VeskUtils`
  // Nobody reads these two.
  std::string Description = {};  ///< of a rule that gives one value
  std::optional<quillon::Experiment> Experiment = {};
  std::optional<quillon::ExperimentResult> ExperimentResult = {};

  /// A feature is off when its value is none, false, 0 or an empty text; it then falls back to what the game brings.
  bool IsOn() const;
};

/// The variation that the query of an address asks for: 1 for "…?shop=1". None without one, and for one of several.
std::optional<std::int32_t> QueryOverride(std::string_view url, std::string_view experimentKey);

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
