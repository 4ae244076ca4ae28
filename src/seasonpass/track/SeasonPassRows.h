#pragma once

#include "events/MetaEvents.h"
#include "framework/lists/BaseRecycleScrollItem.h"
#include "seasonpass/track/SeasonPassClaimableControllers.h"
#include "seasonpass/track/SeasonPassModels.h"
#include "seasonpass/track/SeasonPassPhaseDividerController.h"

namespace quillon {

/// One phase on the track: its number on the line that links all rows, everybody's reward to the left and that of the
/// gold pass to the right. All that it shows comes from the record, each time it is given a phase.
class SeasonPassPhaseItemUI : public BaseRecycleScrollItem,
                              public IEventReceiver<MetaEvents::SeasonPassPhaseDividerAnimationFinished> {
 public:
  /// The gold pass was just bought, so locks are seen to open.
  static inline ClassState<bool> IsAnimateLockIcon;

  Ref<SeasonPassFreeClaimableController> FreeClaimableController;
  Ref<SeasonPassPaidClaimableController> PaidClaimableController;
  Ref<quillon::SeasonPassPhaseDividerController> SeasonPassPhaseDividerController;
  Ref<Image> VerticalDivider, VerticalDividerFill, PhaseNoBackground, PhaseNoLove, LockIcon, TopDivider;
  Ref<Text> PhaseNo;
  Ref<Object> Shade;  ///< over a phase that isn't complete
  SpriteRef CoinSprite, CosmeticCurrencySprite;
  Asset<AnimationLoop> RewardAnimationLoop;
  Ref<Object> RewardAnimationItemTemplate;
  using Self = SeasonPassPhaseItemUI;
  using Members = Fields<Field<&Self::FreeClaimableController>, Field<&Self::PaidClaimableController>,
                         Field<&Self::SeasonPassPhaseDividerController>, Field<&Self::VerticalDivider>,
                         Field<&Self::VerticalDividerFill>, Field<&Self::PhaseNoBackground>, Field<&Self::PhaseNoLove>,
                         Field<&Self::LockIcon>, Field<&Self::TopDivider>, Field<&Self::PhaseNo>, Field<&Self::Shade>,
                         Field<&Self::CoinSprite>, Field<&Self::CosmeticCurrencySprite>,
                         Field<&Self::RewardAnimationLoop>, Field<&Self::RewardAnimationItemTemplate>>;

  void Initialize(quillon::BaseRecyclingController& controller,
                  std::shared_ptr<IParentRecycleScrollModel> parentData) override;
  void OnScrollRecycle(int index, std::shared_ptr<BaseRecycleScrollModel> model) override;
  void OnScrollReturn() override;
  void OnDestroyed() override;

  /// Claims a reward, or says why not.
  void ItemClicked(SeasonTrack track);
  /// Of a reward that is booked already.
  void ShowClaim(SeasonTrack track);
  void ItemClickedButton(bool isPaid);
  using Actions = Methods<Method<&Self::ItemClickedButton>>;

  // For the popup's replay.
  Tween DisappearPhaseDivider() { return SeasonPassPhaseDividerController->Disappear(); }
  Tween AppearPhaseDivider() { return SeasonPassPhaseDividerController->Appear(); }
  void AnimateVerticalFill(float duration);
  void EnableClaimButtons();
  void ArrangeVerticalFill();

 protected:
  Ref<SeasonPassMainPopupCustom> seasonPassPopup_;
  TokenSource binding_;  ///< ends when the row shows something else

 private:
  void OnEvent(MetaEvents::SeasonPassPhaseDividerAnimationFinished) override;
  virtual void ArrangeRow();
  void ArrangeArt();
  Task<> OpenLock(Token token);
  SeasonPassClaimableControllerBase& ControllerOf(SeasonTrack track) const;
  SeasonPassClaimableControllerBase::State StateOf(SeasonTrack track) const;
  /// The phase in progress, as the popup shows it or is about to.
  std::int32_t ShownPhase() const;
  bool IsCompletedAt(std::int32_t phase) const;
  void ClaimClicked(SeasonTrack track);
  Task<> FlyReward(SeasonTrack track);

  std::shared_ptr<SeasonPassModel> model_;  ///< none while it waits to be used again
};

/// The titles of the two tracks. The golden one offers the gold pass.
class FirstRawSeasonPass : public BaseRecycleScrollItem {
 public:
  Ref<Image> FirstRawVerticalDivider, FreeTitle, PaidTitle;
  Ref<Text> FreeText, PremiumText;
  Ref<MorvelButton> PremiumButton;
  using Self = FirstRawSeasonPass;
  using Members = Fields<Field<&Self::FirstRawVerticalDivider>, Field<&Self::FreeTitle>, Field<&Self::PaidTitle>,
                         Field<&Self::FreeText>, Field<&Self::PremiumText>, Field<&Self::PremiumButton>>;

  void Initialize(quillon::BaseRecyclingController& controller,
                  std::shared_ptr<IParentRecycleScrollModel> parentData) override;
};

/// The safe for points beyond the last phase. No track has this row today.
class SeasonPassBank : public SeasonPassPhaseItemUI {
 public:
  Ref<Text> BankDescription, BankDialogText, BankTitleText;
  Ref<SkeletonView> LockIconSkeleton;
  Ref<Object> TickImageParticle, LockHolder;
  Ref<Image> RewardDialogue;
  using Self = SeasonPassBank;
  using Members = Fields<SeasonPassPhaseItemUI::Members, Field<&Self::BankDescription>, Field<&Self::BankDialogText>,
                         Field<&Self::BankTitleText>, Field<&Self::LockIconSkeleton>, Field<&Self::TickImageParticle>,
                         Field<&Self::LockHolder>, Field<&Self::RewardDialogue>>;

  void Initialize(quillon::BaseRecyclingController& controller,
                  std::shared_ptr<IParentRecycleScrollModel> parentData) override;
  void OnScrollReturn() override;
  void BonusBankClick();
  using Actions = Methods<Method<&Self::BonusBankClick>>;

 private:
  void ArrangeRow() override;
  Task<> OpenBankLock(Token token);

  Ref<Object> tickImageParticleInstance_;
};

}  // namespace quillon
