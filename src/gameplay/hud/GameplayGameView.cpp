/*
 * Fits the canvas when the view is created, caps the width of the middle and bottom content, and
 * on request brings the home scene in behind the level. The setup runs the base class first and
 * sizes the content afterwards. The scene change is a coroutine with two branches, home present or
 * home to be loaded, and both finish with the same closing step.
 */
#include "gameplay/hud/GameplayGameView.h"

#include <algorithm>

#include "app/CombinedSceneController.h"
#include "data/Game.h"
#include "framework/core/MorvelBase.h"
#include "framework/utils/UtilsScreen.h"
#include "gameplay/board/TileGenerator.h"

namespace quillon {

template const ComponentType& ComponentType::Of<GameplayGameView>();

void GameplayGameView::OnCreated() {
  GameView::OnCreated();
  Initialize();
}

void GameplayGameView::Initialize() {
  RootCanvas->Fit();
  canvasSize_ = RootCanvas->Place().Size();
  const float width = std::min(float(MaxContentWidth), canvasSize_.x);
  for (const Ref<Object>& content : {MiddleContentUI, BottomContentUI}) {
    content->Place().SetSize({width, content->Place().Size().y});
  }
}

Task<> GameplayGameView::ProcessSceneChange(bool bringBackground) {
  if (auto* canvas = TopContentUI->Get<Canvas>(); canvas && bringBackground) canvas->OverridesSorting = true;
  co_await NextFrame();
  PlayedGame().TileGenerator->DisableTiles();
  // The lambda holds the view by a `Ref` and tests it, because the load may finish after the view
  // is gone; the event is raised in either case.
  auto arrive = [view = Ref(*this)](float) {
    EventBus<GameplayEvents::LevelWinSceneSet>::Raise({});
    if (view) UtilsScreen::SetLocalZ(view->TopContentUI->Place(), 0);
  };
  // Where home lies beside the board, loading it would bring a second one of both.
  if (CombinedSceneController::Instance()) {
    co_await Seconds(1);
    arrive(0);
    co_return;
  }
  Ref(MorvelBase::Instance())
      ->LoadScene(SceneName::MetaScene, {.DelaySecond = 1, .Additive = true, .Callback = arrive});
}

}  // namespace quillon
