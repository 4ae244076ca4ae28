#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/animation/SkeletonView.h"
#include "features/chests/StreakChestDisplay.h"

namespace quillon {

struct VeskRewardChestConfig;

/// A chest that is yet to be earned. Tapped, it tells what it holds.
///
///     { "name": "Prize", "layout": "RewardChest", "RewardChest": { "isCenter": true } }
class RewardChest : public Component {
 public:
  std::vector<std::string> ChestSkins;  ///< by the index that the configuration gives a chest
  Ref<SkeletonView> ChestSkeleton;
  Ref<StreakChestDisplay> ChestDisplay;
  bool isLeft = false;  ///< its bubble is mirrored
  bool isCenter = false;
  using Members = Fields<Field<&RewardChest::ChestSkins>, Field<&RewardChest::ChestSkeleton>,
                         Field<&RewardChest::ChestDisplay>, Field<&RewardChest::isLeft>, Field<&RewardChest::isCenter>>;

  // Without a place for the bubble it takes the usual one.
  /// With an index that has no skin it stays as it looks.
  void Initialize(const VeskRewardChestConfig& chestConfig, std::optional<Vec2> bubblePlace = {});
  /// Plays the animation once.
  void Initialize(const FeatureRewardModel& reward, std::string_view skinName, std::string_view animName,
                  std::optional<Vec2> bubblePlace = {});

  void ClickActionChest() { ChestDisplay->Owner().SetActive(true); }
  using Actions = Methods<Method<&RewardChest::ClickActionChest>>;

 private:
  void Fill(const FeatureRewardModel& reward, std::string_view skinName, std::optional<Vec2> bubblePlace);
};

}  // namespace quillon
