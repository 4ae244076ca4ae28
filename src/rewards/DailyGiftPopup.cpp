/*
 * Takes the player through three steps: choosing, picked and claimed. The click on a box settles
 * and books the gift at once; then SetUpRewardScreen, OpenBox and ShowButtons follow, each started
 * by the end of the animation before it. Claiming, closing after the pick and an earned ad all end
 * in ClaimClicked, which lets the gift fly and closes the popup. `step_` makes repeated clicks
 * harmless, and `rewardAction_` keeps the gift for a second booking after an ad.
 */
#include "rewards/DailyGiftPopup.h"

#include <array>

#include "config/RemoteValues.h"
#include "config/models/rewards/VeskGiftConfigs.h"
#include "data/Game.h"
#include "data/records/RewardMechanicEntity.h"
#include "engine/Run.h"
#include "engine/draw/animation/ParticleSystem.h"
#include "engine/draw/animation/SkeletonView.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "events/FirebaseEvents.h"
#include "events/kinds/TriggerPrefix.h"
#include "framework/core/InputBlock.h"
#include "framework/utils/UtilsSkeleton.h"
#include "popups/RewardedAds.h"
#include "popups/WarningText.h"
#include "rewards/Giving.h"
#include "rewards/RewardAnimationController.h"
#include "rewards/chests/ChestFeedback.h"
#include "rewards/flights/Landing.h"
#include "rewards/flights/RewardStage.h"
#include "services/MediationSDKController.h"
#include "services/analytics/EventJsonModels.h"

