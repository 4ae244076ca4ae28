#pragma once
#include <string>
#include <vector>

#include "devtools/editor/OpenDraft.h"

namespace quillon {

/// The drafts that the open level has gone through, so that the designer can go back and forth. It knows no single kind
/// of change: it is shown the level, and sees for itself whether anything is new. What is typed beside the tiles is no
/// part of it.
class EditHistory {
 public:
  /// A change forgets the drafts that were undone.
  void Notice(const Draft& draft);
  void Clear() { *this = {}; }
  /// Whether there is a way back.
  bool HasPast() const { return present_ > 0; }

  // The draft to lay out, on the layer where it differs from the present one; none at the end of the way.
  std::optional<Draft> Undo();
  std::optional<Draft> Redo();

 private:
  std::vector<Draft> drafts_;
  std::size_t present_ = 0;
  std::string presentText_;
};

}  // namespace quillon
