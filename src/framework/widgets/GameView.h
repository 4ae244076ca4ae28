#pragma once
#include <cstdint>

#include "engine/scene/References.h"
#include "engine/ui/Canvas.h"
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

/// What a scene shows: bands at the top, in the middle and at the bottom of the screen, whose contents grow no wider
/// than looks good, and the places that rewards fly to.
class GameView : public MorvelSubscriber {
 public:
  Ref<Canvas> RootCanvas;
  std::int32_t MaxContentWidth = 1125;
  Ref<Object> TopUI;
  Ref<Object> TopContentUI;
  Ref<Object> BottomUI;  ///< nobody reads it
  Ref<Object> BottomContentUI;
  Ref<Object> MiddleUI;  ///< nobody reads it
  Ref<Object> MiddleContentUI;
  Ref<Object> CoinTarget;
  Ref<Object> CosmeticCurrencyTarget;
  Ref<Object> LikeCurrencyTarget;  ///< nobody reads it: likes fly to the icon of `LikeUI`
  Ref<Object> AnimationArea;       ///< flying rewards are put here
  using Members = Fields<Field<&GameView::RootCanvas>, Field<&GameView::MaxContentWidth>, Field<&GameView::TopUI>,
                         Field<&GameView::TopContentUI>, Field<&GameView::BottomUI>, Field<&GameView::BottomContentUI>,
                         Field<&GameView::MiddleUI>, Field<&GameView::MiddleContentUI>, Field<&GameView::CoinTarget>,
                         Field<&GameView::CosmeticCurrencyTarget>, Field<&GameView::LikeCurrencyTarget>,
                         Field<&GameView::AnimationArea>>;

  /// Fits the contents into the canvas. The scenes' own views call it when they are created.
  virtual void Initialize();

 protected:
  Vec2 canvasSize_;
};

}  // namespace quillon
