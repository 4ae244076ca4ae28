/*
 * Hands the component types of the developer tools to ComponentType, so that layouts can refer to
 * them. One function does it all and has no state of its own. The calls are split by purpose:
 * gallery, general tools, the editor's scene, its views and its popups. Each type is listed in
 * exactly one of them.
 */
#include "devtools/DevtoolsComponents.h"

#include "devtools/MarksOnClick.h"
#include "devtools/TabOrder.h"
#include "devtools/debug/DebugOptionsController.h"
#include "devtools/debug/DebugPanel.h"
#include "devtools/debug/VeskSDKDemo.h"
#include "devtools/editor/ClickablePoint.h"
#include "devtools/editor/LevelCreatorScene.h"
#include "devtools/editor/LevelCreatorSpriteManager.h"
#include "devtools/editor/StatusLine.h"
#include "devtools/editor/TestSign.h"
#include "devtools/editor/popups/ItemTypePopup.h"
#include "devtools/editor/popups/LevelCreatorPopups.h"
#include "devtools/editor/views/BoardCursor.h"
#include "devtools/editor/views/LevelCreatorBottomView.h"
#include "devtools/editor/views/LevelCreatorGameView.h"
#include "devtools/editor/views/TileSelectors.h"
#include "devtools/gallery/EffectsPage.h"
#include "devtools/gallery/GalleryPage.h"
#include "devtools/gallery/GalleryPopups.h"
#include "devtools/gallery/ObstaclePage.h"
#include "devtools/gallery/RewardSamplesPopup.h"
#include "devtools/gallery/SleepingEventsPopup.h"

namespace quillon {

void RegisterDevtoolsComponents() {
  ComponentType::Register<EffectsPage, GalleryPage, GalleryPopups, ObstaclePage, RewardSamplesPopup,
                          SleepingEventsPopup>();
  ComponentType::Register<DebugOptionsController, DebugPanel, MarksOnClick, TabOrder, VeskSDKDemo>();
  ComponentType::Register<ClickablePoint, LevelCreatorScene, LevelCreatorSpriteManager, StatusLine, TestSign>();
  // Several of these types have no header of their own name among the includes above and come in
  // with another view's header. When a view is moved to a new file, the include list has to
  // follow.
  ComponentType::Register<BoardCursor, DeskCamera, LevelCreatorBottomTabView, LevelCreatorBottomView,
                          LevelCreatorGameView, LevelCreatorMiddleView, LevelCreatorTopView, PhaseGlance,
                          TileIdSelection, TileTypeSelection>();
  ComponentType::Register<ItemTypePopup, LevelCreatorErrorPopup, LevelCreatorMovePopup, LevelCreatorPopupManager,
                          LevelDetailsPopup>();
}

}  // namespace quillon
