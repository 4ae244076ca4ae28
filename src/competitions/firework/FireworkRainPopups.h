#pragma once
#include <memory>
#include <optional>
#include <vector>

#include "competitions/firework/CompetitionRows.h"
#include "events/CommonEvents.h"
#include "events/MetaEvents.h"
#include "features/FeatureGenericPopupBase.h"
#include "features/chests/RewardChest.h"

// The popups of the competition for fireworks. Without its pictures each looks as its layout does.
namespace quillon {

/// Tells what the competition is about, and how long it can still be joined.
class FireworkRainJoinPopup : public FeatureGenericPopupBase,
                              public IEventReceiver<CommonEvents::UpdateTickSecond>,
                              public IEventReceiver<MetaEvents::LeaderboardNameChangeSuccessful> {
 public:
  Ref<Text> CountdownText, MainText, TitleText;
  Ref<Image> HeaderExtraImage, MainImage;
  using Self = FireworkRainJoinPopup;
  using Members = Fields<FeatureGenericPopupBase::Members, Field<&Self::CountdownText>, Field<&Self::MainText>,
                         Field<&Self::TitleText>, Field<&Self::HeaderExtraImage>, Field<&Self::MainImage>>;

  std::string GetName() const override;
  void Initialize(std::shared_ptr<const FeatureContent> featureContent) override;
  void SetUpSample() override;

  void StartClicked();
  using Actions = Methods<BasePopup::Actions, Method<&Self::StartClicked>>;

 private:
  /// It closes with its round.
  void OnEvent(CommonEvents::UpdateTickSecond) override;
  void OnEvent(MetaEvents::LeaderboardNameChangeSuccessful) override;
  void SetCountdown();
  void GoOnToStandings();

  bool joinClicked_ = false;
  bool couldBeJoined_ = false;
};

/// The standings during the hour, and the way to the next level.
class FireworkRainMainPopup : public FeatureGenericPopupBase, public IEventReceiver<CommonEvents::UpdateTickSecond> {
 public:
  Ref<FireworkRainCompetitionList> CompetitionList;
  Ref<Text> CountdownText, LevelButtonText, TitleText;
  Ref<Image> MainImage, HeaderExtraImage, ButtonContainerBackground, SeperatorImage;
  Ref<Object> LevelButton;
  using Self = FireworkRainMainPopup;
  using Members = Fields<FeatureGenericPopupBase::Members, Field<&Self::CompetitionList>, Field<&Self::CountdownText>,
                         Field<&Self::LevelButtonText>, Field<&Self::TitleText>, Field<&Self::MainImage>,
                         Field<&Self::HeaderExtraImage>, Field<&Self::ButtonContainerBackground>,
                         Field<&Self::SeperatorImage>, Field<&Self::LevelButton>>;

  void Initialize(std::shared_ptr<const FeatureContent> featureContent) override;
  void SetUpSample() override;

  void ClickActionLevel();
  using Actions = Methods<BasePopup::Actions, Method<&Self::ClickActionLevel>>;

 private:
  void OnEvent(CommonEvents::UpdateTickSecond) override;
  void SetCountdown();
  /// If they have changed.
  void ShowStandings();
  Task<> BringLevelButton();

  std::vector<CompetitionUserModel> standings_;
};

/// The standings after the hour. Going on settles the round, and opens the winner's chest.
class FireworkRainFinishPopup : public FeatureGenericPopupBase {
 public:
  Ref<Text> RankText, ButtonText, RewardText, TitleText;
  Ref<FireworkRainCompetitionList> CompetitionList;
  Ref<Object> ChestImage, ContinueButtonContainer;
  Ref<Image> InnerBackground;  ///< nobody reads it
  Ref<Image> ChestShadow, CurrencyImage, MainImage, ButtonContainerBackground, ExtraHeaderImage, SeperatorImage;
  Ref<SkeletonView> ChestSkeleton;
  Ref<quillon::RewardChest> RewardChest;
  std::vector<float> AnimationCurve;  ///< of the chest's jump
  using Self = FireworkRainFinishPopup;
  using Members =
      Fields<FeatureGenericPopupBase::Members, Field<&Self::RankText>, Field<&Self::ButtonText>,
             Field<&Self::RewardText>, Field<&Self::TitleText>, Field<&Self::CompetitionList>, Field<&Self::ChestImage>,
             Field<&Self::ContinueButtonContainer>, Field<&Self::InnerBackground>, Field<&Self::ChestShadow>,
             Field<&Self::CurrencyImage>, Field<&Self::MainImage>, Field<&Self::ButtonContainerBackground>,
             Field<&Self::ExtraHeaderImage>, Field<&Self::SeperatorImage>, Field<&Self::ChestSkeleton>,
             Field<&Self::RewardChest>, Field<&Self::AnimationCurve>>;

  std::string GetName() const override;
  void Initialize(std::shared_ptr<const FeatureContent> featureContent) override;
  void SetUpSample() override;

  void ContinueClicked();
  using Actions = Methods<BasePopup::Actions, Method<&Self::ContinueClicked>>;
  /// Whichever way the player leaves, the round is settled.
  void BackButtonAction() override { ContinueClicked(); }

 private:
  void Dress(const FireworkRainAssetHolder& skin);
  void Arrange();
  void GiveReward();
  void ChestEntityAction() const;
  void CloseAfterChest();

  std::int32_t rank_ = 0;  ///< it pays by the one that it shows, though the opponents may catch up behind it
  std::optional<FeatureRewardModel> prize_;
  bool rewardClaimed_ = false;
};

/// Explains the competition in steps that pop in, and leads on to the standings.
class FireworkRainCompetitionStartedPopup : public FeatureGenericPopupBase {
 public:
  Ref<Text> TitleText;
  std::vector<Ref<Object>> AnimateObjects;
  using Self = FireworkRainCompetitionStartedPopup;
  using Members = Fields<FeatureGenericPopupBase::Members, Field<&Self::TitleText>, Field<&Self::AnimateObjects>>;

  void ClosePopupClick(bool checkMute) override;
  void OnStarted() override;
};

/// Counts down to the next round.
class FireworkRainTimeTeaserPopup : public FeatureGenericPopupBase {
 public:
  Ref<Text> CountdownText;
  using Members = Fields<FeatureGenericPopupBase::Members, Field<&FireworkRainTimeTeaserPopup::CountdownText>>;

  void OnStep() override;
};

}  // namespace quillon
