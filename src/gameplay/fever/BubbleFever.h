#pragma once
#include <map>
#include <vector>

#include "engine/draw/animation/SkeletonView.h"
#include "gameplay/fever/GameplayFeverController.h"

namespace quillon {

/// Bubbles on slots of the tray, which burst when a triple clears there. No event of that kind runs today, so that
/// nobody places them.
class BubbleFever final : public GameplayFeverController,
                          public IEventReceiver<GameplayEvents::TilesMatched>,
                          public IEventReceiver<GameplayEvents::PopBubbles> {
 public:
  Ref<SkeletonView> BubbleSkeleton;  ///< a template
  using Members = Fields<GameplayFeverController::Members, Field<&BubbleFever::BubbleSkeleton>>;

  void PlaceBubble(std::int32_t slot);
  /// In front of the dim while a booster works.
  void SetBoosterSorting(bool front) const;

  void Reset(float multiplier, bool initializedBySave, bool isDailyChallenge) override;
  void AddPointPositions(const std::vector<Vec3>& positions) override;
  void OnEvent(GameplayEvents::TilesMatched e) override;
  void OnEvent(GameplayEvents::PopBubbles) override;

 private:
  std::map<std::int32_t, Ref<SkeletonView>> spawnedBubbles_;  ///< by slot
  std::vector<Ref<SkeletonView>> bubblesToPop_;
};

}  // namespace quillon
