/*
 * Declares the popup that shows a climb as a column of rows and hosts the two reward screens.
 * Initialize must come first, since the other methods read the climb and the opening it stores.
 * The rows reach the reward screens through references handed to them, and each screen reports its
 * dismissal by an event, upon which the popup checks whether it still has a purpose.
 */
#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/core/Task.h"
#include "engine/draw/animation/SkeletonView.h"
#include "engine/scene/Object.h"
#include "engine/ui/Text.h"
#include "engine/ui/arranging/ScrollView.h"
#include "events/CommonEvents.h"
#include "events/MetaEvents.h"
#include "features/ladder/LadderClimb.h"
#include "features/ladder/LadderOfFameScreens.h"
#include "features/ladder/LadderOfFameStep.h"
#include "framework/core/EventBus.h"
#include "framework/popups/BasePopup.h"

namespace quillon {

/// The whole ladder of fame, from the floor to the grand prize. While it runs it counts down, and closes with its
/// window; afterwards it offers the rewards that were left. An arrow tells of those that are out of sight below. The
/// event sleeps.
class LadderOfFamePopup : public BasePopup,
                          public IEventReceiver<CommonEvents::TutorialCompleted>,
                          public IEventReceiver<MetaEvents::LadderOfFameChestScreenDismissed>,
                          public IEventReceiver<MetaEvents::LadderOfFameRewardScreenDismissed> {
 public:
  // Upper limit for the rows that are built; a ladder whose last checkpoint lies higher is cut off
  // here.
  static constexpr std::int32_t MostSteps = 200;

  // Cloned once for each step, into ContentParent.
  Ref<LadderOfFameStep> StepTemplate;
  Ref<ScrollView> ScrollRect;
  Ref<Object> ContentParent, Floor;
  Ref<Text> CountdownText, TopText, ArrowCountText;
  Ref<LadderOfFameRewardController> RewardController;
  Ref<LadderOfFameChestPopup> ChestController;
  // ClaimAllButton is switched on only for leftover rewards, ArrowDown only while something
  // claimable is out of sight below.
  Ref<Object> InfoButton, ClaimAllButton, ArrowDown;
  Ref<SkeletonView> ClockAnimator;
  using Self = LadderOfFamePopup;
  using Members =
      Fields<BasePopup::Members, Field<&Self::StepTemplate>, Field<&Self::ScrollRect>, Field<&Self::ContentParent>,
             Field<&Self::Floor>, Field<&Self::CountdownText>, Field<&Self::TopText>, Field<&Self::ArrowCountText>,
             Field<&Self::RewardController>, Field<&Self::ChestController>, Field<&Self::InfoButton>,
             Field<&Self::ClaimAllButton>, Field<&Self::ArrowDown>, Field<&Self::ClockAnimator>>;

  std::string GetName() const override { return "ladder_of_fame"; }
  // Fixed when the popup opens: it doesn't switch from a running climb to leftovers while it is on
  // screen.
  struct Opening {
    bool UnclaimedRewards = false;  ///< the climb is over
    bool Tutorial = false;          ///< it stays at the top
  };
  void Initialize(LadderClimb climb, Opening opening);
  void SetUpSample() override;

  // The argument is ignored: a close through here passes checkMute as true, whatever the caller
  // asked for.
  void ClosePopupClick(bool) override { ClosePopupClickNoTutorial(/*checkMute=*/true); }
  void BackButtonAction() override;
  void ClickActionArrow();
  void ClickActionInfo();
  void ClickActionClaimAll();
  using Actions = Methods<BasePopup::Actions, Method<&Self::ClickActionArrow>, Method<&Self::ClickActionInfo>,
                          Method<&Self::ClickActionClaimAll>>;

  void OnStep() override;
  void OnDestroyed() override;

 private:
  void OnEvent(CommonEvents::TutorialCompleted e) override;
  void OnEvent(MetaEvents::LadderOfFameChestScreenDismissed) override { CloseIfNothingIsLeft(); }
  void OnEvent(MetaEvents::LadderOfFameRewardScreenDismissed) override { CloseIfNothingIsLeft(); }

  void SetClaimText();
  Task<> Build();
  void AddRow(std::int32_t step);
  void CountRewardsBelow();
  // Judged by whether either screen's object is active; OnStep holds back the automatic close as
  // long as this is true.
  bool IsPresenting() const { return ChestController->Owner().IsActive() || RewardController->Owner().IsActive(); }
  void CloseIfNothingIsLeft();

  // Shares its record with the climb that was passed in, so claims made by the rows are seen here
  // without a refresh.
  LadderClimb climb_;
  Opening opening_;
  std::vector<Ref<LadderOfFameStep>> rows_;  ///< from the top down
  // Found anew on each step after the build, and null when no claimable reward lies below the
  // visible part.
  Ref<LadderOfFameStep> highestBelow_;
  // Set by Build once the rows stand; until then OnStep does nothing.
  bool initialized_ = false;
  // True while the arrow's scroll is under way.
  bool lerping_ = false;
};

}  // namespace quillon
