#include "home/frame/FrameComponents.h"

#include "engine/scene/ComponentType.h"
#include "home/frame/MetaGameView.h"
#include "home/frame/PageControllers.h"
#include "home/icons/AvatarUI.h"
#include "home/icons/NotificationBadge.h"

namespace quillon {

void RegisterHomeFrameComponents() {
  ComponentType::Register<MetaGameView, PageUIController, BasePageController, BaseTabPageController, NotificationBadge,
                          AvatarUI>();
}

}  // namespace quillon
