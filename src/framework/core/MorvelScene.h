#pragma once
#include "engine/core/ClassState.h"
#include "engine/scene/ComponentType.h"
#include "events/kinds/SceneName.h"
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

class BackgroundUI;
class Camera;
class Canvas;
class GameView;
class Image;

/// The root of a scene, or of home and gameplay, the two parts of the combined scene. It tells where things are.
class MorvelScene : public MorvelSubscriber {
 public:
  SceneName Index = SceneName::OpeningScene;
  Ref<Camera> MainCamera;
  Ref<quillon::GameView> GameView;
  Ref<Object> PopupUIBackground;  ///< no layout binds it
  Ref<quillon::BackgroundUI> BackgroundUI;
  bool SubScene = false;

  // Nobody reads these.
  Ref<Camera> VirtualCamera;
  Ref<Image> SceneBackground;
  Ref<Object> WorldSpace;
  Ref<Canvas> RootCanvas;

  using Members =
      Fields<Field<&MorvelScene::Index>, Field<&MorvelScene::MainCamera>, Field<&MorvelScene::VirtualCamera>,
             Field<&MorvelScene::SceneBackground>, Field<&MorvelScene::GameView>,
             Field<&MorvelScene::PopupUIBackground>, Field<&MorvelScene::WorldSpace>, Field<&MorvelScene::RootCanvas>,
             Field<&MorvelScene::BackgroundUI>, Field<&MorvelScene::SubScene>>;

  /// The last one that was made and is no part of another.
  static MorvelScene* Current() { return current_->Get(); }
  /// In the combined scene, the part in front.
  SceneName IndexGetter() const;

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  static inline ClassState<Ref<MorvelScene>> current_;
};

// Made in one place, so that nobody else has to know all the classes that it refers to.
extern template const ComponentType& ComponentType::Of<MorvelScene>();

}  // namespace quillon
