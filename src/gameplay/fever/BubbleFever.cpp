/*
 * Keeps bubbles by tray slot and takes them away in two steps. A match moves the bubbles of its
 * slots to a waiting list and scores them at once; a later event bursts all that wait. Resetting
 * has to clear both lists.
 */
#include "gameplay/fever/BubbleFever.h"

#include "app/Feedback.h"
#include "engine/scene/Instantiate.h"

namespace quillon {

void BubbleFever::PlaceBubble(std::int32_t slot) {
  SkeletonView& bubble = Instantiate(*BubbleSkeleton, &Owner());
  // The positions must have been handed over before: at throws for a slot that has none.
  bubble.Place().SetPosition(pointPositions_.at(std::size_t(slot)));
  bubble.Owner().SetActive(true);
  spawnedBubbles_[slot] = bubble;
}

void BubbleFever::AddPointPositions(const std::vector<Vec3>& positions) {
  GameplayFeverController::AddPointPositions(positions);
  // Bubbles that already wait to burst stay where they are.
  for (const auto& [slot, bubble] : spawnedBubbles_) bubble->Place().SetPosition(positions.at(std::size_t(slot)));
}

void BubbleFever::SetBoosterSorting(bool front) const {
  for (const auto& [slot, bubble] : spawnedBubbles_) {
    bubble->Layer = front ? SortingLayer::Popup : SortingLayer::Canvas;
    bubble->Order = front ? 9999 : 1;
  }
}

void BubbleFever::Reset(float multiplier, bool initializedBySave, bool isDailyChallenge) {
  GameplayFeverController::Reset(multiplier, initializedBySave, isDailyChallenge);
  for (const auto& [slot, bubble] : std::exchange(spawnedBubbles_, {})) bubble->Owner().Destroy();
  // Matched bubbles are no longer in the map, so without this they would outlive the board.
  for (const auto& bubble : std::exchange(bubblesToPop_, {})) bubble->Owner().Destroy();
}

void BubbleFever::OnEvent(GameplayEvents::TilesMatched e) {
  if (!active_) return;
  // A triple that starts at slot 2 checks slots 2, 3 and 4; each bubble found is worth one point.
  for (std::int32_t slot = e.FirstIndex; slot < e.FirstIndex + 3; slot++) {
    const auto bubble = spawnedBubbles_.find(slot);
    if (bubble == spawnedBubbles_.end()) continue;
    // Copied before the erase, which makes the iterator invalid.
    bubblesToPop_.push_back(bubble->second);
    spawnedBubbles_.erase(bubble);
    currentScore_++;
  }
}

void BubbleFever::OnEvent(GameplayEvents::PopBubbles) {
  if (bubblesToPop_.empty()) return;
  PlaySound(Sounds::BubblePop);
  scoreParentAnimated_ = true;
  for (const auto& bubble : std::exchange(bubblesToPop_, {})) {
    bubble->Play("_BLAST");
    bubble->OnCompleted([bubble] { bubble->Owner().Destroy(); }, bubble);
  }
}

}  // namespace quillon
