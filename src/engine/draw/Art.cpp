/*
 * Holds the one atlas of the process behind static calls, and stores sprite fields as picture
 * names. A SpriteRef made from a name looks it up at once, so Open has to come before layouts are
 * read.
 */
#include "engine/draw/Art.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"

namespace quillon {

std::unique_ptr<Atlas> Art::atlas_;

void Art::Open(const std::filesystem::path& file) {
  Close();
  try {
    // If this throws, atlas_ stays null after Close, and Find then gives none.
    atlas_ = std::make_unique<Atlas>(file);
  } catch (const std::exception& failure) {
    Log::Error("The game has no pictures: ", failure.what());
  }
}

void Art::Close() { atlas_.reset(); }

const Sprite* Art::Find(std::string_view name) { return atlas_ ? atlas_->Find(name) : nullptr; }

void Art::KeepOnly(std::span<const DrawItem> shown) {
  if (atlas_) atlas_->KeepOnly(shown);
}

bool TypeTrait<SpriteRef>::Read(JsonReader& reader, JsonNode json, SpriteRef& value) {
  std::string name;
  if (!TypeOf<std::string>().Read(reader, json, &name)) return false;
  value = name.empty() ? SpriteRef() : SpriteRef(name);
  // An empty name is a valid none. An unknown one also leaves none in value, but is reported.
  return value || name.empty() || reader.Report("there is no picture \"" + name + "\"");
}

void TypeTrait<SpriteRef>::Write(JsonWriter& writer, const SpriteRef& value) {
  writer.Text(value ? std::string_view(value->Name) : std::string_view());
}

}  // namespace quillon
