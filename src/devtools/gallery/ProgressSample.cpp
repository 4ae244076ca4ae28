/*
 * Advance moves the bar, ring and count on together by one step, and begins again at zero once the
 * bar is full.
 */
#include "devtools/gallery/ProgressSample.h"

namespace quillon {

void ProgressSample::Begin(int step) {
  Bar->Initialize(Steps, step);
  Ring->Reset(Steps, step);
  Count->SetContent(JoinText(step, "/", Steps));
}

void ProgressSample::Advance() {
  if (Bar->IsMax()) return Begin(0);
  int from = Bar->GetCurrentInt(), to = from + 1;
  Bar->SetFillAmountWithProgressText(Count, to, from, to, Steps);
  Ring->SetValue(to, FillMode::Animated);
}

}  // namespace quillon
