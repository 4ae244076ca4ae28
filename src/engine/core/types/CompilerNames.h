#pragma once
#include <string_view>

namespace quillon {

namespace detail {

/// What follows `marker` in the compiler's description of a function, without its closing bracket.
constexpr std::string_view Described(std::string_view function, std::string_view marker) {
  function.remove_prefix(function.find(marker) + marker.size());
  return function.substr(0, function.size() - 1);
}

constexpr std::string_view LastName(std::string_view qualified) {
  const std::size_t colon = qualified.substr(0, qualified.find('<')).rfind("::");
  return colon == qualified.npos ? qualified : qualified.substr(colon + 2);
}

template <class Type>
constexpr std::string_view DescribeType() {
  return Described(__PRETTY_FUNCTION__, "[Type = ");
}

template <auto Member>
constexpr std::string_view DescribeMember() {
  return Described(__PRETTY_FUNCTION__, "[Member = ");
}

}  // namespace detail

/// The name of a class as it stands in the code, without its namespace: "UserEntity".
template <class Type>
constexpr std::string_view TypeName() {
  return detail::LastName(detail::DescribeType<Type>());
}

/// The name of a data member: `MemberName<&UserEntity::Level>()` is "Level".
template <auto Member>
constexpr std::string_view MemberName() {
  std::string_view qualified = detail::DescribeMember<Member>();
  return qualified.substr(qualified.rfind(':') + 1);
}

}  // namespace quillon
