#pragma once
#include <string>
#include <string_view>

#include "engine/Run.h"
#include "engine/system/StringTables.h"

namespace quillon {

/// The texts of the game in the player's language.
class Localizer {
 public:
  /// The text of that key, with `smartEntry` in its place; empty if there is none.
  static std::string GetLocalizedString(std::string_view entryName, std::string_view smartEntry = {}) {
    return Run::Current().StringTables().Current()->Text(entryName, smartEntry).value_or("");
  }
};

}  // namespace quillon
