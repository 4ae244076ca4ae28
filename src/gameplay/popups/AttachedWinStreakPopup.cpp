/*
 * Fills a ladder of numbered slots, marks the player's step and shows a shaking chest at each
 * checkpoint in view. SetStreakLadderUI walks the slots and calls ShowChest for those with a
 * checkpoint, and ChestClick reveals the reward of a tapped one. The endless shaking is stopped
 * when the popup is destroyed.
 */
#include "gameplay/popups/AttachedWinStreakPopup.h"

#include <algorithm>

#include "engine/core/Random.h"
#include "engine/tween/Tweens.h"
#include "features/chests/StreakChestDisplay.h"
#include "features/streak/StreakData.h"

namespace quillon {

void AttachedWinStreakPopup::OnCreated() {
  BaseSubOffer::OnCreated();
  // All platforms start hidden, and ShowChest turns on those that are needed.
  for (const LadderSlot& slot : Slots) slot.ChestPlatform->SetActive(false);
}

void AttachedWinStreakPopup::OnDestroyed() {
  BaseSubOffer::OnDestroyed();
  for (const Tween& tween : chestTweens_) tween.Kill();
}

void AttachedWinStreakPopup::SetStreakLadderUI(std::int32_t upperLimit, std::int32_t step,
                                               std::span<const StreakCheckpoint> checkpoints) {
  // The last slot shows the limit and each one before it one less: five slots with a limit of 10
  // show 6 to 10. The index is unsigned, so it is tested before it is lowered.
  for (std::size_t i = Slots.size(); i-- > 0;) {
    const LadderSlot& slot = Slots[i];
    const std::int32_t value = upperLimit - std::int32_t(Slots.size() - 1 - i);
    slot.Value->SetContent(std::to_string(value));
    if (value <= step) slot.InnerFrame->Sprite = GreenFrame;
    if (value == step) {
      PlayerMarkerImage->SetActive(true);
      PlayerMarkerImage->Place().SetPosition(slot.OuterFrame->Place().Position());
    }
    const auto checkpoint = std::ranges::find(checkpoints, value, &StreakCheckpoint::Step);
    if (checkpoint != checkpoints.end()) ShowChest(i, *checkpoint);
  }
}

void AttachedWinStreakPopup::ShowChest(std::size_t slot, const StreakCheckpoint& checkpoint) {
  const LadderSlot& place = Slots[slot];
  place.ChestPlatform->SetActive(true);
  // A chest index outside the list, negative ones included, leaves the sprite as it was.
  if (std::size_t(checkpoint.ChestIndex) < ClosedChests.size()) {
    place.Chest->Sprite = ClosedChests[std::size_t(checkpoint.ChestIndex)];
  }
  place.Reward->Initialize(checkpoint);
  // Beside the chest, where there is room.
  const float aside = slot < 2 ? -510 : 350;
  place.Reward->Place().SetAnchoredPosition(place.ChestPlatform->Place().AnchoredPosition() + Vec2(aside, 187));
  // The tween loops forever, so it is kept for OnDestroyed to kill. The random delay of one to two
  // seconds keeps the chests from shaking in step.
  chestTweens_.push_back(
      Tweens::PunchRotation(&place.Chest->Owner(), {0, 0, 8}, 1.2f, 4).Delay(Random::Shared().Float(1, 2)).Loops(-1));
}

void AttachedWinStreakPopup::ChestClick(std::int32_t slot) {
  // An index outside the slots makes at() throw.
  Slots.at(std::size_t(slot)).Reward->Owner().SetActive(true);
}

}  // namespace quillon
