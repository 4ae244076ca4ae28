/*
 * Keeps track of the current scene and of the shell's list of loaded scenes as roots come and go.
 * A root enters itself if there is a shell, and is erased again on its destruction.
 */
#include "framework/core/MorvelScene.h"

#include "app/CombinedSceneController.h"
#include "engine/draw/Camera.h"
#include "engine/scene/References.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "framework/core/MorvelBase.h"
#include "framework/widgets/GameView.h"
#include "home/BackgroundUI.h"

namespace quillon {

template const ComponentType& ComponentType::Of<MorvelScene>();

SceneName MorvelScene::IndexGetter() const {
  // The combined scene is asked first, whichever scene this is called on; its own index counts
  // only when no part is active.
  if (CombinedSceneController* combined = CombinedSceneController::Instance()) {
    if (MorvelScene* part = combined->ActiveSubScene().Get()) return part->Index;
  }
  return Index;
}

void MorvelScene::OnCreated() {
  MorvelSubscriber::OnCreated();
  // A part of another scene hears events but must not replace the root that holds it as the
  // current one.
  if (SubScene) return;
  *current_ = this;
  if (MorvelBase* shell = MorvelBase::Instance()) shell->LoadedScenes.push_back(this);
}

void MorvelScene::OnDestroyed() {
  if (MorvelBase* shell = MorvelBase::Instance()) std::erase(shell->LoadedScenes, Ref(this));
  *current_ = nullptr;
  MorvelSubscriber::OnDestroyed();
}

}  // namespace quillon
