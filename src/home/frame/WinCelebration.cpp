/*
 * Answers the change to the `LevelWin` screen with a sound and an effect created under its own
 * object.
 */
#include "home/frame/WinCelebration.h"

#include "app/Feedback.h"
#include "engine/scene/Instantiate.h"
#include "events/kinds/GameScreenType.h"

namespace quillon {

void WinCelebration::OnEvent(MetaEvents::SetMainSceneType e) {
  if (e.ScreenType != GameScreenType::LevelWin) return;
  PlaySound(Sounds::LevelWin);
  Instantiate(*Effect, &Owner());
}

}  // namespace quillon
