/*
 * Holds a JSON tree as nested variants, which is built from a parsed node or by hand, looked up,
 * changed, compared and written. `Kind` is the index of the variant, so the alternatives of `Any`
 * must stand in the order of `JsonKind`. Getters answer another kind with a default or something
 * empty instead of failing. Members lie in a plain vector in their own order, and `Object` and
 * `Member` see to it that each name occurs once.
 */
#include "engine/core/json/JsonValue.h"

#include <algorithm>

namespace quillon {

using MemberList = JsonValue::MemberList;

/// The members by name, and those of one name as they follow each other.
static std::vector<const MemberList::value_type*> Sorted(const MemberList& members) {
  std::vector<const MemberList::value_type*> sorted;
  sorted.reserve(members.size());
  for (const auto& member : members) sorted.push_back(&member);
  // The pointers all point into one vector, so comparing addresses keeps members of one name in
  // their order, which the sort alone doesn't promise.
  std::ranges::sort(sorted, [](const auto* a, const auto* b) {
    const int order = a->first.compare(b->first);
    return order < 0 || (order == 0 && a < b);
  });
  return sorted;
}

JsonValue JsonValue::Object(MemberList members) {
  const auto sorted = Sorted(members);
  std::vector<bool> isRepeated(members.size());
  bool hasRepeated = false;
  // Goes backwards, so that the last value of a name is handed from one repetition to the one
  // before until it reaches the first: a=1, b=2, a=3 becomes a=3, b=2. Names stay untouched here,
  // since `sorted` still points to them.
  for (std::size_t i = sorted.size(); i-- > 1;) {
    if (sorted[i]->first != sorted[i - 1]->first) continue;
    const std::size_t later = sorted[i] - members.data(), earlier = sorted[i - 1] - members.data();
    members[earlier].second = std::move(members[later].second);
    isRepeated[later] = hasRepeated = true;
  }
  if (hasRepeated) {
    MemberList unique;
    for (std::size_t i = 0; i < members.size(); i++) {
      if (!isRepeated[i]) unique.push_back(std::move(members[i]));
    }
    members = std::move(unique);
  }
  return JsonValue(Any(std::move(members)));
}

JsonValue::JsonValue(JsonNode json) {
  switch (json.Kind()) {
    case JsonKind::Null:
      break;
    case JsonKind::Bool:
      value_ = json.Bool();
      break;
    case JsonKind::Integer:
      if (json.IsHuge()) {
        // The variant has no unsigned alternative, so numbers above the signed range become real
        // and may lose digits: 18446744073709551615 turns into 18446744073709551616.0. `Integer`
        // then gives its default for them.
        value_ = static_cast<double>(static_cast<std::uint64_t>(json.Integer()));
      } else {
        value_ = json.Integer();
      }
      break;
    case JsonKind::Real:
      value_ = json.Real();
      break;
    case JsonKind::Text:
      value_ = std::string(json.Text());
      break;
    case JsonKind::List: {
      ItemList items;
      items.reserve(json.Count());
      for (JsonNode item : json.Items()) items.emplace_back(item);
      value_ = std::move(items);
      break;
    }
    case JsonKind::Object: {
      MemberList members;
      members.reserve(json.Count());
      for (auto [name, value] : json.Members()) members.emplace_back(name, value);
      *this = Object(std::move(members));
      break;
    }
  }
}

bool JsonValue::Bool(bool otherwise) const {
  const bool* value = std::get_if<bool>(&value_);
  return value ? *value : otherwise;
}

std::int64_t JsonValue::Integer(std::int64_t otherwise) const {
  const std::int64_t* value = std::get_if<std::int64_t>(&value_);
  return value ? *value : otherwise;
}

double JsonValue::Real(double otherwise) const {
  if (Kind() == JsonKind::Integer) return static_cast<double>(Integer());
  const double* value = std::get_if<double>(&value_);
  return value ? *value : otherwise;
}

std::string_view JsonValue::Text(std::string_view otherwise) const {
  const std::string* value = std::get_if<std::string>(&value_);
  return value ? *value : otherwise;
}

const JsonValue::ItemList& JsonValue::Items() const {
  // Static, so that the returned reference outlives the call.
  static const ItemList none;
  const ItemList* items = std::get_if<ItemList>(&value_);
  return items ? *items : none;
}

const JsonValue::MemberList& JsonValue::Members() const {
  static const MemberList none;
  const MemberList* members = std::get_if<MemberList>(&value_);
  return members ? *members : none;
}

const JsonValue* JsonValue::Find(std::string_view name) const {
  for (const auto& [key, value] : Members()) {
    if (key == name) return &value;
  }
  return nullptr;
}

const JsonValue& JsonValue::operator[](std::string_view name) const {
  // A null has no members either, so value["a"]["b"] gives a null even if "a" is missing.
  static const JsonValue null;
  const JsonValue* found = Find(name);
  return found ? *found : null;
}

// Whatever a value of another kind held is lost. The reference is good only until members are
// added or removed, since the vector may move them.
JsonValue& JsonValue::Member(std::string_view name) {
  if (Kind() != JsonKind::Object) value_ = MemberList();
  if (const JsonValue* found = Find(name)) return const_cast<JsonValue&>(*found);
  return std::get<MemberList>(value_).emplace_back(name, JsonValue()).second;
}

void JsonValue::Remove(std::string_view name) {
  // Unlike `Member`, this leaves a value of another kind as it is.
  if (MemberList* members = std::get_if<MemberList>(&value_)) {
    std::erase_if(*members, [&](const auto& member) { return member.first == name; });
  }
}

void JsonValue::Add(JsonValue item) {
  if (Kind() != JsonKind::List) value_ = ItemList();
  std::get<ItemList>(value_).push_back(std::move(item));
}

// Goes down the tree recursively. Null members are written as null, whatever `Nulls` of the writer
// says.
void JsonValue::Write(JsonWriter& writer) const {
  switch (Kind()) {
    case JsonKind::Null:
      return writer.Null();
    case JsonKind::Bool:
      return writer.Bool(Bool());
    case JsonKind::Integer:
      return writer.Integer(Integer());
    case JsonKind::Real:
      return writer.Real(Real());
    case JsonKind::Text:
      return writer.Text(Text());
    case JsonKind::List:
      writer.BeginList();
      for (const JsonValue& item : Items()) item.Write(writer);
      return writer.EndList();
    case JsonKind::Object:
      writer.BeginObject();
      for (const auto& [name, value] : Members()) {
        writer.Name(name);
        value.Write(writer);
      }
      return writer.EndObject();
  }
}

bool operator==(const JsonValue& a, const JsonValue& b) {
  // Two lists are compared item by item through this same operator, so objects inside them may
  // differ in the order of their members too.
  if (a.Kind() != JsonKind::Object || b.Kind() != JsonKind::Object) return a.value_ == b.value_;
  // Sorting both sides by name lines up equal names. The lambda compares the members themselves,
  // as the pointers of two objects would differ.
  return std::ranges::equal(Sorted(a.Members()), Sorted(b.Members()),
                            [](const auto* x, const auto* y) { return *x == *y; });
}

}  // namespace quillon
