/*
 * Keeps an index from asset names to JSON files and reads a file into a record when Find in the
 * header asks for it. Open has to run before the first Find, as it fills the index. Find remembers
 * failures too, as empty records, until Clear.
 */
#include "engine/scene/Assets.h"

#include "engine/core/Log.h"
#include "engine/core/json/Json.h"
#include "engine/scene/Layouts.h"
#include "engine/scene/References.h"
#include "engine/system/Files.h"

namespace quillon {

std::map<std::string, std::filesystem::path, std::less<>> Assets::files_;
std::map<std::pair<std::string, std::type_index>, std::shared_ptr<void>> Assets::records_;

namespace {

/// Assets stand in no tree: their references lead to the templates of layouts alone.
class AssetNames : public LayoutNames {
 public:
  Object* Find(JsonReader& reader, JsonNode json) override {
    JsonNode layout = json["layout"];
    if (layout.Kind() != JsonKind::Text) {
      reader.Expected("a layout like {\"layout\": \"Tile\"}", json);
      return nullptr;
    }
    std::string_view name = layout.Text();
    Object* found = Layouts::Find(name);
    if (!found) reader.Report(JoinText("no layout ", name));
    return found;
  }
  // With neither a current object nor a root, a search for an action's target has nowhere to look
  // and finds none.
  Object* Current() override { return nullptr; }
  Object* Root() override { return nullptr; }
};

}  // namespace

void Assets::Open(std::initializer_list<std::filesystem::path> folders) {
  Clear();
  files_.clear();
  // merge leaves out names that are already there, so the earlier folder wins when two have a file
  // of the same name.
  for (const std::filesystem::path& folder : folders) files_.merge(JsonFilesIn(folder));
}

// Records still held elsewhere live on through their shared pointers; the next Find reads a new
// one.
void Assets::Clear() { records_.clear(); }

bool Assets::Read(std::string_view name, const TypeInfo& type, void* value) {
  auto file = files_.find(name);
  std::optional<std::string> text = file == files_.end() ? std::nullopt : ReadWholeFile(file->second);
  // Covers an unknown name and an unreadable file alike. Past this point the file is certainly in
  // the index.
  if (!text) {
    Log::Warning("There is no asset ", name);
    return false;
  }
  AssetNames names;
  return detail::ReadJson(
      *text, type, value,
      {.Rules = JsonRules::Designed, .Source = file->second.filename().native(), .Context = &names});
}

}  // namespace quillon
