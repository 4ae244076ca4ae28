/*
 * Binds a name such as "Popup.Close" to a method of a living component while JSON is read, and
 * calls it later. Read settles the target first and then looks up the method in the list of the
 * target's type; the call works with nothing but the stored target, method and constant.
 */
#include "engine/scene/Action.h"

#include "engine/core/Text.h"

namespace quillon {

void Action::operator()(const JsonValue& value) const {
  Component* target = target_.Get();
  // A bound constant goes before the caller's value, and a null one counts as none.
  if (method_ && target) method_->Call(*target, constant_.IsNull() ? value : constant_);
}

static Component* FindByClass(const Object& object, std::string_view name) {
  for (Component* component : object.Components()) {
    // Compares the exact class name, so a component of a derived class isn't found under its
    // base's name.
    if (component->Type().Name == name) return component;
  }
  return nullptr;
}

static Component* FindBelow(const Object& object, std::string_view name) {
  if (Component* found = FindByClass(object, name)) return found;
  for (Object* child : object.Children()) {
    if (Component* found = FindBelow(*child, name)) return found;
  }
  return nullptr;
}

bool TypeTrait<Action>::Read(JsonReader& reader, JsonNode json, Action& value) {
  value = {};
  JsonNode name = json;
  if (json.Kind() == JsonKind::List) {
    if (json.Count() != 2) return reader.Report("an action has a name and at most one constant");
    auto items = json.Items();
    auto second = ++items.begin();
    name = *items.begin();
    value.constant_ = JsonValue(*second);
  }
  if (name.Kind() != JsonKind::Text) return reader.Expected("an action like \"Popup.Close\"", name);

  std::string_view text = name.Text(), className = text.substr(0, text.find('.'));
  LayoutNames* names = LayoutNames::Of(reader);
  if (!names) return false;
  Component* target = nullptr;
  // Goes upward from the object being read, itself included, and settles on the first match. If
  // that component lacks the method, no farther one is tried.
  for (Object* object = names->Current(); object && !target; object = object->Parent()) {
    target = FindByClass(*object, className);
  }
  if (!target && names->Root()) target = FindBelow(*names->Root(), className);
  if (!target) return reader.Report(JoinText("no ", className, " in this layout"));

  for (const MethodInfo& method : target->Type().Methods) {
    // For "Popup.Close" the class name has 5 letters, so the method starts at 6. Without a dot
    // this would lie past the end, where substr throws; std::min makes it an empty name.
    if (text.substr(std::min(text.size(), className.size() + 1)) != method.Name) continue;
    if (!method.TakesValue && !value.constant_.IsNull()) return reader.Report(JoinText(text, " takes no constant"));
    // Set only when everything has matched, so after a failed reading the action counts as
    // unbound.
    value.target_ = target;
    value.method_ = &method;
    return true;
  }
  return reader.Report(JoinText("no action ", text));
}

void TypeTrait<Action>::Write(JsonWriter& writer, const Action& value) {
  writer.Text(value.method_ ? value.method_->Name : std::string_view());
}

// Lets the copying of a tree lead the action to the copied component instead of the original.
void TypeTrait<Action>::VisitReferences(Action& value, ReferenceVisitor& visitor) {
  TypeTrait<Ref<Component>>::VisitReferences(value.target_, visitor);
}

}  // namespace quillon
