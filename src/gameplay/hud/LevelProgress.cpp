/*
 * Reads the scene's progress at each step, taking 0 without a scene, and starts a tween of the bar
 * only when the value has changed.
 */
#include "gameplay/hud/LevelProgress.h"

#include "engine/tween/Tweens.h"
#include "gameplay/scene/GameplayScene.h"

namespace quillon {

void LevelProgress::OnStep() {
  const GameplayScene* scene = GameplayScene::Instance();
  const float progress = scene ? scene->ProgressPercentage() : 0;
  if (std::exchange(shown_, progress) != progress) Tweens::Value(Bar, progress, 0.35f);
}

}  // namespace quillon
