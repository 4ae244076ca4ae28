/*
 * Registers the component types of the start with the engine in a single call.
 */
#include "app/start/StartComponents.h"

#include "app/start/GdprPopup.h"
#include "app/start/MadeChangesPopup.h"
#include "app/start/MorvelSplashController.h"
#include "app/start/OpeningScene.h"
#include "app/start/SplashScene.h"
#include "app/start/SplashScenePopupManager.h"
#include "app/start/UnsavedNotice.h"
#include "app/start/UpdateRequiredPopup.h"
#include "engine/scene/ComponentType.h"

namespace quillon {

void RegisterStartComponents() {
  // A new component of the start needs its header included above and a place in this list, which
  // is kept in alphabetical order.
  ComponentType::Register<ClickableText, GdprPopup, MadeChangesPopup, MorvelSplashController, OpeningScene,
                          SplashGameView, SplashScene, SplashScenePopupManager, UnsavedNotice, UpdateRequiredPopup>();
}

}  // namespace quillon
