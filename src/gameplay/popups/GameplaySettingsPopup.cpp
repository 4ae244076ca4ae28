/*
 * Slides the setting options in beside their button and out again, and takes taps only in between.
 * Initialize places them and starts Arrive, whose last animation sets animationFinished_. Closing
 * clears that flag, plays the departure and only then lets the base class close the popup.
 */
#include "gameplay/popups/GameplaySettingsPopup.h"

#include "data/assets/AnimationData.h"
#include "data/assets/Motions.h"
#include "engine/tween/Tweens.h"
#include "engine/ui/Canvas.h"
#include "events/GameplayEvents.h"
#include "framework/tweens/AnimationItems.h"
#include "framework/utils/UtilsScreen.h"

namespace quillon {
namespace {

/// How far the options move from side to side until they have arrived.
float WayOfOptions() {
  // Adds up the sideways offsets of two named steps, so that the start position follows the
  // animation asset. Offsets of -20 and 120 give 100, and the options then start 100 to the left.
  // A step that is missing or of another kind counts as 0.
  const AnimationLoop& loop = MotionOf(AnimationLoopLabel::GameplaySettingsArrivalLoop);
  float way = 0;
  for (const char* step : {"moveleft", "moveright"}) {
    const Asset<AnimationItem>* item = loop.AnimationItems.Find(step);
    const auto* move = item ? dynamic_cast<const DoMoveXOffset*>(item->Shared().get()) : nullptr;
    if (move) way += move->Offset;
  }
  return way;
}

}  // namespace

void GameplaySettingsPopup::Initialize(Ref<Object> button) {
  gameplaySettingsButton_ = button;
  KeepButtonInFront(true);
  // Lines the options up with the button at once instead of waiting for the first step.
  OnStep();
  Arrive();
}

/// The window may change its size meanwhile.
void GameplaySettingsPopup::OnStep() {
  if (gameplaySettingsButton_)
    UtilsScreen::SetXZ(ButtonsParent->Place(), gameplaySettingsButton_->Place().Position().x, 0);
}

void GameplaySettingsPopup::KeepButtonInFront(bool isInFront) const {
  // A button without a canvas, or none at all, is simply left alone.
  auto* canvas = gameplaySettingsButton_ ? gameplaySettingsButton_->Get<Canvas>() : nullptr;
  if (canvas) canvas->OverridesSorting = isInFront;
}

Task<> GameplaySettingsPopup::Arrive() {
  for (const Ref<Object>& option : ButtonTransformList) UtilsScreen::IncX(option->Place(), -WayOfOptions());
  co_await NextFrame();
  // The popup may have been destroyed during the frame that was waited for, and its members must
  // not be touched then.
  if (IsObjectDestroyed()) co_return;
  Sequence last;
  for (std::size_t i = 0; i < ButtonTransformList.size(); i++) {
    last = MotionOf(AnimationLoopLabel::GameplaySettingsArrivalLoop).StartAnim(ButtonTransformList[i]);
    last.Delay(float(i) * Animations().GameplaySettingsArrivalDelay);
  }
  // The last option has the longest delay, so its end stands for the arrival of all.
  last.OnCompleted([this] { animationFinished_ = true; }, this);
}

void GameplaySettingsPopup::ClickActionToggleSfx() {
  if (animationFinished_) SettingsPopup::ClickActionToggleSfx();
}
void GameplaySettingsPopup::ClickActionToggleMusic() {
  if (animationFinished_) SettingsPopup::ClickActionToggleMusic();
}
void GameplaySettingsPopup::ClickActionToggleVibration() {
  if (animationFinished_) SettingsPopup::ClickActionToggleVibration();
}

void GameplaySettingsPopup::ClickActionLeave() {
  if (!animationFinished_) return;
  // Set before closing, because ClosePopupClick would otherwise bring the countdown clock back
  // while the quit popup is about to open.
  isActionLeaveClicked_ = true;
  ClosePopupClick(true);
  EventBus<GameplayEvents::SetLevelQuitPopup>::Raise({});
}

void GameplaySettingsPopup::ClosePopupClick(bool checkMute) {
  // A second tap during the departure would start it again, so only the first call gets through.
  if (std::exchange(isClosing_, true)) return;
  if (!isActionLeaveClicked_) {
    EventBus<GameplayEvents::ChangeCountdownClockStatusOnSetting>::Raise({.IsVisible = true});
  }
  isActionLeaveClicked_ = animationFinished_ = false;
  // Without options there is no animation whose end could close the popup.
  if (ButtonTransformList.empty()) return ClosePopupClickNoTutorial(checkMute);
  Sequence last;
  for (std::size_t i = 0; i < ButtonTransformList.size(); i++) {
    // The options leave in reverse: of four, index 3 goes first and index 0 last. An arrival still
    // running is killed first, so that the two do not pull on the same option.
    const Ref<Object>& option = ButtonTransformList[ButtonTransformList.size() - 1 - i];
    Tweens::Kill(option);
    last = MotionOf(AnimationLoopLabel::GameplaySettingsDepartureLoop).StartAnim(option);
    last.Delay(float(i) * Animations().GameplaySettingsArrivalDelay);
  }
  last.OnCompleted([this, checkMute] { ClosePopupClickNoTutorial(checkMute); }, this);
}

void GameplaySettingsPopup::OnDestroyed() {
  SettingsPopup::OnDestroyed();
  // The sorting is given back here, so the button does not stay in front however the popup came to
  // its end.
  KeepButtonInFront(false);
  for (const Ref<Object>& option : ButtonTransformList) Tweens::Kill(option);
}

}  // namespace quillon