namespace quillon {

static Tween PlayGiftStep(AnimationItemLabel label, Ref<Object> object) { return MotionOf(label).StartSingle(object); }

/// Of coins, or of a booster for levels.
static void GrantDailyGift(const AnimatedRewardParameters& gift, std::int32_t pick, bool rewarded) {
  GiveToPlayer(gift.Type, gift.Quantity, rewarded ? TriggerPrefix::DailyGiftRewarded : TriggerPrefix::DailyGift);
  // One slot per booster type, indexed by the enum's value: three boosters of value 2 are reported
  // as 0, 0, 3, 0, 0 with 0 coins. A value of 5 or more would throw here, after the gift has been
  // booked.
  std::array<std::int32_t, 5> boosters{};
  const auto* booster = std::get_if<GameplayBoosterType>(&gift.Type);
  if (booster) boosters.at(std::size_t(*booster)) = gift.Quantity;
  const std::int32_t coins = booster ? 0 : gift.Quantity;
  const EventRewardJsonModel amount{coins, boosters[0], boosters[1], boosters[2], boosters[3], boosters[4]};
  EventBus<FirebaseEvents::DailyGiftGet>::Raise({.Amount = amount.ToString(), .Pick = pick, .Rewarded = rewarded});
}

// Three boxes.

void DailyGiftPopup::Initialize(const std::shared_ptr<const VeskDailyGiftConfig>& config) {
  config_ = config;
  MainText->Owner().SetActive(false);
  GiftBoxAnimation->Owner().SetActive(false);
  ClaimButton->Place().SetLocalScale(0);
  RewardedButton->Place().SetLocalScale(0);
  PulseEffect();
}

void DailyGiftPopup::SetUpSample() { Initialize(Remote<VeskDailyGiftConfig>()); }

void DailyGiftPopup::PulseEffect() {
  for (const Ref<Object>& box : Gifts)
    Tweens::Scale(box, 1.2f, 0.5f).Ease(Ease::InOutSine).Loops(-1, Loop::BackAndForth);
}

// The step changes before anything else, so a second click during the animation returns at once.
// The gift is booked here rather than at the claim, so leaving early doesn't lose it.
void DailyGiftPopup::GiftClicked(std::int32_t index) {
  if (step_ != Step::Choosing) return;
  step_ = Step::Picked;
  InputBlock block;
  PlayGiftStep(AnimationItemLabel::DailyGiftPopupDisappear, BaseParent)
      .OnCompleted([this, index] { SetUpRewardScreen(GiftBoxColor(index)); }, this);

  const FeatureRewardModel& reward = config_->DailyGiftReward;
  FeatureProbabilisticRewardModel* draw = reward.IsProbabilistic ? reward.ProbabilisticReward.get() : nullptr;
  // A drawn reward must be rolled before ChooseGift reads it. It can be reset right after, because
  // `rewardAction_` holds its own copy of the gift.
  if (draw) draw->SetNewRewards();
  ChooseGift(index);
  if (draw) draw->ResetReward();
  PlayedGame().RewardMechanicEntity->DailyGift.Claim();
  if (rewardAction_) rewardAction_(/*rewarded=*/false);
  block.HandOver();  // until the box is open
}

// Only the first entry of a list counts, and coins come before boosters. A booster is taken only
// if there are no currencies at all; otherwise the method returns with no picture shown and
// `rewardAction_` still empty, which is why its callers test it.
void DailyGiftPopup::ChooseGift(std::int32_t index) {
  const auto& currencies = config_->DailyGiftReward.GetCurrencyRewards();
  const auto& boosters = config_->DailyGiftReward.GetGameplayBoosterRewards();
  AnimatedRewardParameters gift;
  if (!currencies.empty() && currencies.front().Type == CurrencyType::Coin) {
    gift = {.Type = CurrencyType::Coin, .Quantity = currencies.front().Quantity};
    RewardImage->Sprite = CoinSprite;
    RewardText->SetContent(std::to_string(gift.Quantity));
  } else if (currencies.empty() && !boosters.empty()) {
    gift = {.Type = boosters.front().Type, .Quantity = boosters.front().Quantity};
    RewardImage->Sprite = BoosterSpriteOf(gift.Type);
    RewardImage->Place().SetLocalScale(0.62f);
    BoosterPlate->SetActive(true);
    RewardText->SetContent(JoinText("x", gift.Quantity));
    RewardText->Size = 96;
    RewardText->Place().SetAnchoredPosition({52, -67});
  } else {
    return;
  }
  RewardImage->Owner().SetActive(true);
  rewardAction_ = [gift, index](bool rewarded) { GrantDailyGift(gift, index, rewarded); };
}

// The one that was picked.

void DailyGiftPopup::SetUpRewardScreen(GiftBoxColor color) {
  BaseParent->SetActive(false);
  Stage->SetActive(true);
  Run::Current().SoftenCut();
  GiftBoxAnimation->Owner().SetActive(true);
  GiftBoxAnimation->Place().SetLocalScale(0);
  // Index 0 is green and 1 is pink; any other value shows the purple box.
  const char* skin = color == GiftBoxColor::Green  ? "GREEN_BOX"
                     : color == GiftBoxColor::Pink ? "PINK_BOX"
                                                   : "PURPLE_BOX";
  UtilsSkeleton::ChangeSkins(*GiftBoxAnimation, {skin, "PARTICLE"});
  GiftBoxAnimation->Loop("IDLE");
  PlaySound(Sounds::ChestAppear);
  PlayGiftStep(AnimationItemLabel::DailyGiftBoxAppear, GiftBoxAnimation->Owner())
      .OnCompleted([this] { OpenBox(); }, this);

  MainText->Place().SetLocalScale(0);
  // The text stays switched off until its growth really starts, when its scale is already 0, so it
  // can't flash up at full size.
  Tweens::Scale(MainText->Owner(), 1, 0.4f).OnStarted([this] { MainText->Owner().SetActive(true); }, this);
}

// The buttons wait for the end of the opening animation, while the reward itself appears as the
// lid starts to move.
void DailyGiftPopup::OpenBox() {
  GiftBoxAnimation->Play("OPEN_UP").OnCompleted([this] { ShowButtons(); }, this);
  PlayChestOpening();
  RewardImageContainer->SetActive(true);
  RewardImageContainer->Place().SetLocalScale(0);
  RewardParticle->Restart();
  MotionOf(AnimationLoopLabel::DailyGiftRewardAppearLoop).StartAnim(RewardImageContainer);
}

void DailyGiftPopup::ShowButtons() {
  // Ends the block that GiftClicked handed over. Each path from the pick has to come through here,
  // or input stays blocked.
  GiveInputBack();
  GiftBoxAnimation->Loop("PARTICLE");
  ClaimButton->SetActive(true);
  PlayGiftStep(AnimationItemLabel::DailyGiftButtonsAppear, ClaimButton);
  if (!MediationSDKController::AreAdsOn()) return;
  ReportRewardedOpportunity("DailyGiftPopup");
  RewardedButton->SetActive(true);
  PlayGiftStep(AnimationItemLabel::DailyGiftButtonsAppear, RewardedButton);
}

// Taking it.

void DailyGiftPopup::ClaimClicked(bool x2) {
  if (step_ != Step::Picked) return;
  step_ = Step::Claimed;
  // The plain gift was booked with the pick, so only the doubled one books again: 50 coins become
  // 50 + 50. This has to come before the flight starts, so that both portions are on the waiting
  // list.
  if (x2 && rewardAction_) rewardAction_(/*rewarded=*/true);
  InputBlock block;
  PlayedGame().RewardAnimationController->AnimateWaitingRewards([] { GiveInputBack(); });
  block.HandOver();
  ClosePopupClickNoTutorial(/*checkMute=*/true);
}

void DailyGiftPopup::RewardedClicked() {
  if (!IsRewardedAdAtHand(TriggerPrefix::DailyGift, WarningText, RewardedButton)) return;
  // The popup may be gone when the ad ends, so the callback holds a Ref and tests it. An ad that
  // wasn't earned leaves the step at Picked, and the player can still claim.
  auto result = [popup = Ref(*this)](bool isEarned) {
    if (isEarned && popup) popup->ClaimClicked(/*x2=*/true);
  };
  ShowRewardedAd(TriggerPrefix::DailyGift, result, WarningText, RewardedButton);
}

void DailyGiftPopup::ClosePopupClick(bool checkMute) {
  // Before the pick, and once the gift is claimed, this is an ordinary close.
  step_ == Step::Picked ? ClaimClicked(/*x2=*/false) : BasePopup::ClosePopupClick(checkMute);
}

}  // namespace quillon
