#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "data/levels/TileItemData.h"
#include "engine/core/Math.h"
#include "engine/draw/Art.h"
#include "engine/draw/animation/SkeletonData.h"
#include "engine/scene/Assets.h"
#include "engine/scene/References.h"

namespace quillon {

/// An obstacle: a tile that is more than a face. No level has one: only the level editor and the gallery show them.
struct ObstacleData {
  TileType Type{};
  std::int32_t UnlockLevel = 0;
  std::string NameKey;
  std::string DescriptionKey;
  std::vector<SpriteRef> ObstacleSprites;
  std::vector<Ref<Object>> ObstacleParticles;
  bool UseSkeletonData = false;
  std::string ObstacleMaterial;  ///< a text style; nobody reads it
  Asset<SkeletonData> ObstacleSkeleton;
  Vec3 SkeletonAnimLocalScale;
  Vec3 SkeletonAnimLocalPosition;
  bool UseObstacleMask = false;
  Vec3 ObstacleImageLocalPosition;

  using Members = Fields<Field<&ObstacleData::Type>, Field<&ObstacleData::UnlockLevel>, Field<&ObstacleData::NameKey>,
                         Field<&ObstacleData::DescriptionKey>, Field<&ObstacleData::ObstacleSprites>,
                         Field<&ObstacleData::ObstacleParticles>, Field<&ObstacleData::UseSkeletonData>,
                         Field<&ObstacleData::ObstacleMaterial>, Field<&ObstacleData::ObstacleSkeleton>,
                         Field<&ObstacleData::SkeletonAnimLocalScale>, Field<&ObstacleData::SkeletonAnimLocalPosition>,
                         Field<&ObstacleData::UseObstacleMask>, Field<&ObstacleData::ObstacleImageLocalPosition>>;

  /// From which level on it appears. Nothing in this game asks: no level has an obstacle.
  std::int32_t GetUnlockLevel() const;
};

}  // namespace quillon
