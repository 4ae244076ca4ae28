/*
 * Watches in each step whether saving is stuck, and opens a window about it.
 */
#include "app/start/UnsavedNotice.h"

#include "engine/Run.h"
#include "engine/ui/controls/Button.h"
#include "outside/OutsideWindow.h"

namespace quillon {

void UnsavedNotice::OnStep() {
  const bool isStuck = Run::Current().Preferences().IsStuck();
  if (!isStuck) isTold_ = false;
  // While another outside window is in front, `isTold_` stays false, so the notice comes in a
  // later step.
  if (!isStuck || isTold_ || OutsideWindow::Front()) return;
  isTold_ = true;
  OutsideWindow& window = OutsideWindow::Open("UnsavedWindow");
  const auto close = [&window] { window.Close(); };
  window.Back.Add(close, &window);
  window.Owner().FindChild("Card/Okay")->Get<Button>()->Clicked.Add(close, &window);
}

}  // namespace quillon
