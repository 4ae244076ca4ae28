/*
 * Forces a state on the running game, either a chosen level or the records of a snapshot.
 * OpenDebugLevel is a task that first loads the gameplay scene if it was called from the editor,
 * then the level, and switches the display last. LoadNewEntities swaps records in memory and then
 * has them all saved.
 */
#include "devtools/debug/DebugEntry.h"

#include "app/CombinedSceneController.h"
#include "config/models/SupportData.h"
#include "data/Game.h"
#include "data/persistence/SaveManager.h"
#include "data/records/GameplayStateEntity.h"
#include "events/kinds/FeatureID.h"
#include "framework/core/InputBlock.h"
#include "framework/core/LogManager.h"
#include "framework/core/MorvelBase.h"
#include "framework/popups/PopupManager.h"

namespace quillon {

Task<> OpenDebugLevel(std::int32_t level, OpenedFrom from) {
  const Ref<Game> game = Game::Instance();
  // The state of a level in progress is cleared first, even if the new level then fails to load.
  if (game && game->GameplayStateEntity) game->GameplayStateEntity->GameplayState.ClearState();
  if (from == OpenedFrom::LevelCreator) {
    const Completion<bool> isLoaded;
    Ref(MorvelBase::Instance())->LoadScene(SceneName::GameplayScene, {.Callback = [=](float) { isLoaded.Set(true); }});
    // The task rests here until the scene's callback has run.
    co_await isLoaded;
  }
  if (!game || !game->MainCurrencyEntity || !game->MetaEntity) co_return;

  co_await SaveManager::LoadLevelBundle({.Level = level, .Debug = true});
  if (!co_await game->SaveManager->LoadGameplayDataAsync({.Level = level, .Bundle = SaveManager::Bundle::Debug})) {
    // A failed load ends here without the switch to gameplay, so input has to be given back on
    // this path.
    GiveInputBack();
    co_return LogManager::LogWarning("Level load unsuccessful.", ". Level input might be invalid.");
  }
  *PopupManager::LastTriggerPoint = TriggerPoint::None;
  if (CombinedSceneController* scene = CombinedSceneController::Instance()) {
    scene->SwitchToGameplay(GameScreenType::Gameplay, FeatureID::None, /*intro=*/false);
  }
}

void LoadNewEntities(const SupportData& snapshot) {
  const Ref<Game> game = Game::Instance();
  auto take = [](auto& record, const auto& other) {
    if (other) record = other;
  };
  take(game->UserEntity, snapshot.UserEntity);
  take(game->BoosterEntity, snapshot.BoosterEntity);
  take(game->MetaEntity, snapshot.MetaEntity);
  take(game->ShopEntity, snapshot.ShopEntity);
  take(game->TutorialEntity, snapshot.TutorialEntity);
  take(game->MainCurrencyEntity, snapshot.CurrencyEntity);
  take(game->RewardMechanicEntity, snapshot.RewardMechanicEntity);
  take(game->TimedBoosterEntity, snapshot.TimedBoosterEntity);
  // Comes after the swap, as the user record may now be the snapshot's, and before the save.
  game->UserEntity->CheckForNullEntities();
  SaveManager::SaveAllEntities();
}

}  // namespace quillon
