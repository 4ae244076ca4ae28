/*
 * Brings a borrowed chest to the middle and steers it by `phase_`. `Initialize` puts it on a
 * canvas of its own and starts the jump, whose end sets the phase to Shaking; from there `OnStep`
 * goes on whenever the chest's track is complete. The base class does the rest, but `ChestOpening`
 * decides whether the rewards move at once and whether a button replaces the words.
 */
#include "rewards/chests/OpeningChest.h"

#include "app/Localizer.h"
#include "engine/draw/animation/SkeletonView.h"
#include "engine/scene/Object.h"
#include "engine/tween/Tweens.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "framework/core/InputBlock.h"
#include "framework/widgets/MorvelButton.h"
#include "rewards/flights/Landing.h"
#include "rewards/flights/RewardStage.h"

namespace quillon {

void OpeningChest::Initialize(const ChestOpening& opening) {
  opening_ = opening;
  EpisodeChest = opening.Chest;
  // A layout without a background, or with one that has no image, is simply not dimmed.
  if (Image* dim = ChestBackground ? ChestBackground->Owner().Get<Image>() : nullptr) dim->Tint.a = 0.8f;
  AutoOpeningChest::Initialize(opening.FinishAction, opening.EntityAction);

  EpisodeChest->Owner().SetActive(true);
  Canvas& canvas = EpisodeChest->Owner().Add<Canvas>();
  canvas.OverridesSorting = true;
  canvas.Layer = SortingLayer::Popup;
  canvas.Order = 9999;
  InputBlock block;
  MoveChestToCenter();
  block.HandOver();  // until it asks for a tap
}

void OpeningChest::MoveChestToCenter() {
  Object& chest = EpisodeChest->Owner();
  const Vec2 to = RestingPoint();
  Tweens::Scale(chest, opening_.Size, opening_.JumpDuration);
  Tweens::MoveX(chest, to.x, opening_.JumpDuration);
  // The vertical move alone carries the jump's curve and the step to shaking. The three tweens
  // last equally long, so the chest has its place and size when it shakes. An empty curve leaves
  // the default ease.
  const Tween jump = Tweens::MoveY(chest, to.y, opening_.JumpDuration).OnCompleted([this] { ShakeChest(); }, this);
  if (!opening_.Jump.Samples.empty()) jump.Ease(opening_.Jump);
}

Vec2 OpeningChest::RestingPoint() const {
  // Measured in the anchor's own space and then taken into the world: an offset of 2 lies two
  // spots below the anchor.
  return centerAnchorObject->Place().World() * Vec2{0, -opening_.YOffset * RewardTargets::SpotSize};
}

void OpeningChest::OnStep() {
  // Relies on the order of the phases. Before Shaking the position belongs to the jump's tweens,
  // which this would fight.
  const bool isInTheMiddle = phase_ >= Phase::Shaking && phase_ <= Phase::Open;
  // It still hangs on the place that it was borrowed from, which moves when the window changes its shape.
  if (isInTheMiddle) EpisodeChest->Place().SetPosition({RestingPoint(), EpisodeChest->Place().Position().z});
  // A chest without an animation of its own has none to wait for.
  if (currentChestTrack_ && !currentChestTrack_.IsComplete()) return;
  if (phase_ == Phase::Shaking) {
    ActivateIdle();
    InviteTap();
  } else if (phase_ == Phase::Idle) {
    ChestIdleJump();
  }
}

Task<> OpeningChest::ActivateIdle() {
  constexpr float shaking = 0.4f;
  // Set before the wait, so that the next step doesn't find Shaking again and ask for a second
  // tap.
  phase_ = Phase::Settling;
  Tweens::PunchRotation(EpisodeChest->Owner(), {0, 0, 7}, shaking, 14);
  // Bound to the chest's life, since the next line writes to a member.
  co_await Seconds(shaking).Under(LifeToken());
  phase_ = Phase::Idle;
}

void OpeningChest::MoveRewards() {
  if (opening_.MoveRewardsAtChestOpen) AutoOpeningChest::MoveRewards();
}

void OpeningChest::IdleToContinueAction() {
  if (opening_.ButtonKey.empty()) return AutoOpeningChest::IdleToContinueAction();
  // From here on the button is to take the tap, not the background.
  if (ChestBackground) ChestBackground->SetClickableStatus(false);
  KillTextLoop();
  // The loop may have stopped at any size; the shrinking starts from the full one.
  TapText->Place().SetLocalScale(1);
  Tweens::Scale(TapText->Owner(), 0, 0.1f);

  RewardText->Place().SetLocalScale(0);
  // Switched on when the tween starts, with the scale already 0, so the text doesn't flash up at
  // full size.
  Tweens::Scale(RewardText->Owner(), 1, 0.4f).OnStarted([this] { RewardText->Owner().SetActive(true); }, this);
  Button->SetActive(true);
  Button->Place().SetLocalScale(0);
  Tweens::Scale(Button, 1, 0.1f).OnCompleted([this] { Particle->SetActive(true); }, this);
  ButtonTextLocalization->SetContent(Localizer::GetLocalizedString(opening_.ButtonKey));
}

}  // namespace quillon
