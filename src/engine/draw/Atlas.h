#pragma once
#include <filesystem>
#include <span>
#include <string_view>
#include <thread>
#include <vector>

#include "engine/draw/DrawItem.h"
#include "engine/draw/Sprite.h"

namespace quillon {

/// All pictures of the game, made by the art baker and mapped into memory as they are. The sprites live as long as the
/// atlas does.
class Atlas {
 public:
  /// Throws a runtime_error that names the file when it is missing or damaged.
  explicit Atlas(const std::filesystem::path& file);
  ~Atlas();
  Atlas(const Atlas&) = delete;
  Atlas& operator=(const Atlas&) = delete;

  /// None when no picture has this name.
  const Sprite* Find(std::string_view name) const;
  /// Sorted by name; for tests.
  std::span<const Sprite> Sprites() const { return sprites_; }

  /// Gives back the memory of all pictures that aren't among these. The system brings back whichever is needed again.
  /// Panels and buttons stay, and are all read ahead once: a popup needs many of them in its first frame, and shouldn't
  /// have to wait for the disk then.
  void KeepOnly(std::span<const DrawItem> shown);

 private:
  void ReadSprites();
  void ReadPanels(const std::stop_token& stop) const;

  std::span<const std::byte> file_;
  std::vector<Sprite> sprites_;
  std::jthread panelReader_;
};

}  // namespace quillon
