#pragma once
#include <optional>

#include "data/levels/LevelCreateData.h"
#include "devtools/editor/TileGroups.h"
#include "engine/core/ClassState.h"

namespace quillon {

/// A level with its groups, as it was at one moment.
struct Draft {
  LevelCreateData Level;
  TileGroups::Keys Groups;
  using Members = Fields<Field<&Draft::Level>, Field<&Draft::Groups>>;
};

/// The level on the designer's desk, as he has left it. It is written down at every change, with the player's data, so
/// that it lies there again after another scene, a restart or a crash.
class OpenDraft {
 public:
  /// An empty board isn't worth keeping: the one before it stays.
  static void Keep(const Draft& draft);
  /// None, with a warning, if it can't be read.
  static std::optional<Draft> Find();
  static void Forget();

 private:
  static void Write(std::string text);

  static inline ClassState<std::optional<std::string>> text_;  ///< none until it is read or written
  static inline ClassState<bool> hasWarned_;
};

}  // namespace quillon
