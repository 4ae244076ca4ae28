/*
 * Tests a user's attributes against conditions in JSON and gives users a number by hash.
 * EvalCondition handles the logical keys; for other keys it looks up the attribute with Find and
 * passes it to EvalConditionValue, which compares it deeply or hands each operator to
 * EvalOperator. Operators such as $not, $size and $elemMatch call back into these methods, so
 * conditions can nest. A missing attribute travels as a null pointer all the way. Refuse throws
 * out of the whole evaluation, while an unknown operator merely doesn't hold.
 */
#include "config/vesk/features/Utilities.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <optional>
#include <stdexcept>

#include "config/vesk/features/Feature.h"
#include "config/vesk/features/Pattern.h"
#include "engine/core/ParseNumber.h"
#include "engine/core/Text.h"

namespace quillon {
namespace {

[[noreturn]] void Refuse(std::string_view what, const JsonValue& found) {
  throw std::invalid_argument(JoinText(what, ": ", ToJson(found).substr(0, 200)));
}

bool IsScalar(const JsonValue& value) { return value.Kind() != JsonKind::List && value.Kind() != JsonKind::Object; }

/// The units of UTF-16, by which the service hashes and sorts.
std::u16string ToUtf16(std::string_view text) {
  std::u16string units;
  // Valid UTF-8 never has fewer bytes than UTF-16 units: four bytes become two units at most. So
  // this room is enough.
  units.reserve(text.size());
  for (std::size_t at = 0; at < text.size();) {
    const char32_t character = NextCharacter(text, at);
    if (character < 0x10000) {
      units += char16_t(character);
    } else {
      // A character beyond 16 bits becomes two units. For 0x1F600, the upper bits give 0xD800 +
      // 0x3D = 0xD83D and the lower ten give 0xDC00 + 0x200 = 0xDE00.
      units += char16_t(0xD800 + ((character - 0x10000) >> 10));
      units += char16_t(0xDC00 + (character & 0x3FF));
    }
  }
  return units;
}

// A value as one of another kind. Those that can't be are errors.

template <class Number>
Number NumberIn(const JsonValue& value) {
  if (auto number = ParseNumber<Number>(value.Text())) return *number;
  Refuse("this is no number", value);
}

double AsReal(const JsonValue& value) {
  if (value.Kind() == JsonKind::Text) return NumberIn<double>(value);
  if (value.Kind() == JsonKind::Bool) return value.Bool();
  // Refuse doesn't return; the 0 after it only gives the expression a type.
  return IsScalar(value) ? value.Real() : (Refuse("this is no number", value), 0);
}

std::int64_t AsInteger(const JsonValue& value) {
  if (value.Kind() == JsonKind::Text) return NumberIn<std::int64_t>(value);
  if (value.Kind() == JsonKind::Bool) return value.Bool();
  return IsScalar(value) ? value.Integer() : (Refuse("this is no number", value), 0);
}

bool AsBool(const JsonValue& value) {
  if (value.Kind() == JsonKind::Bool) return value.Bool();
  // Any number but 0 is true. A text must spell out true or false, in any case, so "1" is refused.
  if (value.Kind() == JsonKind::Integer || value.Kind() == JsonKind::Real) return value.Real() != 0;
  if (EqualIgnoringCase(value.Text(), "true")) return true;
  if (EqualIgnoringCase(value.Text(), "false")) return false;
  Refuse("this is neither true nor false", value);
}

template <class T>
int Order(const T& a, const T& b) {
  return a < b ? -1 : b < a ? 1 : 0;
}

int OrderReals(double a, double b) {
  // The tolerance grows with the numbers, and the 10 keeps it above zero near 0. 0.1 + 0.2 and 0.3
  // differ by about 5.6e-17, far less than 10.6 epsilons, and so count as equal.
  const bool isEqual = std::abs(a - b) < (std::abs(a) + std::abs(b) + 10) * std::numeric_limits<double>::epsilon();
  return isEqual ? 0 : Order(a, b);
}

/// Below 0, 0 or above 0, like the actual scalar against the operand.
int Compare(const JsonValue& actual, const JsonValue& operand) {
  // Null comes before everything else: null against 5 gives 0 - 1 = -1, 5 against null gives 1,
  // and two nulls give 0.
  if (actual.IsNull() || operand.IsNull()) return int(operand.IsNull()) - int(actual.IsNull());
  // The actual value sets the kind, unless it is a text; then the operand does. The text "7"
  // against the number 5 is thus compared as 7 against 5, not letter by letter.
  const JsonKind kind = actual.Kind() == JsonKind::Text ? operand.Kind() : actual.Kind();
  switch (kind) {
    case JsonKind::Integer:
      // Whole numbers are compared as such, because a double can't hold all of them beyond 2^53.
      // If either side is a real, both go on to the next case: 5 against 5.5 gives -1.
      if (actual.Kind() != JsonKind::Real && operand.Kind() != JsonKind::Real) {
        return Order(AsInteger(actual), AsInteger(operand));
      }
      [[fallthrough]];
    case JsonKind::Real:
      return OrderReals(AsReal(actual), AsReal(operand));
    case JsonKind::Bool:
      return Order(AsBool(actual), AsBool(operand));
    case JsonKind::Text:
      // The order of UTF-16 units isn't that of bytes: 0x1F600 begins with the unit 0xD83D and so
      // comes before 0xFF01, which UTF-8 would put first.
      return Order(ToUtf16(actual.Text()), ToUtf16(operand.Text()));
    // A text against a list or an object ends here.
    default:
      Refuse("this can't be compared", operand);
  }
}

// The kinds must agree first, so the text "5" isn't equal to the number 5, although Compare alone
// would give 0.
bool AreEqualScalars(const JsonValue& a, const JsonValue& b) { return a.Kind() == b.Kind() && Compare(a, b) == 0; }

bool AreDeeplyEqual(const JsonValue& a, const JsonValue& b) {
  if (a.Kind() != b.Kind()) return false;
  if (IsScalar(a)) return AreEqualScalars(a, b);
  if (a.Kind() == JsonKind::List) return std::ranges::equal(a.Items(), b.Items(), AreDeeplyEqual);
  // The order of members doesn't matter. As the counts are the same, it is enough to look up each
  // member of one object in the other.
  return a.Members().size() == b.Members().size() && std::ranges::all_of(a.Members(), [&](const auto& member) {
           const JsonValue* other = b.Find(member.first);
           return other && AreDeeplyEqual(member.second, *other);
         });
}

const JsonValue::ItemList& ConditionsIn(const JsonValue& list) {
  if (list.Kind() != JsonKind::List) Refuse("expected a list of conditions", list);
  return list.Items();
}

bool HoldsAny(const JsonValue& attributes, const JsonValue& list) {
  const auto& conditions = ConditionsIn(list);
  // An empty list holds, so an empty $or lets everybody in and an empty $nor nobody.
  return conditions.empty() || std::ranges::any_of(conditions, [&](const JsonValue& condition) {
           return Utilities::EvalCondition(attributes, condition);
         });
}

bool HoldsEach(const JsonValue& attributes, const JsonValue& list) {
  return std::ranges::all_of(
      ConditionsIn(list), [&](const JsonValue& condition) { return Utilities::EvalCondition(attributes, condition); });
}

bool IsOperatorObject(const JsonValue& value) {
  // An object without members passes as well. EvalConditionValue then has no operator to test, and
  // the value fits whatever it is, even if it is missing.
  return value.Kind() == JsonKind::Object &&
         std::ranges::all_of(value.Members(), [](const auto& member) { return member.first.starts_with('$'); });
}

/// Whether a list has an element that fits.
bool HasElement(const JsonValue* actual, const JsonValue& operand) {
  if (!actual) return false;
  if (actual->Kind() == JsonKind::List && operand.Kind() != JsonKind::Object) Refuse("expected a condition", operand);
  // Operators such as {"$gt": 5} test the element itself; other conditions look up their paths
  // inside it. EvalOperator doesn't know $or and says false, which leaves that one to
  // EvalCondition.
  return std::ranges::any_of(actual->Items(), [&](const JsonValue& element) {
    // {"$or": …} begins like an operator, but is a condition.
    return (IsOperatorObject(operand) && Utilities::EvalConditionValue(operand, &element)) ||
           Utilities::EvalCondition(element, operand);
  });
}

bool HasText(const JsonValue& list, const JsonValue* actual) {
  // Texts are compared, not kinds, so the number 5 is found in a list that has "5". The actual
  // value's text is made once for the whole list.
  return actual && std::ranges::any_of(list.Items(), [text = Utilities::TextOf(*actual)](const JsonValue& item) {
           return Utilities::TextOf(item) == text;
         });
}

bool HasAll(const JsonValue* actual, const JsonValue& operand) {
  return actual && actual->Kind() == JsonKind::List && operand.Kind() == JsonKind::List &&
         std::ranges::all_of(operand.Items(), [&](const JsonValue& wanted) {
           // Each wanted entry may be a plain value or an object of operators, and one item may
           // satisfy several entries.
           return std::ranges::any_of(
               actual->Items(), [&](const JsonValue& item) { return Utilities::EvalConditionValue(wanted, &item); });
         });
}

std::string_view TypeNameOf(const JsonValue* value) {
  switch (value ? value->Kind() : JsonKind::Null) {
    case JsonKind::Bool:
      return "boolean";
    case JsonKind::Integer:
    case JsonKind::Real:
      return "number";
    case JsonKind::Text:
      return "string";
    case JsonKind::List:
      return "array";
    case JsonKind::Object:
      return "object";
    default:
      return "null";
  }
}

bool EvalOperator(std::string_view name, const JsonValue* actual, const JsonValue& operand) {
  // Without a scalar, $eq and the four order operators don't hold. $ne is the opposite of $eq, so
  // it does hold for a missing value or a list.
  const bool isScalar = actual && IsScalar(*actual);
  if (name == "$eq") return isScalar && IsScalar(operand) && AreEqualScalars(*actual, operand);
  if (name == "$ne") return !EvalOperator("$eq", actual, operand);
  if (name == "$lt") return isScalar && Compare(*actual, operand) < 0;
  if (name == "$lte") return isScalar && Compare(*actual, operand) <= 0;
  if (name == "$gt") return isScalar && Compare(*actual, operand) > 0;
  if (name == "$gte") return isScalar && Compare(*actual, operand) >= 0;
  if (name == "$regex") return actual && Pattern::Matches(Utilities::TextOf(operand), Utilities::TextOf(*actual));
  if (name == "$in") return HasText(operand, actual);
  // This isn't quite the opposite of $in: an operand that is no list fails here too. A missing
  // value is in no list, so it passes.
  if (name == "$nin") return operand.Kind() == JsonKind::List && !HasText(operand, actual);
  if (name == "$all") return HasAll(actual, operand);
  if (name == "$elemMatch") return HasElement(actual, operand);
  if (name == "$size") {
    if (!actual || actual->Kind() != JsonKind::List) return false;
    const JsonValue size(actual->Items().size());
    // The count is tested like any value, so the operand can have operators: a list of three
    // passes {"$gte": 2}.
    return Utilities::EvalConditionValue(operand, &size);
  }
  // A value that is null counts as missing.
  if (name == "$exists") return AsBool(operand) == (actual && !actual->IsNull());
  if (name == "$type") return TypeNameOf(actual) == Utilities::TextOf(operand);
  if (name == "$not") return !Utilities::EvalConditionValue(operand, actual);
  // An unknown operator fails, and a $not around it therefore holds.
  return false;
}

}  // namespace

bool Utilities::EvalCondition(const JsonValue& attributes, const JsonValue& condition) {
  if (condition.Kind() != JsonKind::Object) Refuse("expected a condition", condition);
  // The first of these keys that is found decides alone; members beside it aren't tested. Their
  // order here is thus part of the result.
  if (const JsonValue* list = condition.Find("$or")) return HoldsAny(attributes, *list);
  if (const JsonValue* list = condition.Find("$nor")) return !HoldsAny(attributes, *list);
  if (const JsonValue* list = condition.Find("$and")) return HoldsEach(attributes, *list);
  if (const JsonValue* inner = condition.Find("$not")) return !EvalCondition(attributes, *inner);
  // All members must hold, so a condition without members fits everybody.
  return std::ranges::all_of(condition.Members(), [&](const auto& test) {
    return EvalConditionValue(test.second, Find(attributes, test.first));
  });
}

bool Utilities::EvalConditionValue(const JsonValue& expected, const JsonValue* actual) {
  // A missing value is compared as null, so an expected null fits an attribute that isn't there.
  if (!IsOperatorObject(expected)) return AreDeeplyEqual(expected, actual ? *actual : JsonValue());
  return std::ranges::all_of(expected.Members(),
                             [&](const auto& test) { return EvalOperator(test.first, actual, test.second); });
}

const JsonValue* Utilities::Find(const JsonValue& value, std::string_view path) {
  const JsonValue* found = &value;
  // Each turn takes one name or one index off the front. "chest.steps[2]" goes to "chest", then to
  // "steps", then to the third item. An empty path gives the value itself.
  while (found && !path.empty()) {
    if (path.front() == '[') {
      std::size_t index = 0;
      const char* last = path.data() + path.size();
      auto [end, error] = std::from_chars(path.data() + 1, last, index);
      // No digits, a sign, no closing bracket or an index past the end all mean that nothing is
      // found.
      if (error != std::errc() || end == last || *end != ']' || index >= found->Items().size()) return nullptr;
      found = &found->Items()[index];
      path.remove_prefix(std::size_t(end - path.data()) + 1);
    } else {
      // Without a further point or bracket, the name is the whole rest.
      const std::size_t end = std::min(path.find_first_of(".["), path.size());
      found = found->Find(path.substr(0, end));
      path.remove_prefix(end);
    }
    if (path.starts_with('.')) path.remove_prefix(1);
  }
  return found;
}

std::string Utilities::TextOf(const JsonValue& value) {
  switch (value.Kind()) {
    case JsonKind::Null:
      return "";
    case JsonKind::Bool:
      return value.Bool() ? "True" : "False";
    case JsonKind::Integer:
      return JoinText(value.Integer());
    case JsonKind::Real:
      return JoinText(value.Real());
    case JsonKind::Text:
      return std::string(value.Text());
    default:
      return ToJson(value);
  }
}

std::uint32_t Utilities::FNV32A(std::string_view text) {
  std::uint32_t hash = 2166136261;
  // The product must wrap at 32 bits, as unsigned numbers do. Whole UTF-16 units go in, so for
  // letters beyond ASCII the hash differs from one over bytes.
  for (const char16_t unit : ToUtf16(text)) hash = (hash ^ unit) * 16777619;
  return hash;
}

double Utilities::GetNamespaceValue(std::string_view user, const Namespace& space) {
  // The Id is part of the hashed text, as in "u1__shop", so a user's number in one namespace
  // doesn't settle the number in another.
  return Hash(JoinText(user, "__", space.Id));
}

bool Utilities::InNamespace(std::string_view user, const Namespace& space) {
  const double value = GetNamespaceValue(user, space);
  // Leaving out the end keeps neighbours apart: 0.5 belongs to [0.5, 1) and not to [0, 0.5). An
  // end of 1 still takes in the highest number, 0.999.
  return value >= space.Start && value < space.End;
}

}  // namespace quillon
