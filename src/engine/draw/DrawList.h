#pragma once
#include <span>
#include <vector>

#include "engine/draw/Drawable.h"

namespace quillon {

/// All that can be seen, in one order from back to front. The renderer walks it forwards, the finger backwards.
class DrawList {
 public:
  struct Entry {
    Drawable* What;
    float Alpha;
    PixelRect Clip;
    const Recoloring* Colors;
    float RestingScale;
    bool TakesTaps;
  };

  /// Looks what is active now, and sorts it.
  void Gather();
  std::span<const Entry> Entries() const { return entries_; }

  /// Has everything draw itself.
  void Draw(ScaledPictures& pictures, std::vector<DrawItem>& items) const;

 private:
  struct Frame {
    const DrawFrame* What;
    std::uint32_t Around;  ///< the scope that it changes
  };
  struct Thing {
    Drawable* What;
    std::uint32_t Scope;
    std::uint32_t PlaceInTree;
    SortingPlace Outer = {};  ///< of the group it belongs to, or its own
    SortingPlace Inner = {};  ///< within the group
  };

  void Visit(const Object& object, std::uint32_t scope);
  void Sort();

  // What is in the tree. It is only walked again when something has come, gone or changed places.
  std::uint64_t edition_ = 0;
  std::vector<Frame> frames_;
  std::vector<Thing> things_;

  std::vector<DrawScope> scopes_;  ///< the world's, then one for each frame
  std::vector<Entry> entries_;
};

}  // namespace quillon
