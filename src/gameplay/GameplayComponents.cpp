/*
 * Makes the component types of gameplay known to ComponentType, in one function that groups them
 * by area. The types are handed over as template arguments, so no component is created here. A
 * name that no longer exists stops the build, but a new component left out of the lists compiles
 * without notice.
 */
#include "gameplay/GameplayComponents.h"

#include "competitions/firework/FireworkRainSpot.h"
#include "engine/scene/ComponentType.h"
#include "features/chests/StreakChestDisplay.h"
#include "gameplay/board/GameplayCollectionArea.h"
#include "gameplay/board/GridGenerator.h"
#include "gameplay/board/LevelCreatorTile.h"
#include "gameplay/board/TileAnimationHolder.h"
#include "gameplay/board/TileGenerator.h"
#include "gameplay/board/TileItem.h"
#include "gameplay/board/TilePicture.h"
#include "gameplay/boosters/GameplayBoosterMethods.h"
#include "gameplay/boosters/GameplayBoosters.h"
#include "gameplay/boosters/PlusOneBooster.h"
#include "gameplay/boosters/PreBooster.h"
#include "gameplay/fever/BalloonFever.h"
#include "gameplay/fever/BubbleFever.h"
#include "gameplay/fever/FireworkRainFeverController.h"
#include "gameplay/fever/TileBalloon.h"
#include "gameplay/hud/GameplayAnimatedAddedTime.h"
#include "gameplay/hud/GameplayBottomView.h"
#include "gameplay/hud/GameplayCountdownParent.h"
#include "gameplay/hud/GameplayGameView.h"
#include "gameplay/hud/GameplaySettingsButton.h"
#include "gameplay/hud/GameplayTopView.h"
#include "gameplay/popups/AttachedWinStreakPopup.h"
#include "gameplay/popups/GameplaySettingsPopup.h"
#include "gameplay/popups/LevelFailDescriptions.h"
#include "gameplay/popups/LevelFailPopup.h"
#include "gameplay/popups/LevelGiftPopup.h"
#include "gameplay/popups/LevelQuitPopup.h"
#include "gameplay/popups/LevelWinPopupV2.h"
#include "gameplay/popups/ObstacleUnlockPopup.h"
#include "gameplay/popups/TimedLevelPopup.h"
#include "gameplay/scene/GameplayScene.h"
#include "gameplay/start/BoosterPurchasePopup.h"
#include "gameplay/start/BoosterUnlockPopup.h"
#include "gameplay/start/LevelStartLadderPopup.h"
#include "gameplay/start/LevelStartPopup.h"
#include "gameplay/start/LifePopup.h"
#include "gameplay/start/NewLevelPopup.h"
#include "gameplay/tutorial/GameplayTutorialPopup.h"

namespace quillon {

// Within each call the names are in alphabetical order, and no type is listed twice.
// GameSceneController isn't among them: its own source file names it to ComponentType.
void RegisterGameplayComponents() {
  ComponentType::Register<GameplayCollectionArea, GameplayScene, GridGenerator, LevelCreatorTile, TileAnimationHolder,
                          TileGenerator, TileItem, TilePicture>();
  ComponentType::Register<GameplayBoosterMethods, HintBooster, JokerPreBooster, PlusOneBooster, RevertBooster,
                          ShuffleBooster, UndoBooster, VacuumPreBooster>();
  // FireworkRainFeverController is listed here with the views, not with the other fevers in the
  // last call.
  ComponentType::Register<FireworkRainFeverController, GameplayAnimatedAddedTime, GameplayBackgroundController,
                          GameplayBottomView, GameplayCountdownParent, GameplayGameView, GameplaySettingsButton,
                          GameplayTopView>();
  // The includes for GameplaySettingsPopup, LevelFailPopup and LevelGiftPopup point into
  // gameplay/popups, not at the headers of the same names directly in gameplay. LevelWinPopup has
  // no include under its own name and arrives through another header, so check these lists before
  // dropping an include that looks idle.
  ComponentType::Register<GameplaySettingsPopup, LevelFailPopup, LevelGiftPopup, LevelQuitPopup, LevelWinPopup,
                          LevelWinPopupV2, ObstacleUnlockPopup, TimedLevelPopup>();
  ComponentType::Register<AttachedWinStreakPopup, BaseLevelFailDescription, LevelFailDescriptionController,
                          LevelFailLifePopup, LevelFailOutOfSpaceController, LevelFailTimeOutPopup>();
  // LevelStartLadderDiamond, too, has no include of its own name.
  ComponentType::Register<BoosterPurchasePopup, BoosterUnlockPopup, GameplayTutorialPopup, LevelStartLadderDiamond,
                          LevelStartLadderPopup, LevelStartPopup, LifePopup, NewLevelPopup>();
  ComponentType::Register<BalloonFever, BubbleFever, TileBalloon>();
}

}  // namespace quillon
