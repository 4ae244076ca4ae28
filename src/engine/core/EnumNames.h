#pragma once
#include <cstdint>
#include <optional>
#include <span>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

namespace quillon {

/// The names of one enum's values, ascending by value. The compiler knows them; nobody writes them twice.
class EnumTable {
 public:
  struct Entry {
    std::string_view Name;
    std::int64_t Value;
  };

  /// Picks the names out of the compiler's list of all values from `lowest` up.
  EnumTable(std::string_view description, std::int64_t lowest);

  std::span<const Entry> Entries() const { return entries_; }
  /// Empty for a value without a name.
  std::string_view NameOf(std::int64_t value) const;
  const Entry* Find(std::string_view name) const;

 private:
  std::vector<Entry> entries_;
};

/// Which values are looked at for names. An enum with others says so behind its declaration:
///   template <> inline constexpr EnumRange EnumRangeOf<Sounds> = {0, 1000};
struct EnumRange {
  int Lowest = -1, Highest = 256;
};
template <class Enum>
inline constexpr EnumRange EnumRangeOf;

namespace detail {

template <class Enum, Enum... Values>
constexpr std::string_view DescribeValues() {
  return {__PRETTY_FUNCTION__, sizeof __PRETTY_FUNCTION__ - 1};  // counting thousands of letters takes a compiler long
}

template <class Enum, int... Steps>
constexpr std::string_view DescribeAll(std::integer_sequence<int, Steps...>) {
  return DescribeValues<Enum, static_cast<Enum>(EnumRangeOf<Enum>.Lowest + Steps)...>();
}

}  // namespace detail

template <class Enum>
const EnumTable& EnumTableOf() {
  static_assert(requires { Enum{0}; }, "give the enum an underlying type: enum Kind : int { … }");
  constexpr EnumRange range = EnumRangeOf<Enum>;
  static const EnumTable table(
      detail::DescribeAll<Enum>(std::make_integer_sequence<int, range.Highest - range.Lowest + 1>()), range.Lowest);
  return table;
}

/// "Hard" for `LevelType::Hard`; empty for a value without a name.
template <class Enum>
std::string_view EnumName(Enum value) {
  return EnumTableOf<Enum>().NameOf(static_cast<std::int64_t>(value));
}

/// `LevelType::Hard` for "Hard"; none for an unknown name.
template <class Enum>
std::optional<Enum> EnumValue(std::string_view name) {
  const EnumTable::Entry* entry = EnumTableOf<Enum>().Find(name);
  return entry ? std::optional(static_cast<Enum>(entry->Value)) : std::nullopt;
}

/// All named values, ascending.
template <class Enum>
std::vector<Enum> EnumValues() {
  std::vector<Enum> values;
  for (const EnumTable::Entry& entry : EnumTableOf<Enum>().Entries()) values.push_back(static_cast<Enum>(entry.Value));
  return values;
}

}  // namespace quillon
