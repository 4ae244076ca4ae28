/*
 * Describes member functions as plain records, so that they can be called by name with a JSON
 * value. A class lists its functions in Methods, whose AddTo appends one record for each Method in
 * the order listed. The signature picks a MethodOf specialization, whose Call casts the component
 * to the class and converts the value with ValueAs.
 */
#pragma once
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/core/EnumNames.h"
#include "engine/core/json/JsonValue.h"
#include "engine/core/types/CompilerNames.h"

namespace quillon {

class Component;

/// A member function that layouts can bind to a button, a toggle, an animation's event.
struct MethodInfo {
  std::string_view Name;
  bool TakesValue;
  // Throws std::bad_cast when the component is not of the function's class.
  void (*Call)(Component& component, const JsonValue& value);
};

namespace detail {

// bool is tested before the integers, since it is an integral type too. An enum takes a name or a
// number; an unknown name gives its zero value.
template <class T>
T ValueAs(const JsonValue& value) {
  if constexpr (std::is_same_v<T, bool>) {
    return value.Bool();
  } else if constexpr (std::is_enum_v<T>) {
    return value.Kind() == JsonKind::Text ? EnumValue<T>(value.Text()).value_or(T()) : T(value.Integer());
  } else if constexpr (std::is_integral_v<T>) {
    return T(value.Integer());
  } else if constexpr (std::is_floating_point_v<T>) {
    return T(value.Real());
  } else {
    return T(value.Text());
  }
}

// Left undefined, so listing a const function or one with two parameters does not compile.
template <auto Function>
struct MethodOf;
template <class Class, class Result, Result (Class::*Function)()>
struct MethodOf<Function> {
  static constexpr bool TakesValue = false;
  static void Call(Component& component, const JsonValue&) { (dynamic_cast<Class&>(component).*Function)(); }
};
template <class Class, class Result, class Value, Result (Class::*Function)(Value)>
struct MethodOf<Function> {
  static constexpr bool TakesValue = true;
  // A parameter of type const std::string& gets a temporary std::string that lives until the call
  // returns.
  static void Call(Component& component, const JsonValue& value) {
    (dynamic_cast<Class&>(component).*Function)(ValueAs<std::remove_cvref_t<Value>>(value));
  }
};

}  // namespace detail

template <auto Function>
struct Method {
  static void AddTo(std::vector<MethodInfo>& methods) {
    using Info = detail::MethodOf<Function>;
    methods.push_back({MemberName<Function>(), Info::TakesValue, &Info::Call});
  }
};

/// The functions of a class that layouts can bind, behind those of its base:
///   using Actions = Methods<BasePopup::Actions, Method<&LevelFailPopup::PlayOnClicked>>;
template <class... Parts>
struct Methods {
  static void AddTo(std::vector<MethodInfo>& methods) { (Parts::AddTo(methods), ...); }
};

}  // namespace quillon
