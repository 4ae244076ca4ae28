/*
 * Turns JSON layouts into object templates and keeps those read from files by name. A lookup goes
 * to the kept templates first, then to the list of files made by Open; a parsed document is handed
 * to a LayoutBuilder. That one works in two passes: it makes the tree, sets names and places and
 * adds components while queuing their fields, then reads the queued fields. In the second pass the
 * builder is also the reader's context, so references are looked up in the finished tree. A layout
 * that names another one leads back into the lookup, which starts a builder of its own.
 */
#include "engine/scene/Layouts.h"

#include <map>

#include "engine/core/Log.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/References.h"
#include "engine/system/Files.h"

namespace quillon {
namespace {

// Layout name to path. It survives Clear, so templates can be read again without another Open.
std::map<std::string, std::filesystem::path, std::less<>> files;
// A null entry marks a layout whose text could not be parsed or whose root is not made yet. Find
// returns it as it stands, so a broken file is parsed and logged once until Clear.
std::map<std::string, Object*, std::less<>> templates;

/// How an object hangs on its parent: the layout's words for anchors.
struct AnchorName {
  std::string_view Name;
  Vec2 Min, Max;
};
// x runs from 0 at the left to 1 at the right, y from 0 at the bottom to 1 at the top. Equal Min
// and Max pin to a point; where they differ, the rect stretches along that axis: stretchTop spans
// x from 0 to 1 at y 1.
constexpr AnchorName anchorNames[] = {
    {"center", {.5f, .5f}, {.5f, .5f}}, {"top", {.5f, 1}, {.5f, 1}},      {"bottom", {.5f, 0}, {.5f, 0}},
    {"left", {0, .5f}, {0, .5f}},       {"right", {1, .5f}, {1, .5f}},    {"topLeft", {0, 1}, {0, 1}},
    {"topRight", {1, 1}, {1, 1}},       {"bottomLeft", {0, 0}, {0, 0}},   {"bottomRight", {1, 0}, {1, 0}},
    {"stretch", {0, 0}, {1, 1}},        {"stretchTop", {0, 1}, {1, 1}},   {"stretchBottom", {0, 0}, {1, 0}},
    {"stretchLeft", {0, 0}, {0, 1}},    {"stretchRight", {1, 0}, {1, 1}}, {"stretchAcross", {0, .5f}, {1, .5f}},
    {"stretchUp", {.5f, 0}, {.5f, 1}},
};

struct RectValues {
  std::string anchor;
  std::optional<Vec2> min, max;  ///< anchors that have no name
  std::optional<Vec2> pivot, at, size;
  std::vector<float> margins;  ///< left, bottom, right, top: distances from the anchors
  using Members =
      Fields<Field<&RectValues::anchor>, Field<&RectValues::min>, Field<&RectValues::max>, Field<&RectValues::pivot>,
             Field<&RectValues::at>, Field<&RectValues::size>, Field<&RectValues::margins>>;
};

/// Builds one template. All objects and components come first, then their fields are filled, so that references can
/// name whatever stands in the file.
class LayoutBuilder : public LayoutNames {
 public:
  // An empty name builds a template that is not kept in the map. The name is held as a view, so
  // its text must outlive the builder.
  LayoutBuilder(std::string_view source, std::string_view name)
      : reader_({.Rules = JsonRules::Designed, .Source = source, .Context = this}), name_(name) {}

  Object* Build(JsonNode json) {
    root_ = &MakeObject(json);
    // Entered before anything is filled, so that a reference from inside to this same layout finds
    // the root instead of the null entry.
    if (!name_.empty()) templates[std::string(name_)] = root_;
    Fill(*root_, json, IsCopy(json));
    for (const Pending& pending : pending_) ReadFields(pending);
    return root_;
  }

 private:
  struct Pending {
    Component* What;
    JsonNode Fields;
  };

  Object& MakeObject(JsonNode json) {
    JsonNode layout = json["layout"];
    // A missing layout is reported and replaced by a blank object, so the members and children
    // written here still have somewhere to go.
    if (layout.Kind() == JsonKind::Text) {
      if (Object* original = Layouts::Find(layout.Text())) return CopyTemplate(*original);
      reader_.Report(JoinText("no layout ", layout.Text()));
    }
    return Object::MakeTemplate("");
  }

  static bool IsCopy(JsonNode json) { return !json["layout"].IsNull(); }

  /// Of an object that came with a copied layout, children may be there already.
  void Fill(Object& object, JsonNode json, bool isCopied) {
    if (json.Kind() != JsonKind::Object) {
      reader_.Expected("an object", json);
      return;
    }
    current_ = &object;
    JsonNode name = json["name"];
    // A name with a slash is a path that served to find the child. "Buttons/Close" must not become
    // the name of the object Close, and FindChild, which splits at slashes, could not find such a
    // name again.
    if (name.Kind() == JsonKind::Text && name.Text().find('/') == std::string_view::npos) {
      object.SetName(std::string(name.Text()));
    }
    ReadMembers(object, json);
    for (JsonNode child : json["children"].Items()) FillChild(object, child, isCopied);
  }

