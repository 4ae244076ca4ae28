#include "home/frame/WinCelebration.h"

#include "engine/scene/Instantiate.h"
#include "events/SoundEvents.h"
#include "events/kinds/GameScreenType.h"

namespace quillon {

void WinCelebration::OnEvent(MetaEvents::SetMainSceneType e) {
  if (e.ScreenType != GameScreenType::LevelWin) return;
  EventBus<SoundEvents::PlayOneShot>::Raise({.Sound = Sounds::LevelWin});
  Instantiate(*Effect, &Owner());
}

}  // namespace quillon
