/*
 * Fits the canvas first, since its size limits the contents: 1500 units give a width of 1125 by
 * default, 1000 give 1000.
 */
#include "framework/widgets/GameView.h"

namespace quillon {

void GameView::Initialize() {
  RootCanvas->Fit();
  canvasSize_ = RootCanvas->Place().Size();
  float width = std::min(float(MaxContentWidth), canvasSize_.x);
  for (const Ref<Object>& content : {MiddleContentUI, BottomContentUI, TopContentUI}) {
    Transform& place = content->Place();
    place.SetSize({width, place.Size().y});
  }
}

}  // namespace quillon
