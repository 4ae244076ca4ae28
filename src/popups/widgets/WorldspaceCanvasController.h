#pragma once
#include "events/UIEvents.h"
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

/// Keeps a canvas that lies in the world as large on the screen as it was, however the camera zooms. No layout has one.
class WorldspaceCanvasController : public MorvelSubscriber, public IEventReceiver<UIEvents::CameraSizeChanged> {
 public:
  void OnCreated() override;
  void OnEnabled() override;

 private:
  void OnEvent(UIEvents::CameraSizeChanged) override { FollowCamera(); }
  void FollowCamera();

  float startingScale_ = 1;
  float startingCameraSize_ = 0;  ///< 0 until it has seen a camera
  float currentCameraSize_ = 0;
};

}  // namespace quillon