  /// All but the children, whose problems are told by their own paths.
  void ReadMembers(Object& object, JsonNode json) {
    const std::string path = object.Path();
    JsonReader::Step step(reader_);
    step.Record = path;
    for (auto [key, value] : json.Members()) {
      step.Name = key;
      if (key == "name" || key == "layout" || key == "children" || key == "comment") continue;
      if (!key.empty() && key[0] >= 'A' && key[0] <= 'Z') {
        AddComponents(object, key, value);
      } else if (!ReadProperty(object, key, value)) {
        reader_.Report("unknown name");
      }
    }
  }

  // Looks for an existing child only below a copy, and only for an entry with a name and no layout
  // of its own. If a copied Panel has a Title, {"name": "Title", "active": false} changes that
  // one, while the same entry with a "layout" adds another child. The flag passes on to the
  // grandchildren, which came with the copy too.
  void FillChild(Object& parent, JsonNode json, bool mayBeThere) {
    JsonNode name = json["name"];
    mayBeThere &= name.Kind() == JsonKind::Text && !IsCopy(json);
    Object* there = mayBeThere ? parent.FindChild(name.Text()) : nullptr;
    Object& child = there ? *there : MakeObject(json);
    // Hung up before it is filled, so that problems are reported with the full path.
    if (!there) child.SetParent(&parent);
    Fill(child, json, there || IsCopy(json));
  }

  // Tells whether the key is a property at all. A known key with a bad value still gives true, or
  // it would be reported as an unknown name too.
  bool ReadProperty(Object& object, std::string_view key, JsonNode value) {
    Transform& place = object.Place();
    if (key == "active") return object.SetActive(ReadAs<bool>(value, true)), true;
    if (key == "tag") return object.SetTag(ReadAs<std::string>(value, {})), true;
    if (key == "at") return place.SetLocalPosition(ReadAs<Vec3>(value, {})), true;
    if (key == "turn") return place.SetLocalRotation({0, 0, ReadAs<float>(value, 0)}), true;
    if (key == "rotation") return place.SetLocalRotation(ReadAs<Vec3>(value, {})), true;
    if (key == "scale") {
      bool isOne = value.Kind() != JsonKind::List;
      return isOne ? place.SetLocalScale(ReadAs<float>(value, 1)) : place.SetLocalScale(ReadAs<Vec3>(value, {1, 1, 1})),
             true;
    }
    if (key == "rect") return ReadRect(place, value), true;
    return false;
  }

  // Reads over the given value, so whatever the read leaves untouched keeps the fallback.
  template <class T>
  T ReadAs(JsonNode json, T otherwise) {
    TypeOf<T>().Read(reader_, json, &otherwise);
    return otherwise;
  }

  // The order matters: named anchors, then explicit ones, then margins, and last size and
  // position, so that the more specific entries have the final word.
  void ReadRect(Transform& place, JsonNode json) {
    RectValues values = ReadAs<RectValues>(json, {});
    place.AddRect();
    if (!values.anchor.empty()) {
      const AnchorName* anchor = std::find_if(std::begin(anchorNames), std::end(anchorNames),
                                              [&](const AnchorName& one) { return one.Name == values.anchor; });
      if (anchor == std::end(anchorNames)) {
        reader_.Report(JoinText("no anchor ", values.anchor));
      } else {
        place.SetAnchors(anchor->Min, anchor->Max);
        // A stretched rect starts without extra size, so one brought along by a copy does not
        // linger. For a point the size stays as it was.
        if (anchor->Min != anchor->Max) place.SetSizeDelta({});
      }
    }
    // A side that is not given keeps its present value, which may come from the named anchor:
    // "stretch" with min [0, .5] spans from (0, .5) to (1, 1).
    if (values.min || values.max) {
      place.SetAnchors(values.min.value_or(place.AnchorMin()), values.max.value_or(place.AnchorMax()));
    }
    if (values.pivot) place.SetPivot(*values.pivot);
    if (values.margins.size() == 4) {
      // Right and top count inwards from the upper anchor and so change sign: [10, 20, 30, 40]
      // becomes (10, 20) and (-30, -40).
      place.SetOffsets({values.margins[0], values.margins[1]}, {-values.margins[2], -values.margins[3]});
    } else if (!values.margins.empty()) {
      reader_.Report("margins are left, bottom, right and top");
    }
    if (values.size) place.SetSizeDelta(*values.size);
    if (values.at) place.SetAnchoredPosition(*values.at);
  }

  void AddComponents(Object& object, std::string_view name, JsonNode fields) {
    const ComponentType* type = ComponentType::Find(name);
    if (!type) {
      reader_.Report("unknown component, or not in its folder's list");
      return;
    }
    // Several of one class are a list. Those that a copied layout brought along are filled first.
    std::vector<JsonNode> all;
    for (JsonNode one : fields.Items()) all.push_back(one);
    if (fields.Kind() != JsonKind::List) all.push_back(fields);
    std::vector<Component*> there;
    // Gathered before anything is added, and by exact class: a derived component does not count.
    // With two Images there and a list of three, the first two are filled and the third is added.
    for (Component* component : object.Components()) {
      if (&component->Type() == type) there.push_back(component);
    }
    for (std::size_t i = 0; i < all.size(); ++i) {
      pending_.push_back({i < there.size() ? there[i] : &object.Add(*type), all[i]});
    }
  }

