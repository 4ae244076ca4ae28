#include "home/HomeComponents.h"

#include "engine/scene/ComponentType.h"
#include "engine/scene/Object.h"
#include "home/BackgroundUI.h"
#include "home/MetaScene.h"
#include "home/episodes/EpisodeComponents.h"
#include "home/frame/FrameComponents.h"

namespace quillon {

void RegisterHomeComponents() {
  ComponentType::Register<BackgroundUI, MetaScene>();
  RegisterHomeFrameComponents();
  RegisterEpisodeComponents();
}

}  // namespace quillon
