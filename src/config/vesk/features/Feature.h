#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "config/vesk/helper/VeskExceptionHandler.h"
#include "engine/core/json/Json.h"

namespace quillon {

/// The users whose number for `Id` lies in [Start, End). In texts it is a list: ["shop", 0, 0.5].
struct Namespace {
  std::string Id;
  double Start = 0;
  double End = 0;

  bool operator==(const Namespace&) const = default;
};

template <>
struct TypeTrait<Namespace> {
  static bool Read(JsonReader& reader, JsonNode json, Namespace& value);
  static void Write(JsonWriter& writer, const Namespace& value);
};

/// Gives a feature one value, or one of several in an experiment, for the users it is meant for. The built-in service
/// only sends values for everybody.
struct FeatureRule {
  JsonValue Condition;   ///< on the user's attributes; null for everybody
  double Coverage = 1;   ///< the share of those users that it reaches
  JsonValue Force;       ///< the value, unless the rule is an experiment
  JsonValue Variations;  ///< the values of an experiment
  std::string Key;       ///< the experiment's name, if it isn't the feature's
  std::vector<double> Weights;
  std::optional<quillon::Namespace> Namespace;
  std::string HashAttribute = "id";  ///< what tells users apart
  std::string Description;           ///< names the value in reports

  using Members = Fields<Field<&FeatureRule::Condition, "condition">, Field<&FeatureRule::Coverage, "coverage">,
                         Field<&FeatureRule::Force, "force">, Field<&FeatureRule::Variations, "variations">,
                         Field<&FeatureRule::Key, "key">, Field<&FeatureRule::Weights, "weights">,
                         Field<&FeatureRule::Namespace, "namespace">, Field<&FeatureRule::HashAttribute>,
                         Field<&FeatureRule::Description, "description">>;
};

/// A value made into a record of some type, which all its readers share.
class TypedValue {
 public:
  TypedValue() = default;
  template <class T>
  explicit TypedValue(std::shared_ptr<T> value) : type_(&TypeOf<T>()), value_(std::move(value)) {}

  explicit operator bool() const { return value_ != nullptr; }
  /// None if it is of another type.
  template <class T>
  std::shared_ptr<T> As() const {
    return type_ == &TypeOf<T>() ? std::static_pointer_cast<T>(value_) : nullptr;
  }
  std::string ToJson() const;

 private:
  const TypeInfo* type_ = nullptr;
  std::shared_ptr<void> value_;
};

/// Something about the game that can be decided at the configuration service: any value, from a number to a whole shop.
struct Feature {
  JsonValue DefaultValue;
  std::vector<FeatureRule> Rules;  ///< the first one that applies decides
  TypedValue CacheValue;           ///< what the value became for its readers; it holds over `DefaultValue`

  Feature() = default;
  explicit Feature(JsonValue value) : DefaultValue(std::move(value)) {}
  /// A value that is a record already.
  template <class T>
  explicit Feature(std::shared_ptr<T> value) : CacheValue(std::move(value)) {}

  /// The value as a record, which is made once. None if it can't be one. Warnings name the feature by its key.
  template <class T>
  std::shared_ptr<T> Value(std::string_view key) {
    if (auto cached = CacheValue.As<T>()) return cached;
    std::shared_ptr<T> value = Make<T>(ValueText(), key);
    if (!CacheValue && value) CacheValue = TypedValue(value);
    return value;
  }
  /// The value as JSON.
  std::string ValueText() const { return CacheValue ? CacheValue.ToJson() : quillon::ToJson(DefaultValue); }
  JsonValue ValueTree() const { return CacheValue ? FromJson<JsonValue>(ValueText()).value_or(nullptr) : DefaultValue; }

  template <class T>
  static std::shared_ptr<T> Make(std::string_view json, std::string_view key) {
    auto value = std::make_shared<T>();
    std::vector<std::string> problems;
    const bool isRead = ReadJson(json, *value, {.Rules = JsonRules::Operated, .Source = key, .Problems = &problems});
    WarnOnce(problems);
    if (!isRead && !problems.empty())
      VeskExceptionHandler::LogFirebaseEvent(VeskSDKErrorName::GetFeatureValueInternal, problems.front());
    return isRead ? value : nullptr;
  }

  using Members = Fields<Field<&Feature::DefaultValue, "defaultValue">, Field<&Feature::Rules, "rules">>;

 private:
  /// A value is read again at each activation.
  static void WarnOnce(const std::vector<std::string>& problems);
};

}  // namespace quillon
