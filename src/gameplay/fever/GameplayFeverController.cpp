/*
 * Runs the score panel of a fever: parks it beside the screen, slides it in and counts points on
 * it. The first Reset notes the panel's x from the layout before it moves the panel, and SlideIn
 * later returns it there. Slot positions from the tray decide where the panel's holder stands, so
 * new positions also mean measuring the score's picture again.
 */
#include "gameplay/fever/GameplayFeverController.h"

#include <algorithm>

#include "data/assets/Motions.h"
#include "engine/draw/View.h"
#include "engine/tween/Tweens.h"
#include "engine/ui/CanvasGroup.h"

namespace quillon {

void GameplayFeverController::OnDestroyed() {
  MorvelSubscriber::OnDestroyed();
  activeScoreScaleLoop_.Kill();
}

void GameplayFeverController::Initialize(bool initializedBySave, bool isDailyChallenge) {
  // Has to come first: Reset clears active_, which the next line sets. The -1 parks the panel on
  // the left.
  Reset(-1, initializedBySave, isDailyChallenge);
  active_ = true;
  Owner().Get<CanvasGroup>()->Alpha = 1;
  FeverScoreImage->Sprite = FeverScoreSprite;
  SetFeverScoreText();
  scoreParentAnimated_ = false;
  InitializeUI();
}

void GameplayFeverController::InitializeUI() {
  Transform& panel = FeverScoreParent->Place();
  const Vec2 present = panel.AnchoredPosition();
  // The panel stands at its resting x just long enough to read the picture's world position, then
  // goes back. Before the first Reset there is no noted x, and the present one serves.
  panel.SetAnchoredPosition({scoreParentDefaultX_.value_or(present.x), present.y});
  defaultScorePosition_ = FeverScoreImage->Place().Position();
  panel.SetAnchoredPosition(present);
}

void GameplayFeverController::Reset(float multiplier, bool initializedBySave, bool isDailyChallenge) {
  Transform& panel = FeverScoreParent->Place();
  // Not when it is created: a fever that was idle so far has left its place before that.
  if (!scoreParentDefaultX_) scoreParentDefaultX_ = panel.AnchoredPosition().x;
  const float room = std::max(480.f, (View::CanvasSize().x - View::SmallestCanvas.x) / 2);
  // A slide that still runs would pull the panel back in after it has been parked.
  Tweens::Kill(FeverScoreParent);
  // A panel 300 wide with a room of 480 and a multiplier of -1 goes to x = -1.1 * 780 = -858.
  panel.SetAnchoredPosition({multiplier * 1.1f * (panel.Size().x + room), panel.AnchoredPosition().y});
  plusOne_ = active_ = false;
  ResetCurrentScore(initializedBySave, isDailyChallenge);
}

/// The tray moves when a banner goes.
void GameplayFeverController::AddPointPositions(const std::vector<Vec3>& positions) {
  pointPositions_ = positions;
  PlacePanel();
  InitializeUI();
}

void GameplayFeverController::PlacePanel() const {
  const auto slot = std::size_t(PanelSlot);
  // A slot without a position leaves the holder where it is. A negative PanelSlot turns into a
  // huge number in the cast and fails this check too.
  if (slot < pointPositions_.size()) PanelPlace->Place().SetPosition(pointPositions_[slot]);
}

void GameplayFeverController::ResetCurrentScore(bool initializedBySave, bool) {
  if (!initializedBySave) currentScore_ = 0;
}

void GameplayFeverController::Leave(float duration) const { Tweens::Fade(Owner().Get<CanvasGroup>(), 0, duration); }

void GameplayFeverController::AnimateScoreParent() { SlideIn(0.5f, Ease::InQuad); }

Tween GameplayFeverController::SlideIn(float duration, Ease ease) {
  PlacePanel();
  FeverScoreParent->SetActive(true);
  scoreParentAnimated_ = true;
  // value() throws when no x has been noted, so Reset must have run before any slide.
  return Tweens::AnchoredMoveX(FeverScoreParent, scoreParentDefaultX_.value(), duration).Ease(ease);
}

void GameplayFeverController::SetFeverScoreText() const { FeverScoreText->SetContent(std::to_string(currentScore_)); }

void GameplayFeverController::AddScore(std::int32_t points) {
  currentScore_ += points;
  SetFeverScoreText();
  // Ends the scaling from the points before, so that two loops don't work on the same text.
  activeScoreScaleLoop_.Kill();
  activeScoreScaleLoop_ = MotionOf(AnimationLoopLabel::TileRushCountdownScaleLoop).StartAnim(&FeverScoreText->Owner());
}

}  // namespace quillon
