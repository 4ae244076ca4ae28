#pragma once
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/core/json/JsonValue.h"

namespace quillon {

struct Namespace;

/// Who gets which feature: conditions on what is known of a user, and the hash that spreads users over the numbers from
/// 0 to 1.
///
///     {"level": {"$gte": 5}, "country": {"$in": ["TR", "FI"]}}
///
/// A condition or an operator of the wrong form throws an invalid_argument.
class Utilities {
 public:
  static bool EvalCondition(const JsonValue& attributes, const JsonValue& condition);
  /// Whether a value is as expected: equal, or whatever the operators say. No value counts as missing.
  static bool EvalConditionValue(const JsonValue& expected, const JsonValue* actual);

  /// The value at the end of a path like "chest.steps[2]", or none.
  static const JsonValue* Find(const JsonValue& value, std::string_view path);
  /// A value as people write it: True and False, nothing for null, JSON for lists and objects.
  static std::string TextOf(const JsonValue& value);

  static std::uint32_t FNV32A(std::string_view text);
  /// One of 0, 0.001, …, 0.999.
  static double Hash(std::string_view text) { return FNV32A(text) % 1000 / 1000.0; }
  static double GetNamespaceValue(std::string_view user, const Namespace& space);
  static bool InNamespace(std::string_view user, const Namespace& space);
};

}  // namespace quillon
