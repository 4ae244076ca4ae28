/*
 * Scales its object in proportion to the size of the active scene's main camera, on creation, on
 * enabling and whenever that size changes.
 */
#include "popups/widgets/WorldspaceCanvasController.h"

#include <cmath>

#include "app/CombinedSceneController.h"
#include "engine/draw/Camera.h"
#include "framework/core/MorvelScene.h"

namespace quillon {

void WorldspaceCanvasController::OnCreated() {
  MorvelSubscriber::OnCreated();
  startingScale_ = Place().LocalScale().x;
  FollowCamera();
}

void WorldspaceCanvasController::OnEnabled() {
  MorvelSubscriber::OnEnabled();
  FollowCamera();
}

void WorldspaceCanvasController::FollowCamera() {
  const CombinedSceneController* scenes = CombinedSceneController::Instance();
  if (!scenes || !scenes->ActiveSubScene() || !scenes->ActiveSubScene()->MainCamera) return;
  const float size = scenes->ActiveSubScene()->MainCamera->Size;
  // The first size seen becomes the reference: with a starting scale of 0.5 and a first size of 5,
  // a size of 10 gives a scale of 1.
  if (startingCameraSize_ == 0) startingCameraSize_ = currentCameraSize_ = size;
  if (std::abs(size - currentCameraSize_) <= 0.00001f) return;
  Place().SetLocalScale(startingScale_ * size / startingCameraSize_);
  currentCameraSize_ = size;
}

}  // namespace quillon
