#pragma once

#include "config/models/events/SeasonPassJsonData.h"
#include "engine/core/ClassState.h"
#include "engine/draw/animation/SkeletonView.h"
#include "engine/ui/Text.h"
#include "framework/tweens/AnimationLoop.h"
#include "framework/widgets/MorvelButton.h"
#include "seasonpass/SeasonRewards.h"

namespace quillon {

class ObjectPooler;
class RewardDialogueItem;

/// The card of one reward on the track: its picture, a button while it can be claimed, a tick afterwards, and a bubble
/// that says what is in it or why it can't be had yet.
class SeasonPassClaimableControllerBase : public Component {
 public:
  static constexpr float OneItemWidth = 200, OneLineTextHeight = 240, ItemLineHeight = 260;
  static constexpr float EnableClaimButtonDelay = 0.05f, ClaimButtonScaleDownDuration = 0.15f;
  /// One button has popped in during this replay; later ones are there at once.
  static inline ClassState<bool> IsForceOpenClaimButton;

  Ref<Image> RewardBackground, RewardDialogueImage, RewardDialogueDoubleImage;
  Ref<Object> RewardAnimationParent, RewardParent, RewardParentDouble1, RewardParentDouble2, TickImage;
  Ref<SeasonRewardPicture> PhaseImage;
  Ref<MorvelButton> ClaimButtonImage;
  Ref<MorvelButton> ClaimButton;                          ///< the whole card
  Ref<Text> UnlimitedText, UnlimitedLifeText, CountText;  ///< the first two each in a group
  using Self = SeasonPassClaimableControllerBase;
  using Members =
      Fields<Field<&Self::RewardBackground>, Field<&Self::RewardDialogueImage>, Field<&Self::RewardDialogueDoubleImage>,
             Field<&Self::RewardAnimationParent>, Field<&Self::RewardParent>, Field<&Self::RewardParentDouble1>,
             Field<&Self::RewardParentDouble2>, Field<&Self::TickImage>, Field<&Self::PhaseImage>,
             Field<&Self::ClaimButtonImage>, Field<&Self::ClaimButton>, Field<&Self::UnlimitedText>,
             Field<&Self::UnlimitedLifeText>, Field<&Self::CountText>>;

  virtual SeasonTrack Track() const = 0;
  void Initialize(Ref<ObjectPooler> pool, Ref<Object> itemTemplate);

  // What it shows.
  void ArrangeImages(const SeasonPassPhaseData& phase, std::vector<SeasonPassItemUI> entries);
  enum class State { OutOfReach, Claimable, Claimed };
  void ArrangeState(State state);
  bool IsDialogueOpen() const;
  void ShowDialogue(bool isBelow);

  // Motions.
  virtual void EnableClaimButton();
  void AnimateClaim();
  /// The things of the reward rise from the card and fade.
  Task<> FlyRewards(Ref<Object> itemTemplate, Asset<AnimationLoop> loop);
  /// Ends them all, for a row that has left the view.
  virtual void Destroy();

 protected:
  Tween ScaleClaimButtonIn(float seconds);

 private:
  bool HasTwoLines() const { return isChest_ && entries_.size() >= 6; }
  void ArrangeRewardImage(const RewardOfferData& reward);
  void ArrangeRewardDialogImages(const SeasonPassPhaseData& phase);
  std::string ReasonAgainst(const SeasonPassPhaseData& phase) const;
  RewardDialogueItem& TakeDialogueItem(Object& parent);
  void ReturnDialogueItems();

  Ref<ObjectPooler> pool_;
  Ref<Object> itemTemplate_;
  std::vector<Ref<RewardDialogueItem>> rewardDialogueItems_;
  std::vector<SeasonPassItemUI> entries_;
  bool isChest_ = false;
  float picturePlace_ = 0;
};

/// Everybody's reward.
class SeasonPassFreeClaimableController : public SeasonPassClaimableControllerBase {
 public:
  SeasonTrack Track() const override { return SeasonTrack::Free; }
};

/// The reward of the gold pass, which bears a lock until that is bought.
class SeasonPassPaidClaimableController : public SeasonPassClaimableControllerBase {
 public:
  Ref<SkeletonView> PhaseLock;
  Ref<Object> TickImageParticle;  ///< a template
  using Self = SeasonPassPaidClaimableController;
  using Members =
      Fields<SeasonPassClaimableControllerBase::Members, Field<&Self::PhaseLock>, Field<&Self::TickImageParticle>>;

  SeasonTrack Track() const override { return SeasonTrack::Paid; }
  void EnableClaimButton() override;
  void Destroy() override;

  Task<> Unlock(Token token);
  void ShowUnlockedClaimButton() { ScaleClaimButtonIn(0.4f); }

 private:
  Ref<Object> tickImageParticleInstance_;
};

/// Holds a lock shut; it is only seen if `isShown`.
void ShutSeasonLock(SkeletonView& lock, bool isShown);
/// Ends when it is open and gone.
Task<> OpenSeasonLock(Ref<SkeletonView> lock, Token token);

}  // namespace quillon
