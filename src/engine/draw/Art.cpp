#include "engine/draw/Art.h"

#include <thread>

#include "engine/core/Fields.h"
#include "engine/core/Log.h"

namespace quillon {

std::unique_ptr<Atlas> Art::atlas_;

static std::jthread panelReader;

/// A popup needs all its panels in its first frame, and shouldn't have to wait for the disk then.
static void ReadPanels(const std::stop_token& stop, std::span<const Sprite> sprites) {
  constexpr int pixelsOfAPage = 1024;
  for (const Sprite& sprite : sprites) {
    if (sprite.Border.IsEmpty() || stop.stop_requested()) continue;
    const volatile std::uint32_t* pixels = sprite.Pixels.Pixels;
    for (int at = 0; at < sprite.Pixels.Width * sprite.Pixels.Height; at += pixelsOfAPage) (void)pixels[at];
  }
}

void Art::Open(const std::filesystem::path& file) {
  Close();
  try {
    atlas_ = std::make_unique<Atlas>(file);
  } catch (const std::exception& failure) {
    Log::Error("The game has no pictures: ", failure.what());
  }
}

void Art::Close() {
  panelReader = {};
  atlas_.reset();
}

const Sprite* Art::Find(std::string_view name) { return atlas_ ? atlas_->Find(name) : nullptr; }

void Art::KeepOnly(std::span<const DrawItem> shown) {
  if (!atlas_) return;
  atlas_->KeepOnly(shown);
  if (!panelReader.joinable()) panelReader = std::jthread(ReadPanels, atlas_->Sprites());
}

bool TypeTrait<SpriteRef>::Read(JsonReader& reader, JsonNode json, SpriteRef& value) {
  std::string name;
  if (!TypeOf<std::string>().Read(reader, json, &name)) return false;
  value = name.empty() ? SpriteRef() : SpriteRef(name);
  return value || name.empty() || reader.Report("there is no picture \"" + name + "\"");
}

void TypeTrait<SpriteRef>::Write(JsonWriter& writer, const SpriteRef& value) {
  writer.Text(value ? std::string_view(value->Name) : std::string_view());
}

}  // namespace quillon
