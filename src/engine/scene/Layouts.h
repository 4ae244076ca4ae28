#pragma once
#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Object.h"

namespace quillon {

/// The templates of the game, one in each layout file, read when they are first asked for and kept for the run.
///
///     { "name": "Close", "rect": { "anchor": "topRight", "size": [110, 110] },
///       "Image": { "Sprite": "button/close" },
///       "Button": { "Clicked": ["Popup.ClosePopupClick", true] } }
///
/// Names in capitals are components, with their designer fields. `"layout": "Panel"` puts a copy of another layout
/// here: what else is written then changes the copy, and its `children` are matched by name (or path) before they are
/// added. Whatever is wrong is logged with file, object and field, and the rest of the layout stands.
class Layouts {
 public:
  /// Where the files are; subfolders are searched too.
  static void Open(const std::filesystem::path& folder);
  /// Forgets all templates, so that files are read anew.
  static void Clear();

  /// None for a missing or unreadable file.
  static Object* Find(std::string_view name);
  /// The template's component of a class.
  template <class T>
  static T* Find(std::string_view name) {
    Object* root = Find(name);
    return root ? root->Get<T>() : nullptr;
  }
  static std::vector<std::string> Names();

  /// Builds a template from a text; for tests and tools.
  static Object* Read(std::string_view text, std::string_view source);
};

}  // namespace quillon
