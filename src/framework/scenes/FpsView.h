#pragma once
#include "engine/scene/References.h"
#include "engine/ui/Text.h"
#include "events/SDKEvents.h"
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

/// Shows testers how many frames a second there are. Tap it often enough to get to the debug panel.
class FpsView : public MorvelSubscriber, public IEventReceiver<SDKEvents::AnalyticsEntityLoaded> {
 public:
  Ref<Text> FpsText;
  using Members = Fields<Field<&FpsView::FpsText>>;

  void ActivateDebug(bool isTester);
  bool IsActive() const { return isActive_; }

  void OnClick();
  using Actions = Methods<Method<&FpsView::OnClick>>;

  void OnStarted() override;
  void OnStep() override;

 private:
  void OnEvent(SDKEvents::AnalyticsEntityLoaded e) override;

  bool isActive_ = false;
  bool isPanelStarted_ = false;
  int clickCount_ = 0;
  int frameCount_ = 0;
  float seconds_ = 0;
};

}  // namespace quillon
