#pragma once
#include "config/models/rewards/FeatureRewardModel.h"
#include "engine/scene/References.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace quillon {

/// One of the things in a chest: its picture, and how many there are.
class DisplayReward : public Component {
 public:
  Ref<Image> ChestRewardImage;
  Ref<Text> ChestQuantity;
  Ref<Object> BoosterPlate;  ///< as under the board
  SpriteRef CoinSprite;
  using Members = Fields<Field<&DisplayReward::ChestRewardImage>, Field<&DisplayReward::ChestQuantity>,
                         Field<&DisplayReward::BoosterPlate>, Field<&DisplayReward::CoinSprite>>;

  void Initialize(const FeatureCurrencyModel& currency);
  void Initialize(const FeatureGameplayBoosterModel& booster);
  // Nothing in this game calls these two.
  void Initialize(const FeaturePreBoosterModel& booster);
  /// These have no look here.
  void Initialize(const FeatureTimedBoosterModel&) {}

 private:
  void ShowBooster(SpriteRef sprite, std::int32_t quantity);
};

}  // namespace quillon
