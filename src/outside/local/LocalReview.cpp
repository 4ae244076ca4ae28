/*
 * Request notes whether the network is there, and Launch opens the window only after a Request
 * that succeeded. The results come through Answer, an empty text meaning success.
 */
#include "outside/local/LocalReview.h"

#include "engine/Run.h"
#include "engine/ui/controls/Button.h"
#include "outside/OutsideWindow.h"

namespace quillon {

LocalReview::LocalReview(Run& run) : StandIn(run.Answers()) {}

void LocalReview::Request(Done done) {
  Note("request");
  isRequested_ = Run::Current().Platform().IsNetworkReachable;
  Answer([done, error = isRequested_ ? "" : "NoNetwork"] { done(error); });
}

void LocalReview::Launch(Done done) {
  Note("launch");
  // Uses the request up even if the screen turns out to be taken, so another Launch needs another
  // Request.
  if (!std::exchange(isRequested_, false)) return Answer([done] { done("NotRequested"); });
  if (OutsideWindow::Front()) return Answer([done] { done("ScreenIsTaken"); });
  OutsideWindow& window = OutsideWindow::Open("ReviewWindow");
  const auto close = [this, &window, done] {
    window.Close();
    Answer([done] { done(""); });
  };
  window.Back.Add(close, &window);
  window.Owner().FindChild("Card/Okay")->Get<Button>()->Clicked.Add(close, &window);
}

}  // namespace quillon
