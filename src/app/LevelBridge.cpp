/*
 * Leads from the start of the game into the first level, and from each finished one into the next.
 * Begin waits for the combined scene, gives way if a MetaScene is there, and otherwise raises the
 * event that the meta data is initialized, loads the first level and plays it. Afterwards
 * MetaPageEnabled calls PlayLevel again. A win starts the celebration, whose task PlayLevel waits
 * for before it goes on.
 */
#include "app/LevelBridge.h"

#include "app/CombinedSceneController.h"
#include "app/GameController.h"
#include "app/Localizer.h"
#include "data/records/UserEntity.h"
#include "engine/Run.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/Layouts.h"
#include "events/SoundEvents.h"
#include "events/kinds/FeatureID.h"
#include "events/kinds/Sounds.h"
#include "framework/core/LogManager.h"
#include "framework/core/MorvelBase.h"
#include "gameplay/board/TileGenerator.h"
#include "gameplay/scene/GameplayScene.h"
#include "home/MetaScene.h"

namespace quillon {

void LevelBridge::OnCreated() {
  MorvelSubscriber::OnCreated();
  Scenes::Stay(Owner());
  Begin();
}

Task<> LevelBridge::Begin() {
  co_await Until([] { return CombinedSceneController::Instance() != nullptr; });
  // Comes before the events below, so that a bridge that isn't needed announces nothing.
  if (World::Find<MetaScene>()) co_return Owner().Destroy();
  GameController& game = *GameController::Instance();
  EventBus<MetaEvents::MetaDataInitialized>::Raise({.ChecksSkipped = game.AreChecksSkippedOnEntityLoad()});
  // Not awaited: the features' icons are set up while the level loads.
  game.InitializeFeaturesOnMeta();
  // A new player sees the picture until the first board is there.
  if (game.UserEntity->Level != 1) EventBus<CommonEvents::OpenSplashScreen>::Raise({});
  // PlayLevel must come after this, as the tile pool is made only here.
  co_await LoadFirstLevel();
  co_await PlayLevel();
}

Task<> LevelBridge::LoadFirstLevel() {
  GameController& game = *GameController::Instance();
  co_await SaveManager::LoadLevelBundle({.Level = game.UserEntity->GetLoopLevel(), .ProcessLevelData = true});
  co_await game.SaveManager->LoadGameplayDataAsync({.Level = game.UserEntity->GetLoopLevel(), .Meta = true});
  co_await game.TileGenerator->InitObjectPool();
}

/// What the play button at home will do.
Task<> LevelBridge::PlayLevel() {
  // Before the first win there is no celebration to wait for.
  if (celebration_.IsRunning()) co_await celebration_;
  co_await Frames(6);  // home gives input back first
  EventBus<CoreEvents::InputStateChange>::Raise({.Prioritized = true});
  EventBus<CoreEvents::InputStateChange>::Raise({.Block = true});
  const GameController& game = *GameController::Instance();
  const std::int32_t level = game.UserEntity->GetLoopLevel();
  const auto& loaded = game.SaveManager->LoadedData.LevelCreateData;
  // Data may be left from another level: with level 4 loaded and 5 to be played, this is false and
  // 5 is loaded below.
  const bool isThere = loaded && loaded->LevelData && loaded->LevelData->Level == level;
  if (!isThere && !co_await game.SaveManager->LoadGameplayDataAsync({.Level = level, .Meta = true})) {
    Log::Error("Level ", level, " can't be loaded");
    co_return;
  }
  co_await CombinedSceneController::Instance()->SwitchToGameplay(GameScreenType::Gameplay, FeatureID::None,
                                                                 game.UserEntity->Level == 1);
}

/// A win is worth a moment. The confetti still falls when the next level comes.
Task<> LevelBridge::Celebrate() {
  EventBus<SoundEvents::PlayOneShot>::Raise({.Sound = Sounds::LevelWin});
  Instantiate(*Layouts::Find("Confetti"), CombinedSceneController::Instance()->Owner().FindChild("Celebration"));
  co_await Seconds(0.5f);
}

void LevelBridge::OnEvent(MetaEvents::SetMainSceneType e) {
  // Begin may have destroyed the owner, and events can still arrive until it is gone.
  if (Owner().IsDying()) return;
  // Kept in the field so that PlayLevel can wait for its end.
  if (e.ScreenType == GameScreenType::LevelWin) celebration_ = Celebrate();
}

/// Nothing slides in or out here, so it has arrived at once.
void LevelBridge::OnEvent(MetaEvents::SetUIElementTransition e) {
  if (Owner().IsDying()) return;
  // Runs after the event has been handled, not within it, and so needs its own copy of the
  // callback.
  if (e.Callback) Tasks::Later([callback = e.Callback] { callback(); });
}

}  // namespace quillon
