/*
 * Declares the fever's scrolling list of steps and the popup around it. The popup owns the climb
 * and makes the rows from a template; each row takes its looks from the climb once, in its
 * Initialize, and keeps only what a later tap needs. Rows are not refreshed afterwards, so a
 * change in progress shows when the popup is opened again.
 */
#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "config/models/events/FeverCheckpoint.h"
#include "engine/core/Task.h"
#include "engine/scene/Object.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/arranging/ScrollView.h"
#include "events/CommonEvents.h"
#include "events/kinds/FeverType.h"
#include "features/checkpoints/PrizeView.h"
#include "features/fever/FeverClimb.h"
#include "features/fever/FeverParts.h"
#include "framework/core/EventBus.h"
#include "framework/popups/BasePopup.h"
#include "framework/widgets/MorvelProgressBar.h"

namespace quillon {

/// A row of the fever's list: a step, its reward, and whether it is taken, next or still locked.
class FeverStep : public Component {
 public:
  Ref<Text> StepCountText;
  // StepParticle marks the current step, and GrandPrize takes the place of the reward picture on
  // an unclaimed last step.
  Ref<Object> BarDown, LockIcon, GrandPrize, StepParticle;
  Ref<PrizeView> RewardImage;
  Ref<Image> StepCounterImage;
  // The tick replaces a claimed reward that is no chest; ClaimedSprite goes behind the step's
  // number.
  SpriteRef TickSprite, ClaimedSprite;
  // Passed to ShowChest along with the checkpoint's ChestIndex, so both lists need the same order
  // of chests.
  std::vector<SpriteRef> ChestOpenSprites, ChestClosedSprites;
  Ref<FeverChestDisplay> ChestRewardPopup;
  using Self = FeverStep;
  using Members =
      Fields<Field<&Self::StepCountText>, Field<&Self::BarDown>, Field<&Self::LockIcon>, Field<&Self::GrandPrize>,
             Field<&Self::StepParticle>, Field<&Self::RewardImage>, Field<&Self::StepCounterImage>,
             Field<&Self::TickSprite>, Field<&Self::ClaimedSprite>, Field<&Self::ChestOpenSprites>,
             Field<&Self::ChestClosedSprites>, Field<&Self::ChestRewardPopup>>;

  void Initialize(const FeverCheckpoint& checkpoint, const FeverClimb& climb, Ref<Object> viewport);

  void RewardClickAction();
  using Actions = Methods<Method<&FeverStep::RewardClickAction>>;

 private:
  void SetClaimed(const FeverCheckpoint& checkpoint);
  void SetCurrent() { StepParticle->SetActive(true); }
  void SetLocked();

  // The visible part of the list, against which a tap measures the room above the row. It is unset
  // in a row without a checkpoint, where RewardClickAction returns before using it.
  Ref<Object> viewport_;
  // True only for an unclaimed chest below the last step.
  bool isChest_ = false;
  bool locked_ = false;
};

/// All steps of a fever, the grand prize at the top, under the way to the next reward. It closes with its window. The
/// event sleeps.
class FeverPopup : public BasePopup, public IEventReceiver<CommonEvents::TutorialCompleted> {
 public:
  // Limits the rows however high the last checkpoint lies.
  static constexpr std::int32_t MostSteps = 200;

  // The name, the info popup and the sample go by this value, while the rows go by the type in the
  // climb. The layout must therefore be chosen to match the climb.
  quillon::FeverType FeverType{};  ///< whose looks the layout has
  Ref<FeverStep> StepTemplate;
  Ref<quillon::ScrollView> ScrollView;
  // Its children are the rows, highest step first, and its parent serves them as viewport.
  Ref<Object> ContentParent;
  Ref<Text> CountdownText, ProgressText;
  Ref<PrizeView> RewardImage;
  Ref<Object> InfoButton;
  std::vector<SpriteRef> ChestSprites;
  Ref<MorvelProgressBar> ProgressBar;
  using Self = FeverPopup;
  using Members = Fields<BasePopup::Members, Field<&Self::FeverType>, Field<&Self::StepTemplate>,
                         Field<&Self::ScrollView>, Field<&Self::ContentParent>, Field<&Self::CountdownText>,
                         Field<&Self::ProgressText>, Field<&Self::RewardImage>, Field<&Self::InfoButton>,
                         Field<&Self::ChestSprites>, Field<&Self::ProgressBar>>;

  std::string GetName() const override { return FeverType == FeverType::Balloon ? "fever_balloon" : "fever_bubble"; }
  /// A tutorial begins at the top.
  enum class Focus : bool { Player, Tutorial };
  void Initialize(FeverClimb climb, Focus focus);
  void SetUpSample() override;

  // The argument is ignored: the mute check is always asked for.
  void ClosePopupClick(bool) override { ClosePopupClickNoTutorial(/*checkMute=*/true); }
  void ClickActionInfo();
  using Actions = Methods<BasePopup::Actions, Method<&FeverPopup::ClickActionInfo>>;

  void OnStep() override;
  void OnDestroyed() override;

 private:
  void OnEvent(CommonEvents::TutorialCompleted e) override;
  Task<> Build(Focus focus);
  void ShowGoal();
  void FocusList(Focus focus);

  // Shares the record instead of copying it, so clearing WaitingWin through it changes the record
  // itself.
  FeverClimb climb_;
  bool initialized_ = false;
};

}  // namespace quillon
