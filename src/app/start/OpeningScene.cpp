/*
 * Sets up the log and at once replaces this scene with the splash scene, logging the time before
 * and after the load.
 */
#include "app/start/OpeningScene.h"

#include "engine/core/Time.h"
#include "engine/scene/Scenes.h"
#include "events/kinds/SceneName.h"
#include "framework/core/LogManager.h"

namespace quillon {

void OpeningScene::OnStarted() {
  // Has to come first, since `LoadSplashScene` begins by logging.
  LogManager::Initialize("MorvelGames");
  LoadSplashScene();
}

Task<> OpeningScene::LoadSplashScene() {
  LogManager::LogWarning("CHECK,OpeningScene.LoadSplashScene START :", Time::RealNow());
  co_await Scenes::Load(int(SceneName::SplashScene), SceneMode::Alone);
  LogManager::LogWarning("CHECK,OpeningScene.LoadSplashScene END :", Time::RealNow());
}

}  // namespace quillon
