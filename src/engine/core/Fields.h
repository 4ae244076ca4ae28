#pragma once
#include <algorithm>
#include <bit>
#include <cstddef>
#include <string_view>
#include <type_traits>

#include "engine/core/types/CompilerNames.h"
#include "engine/core/types/RecordInfo.h"
#include "engine/core/types/ValueTypes.h"

namespace quillon {

// A record names its members once, and that one list saves it, loads it, compares it, fills it from designers' files
// and copies it with the component that it belongs to:
//
//   struct UserEntity {
//     std::int32_t Level = 0;
//     std::string Name;
//     using Members = Fields<Field<&UserEntity::Level, "l">, Field<&UserEntity::Name>>;
//   };
//
// A member without a key goes by its own name. The list of a subclass starts with its base's, or the base's members
// would be forgotten: `Fields<Booster::Members, Field<…>>`.

/// A text that can be a template argument.
template <std::size_t Size>
struct FixedText {
  constexpr FixedText(const char (&text)[Size]) { std::copy_n(text, Size, Letters); }
  constexpr std::string_view View() const { return {Letters, Size - 1}; }
  char Letters[Size];
};

template <class... Parts>
struct Fields;

namespace detail {

/// Where a member lies in a class that has it, perhaps from a base. Offsets of classes with virtual functions can't be
/// asked for in standard C++; a member pointer is this very number on all platforms of the game.
template <class Owner, class Class, class Type>
std::size_t OffsetIn(Type Class::* member) {
  Type Owner::* own = member;
  static_assert(sizeof own == sizeof(std::ptrdiff_t));
  return std::bit_cast<std::ptrdiff_t>(own);
}

template <class Member>
struct MemberType;
template <class Class, class Type>
struct MemberType<Type Class::*> {
  using Value = Type;
};

template <class List, class Start>
inline constexpr bool StartsWith = std::is_same_v<List, Start> || std::is_same_v<Start, Fields<>>;
template <class First, class... Rest, class Start>
inline constexpr bool StartsWith<Fields<First, Rest...>, Start> =
    std::is_same_v<Fields<First, Rest...>, Start> || StartsWith<First, Start>;

}  // namespace detail

template <auto Member, FixedText Key = "">
struct Field {
  template <class Owner>
  static void AddTo(RecordInfo& record) {
    constexpr std::string_view name = Key.View().empty() ? MemberName<Member>() : Key.View();
    record.Add(name, detail::OffsetIn<Owner>(Member), TypeOf<typename detail::MemberType<decltype(Member)>::Value>());
  }
};

template <class... Parts>
struct Fields {
  template <class Owner>
  static void AddTo(RecordInfo& record) {
    (Parts::template AddTo<Owner>(record), ...);
  }
};

template <class T>
const RecordInfo& RecordOf() {
  constexpr std::string_view name = TypeName<T>();
  static const RecordInfo info(name, &T::Members::template AddTo<T>);
  return info;
}

/// Whether a class lists the members of its bases among `Others`, first or by leaving the whole list to them.
template <class T, class... Others>
inline constexpr bool ListsItsBases =
    ((!std::is_base_of_v<Others, T> || detail::StartsWith<typename T::Members, typename Others::Members>) && ...);

/// Enters the classes that can stand where a `std::shared_ptr<Base>` is a member. A text tells them apart by their
/// names,
/// {"type": "ScaleItem", …}. Entering one again changes nothing.
template <class Base, class... Derived>
void AddKinds() {
  static_assert((std::is_base_of_v<Base, Derived> && ...));
  static_assert((ListsItsBases<Derived, Base, Derived...> && ...), "the list of Members must start with the base's");
  (detail::Kind<Base>::template Add<Derived>(), ...);
}

}  // namespace quillon
