/*
 * Leads a chest through its phases. SetupAndDisable comes first, then Initialize starts the
 * appearing animation, and OnStep watches its track until the chest can idle and ask for a tap.
 * The first tap opens it and runs the entity action; the second sends the rewards home and runs
 * the finish action. The phase decides what a step or a tap does, so each change of the animation
 * goes together with a change of phase.
 */
#include "rewards/chests/AutoOpeningChest.h"

#include <utility>

#include "app/CombinedSceneController.h"
#include "app/Localizer.h"
#include "engine/draw/animation/SkeletonView.h"
#include "engine/tween/Tweens.h"
#include "engine/ui/Text.h"
#include "events/SoundEvents.h"
#include "framework/core/InputBlock.h"
#include "framework/widgets/MorvelButton.h"
#include "rewards/chests/ChestFeedback.h"
#include "rewards/flights/ChestBurst.h"
#include "rewards/flights/Landing.h"
#include "rewards/flights/RewardStage.h"

namespace quillon {

void AutoOpeningChest::SetupAndDisable() {
  TapText->SetContent(Localizer::GetLocalizedString("key_tap_open"));
  if (ChestBackground) {
    ChestBackground->SetClickableStatus(false);
    ChestBackground->Owner().SetActive(false);
  }
  if (EpisodeChest) {
    // A time scale of 0 holds the animation still until Initialize sets it going.
    EpisodeChest->TimeScale = 0;
    EpisodeChest->Frozen = false;
  }
}

float AutoOpeningChest::Initialize(std::function<void()> finishAction, std::function<void()> entityAction) {
  finishAction_ = std::move(finishAction);
  entityAction_ = std::move(entityAction);
  PlaySound(Sounds::ChestAppear);
  StartChestMusic();
  if (ChestBackground) ChestBackground->Owner().SetActive(true);
  EpisodeChest->TimeScale = 1.5f;
  EpisodeChest->Frozen = false;
  currentChestTrack_ = EpisodeChest->Track();
  phase_ = Phase::Jumping;
  // This length doesn't account for the time scale of 1.5: an animation of 3 seconds is over after
  // 2 on the screen.
  return currentChestTrack_.AnimationEnd();
}

void AutoOpeningChest::OnStep() {
  if (!EpisodeChest || !currentChestTrack_) return;
  if (phase_ == Phase::Jumping) {
    constexpr float landing = 0.85f;
    // The order of the conditions matters: the flag is set only once the landing time is reached,
    // and from then on it keeps the sound from playing again.
    if (currentChestTrack_.Time() >= landing && !std::exchange(placeSoundPlayed_, true)) PlaySound(Sounds::ChestPlace);
    if (!currentChestTrack_.IsComplete()) return;
    phase_ = Phase::Idle;
    ChestIdleJump();
    InviteTap();
  } else if (phase_ == Phase::Idle && currentChestTrack_.IsComplete()) {
    // The idle animation is started anew each time it completes, so that every round gets its own
    // hop.
    ChestIdleJump();
  }
}

std::string_view AutoOpeningChest::IdleAnimationOf(const SkeletonView& chest) {
  return chest.HasAnimation("IDDLE") ? "IDDLE" : "IDLE";
}

void AutoOpeningChest::ChestIdleJump() {
  EpisodeChest->TimeScale = 1;
  currentChestTrack_ = EpisodeChest->Play(IdleAnimationOf(*EpisodeChest));
  // The check lets the hop find out that the chest is no longer idle, as it may be opened in the
  // middle of a round.
  PlayChestHop(currentChestTrack_, [this] { return phase_ == Phase::Idle; }).Under(LifeToken());
}

void AutoOpeningChest::InviteTap() {
  // Runs when the words begin to grow, not when they are full size, so the chest can be open
  // before the beat starts.
  auto takeTaps = [this] {
    if (ChestBackground) ChestBackground->SetClickableStatus(true);
  };
  auto beat = [this] {
    // Where input was free, a quick tap has opened it by now, and the rewards hold the block.
    if (phase_ != Phase::Open) GiveInputBack(InputBlock::Prioritized);
    tapLoop_ = MotionOf(AnimationLoopLabel::RevealContinueScaleLoop).StartAnim(TapText->Owner());
  };
  Tweens::Scale(TapText->Owner(), 1, 0.5f).OnStarted(takeTaps, this).OnCompleted(beat, this);
}

// Both have to stop: the loop, and the tween on the same object that brings the words in.
void AutoOpeningChest::KillTextLoop() {
  tapLoop_.Kill();
  Tweens::Kill(TapText->Owner());
}

// Taps in other phases do nothing. Finish leaves the Open phase, so a further tap can't send the
// rewards twice.
void AutoOpeningChest::ClickActionChest() {
  if (!EpisodeChest) return;
  if (phase_ == Phase::Idle) {
    Open();
  } else if (phase_ == Phase::Open) {
    Finish();
  }
}

void AutoOpeningChest::Open() {
  InputBlock block(InputBlock::Prioritized);
  PlayChestOpening();
  currentChestTrack_ = EpisodeChest->Play("OPEN");
  phase_ = Phase::Open;
  // The action is optional, and calling an empty std::function would throw.
  if (entityAction_) entityAction_();
  IdleToContinueAction();
  block.HandOver();  // to the rewards, until they have fanned out
}

void AutoOpeningChest::Finish() {
  StopChestMusic();
  const bool isEditing = CombinedSceneController::IsEditOnScreen();
  // The music that follows depends on whether the edit scene is on the screen.
  EventBus<SoundEvents::Play>::Raise({.Sound = isEditing ? Sounds::Meta : Sounds::Gameplay});
  KillTextLoop();
  TapText->Owner().SetActive(false);
  phase_ = Phase::Finished;
  // Without a track, OnStep returns at once.
  currentChestTrack_ = {};
  MoveRewards();
  if (finishAction_) finishAction_();
}

void AutoOpeningChest::MoveRewards() {
  InputBlock block;
  SendChestRewardsHome();
  block.HandOver();  // to the last of them
}

void AutoOpeningChest::IdleToContinueAction() { TapText->SetContent(Localizer::GetLocalizedString("key_continue")); }

void AutoOpeningChest::OnDestroyed() {
  // The chest music runs from Initialize to Finish, so it needs stopping here only if the chest
  // goes in between.
  if (phase_ != Phase::Prepared && phase_ != Phase::Finished) StopChestMusic();
}

}  // namespace quillon
