/*
 * Readies the texts while the logo is shown, then loads the splash scene. `OnStarted` sets off a
 * coroutine that sets a flag once the localizer has succeeded. `OnStep` checks that flag and the
 * time passed, and starts the load when both allow it.
 */
#include "app/start/MorvelSplashController.h"

#include "app/Localizer.h"
#include "engine/Run.h"
#include "engine/core/Time.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/Scenes.h"
#include "events/kinds/SceneName.h"
#include "framework/core/LogManager.h"
#include "framework/utils/UtilsDate.h"

namespace quillon {

Task<> InitLocalization() {
  const std::int64_t start = UtilsDate::CurrentMillisecondUtc();
  LogManager::LogAll("InitLocalization started");
  Run::Current().StringTables().Current();
  LogManager::LogAll("InitLocalization total time ms:  ", UtilsDate::CurrentMillisecondUtc() - start);
  co_return;
}

void MorvelSplashController::OnCreated() { Scenes::Stay(Owner()); }

void MorvelSplashController::OnStarted() {
  if (Localizer::Instance()) return;
  Instantiate(*LocalizerTemplate);
  InitializeLocalizationTables(InitLocalization()).Under(LifeToken());
}

Task<> MorvelSplashController::InitializeLocalizationTables(Task<> localization) {
  co_await localization;
  // Tries again two seconds after each failure, with no limit. Each try gets a completion of its
  // own, for the last one already holds its answer.
  while (true) {
    const Completion<bool> isLoaded;
    co_await Ref(Localizer::Instance())->Initialize([isLoaded](bool success) { isLoaded.Set(success); });
    if (co_await isLoaded) break;
    co_await Seconds(2);
  }
  localizationTableInitFinished_ = true;
}

void MorvelSplashController::OnStep() {
  constexpr float shortestStay = 0.6f;
  elapsedTime_ += Time::Delta();
  if (elapsedTime_ < shortestStay || sceneLoading_ || !localizationTableInitFinished_) return;
  // Set before the load begins, or each further step during it would start another.
  sceneLoading_ = true;
  Scenes::Load(int(SceneName::SplashScene), SceneMode::Alone, [logo = Parent] {
    if (logo) logo->Destroy();
  });
}

}  // namespace quillon
