#pragma once

#include "config/models/events/SeasonPassJsonData.h"
#include "engine/core/ClassState.h"
#include "engine/ui/GradientImage.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "events/CommonEvents.h"
#include "framework/lists/RecyclingControllers.h"
#include "framework/popups/BasePopup.h"
#include "framework/scenes/ObjectPooler.h"
#include "framework/tweens/AnimationLoop.h"
#include "framework/widgets/MorvelButton.h"
#include "framework/widgets/MorvelProgressBar.h"

namespace quillon {

class SeasonPassPhaseItemUI;
struct ActiveSeason;
struct SeasonPassItemEntity;

/// The top of the season's popup: a picture, or an animation in its place.
class HeaderCoverController : public Component {
 public:
  Ref<Object> HeaderImage;
  Ref<Object> HeaderAnimation;  ///< may be none; no layout has one
  using Members = Fields<Field<&HeaderCoverController::HeaderImage>, Field<&HeaderCoverController::HeaderAnimation>>;

  enum class Cover : bool { Image, Animation };
  void Show(Cover cover) {
    const bool isAnimated = cover == Cover::Animation && HeaderAnimation;
    HeaderImage->SetActive(!isAnimated);
    if (HeaderAnimation) HeaderAnimation->SetActive(isAnimated);
  }
};

/// The season's track of rewards under its picture, with the time that is left and a bar for the phase in progress.
///
/// It opens on what the player saw last, and replays the points won since: the bar fills phase after phase, then the
/// line with the lock moves down the track, and the buttons of the new rewards pop in.
class SeasonPassMainPopupCustom : public BasePopup, public IEventReceiver<CommonEvents::UpdateTickSecond> {
 public:
  /// The replay runs. Only what has its button already can be claimed meanwhile.
  static inline ClassState<bool> IsPhaseAnimationActive;

  Ref<ObjectPooler> RewardDialogueItemPool;
  Ref<Object> RewardDialogueItemTemplate, ViewPort, GoldPassActivated, PhaseCountParticle;
  Ref<Object> AllPhasesTick;  ///< in the place of the number, when no phase is left
  Ref<Image> SeasonCoinImage, TopImage, HeaderTimeBg, ProgressBarImage, HeaderBar, BottomBar, PhaseNoBackground;
  std::vector<Ref<Image>> HeaderDividers;
  Ref<Text> CountDownText, GoldPassActivateText, InfoText, ProgressBarText, CurrentPhaseText, PhaseNoText, GoldPassText,
      SeasonPassNameText, ClaimAllText, ActivatedText;
  Ref<MorvelProgressBar> ProgressBar;
  Ref<quillon::MultiRecyclingController> MultiRecyclingController;
  Ref<GradientImage> MainUIGradient;
  Ref<MorvelButton> GoldPassButton, ClaimAllButton;
  Asset<AnimationLoop> PhaseNoAnimation;
  Ref<HeaderCoverController> HeaderCover;
  using Self = SeasonPassMainPopupCustom;
  using Members =
      Fields<BasePopup::Members, Field<&Self::RewardDialogueItemPool>, Field<&Self::RewardDialogueItemTemplate>,
             Field<&Self::ViewPort>, Field<&Self::GoldPassActivated>, Field<&Self::PhaseCountParticle>,
             Field<&Self::SeasonCoinImage>, Field<&Self::TopImage>, Field<&Self::HeaderTimeBg>,
             Field<&Self::ProgressBarImage>, Field<&Self::HeaderBar>, Field<&Self::BottomBar>,
             Field<&Self::PhaseNoBackground>, Field<&Self::HeaderDividers>, Field<&Self::CountDownText>,
             Field<&Self::GoldPassActivateText>, Field<&Self::InfoText>, Field<&Self::ProgressBarText>,
             Field<&Self::CurrentPhaseText>, Field<&Self::PhaseNoText>, Field<&Self::GoldPassText>,
             Field<&Self::SeasonPassNameText>, Field<&Self::ClaimAllText>, Field<&Self::ActivatedText>,
             Field<&Self::ProgressBar>, Field<&Self::MultiRecyclingController>, Field<&Self::MainUIGradient>,
             Field<&Self::GoldPassButton>, Field<&Self::ClaimAllButton>, Field<&Self::PhaseNoAnimation>,
             Field<&Self::HeaderCover>, Field<&Self::AllPhasesTick>>;

  std::string GetName() const override;
  Task<> Initialize(std::shared_ptr<ActiveSeason> season);
  void SetUpSample() override { ShowSample().Under(LifeToken()); }

  // For its rows.
  std::int32_t LastPhaseAfterAnimationFinished = -1;  ///< where the replay ends, once the bar has got there; else −1
  std::int32_t AnimatingItemCount = 0;
  /// Where the replay has ended; 0 before.
  std::int32_t ReachedPhase() const { return reachedPhase_; }
  /// False once its season has ended under it.
  bool ShowsActiveSeason() const;
  void AddRewardsToEntity(const RewardOfferData& offerData, SeasonTrack track);
  void ChangeAnimatedItemCount(bool increase) { AnimatingItemCount += increase ? 1 : -1; }
  /// Whether the welcome gift, which is booked already, is still to rise from its card. Only the first to ask is told.
  bool TakeGiftToShow() { return std::exchange(isGiftToShow_, false); }

  void GoldPassActivateClicked();
  void InfoIconClicked();
  void CloseClick() { ClosePopupClick(true); }
  void PlayClicked();
  void ClaimAllClicked();
  using Actions = Methods<BasePopup::Actions, Method<&Self::GoldPassActivateClicked>, Method<&Self::InfoIconClicked>,
                          Method<&Self::CloseClick>, Method<&Self::PlayClicked>, Method<&Self::ClaimAllClicked>>;

  void ClosePopupClick(bool checkMute) override;
  void OnDestroyed() override;

 private:
  void OnEvent(CommonEvents::UpdateTickSecond) override;
  Task<> ShowSample();
  void ArrangeTexts();
  void ArrangeArt();
  void SetCountdown();
  bool HasEnded() const;
  void BuildList();
  /// None while it isn't seen.
  SeasonPassPhaseItemUI* RowOfPhase(std::int32_t phase) const;

  // The replay.
  Task<> Replay();
  void ShowProgress(std::int32_t points);
  void ShowPhaseNumber(std::int32_t phase);
  void ShowBarText(std::int32_t points, std::int32_t total);
  Task<> FillBar(std::int32_t points, std::int32_t total);
  Task<> AnimateProgressBar();
  Task<> AnimatePhaseUpdate();
  Task<> FillVerticalLines(float seconds);
  Task<> AppearPhaseDividerRoutine();
  void EndAnimation();
  void ClearWaitingPopupPoints();

  std::shared_ptr<SeasonPassItemEntity> saved_;  ///< none until it is initialized
  std::shared_ptr<const SeasonPassJsonData> json_;
  std::int32_t oldPoints_ = 0, newPoints_ = 0, oldPhase_ = 0, newPhase_ = 0, reachedPhase_ = 0;
  bool purchaseSuccess_ = false;
  bool isGiftToShow_ = false;
  bool isOpenedBefore_ = false;
};

}  // namespace quillon
