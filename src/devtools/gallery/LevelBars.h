#pragma once
#include "gameplay/hud/GameplayBottomView.h"
#include "gameplay/hud/GameplayTopView.h"

namespace quillon {

/// Shows the bars around the board, which wait for a level otherwise.
class LevelBars : public Component {
 public:
  Ref<GameplayTopView> Top;
  Ref<GameplayBottomView> Bottom;
  using Members = Fields<Field<&LevelBars::Top>, Field<&LevelBars::Bottom>>;

  void OnStarted() override;
};

}  // namespace quillon
