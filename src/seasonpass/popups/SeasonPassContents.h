#pragma once

#include "engine/draw/animation/SkeletonView.h"
#include "engine/ui/Text.h"
#include "events/CommonEvents.h"
#include "events/ShopEvents.h"
#include "framework/core/MorvelSubscriber.h"
#include "popups/WarningText.h"
#include "seasonpass/SeasonRewards.h"

namespace quillon {

class SeasonPassGenericPopup;
struct SeasonPassItemEntity;

/// What the season's generic popup can show.
class SeasonPassContent : public MorvelSubscriber {
 public:
  std::vector<Ref<Text>> WhiteTexts;  ///< they take the season's style
  using Self = SeasonPassContent;
  using Members = Fields<Field<&Self::WhiteTexts>>;

  void Initialize(SeasonPassGenericPopup& popup);
  void ClosePopup();
  using Actions = Methods<Method<&Self::ClosePopup>>;

 protected:
  virtual void Fill() = 0;

  Ref<SeasonPassGenericPopup> popup_;
};

/// Offers the gold pass, and goes when it is bought.
class SeasonPassGoldPassPurchaseContent : public SeasonPassContent,
                                          public IEventReceiver<CommonEvents::UpdateTickSecond>,
                                          public IEventReceiver<ShopEvents::OpenSeasonPassPurchaseSuccessPopup> {
 public:
  Ref<Text> PriceText, CountDownText, HeaderText, GoldPassText, RewardText1, RewardText2, RewardText3, RewardText4;
  Ref<Image> PopupBackground, HeaderInside, ClockBackground, RewardBackgroundImage;
  std::vector<Ref<Image>> Dividers;
  Ref<quillon::WarningText> WarningText;
  using Self = SeasonPassGoldPassPurchaseContent;
  using Members = Fields<SeasonPassContent::Members, Field<&Self::PriceText>, Field<&Self::CountDownText>,
                         Field<&Self::HeaderText>, Field<&Self::GoldPassText>, Field<&Self::RewardText1>,
                         Field<&Self::RewardText2>, Field<&Self::RewardText3>, Field<&Self::RewardText4>,
                         Field<&Self::PopupBackground>, Field<&Self::HeaderInside>, Field<&Self::ClockBackground>,
                         Field<&Self::RewardBackgroundImage>, Field<&Self::Dividers>, Field<&Self::WarningText>>;

  void PurchaseGoldPassClick();
  using Actions = Methods<SeasonPassContent::Actions, Method<&Self::PurchaseGoldPassClick>>;

 private:
  void Fill() override;
  /// It closes with its season.
  void OnEvent(CommonEvents::UpdateTickSecond) override;
  void OnEvent(ShopEvents::OpenSeasonPassPurchaseSuccessPopup) override { ClosePopup(); }

  std::shared_ptr<quillon::SeasonPassItemEntity> onSale_;  ///< the season whose pass is offered; none for a sample
};

// Only the gallery shows what follows.

/// A picture of the season and a sentence about it.
class SeasonPassNoticeContent : public SeasonPassContent {
 public:
  Ref<Text> HeaderText, NoticeText;
  Ref<Image> BorderEffect, HeaderInside, NoticeImage;
  using Self = SeasonPassNoticeContent;
  using Members = Fields<SeasonPassContent::Members, Field<&Self::HeaderText>, Field<&Self::NoticeText>,
                         Field<&Self::BorderEffect>, Field<&Self::HeaderInside>, Field<&Self::NoticeImage>>;

  void ContinueClicked() { ClosePopup(); }
  using Actions = Methods<SeasonPassContent::Actions, Method<&Self::ContinueClicked>>;

 protected:
  void Say(std::string_view key);
};

/// Says that a season has begun.
class SeasonPassStartContent : public SeasonPassNoticeContent {
  void Fill() override { Say("season_pass_season_start"); }
};

/// Says that the player may take part in the season.
class SeasonPassEligibilityContent : public SeasonPassNoticeContent {
  void Fill() override { Say("season_pass_season_eligible"); }
};

/// Says that the season is over.
class SeasonPassFinishContent : public SeasonPassNoticeContent {
 public:
  void FinishContentContinueClicked() { ClosePopup(); }
  using Actions =
      Methods<SeasonPassNoticeContent::Actions, Method<&SeasonPassFinishContent::FinishContentContinueClicked>>;

 private:
  void Fill() override { Say("season_pass_season_finish"); }
};

/// One sum among the rewards of a whole season.
class SeasonPassClaimItem : public Component {
 public:
  Ref<SeasonRewardPicture> PhaseImage;
  Ref<Text> CountText, UnlimitedText, UnlimitedLifeText;
  SpriteRef CoinSprite, CosmeticCurrencySprite;
  using Self = SeasonPassClaimItem;
  using Members =
      Fields<Field<&Self::PhaseImage>, Field<&Self::CountText>, Field<&Self::UnlimitedText>,
             Field<&Self::UnlimitedLifeText>, Field<&Self::CoinSprite>, Field<&Self::CosmeticCurrencySprite>>;

  void ArrangePhaseRewardImages(const RewardOfferData& reward);
};

/// Shows all that waits at a season's end, summed up. It grants nothing.
class SeasonPassClaimRewardsContent : public SeasonPassContent {
 public:
  Ref<SeasonPassClaimItem> ClaimItemTemplate;
  Ref<Text> FinishTitleText, FinishText, TapToClaimText;
  Ref<Object> RewardParent, BackgroundDim;
  using Self = SeasonPassClaimRewardsContent;
  using Members = Fields<SeasonPassContent::Members, Field<&Self::ClaimItemTemplate>, Field<&Self::FinishTitleText>,
                         Field<&Self::FinishText>, Field<&Self::TapToClaimText>, Field<&Self::RewardParent>,
                         Field<&Self::BackgroundDim>>;

  void ClaimClicked() { ClosePopup(); }
  using Actions = Methods<SeasonPassContent::Actions, Method<&Self::ClaimClicked>>;

 private:
  void Fill() override;
  Task<> Animate();

  std::vector<Ref<Object>> animateRewards_;
};

/// A safe that one tap opens, and the next puts away.
class SeasonPassBonusBankFinishContent : public SeasonPassContent {
 public:
  Ref<SkeletonView> BonusBankSkeleton;
  Ref<Text> BonusBankAmount, TapText;
  using Self = SeasonPassBonusBankFinishContent;
  using Members = Fields<SeasonPassContent::Members, Field<&Self::BonusBankSkeleton>, Field<&Self::BonusBankAmount>,
                         Field<&Self::TapText>>;

  void BonusBankClicked();
  using Actions = Methods<SeasonPassContent::Actions, Method<&Self::BonusBankClicked>>;

 private:
  void Fill() override;
  Task<> OpenSafe();
  /// Counts up in about half a second.
  Task<> SetCoinText(std::int32_t value);

  std::int32_t earnedPoints_ = 0;
  bool safeOpened_ = false;
};

}  // namespace quillon
