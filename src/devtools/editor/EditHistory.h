#pragma once
#include <string>
#include <vector>

#include "data/levels/LevelCreateData.h"
#include "devtools/editor/TileGroups.h"

namespace quillon {

/// A level with its groups, as it was at one moment.
struct Draft {
  LevelCreateData Level;
  TileGroups::Keys Groups;
};

/// The drafts that the open level has gone through, so that the designer can go back and forth. It knows no single kind
/// of change: it is shown the level, and sees for itself whether anything is new. What is typed beside the tiles is no
/// part of it.
class EditHistory {
 public:
  /// A change forgets the drafts that were undone.
  void Notice(const LevelCreateData& level, TileGroups::Keys groups);
  void Clear() { *this = {}; }

  // The draft to lay out, on the layer where it differs from the present one; none at the end of the way.
  std::optional<Draft> Undo();
  std::optional<Draft> Redo();

 private:
  std::vector<Draft> drafts_;
  std::size_t present_ = 0;
  std::string presentText_;
};

}  // namespace quillon
