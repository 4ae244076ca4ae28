/*
 * Registers the component classes of the reward flights with ComponentType in one call. The
 * classes are template arguments, so a new one needs both its header included here and a place in
 * the list.
 */
#include "engine/draw/animation/FlipBook.h"
#include "engine/scene/ComponentType.h"
#include "engine/scene/Object.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "framework/tweens/TweenSequenceController.h"
#include "rewards/RewardsComponents.h"
#include "rewards/flights/AnimatedRewardBooster.h"
#include "rewards/flights/EpisodeFloatingText.h"
#include "rewards/flights/JumpingToken.h"
#include "rewards/flights/RewardStage.h"

namespace quillon {

void RegisterFlightComponents() {
  ComponentType::Register<RewardStage, AnimatedRewardCurrency, AnimatedEpisodeRewardCurrency, AnimatedEpisodeLikeReward,
                          AnimatedRewardBooster, AnimatedRewardObject, AnimatedEpisodeRewardBooster,
                          EpisodeFloatingText, AnimatedSeasonPass, AnimatedLevelCrown>();
}

}  // namespace quillon
