#pragma once
#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

#include "engine/core/json/JsonNode.h"
#include "engine/core/json/JsonWriter.h"

namespace quillon {

/// A JSON value of any form, for the few texts that no record describes. Objects keep the order of their members; whole
/// and real numbers are different things, so 5 doesn't equal 5.0.
///
///   JsonValue user = JsonValue::Object({{"level", 12}, {"country", "FI"}});
///   user["level"].Integer();   // 12
///   user["coins"].Integer(5);  // 5, since there are none
class JsonValue {
 public:
  using MemberList = std::vector<std::pair<std::string, JsonValue>>;
  using ItemList = std::vector<JsonValue>;

  JsonValue() = default;
  JsonValue(std::nullptr_t) {}
  JsonValue(bool value) : value_(value) {}
  JsonValue(std::integral auto value) : value_(static_cast<std::int64_t>(value)) {}
  JsonValue(std::floating_point auto value) : value_(static_cast<double>(value)) {}
  JsonValue(std::string value) : value_(std::move(value)) {}
  JsonValue(std::string_view value) : value_(std::string(value)) {}
  JsonValue(const char* value) : value_(std::string(value)) {}
  explicit JsonValue(JsonNode json);

  static JsonValue List(ItemList items = {}) { return JsonValue(Any(std::move(items))); }
  /// Of members with the same name the last value counts, at the place of the first.
  static JsonValue Object(MemberList members = {});

  JsonKind Kind() const { return static_cast<JsonKind>(value_.index()); }
  bool IsNull() const { return Kind() == JsonKind::Null; }

  // The value, or the default for one of another kind. A whole number is a real one too, not the other way round.
  bool Bool(bool otherwise = false) const;
  std::int64_t Integer(std::int64_t otherwise = 0) const;
  double Real(double otherwise = 0) const;
  /// Good until the value changes.
  std::string_view Text(std::string_view otherwise = {}) const;

  // What is in a list or an object; nothing for other kinds.
  const ItemList& Items() const;
  const MemberList& Members() const;
  /// The value of that name, or a null.
  const JsonValue& operator[](std::string_view name) const;
  const JsonValue* Find(std::string_view name) const;

  // Changing a value of another kind makes it an object or a list first.
  /// The value of that name, which is added at the end if it is new.
  JsonValue& Member(std::string_view name);
  void Set(std::string_view name, JsonValue value) { Member(name) = std::move(value); }
  void Remove(std::string_view name);
  void Add(JsonValue item);

  void Write(JsonWriter& writer) const;

  /// Objects are equal in any order of members, lists in the same order only.
  friend bool operator==(const JsonValue& a, const JsonValue& b);

 private:
  using Any = std::variant<std::monostate, bool, std::int64_t, double, std::string, ItemList, MemberList>;
  explicit JsonValue(Any value) : value_(std::move(value)) {}

  Any value_;
};

}  // namespace quillon
