#pragma once
#include "engine/core/Task.h"
#include "events/GameplayEvents.h"
#include "framework/widgets/GameView.h"
#include "gameplay/hud/GameplayBackgroundController.h"

namespace quillon {

/// What a level shows around the board.
class GameplayGameView : public GameView, public IEventReceiver<GameplayEvents::BringGameplayBackgroundForward> {
 public:
  Ref<GameplayBackgroundController> GameplayBackground;  ///< nobody reads it
  using Members = Fields<GameView::Members, Field<&GameplayGameView::GameplayBackground>>;

  /// The bar at the top keeps its own width.
  void Initialize() override;
  /// Home comes back behind a level that was won. Only `LevelWinPopup` asks for it, which nothing opens.
  Task<> ProcessSceneChange(bool bringBackground);

  void OnCreated() override;
  void OnEvent(GameplayEvents::BringGameplayBackgroundForward e) override { ProcessSceneChange(e.BringBackground); }
};

extern template const ComponentType& ComponentType::Of<GameplayGameView>();

}  // namespace quillon
