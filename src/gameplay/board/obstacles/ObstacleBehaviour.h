#pragma once
#include <memory>

#include "data/assets/ObstacleData.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/draw/animation/SkeletonView.h"
#include "events/kinds/Sounds.h"
#include "gameplay/board/TileBehaviourBase.h"

namespace quillon {

/// An obstacle on a tile: it can't be taken until enough has happened around it. No level has one. The obstacle shows
/// as a picture, or as a skeleton if its data has one.
class ObstacleBehaviour : public TileBehaviourBase {
 public:
  ObstacleBehaviour(std::shared_ptr<const quillon::ObstacleData> data, TileItem& tile);
  ~ObstacleBehaviour() override;

  bool ShouldRemoveListenersWhenDisabled() const override { return true; }
  void Init() override;
  void Dispose() override;
  void SetPickPriority(bool initialize) override;
  /// Away with it, at once.
  virtual void ClearObstacle() {}

  std::int32_t requiredMatchCount = 0;
  std::int32_t currentMatchCount = 0;

 protected:
  /// Those with a lower one are picked first. Covered tiles have one more than free ones.
  virtual std::int32_t ClosedPriority() const = 0;
  /// What comes before the obstacle is open counts; does it count once it is?
  virtual bool KeepsPriority() const { return false; }

  void Open();
  void ShowPicture(std::size_t stage);
  void HidePicture();  ///< and all of the face is seen again
  void PlayParticle(std::size_t which = 0, float z = -10) const;

  std::shared_ptr<const quillon::ObstacleData> ObstacleData;
  Ref<SpriteRenderer> ObstacleImage;
  Ref<SkeletonView> Skeleton;
};

}  // namespace quillon