  void ReadFields(const Pending& pending) {
    current_ = &pending.What->Owner();
    std::string path = current_->Path();
    JsonReader::Step step(reader_);
    step.Record = path;
    step.Name = pending.What->Type().Name;
    JsonNode enabled = pending.Fields["enabled"];
    // Anything but true or false leaves the component switched as it is.
    if (enabled.Kind() == JsonKind::Bool) pending.What->SetEnabled(enabled.Bool());
    // The cast to void gives the address of the whole object, which differs from the Component
    // pointer where that base does not come first.
    pending.What->Type().Fields->Read(reader_, pending.Fields, dynamic_cast<void*>(pending.What), "enabled");
  }

  // What references mean.

  Object* Current() override { return current_; }
  Object* Root() override { return root_; }

  Object* Find(JsonReader& reader, JsonNode json) override {
    if (json.Kind() == JsonKind::Object && json["layout"].Kind() == JsonKind::Text) {
      std::string_view name = json["layout"].Text();
      Object* found = Layouts::Find(name);
      if (!found) reader.Report(JoinText("no layout ", name));
      return found;
    }
    if (json.Kind() != JsonKind::Text) {
      reader.Expected("the name of an object", json);
      return nullptr;
    }
    std::string_view name = json.Text();
    if (name == ".") return current_;
    std::vector<Object*> found;
    // The nearer scope decides. With a Label in each of two rows, a component on one row gets its
    // own Label; one on the root finds two, which is reported and gives none. The starting objects
    // themselves are not matched by name.
    for (Object* start : {current_, root_}) {
      Collect(*start, name, found);
      if (!found.empty()) break;
    }
    if (found.size() == 1) return found[0];
    reader.Report(JoinText(found.empty() ? "no object " : "more than one object ", name));
    return nullptr;
  }

  /// All below an object whose path ends with that name.
  static void Collect(Object& object, std::string_view name, std::vector<Object*>& found) {
    // For "Buttons/Close", every Buttons at any depth is asked for its Close. The search goes on
    // below a match, so that a second one is noticed.
    std::string_view first = name.substr(0, name.find('/'));
    for (Object* child : object.Children()) {
      if (child->Name() == first) {
        Object* end = first.size() == name.size() ? child : child->FindChild(name.substr(first.size() + 1));
        if (end) found.push_back(end);
      }
      Collect(*child, name, found);
    }
  }

  JsonReader reader_;
  std::string_view name_;
  Object* root_ = nullptr;
  Object* current_ = nullptr;
  std::vector<Pending> pending_;
};

}  // namespace

// The cast is unchecked: a context set on a reader that comes here must be a LayoutNames. Without
// one the result is null, which callers have to test.
LayoutNames* LayoutNames::Of(JsonReader& reader) {
  if (!reader.Options().Context) reader.Report("a reference outside of a layout");
  return static_cast<LayoutNames*>(reader.Options().Context);
}

void Layouts::Open(const std::filesystem::path& folder) {
  // Otherwise templates from the former folder would answer for files of the same name in the new
  // one.
  Clear();
  files = JsonFilesIn(folder);
}

// The map is emptied before the templates are freed, so that a lookup during their end can't
// return one of them. Plain pointers from earlier lookups must not be used afterwards.
void Layouts::Clear() {
  for (auto& [name, root] : std::exchange(templates, {})) {
    if (root) Object::FreeTemplate(*root);
  }
}

Object* Layouts::Find(std::string_view name) {
  if (auto known = templates.find(name); known != templates.end()) return known->second;
  auto file = files.find(name);
  if (file == files.end()) return nullptr;
  std::optional<std::string> text = ReadWholeFile(file->second);
  // No entry is made here, so an unreadable file is tried again at the next request.
  if (!text) return nullptr;

  std::string source = file->second.filename();
  JsonDocument document(*text);
  templates[std::string(name)] = nullptr;  // in case it asks for itself before there is anything
  if (!document.Error().empty()) {
    Log::Error(source, ": ", document.Error());
    return nullptr;
  }
  return LayoutBuilder(source, name).Build(document.Root());
}

// In alphabetical order, and from the list of files: a name here may belong to a layout that was
// not read yet or can't be.
std::vector<std::string> Layouts::Names() {
  std::vector<std::string> names;
  for (const auto& [name, path] : files) names.push_back(name);
  return names;
}

// The result is not in the map, so Clear does not free it; the caller does, with FreeTemplate.
Object* Layouts::Read(std::string_view text, std::string_view source) {
  JsonDocument document(text);
  if (!document.Error().empty()) {
    Log::Error(source, ": ", document.Error());
    return nullptr;
  }
  return LayoutBuilder(source, {}).Build(document.Root());
}

}  // namespace quillon
