#pragma once
#include <string>
#include <vector>

#include "engine/draw/animation/SkeletonData.h"
#include "engine/scene/Assets.h"

namespace quillon {

/// A skeleton as a designer hands it over: with the skins that it wears and the animations that it plays. Nothing in
/// this game reads one.
struct SkeletonAnimationData {
  Asset<quillon::SkeletonData> SkeletonData;
  std::vector<std::string> Skins;
  std::vector<std::string> AnimationNames;
  using Members = Fields<Field<&SkeletonAnimationData::SkeletonData>, Field<&SkeletonAnimationData::Skins>,
                         Field<&SkeletonAnimationData::AnimationNames>>;

  /// The one that it begins with; empty if it has none.
  std::string InitializeSkin() const { return Skins.empty() ? "" : Skins.front(); }
};

}  // namespace quillon
