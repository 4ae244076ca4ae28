#pragma once
#include "engine/core/Fields.h"
#include "engine/core/Text.h"
#include "engine/scene/Object.h"

namespace quillon {

/// What a layout's texts can name while it is read.
class LayoutNames : public JsonContext {
 public:
  /// The object that a reference means: `"."` for the one that holds the field, a name or a path for one below it or
  /// elsewhere in the layout, `{"layout": "Tile"}` for the template of another layout. None is reported.
  virtual Object* Find(JsonReader& reader, JsonNode json) = 0;
  /// The object whose component is being read, and the top of its layout; none in assets.
  virtual Object* Current() = 0;
  virtual Object* Root() = 0;

  static LayoutNames* Of(JsonReader& reader);
};

/// References as designer fields: to objects, to components of a class, or to whatever implements an interface.
template <class T>
struct TypeTrait<Ref<T>> {
  static bool Read(JsonReader& reader, JsonNode json, Ref<T>& value) {
    LayoutNames* names = LayoutNames::Of(reader);
    Object* object = names ? names->Find(reader, json) : nullptr;
    if (!object) return false;
    if constexpr (std::is_same_v<T, Object>) {
      value = object;
    } else {
      value = object->Get<T>();
      if (!value) return reader.Report(JoinText(object->Path(), " has no ", TypeName<T>()));
    }
    return true;
  }
  static void Write(JsonWriter& writer, const Ref<T>& value) {
    if constexpr (std::is_base_of_v<Mortal, T>) {
      writer.Text(value ? value->Describe() : "");
    } else {
      writer.Text(value ? dynamic_cast<const Mortal&>(*value).Describe() : "");
    }
  }
  static void VisitReferences(Ref<T>& value, ReferenceVisitor& visitor) {
    T* thing = value.Get();
    if (!thing) return;
    Mortal* mortal;
    if constexpr (std::is_base_of_v<Mortal, T>) {
      mortal = thing;
    } else {
      mortal = dynamic_cast<Mortal*>(thing);
    }
    Mortal* other = visitor.Redirect(mortal);
    if (other != mortal) value = dynamic_cast<T*>(other);
  }
};

}  // namespace quillon
