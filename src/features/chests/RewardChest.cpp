/*
 * Dresses a chest and fills its bubble. Both Initialize overloads go through Fill; they differ in
 * where the skin comes from and in whether an animation is started.
 */
#include "features/chests/RewardChest.h"

#include "config/models/events/VeskDailyChallengeConfig.h"

namespace quillon {

void RewardChest::Initialize(const VeskRewardChestConfig& chestConfig, std::optional<Vec2> bubblePlace) {
  // A negative index becomes huge here, fails the bounds check and gives an empty name, with which
  // Fill keeps the present skin.
  const auto index = std::size_t(chestConfig.ChestIndex);
  Fill(chestConfig.Reward, index < ChestSkins.size() ? ChestSkins[index] : "", bubblePlace);
}

void RewardChest::Initialize(const FeatureRewardModel& reward, std::string_view skinName, std::string_view animName,
                             std::optional<Vec2> bubblePlace) {
  Fill(reward, skinName, bubblePlace);
  ChestSkeleton->Play(animName);
}

void RewardChest::Fill(const FeatureRewardModel& reward, std::string_view skinName, std::optional<Vec2> bubblePlace) {
  ChestSkeleton->Frozen = false;
  if (!skinName.empty()) ChestSkeleton->SetSkin(skinName);
  ChestSkeleton->ResetSlots();
  ChestDisplay->InitializeByInstantiating(reward);
  // Only a chest that is left and not center moves its bubble to -160.
  const Vec2 usual{isLeft && !isCenter ? -160.f : 0, 50};
  ChestDisplay->Rotate(bubblePlace.value_or(usual), StreakChestDisplay::Mirrored(isLeft));
}

}  // namespace quillon
