#include "engine/core/Ref.h"

#include <limits>

namespace quillon {

// Slot 0 lives in a generation that no reference has, so that an empty reference needs no test of its own.
std::vector<std::uint32_t> Mortal::generations_{1};

static std::vector<std::uint32_t>& FreeSlots() {
  static std::vector<std::uint32_t> slots;
  return slots;
}

Mortal::Mortal() {
  if (FreeSlots().empty()) {
    slot_ = std::uint32_t(generations_.size());
    generations_.push_back(1);
  } else {
    slot_ = FreeSlots().back();
    FreeSlots().pop_back();
  }
  generation_ = generations_[slot_];
}

Mortal::~Mortal() { EndReferences(); }

void Mortal::EndReferences() {
  if (IsObjectDestroyed()) return;
  // A slot that has used up its numbers is never given out again, so no old reference can meet a stranger.
  if (++generations_[slot_] != std::numeric_limits<std::uint32_t>::max()) FreeSlots().push_back(slot_);
}

}  // namespace quillon
