#pragma once
#include <span>
#include <vector>

#include "engine/draw/Drawable.h"

namespace quillon {

/// All that can be seen, in one order from back to front. The renderer walks it forwards, the finger backwards.
class DrawList {
 public:
  struct Entry {
    SortingPlace Outer;  ///< of the group it belongs to, or its own
    SortingPlace Inner;  ///< within the group
    Drawable* What;
    float Alpha;
    PixelRect Clip;
    const Recoloring* Colors;
    float RestingScale;
    bool TakesTaps;
  };

  /// Walks through the world and sorts what is active.
  void Gather();
  std::span<const Entry> Entries() const { return entries_; }

  /// Has everything draw itself.
  void Draw(ScaledPictures& pictures, std::vector<DrawItem>& items) const;

 private:
  void Visit(const Object& object, DrawScope scope);
  void Add(Drawable& what, const DrawScope& scope);

  std::vector<Entry> entries_;
  std::uint32_t visited_ = 0;
};

}  // namespace quillon
