/*
 * Measures the frame rate for testers and guards the way to the debug panel. ActivateDebug decides
 * whether the view is shown, first at the start and again when the analytics record arrives; while
 * it is hidden, steps and clicks do nothing.
 */
#include "framework/scenes/FpsView.h"

#include <cstdio>

#include "data/records/services/AnalyticsEntity.h"
#include "devtools/debug/DebugPanel.h"
#include "engine/Run.h"
#include "engine/core/Time.h"
#include "framework/utils/UtilsGeneral.h"
#include "framework/widgets/MorvelButton.h"

namespace quillon {

/// A player never sees it, also before it is known whether he is a tester.
void FpsView::OnStarted() { ActivateDebug(isActive_); }

void FpsView::OnEvent(SDKEvents::AnalyticsEntityLoaded e) {
  ActivateDebug(e.AnalyticsEntity && e.AnalyticsEntity->IsTester);
}

void FpsView::ActivateDebug(bool isTester) {
  isActive_ = isTester || Run::Current().Platform().IsDeveloperBuild || UtilsGeneral::IsDeviceEditor();
  Owner().SetActive(isActive_);
  // The flag is exchanged only when the view is active, so a late tester still gets the panel
  // started, and repeated calls start it just once.
  if (isActive_ && !std::exchange(isPanelStarted_, true)) {
    DebugPanel::Start();
    DebugPanel::EnableOpeningGesture();
  }
  Ref(Owner().Get<MorvelButton>())->SetBypass(true);
}

void FpsView::OnStep() {
  constexpr float updateSeconds = 0.25f;
  if (!isActive_) return;
  ++frameCount_;
  seconds_ += Time::RealDelta();
  if (seconds_ <= updateSeconds) return;
  char text[32];
  std::snprintf(text, sizeof(text), "fps: %.1f", double(frameCount_) / double(seconds_));
  FpsText->SetContent(text);
  frameCount_ = 0;
  seconds_ -= updateSeconds;
}

void FpsView::OnClick() {
  constexpr int clicksToUnlock = 4;
  // Taps one to four only count; the fifth and each later one reach the panel.
  if (!isActive_ || ++clickCount_ <= clicksToUnlock) return;
  DebugPanel::IsRunning() ? DebugPanel::Open() : DebugPanel::Start();
}

}  // namespace quillon
