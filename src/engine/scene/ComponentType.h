#pragma once
#include <string_view>
#include <type_traits>

#include "engine/core/Fields.h"
#include "engine/scene/Component.h"

namespace quillon {

/// What the engine knows of a class of components: how layouts name it, how one is made, which fields a designer can
/// fill, and which steps it has at all (nothing is called a thousand times a frame to do nothing).
struct ComponentType {
  std::string_view Name;
  Component* (*Make)();
  const RecordInfo* Fields;
  const std::vector<MethodInfo>& Methods;  ///< what layouts can bind
  bool HasStep;
  bool HasFixedStep;

  /// A class that has fields of its own.
  struct FieldOwner {
    std::string_view Name;
    bool (*IsClassOf)(const Component& component);
  };
  /// This class and those of its bases whose fields its `Members` list.
  void (*AddFieldOwners)(std::vector<FieldOwner>& owners);

  template <class T>
  static const ComponentType& Of();

  /// Each folder of components enters its classes in one call: `ComponentType::Register<Image, Text, Button>()`.
  template <class... T>
  static void Register() {
    static_assert((ListsItsBases<T, T...> && ...), "a list of Members must start with the base's");
    (Enter(Of<T>()), ...);
  }
  /// By the name that layouts use; none for an unknown one.
  static const ComponentType* Find(std::string_view name);
  /// A line for each entered class whose `Members` leave out those of a base, in whatever folder that stands.
  static std::vector<std::string> ForgottenBases();

 private:
  static void Enter(const ComponentType& type);

  template <class Step>
  struct DeclaredBy;
  template <class Class>
  struct DeclaredBy<void (Class::*)()> {
    using Type = Class;
  };
  template <class Step>
  static constexpr bool IsOverridden = !std::is_same_v<typename DeclaredBy<Step>::Type, Component>;
};

namespace detail {

template <class Class>
bool IsClassOf(const Component& component) {
  return dynamic_cast<const Class*>(&component);
}

template <class Part>
struct OwnersOf {
  static void AddTo(std::vector<ComponentType::FieldOwner>&) {}
};
template <class... Parts>
struct OwnersOf<Fields<Parts...>> {
  static void AddTo([[maybe_unused]] std::vector<ComponentType::FieldOwner>& owners) {
    (OwnersOf<Parts>::AddTo(owners), ...);
  }
};
template <class Class, class Type, Type Class::* Member, auto Key>
struct OwnersOf<Field<Member, Key>> {
  static void AddTo(std::vector<ComponentType::FieldOwner>& owners) {
    owners.push_back({TypeName<Class>(), &IsClassOf<Class>});
  }
};

}  // namespace detail

template <class T>
const std::vector<MethodInfo>& MethodsOf() {
  static const std::vector<MethodInfo> methods = [] {
    std::vector<MethodInfo> all;
    T::Actions::AddTo(all);
    return all;
  }();
  return methods;
}

template <class T>
const ComponentType& ComponentType::Of() {
  static const ComponentType type{TypeName<T>(),
                                  []() -> Component* { return new T; },
                                  &RecordOf<T>(),
                                  MethodsOf<T>(),
                                  IsOverridden<decltype(&T::OnStep)>,
                                  IsOverridden<decltype(&T::OnFixedStep)>,
                                  &detail::OwnersOf<typename T::Members>::AddTo};
  return type;
}

}  // namespace quillon
