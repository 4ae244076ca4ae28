#pragma once
#include <string>

#include "engine/core/json/JsonValue.h"
#include "engine/scene/References.h"

namespace quillon {

/// What a layout bound by name: "LevelFailPopup.ClosePopupClick", or with one constant ["Pager.LerpToPage", 2]. The
/// target is the nearest component of that class above the field's object, else anywhere in the layout.
class Action {
 public:
  explicit operator bool() const { return method_ != nullptr; }
  /// Calls the function with the constant, else with the value that the caller has to tell. Does nothing when none is
  /// bound or the target is gone.
  void operator()(const JsonValue& value = {}) const;
  bool operator==(const Action&) const = default;

 private:
  friend struct TypeTrait<Action>;
  Ref<Component> target_;
  const MethodInfo* method_ = nullptr;
  JsonValue constant_;
};

template <>
struct TypeTrait<Action> {
  static bool Read(JsonReader& reader, JsonNode json, Action& value);
  static void Write(JsonWriter& writer, const Action& value);
  static void VisitReferences(Action& value, ReferenceVisitor& visitor);
};

}  // namespace quillon
