/*
 * Shows a level's time and, on leaving, hands the clock image over to the gameplay through an
 * event before the popup closes.
 */
#include "gameplay/popups/TimedLevelPopup.h"

#include "data/Game.h"
#include "engine/ui/Canvas.h"
#include "events/GameplayEvents.h"
#include "framework/core/InputBlock.h"
#include "framework/utils/UtilsDate.h"

namespace quillon {

void TimedLevelPopup::Initialize(std::int64_t durationSeconds) {
  UtilsDate::SetColonTimeToText(*Countdown, double(durationSeconds), {.KeepZeroDigit = true});
  auto& canvas = *ClockImage->Get<Canvas>();
  canvas.Layer = SortingLayer::Popup;
  canvas.Order = 9999;
  // With its own sorting the clock's draw order doesn't depend on its parent, which SendClock
  // changes.
  canvas.OverridesSorting = true;
}

void TimedLevelPopup::ClickActionContinue() {
  // The exchange lets only the first click or back press through; a second one would send the
  // clock again.
  if (Game::Instance() && !std::exchange(isLeaving_, true)) SendClock();
}

Task<> TimedLevelPopup::SendClock() {
  BlockInput(InputBlock::Prioritized);
  const Vec3 place = ClockImage->Place().Position();
  ClockImage->SetParent(Owner().Parent(), Keep::WorldPlace);  // it outlives the popup
  co_await NextFrame();
  if (IsObjectDestroyed()) co_return;
  ClockImage->Place().SetPosition(place);
  EventBus<GameplayEvents::GameplayClockAnimation>::Raise({.ClockObject = ClockImage});
  ClosePopupClickNoTutorial(true);
}

}  // namespace quillon
