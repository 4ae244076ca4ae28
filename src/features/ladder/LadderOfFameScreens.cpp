/*
 * Presents claimed rewards on two screens inside the ladder's popup. A single chest is shown
 * closed, opened by the first tap and left by the next; leftover rewards skip the chest and line
 * up at once, after being paid here. Any other single reward grows under a glow that turns until
 * the player goes on. Both screens close before they raise their dismissal event, which lets the
 * popup close itself if nothing is left.
 */
#include "features/ladder/LadderOfFameScreens.h"

#include <algorithm>

#include "data/assets/AnimationLabels.h"
#include "data/assets/Motions.h"
#include "engine/scene/Instantiate.h"
#include "engine/tween/Tweens.h"
#include "events/MetaEvents.h"
#include "events/kinds/Sounds.h"
#include "events/kinds/TriggerPrefix.h"
#include "features/checkpoints/Prize.h"
#include "framework/core/EventBus.h"
#include "framework/core/InputBlock.h"
#include "rewards/chests/FeatureChests.h"
#include "rewards/flights/Landing.h"

namespace quillon {

Task<> LadderOfFameChestPopup::DisplayReward(std::string chestSkin, LadderOfFameCheckpoint rewardData) {
  InputBlock block;
  // Kept for the first tap, when AnimateChestRewards lines them up. Until then the empty LineUp
  // clears what an earlier chest left behind.
  prizes_ = PrizesOf(rewardData);
  Open("key_reward_exclaim");
  LineUp({});
  co_await GrowChest(*ChestSkeleton, chestSkin);
  block.Release();
}

void LadderOfFameChestPopup::DisplayReward(std::vector<LadderOfFameCheckpointEntity> rewardDataList) {
  prizes_.clear();
  for (const LadderOfFameCheckpointEntity& checkpoint : rewardDataList) {
    for (const Prize& prize : ContentsOf(checkpoint)) {
      // Adds up prizes of the same kind across checkpoints: 50 and 100 of one kind become a single
      // slot of 150.
      const auto same = std::ranges::find(prizes_, prize.Kind, &Prize::Kind);
      (same == prizes_.end() ? prizes_.emplace_back(Prize{prize.Kind}) : *same).Amount += prize.Amount;
    }
  }
  // Paid before anything is shown, so the reward doesn't depend on the screen being tapped
  // through.
  GrantPrizes(prizes_, TriggerPrefix::LadderOfFame, Arrival::Later);
  FeatureChests::SetLadderOfFameClaimAllRewards(Mouth, rewardDataList);

  Open("key_ladder_rewards");
  ChestSkeleton->Owner().SetActive(false);
  WaitForTap({});
  OfferToGoOn();
  LineUp(prizes_);
}

// Empties the row before filling it, and relies on Destroy taking the child out of the list at
// once, as the loop ends only when none are left.
void LadderOfFameChestPopup::LineUp(const Prizes& prizes) {
  while (!Contents->Children().empty()) Contents->Children().back()->Destroy();
  float delay = 0.2f;
  for (const Prize& prize : prizes) {
    Object& slot = Instantiate(*ContentTemplate, Contents.Get());
    slot.GetInChildren<PrizeView>()->Show(prize);
    slot.Place().SetLocalScale(0);
    // The delay grows before it is used, so the slots pop up after 0.28, 0.36, 0.44 seconds and so
    // on.
    Tweens::Scale(slot, 1, 0.3f).Ease(Ease::OutBack).Delay(delay += 0.08f);
  }
}

Task<> LadderOfFameChestPopup::AnimateChestRewards() {
  InputBlock block;
  LineUp(prizes_);
  co_await FeatureChests::SetLadderOfFameChestRewards(Mouth, FeatureChests::Ladder::Reached);
  block.Release();
}

void LadderOfFameChestPopup::ChestClicked() {
  // The same tap handler serves both stages: with a closed chest it opens it, otherwise it leaves
  // the screen. Leftover rewards have their chest switched off.
  if (IsChestActive()) {
    OpenChest();
    AnimateChestRewards();
    return;
  }
  Close();
  EventBus<MetaEvents::LadderOfFameChestScreenDismissed>::Raise({});
}

// A single reward.

Task<> LadderOfFameRewardController::DisplayReward(LadderOfFameCheckpoint rewardData, bool unclaimedRewards) {
  InputBlock block;
  Open(unclaimedRewards ? "key_ladder_rewards" : "key_reward_exclaim");
  RewardImage->ShowFirst(PrizesOf(rewardData));
  // The screen is used again for later rewards, so the glow's opacity and rotation are reset
  // before its loop starts.
  GlowImage->Tint.a = 1;
  GlowImage->Place().SetLocalRotation({});
  glow_ = MotionOf(AnimationLoopLabel::SunGlowLoop).StartAnim(GlowImage->Owner(), {}, GlowImage);
  OfferToGoOn();
  RewardParent->Place().SetLocalScale(0);
  PlaySound(Sounds::ChestRewardAppear);
  co_await MotionOf(AnimationItemLabel::CalendarRewardDisplayScaleUp).StartSingle(RewardParent);
  block.Release();
}

void LadderOfFameRewardController::ContinueClicked() {
  // The glow is a loop and would go on turning behind the closed screen.
  glow_.Kill();
  Close();
  EventBus<MetaEvents::LadderOfFameRewardScreenDismissed>::Raise({});
}

}  // namespace quillon
