/*
 * Keeps one pressed tile per finger and a first-in, first-out queue of tapped ones.
 */
#include "gameplay/scene/Taps.h"

namespace quillon {

void Taps::Touch(TileItem* tile, IGameplayInput::Touch touch, int touchId) {
  Ref<TileItem>& held = pressed_.at(std::size_t(touchId));
  // Sliding to another tile releases the former one, unless it is already being collected.
  if (held && held.Get() != tile && !held->Collecting) held->ClickReleasedOutside();
  held = touch == IGameplayInput::Touch::Press ? tile : nullptr;
}

void Taps::CheckToReleaseTile(int touchId) {
  Ref<TileItem>& held = pressed_.at(std::size_t(touchId));
  if (!held || held->Collecting || held->Moving) return;
  held->ClickReleasedOutside();
  held = nullptr;
}

void Taps::ReleasePressedTiles() {
  for (Ref<TileItem>& tile : pressed_) {
    if (tile && !tile->Collecting) tile->ClickReleasedOutside();
    tile = nullptr;
  }
}

Ref<TileItem> Taps::TakeNext() {
  // The queue must not be empty: ask `IsAnyWaiting` first.
  const Ref<TileItem> tile = queue_.front();
  queue_.pop_front();
  return tile && !tile->IsCollected ? tile : nullptr;  // a joker may have cost it
}

void Taps::HandBack() {
  // The queue is emptied before the first tile is told, so the loop runs over its own list.
  for (const Ref<TileItem>& tile : std::exchange(queue_, {})) tile->CancelCollect();
}

}  // namespace quillon
