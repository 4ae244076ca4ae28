#pragma once
#include <filesystem>

#include "engine/system/Folders.h"
#include "engine/system/Input.h"
#include "playtest/Player.h"
#include "support/TemporaryFolder.h"

namespace quillon {

/// The game's assets, in a folder into which a test may write.
class OwnAssets {
 public:
  OwnAssets() {
    for (const auto& entry : std::filesystem::directory_iterator(Folders::Assets())) {
      const std::filesystem::path name = entry.path().filename();
      if (name != "designed" && name != "level_creator_groups.json")
        std::filesystem::create_symlink(entry, Path / name);
    }
  }

 private:
  TemporaryFolder folder_;

 public:
  const std::filesystem::path Path = folder_.Path();
};

inline void PressKey(Player& player, Key key) {
  Input::PressKey(key);
  player.Frame();
  Input::ReleaseKey(key);
  player.Frame();
}

/// In place of what the field had.
inline void FillIn(Player& player, std::string_view field, std::string_view text) {
  player.Tap(field);
  PressKey(player, Key::SelectAll);
  PressKey(player, Key::Backspace);
  player.Type(text);
}

/// Taps the frame rate until the panel is there, and turns to a category.
inline void OpenDebugPanel(Player& player, std::string_view category) {
  for (int taps = 0; taps < 5 && !player.Sees("Debug options"); taps++) player.Tap("FpsView");
  player.Tap(category);
}

}  // namespace quillon
