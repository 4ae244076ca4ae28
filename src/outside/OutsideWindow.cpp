/*
 * Opens one window at a time over the game and holds the game's time at zero until it closes. Open
 * puts the window in front and stops the time, OnStep stops it again whenever the game has started
 * it, and Close gives the latest scale back.
 */
#include "outside/OutsideWindow.h"

#include <stdexcept>

#include "engine/Run.h"
#include "engine/core/Text.h"
#include "engine/core/Time.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/Layouts.h"
#include "engine/scene/Scenes.h"
#include "engine/system/Input.h"
#include "engine/ui/FirstSight.h"

namespace quillon {

OutsideWindow& OutsideWindow::Open(std::string_view layout) {
  if (Front()) throw std::runtime_error("another window is open");
  const OutsideWindow* original = Layouts::Find<OutsideWindow>(layout);
  if (!original) throw std::runtime_error(JoinText("there is no window ", layout));
  OutsideWindow& window = Instantiate(*original);
  Scenes::Stay(window.Owner());
  *front_ = window;
  window.StopTime();
  Run::Current().SoftenCut();
  FirstSight::BeginAnew();
  return window;
}

void OutsideWindow::Close() {
  // A second Close does nothing, so the scale isn't set again and the owner isn't destroyed twice.
  if (std::exchange(isClosed_, true)) return;
  // Picks up a scale that the game has set since the last step, which would otherwise be lost to
  // an older one.
  StopTime();
  Time::SetScale(scaleOfGame_);
  Owner().Destroy();
  Run::Current().SoftenCut();
  FirstSight::BeginAnew();
}

void OutsideWindow::OnStep() {
  StopTime();
  if (Input::WentDown(Key::Escape) && FirstSight::IsOver()) Back();
}

/// The game may set its scale behind the window, after a pause for one. It gets the latest back.
void OutsideWindow::StopTime() {
  // Zero is never stored over the game's scale. If the game was paused before the window opened,
  // scaleOfGame_ stays 0 and Close leaves it paused.
  if (Time::Scale() == 0) return;
  scaleOfGame_ = Time::Scale();
  Time::SetScale(0);
}

}  // namespace quillon
