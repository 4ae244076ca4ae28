/*
 * Takes the game from its start to home through a chain of coroutines. `InitializeScene` makes the
 * lasting objects and hands the localization routine to the content downloader. Once the texts are
 * ready, `LoadFirstScene` waits a while for the configuration, then shows a popup or calls
 * `OpenFirstScene`. A popup can take up the chain again with `CoreEvents::OpenFirstScene`, so the
 * last step may be reached more than once, and a flag keeps it to one load.
 */
#include "app/start/SplashScene.h"

#include "app/Localizer.h"
#include "app/content/ContentDownloader.h"
#include "app/start/MorvelSplashController.h"
#include "app/start/SplashScenePopupManager.h"
#include "config/RemoteValues.h"
#include "config/VeskClient.h"
#include "config/models/VeskModelMainConfig.h"
#include "data/Game.h"
#include "engine/Run.h"
#include "engine/core/Time.h"
#include "engine/scene/Instantiate.h"
#include "events/FirebaseEvents.h"
#include "events/SDKEvents.h"
#include "framework/core/LogManager.h"
#include "framework/core/MorvelBase.h"
#include "framework/utils/UtilsData.h"
#include "framework/utils/UtilsDate.h"
#include "framework/utils/UtilsGeneral.h"
#include "program/GameController.h"

namespace quillon {

void SplashScene::OnCreated() {
  MorvelSubscriber::OnCreated();
  LogManager::Initialize("MorvelGames");
  InitializeScene();
}

Task<> SplashScene::InitializeScene() {
  // Made only when missing, so one that exists already is kept and not doubled.
  if (!MorvelBase::Instance()) {
    Instantiate(*MorvelBaseTemplate);
    co_await NextFrame();
  }
  if (!Game::Instance()) {
    Instantiate(*GameControllerTemplate);
    co_await NextFrame();
  }
  // The localizer isn't made here but by `MorvelSplashController` in the scene before; until it
  // exists, the start waits at this line.
  co_await Until([] { return Localizer::Instance() && Game::Instance() && MorvelBase::Instance(); });
  co_await GameController::Instance()->Initialize();
  co_await NextFrame();

  const std::int64_t start = UtilsDate::CurrentMillisecondUtc();
  EventBus<FirebaseEvents::SessionStartFunnel>::Raise(
      {.StepName = SessionStartFunnelStep::check_content, .Status = SessionStartFunnelStatus::start});
  Ref(ContentDownloader::Instance())->Initialize(LocalizationRoutine(), start);
}

/// Fails when the engine's part of it does.
static Task<> InitializeLocalizer(Task<> localization) {
  // The engine's task alone isn't enough, as the localizer must have set its own flag too. A
  // failed task ends the loop below, which could otherwise go on without end.
  auto isReady = [&] { return localization.IsDone() && Localizer::Instance() && *Localizer::Initialized; };
  while (!isReady() && !localization.HasFailed()) co_await Seconds(0.2).Under(MorvelBase::CancellationToken());
  // The task is over by now. Awaiting it passes its failure on to `LocalizationRoutine`, which
  // counts the tries.
  co_await localization;
  LogManager::LogAll("Localizer initialized");
}

Task<> SplashScene::LocalizationRoutine() {
  constexpr std::int32_t mostRetries = 5;
  try {
    co_await InitializeLocalizer(InitLocalization());
    OpenMetaScene();
    co_return;
  } catch (const std::exception& failure) {
    LogManager::LogAll("Localization system initialize try ", localizationInitRetryCount_ + 1,
                       " exception: ", failure.what());
    // The count is still 0 at the first failure and grows by one before each new try. With a limit
    // of 5, the failures at counts 0 to 4 are followed by another try, and the sixth, at count 5,
    // is thrown.
    if (localizationInitRetryCount_ >= mostRetries) throw;
  }
  // C++ allows no `co_await` inside a catch block, so the pause and the new try stand after it.
  co_await Seconds(0.2).Under(MorvelBase::CancellationToken());
  localizationInitRetryCount_++;
  // Not awaited: the new try is a task of its own, and this one ends without learning how it went.
  LocalizationRoutine();
}

Task<> SplashScene::OpenMetaScene() {
  co_await NextFrame();
  LoadFirstScene();
}

/// Unless a popup comes first. That one then says when to go on, if ever.
Task<> SplashScene::LoadFirstScene() {
  // The time is summed up in a member, so a later call goes on from what has been used and doesn't
  // get the full five seconds again. When they run out, the start goes on with whatever
  // configuration there is.
  while (!*VeskClient::GetFeaturesResponded && waitingTimeForConfigFetch_ < MaxConfigFetchTime) {
    waitingTimeForConfigFetch_ += Time::Delta();
    co_await NextFrame().Under(MorvelBase::CancellationToken());
  }
  LogManager::Log("VeskClient Main config Is Responded : ", *VeskClient::GetFeaturesResponded ? "True" : "False");

  const auto config = Remote<VeskModelMainConfig>();
  const Ref<SplashScenePopupManager> popups = SplashScenePopupManager::GetInstance();
  // An update comes before the notice of changes, and at most one of the two is shown. A forced
  // update never raises the event that goes on to home, so the start stays at its popup.
  if (config && config->IsUpdatePresent()) {
    popups->ShowUpdatePopup(*config);
  } else if (Run::Current().Platform().IsNetworkReachable && PlayedGame().OpenMadeChangesPopup && popups) {
    popups->ShowMadeChangesPopup();
  } else {
    OpenFirstScene().Under(MorvelBase::CancellationToken());
  }
}

Task<> SplashScene::OpenFirstScene() {
  co_await Until([] { return Game::Instance() != nullptr; });
  auto isReady = [] {
    return Ref(ContentDownloader::Instance())->IsValidOrBackground() &&
           GameController::Instance()->InitRequestResponded && *Localizer::Initialized;
  };
  if (!isReady()) LogManager::LogAll("Waiting init response");
  co_await Until(isReady);
  // More than one call can be waiting above. `exchange` returns the old value while setting the
  // flag, so the first to get here finds false and loads home, and the others find true and leave.
  if (std::exchange(firstSceneLoadStarted_, true)) co_return;
  Ref(MorvelBase::Instance())->LoadScene(SceneName::MetaScene, {.ShowSplash = true, .AppOpen = true});
}

// Consent.

void SplashScene::ShowGdprPopup() {
  SplashScenePopupManager* popups = SplashScenePopupManager::GetInstance();
  if (popups) popups->ShowGdprPopup(/*isIos=*/!UtilsGeneral::IsDeviceAndroid());
}

void SplashScene::OnEvent(SplashEvents::GdprOkClicked) {
  UtilsData::SaveInt("are_terms_accepted", 1);
  OpenMetaScene();
}

Task<> SplashScene::OpenMainSceneInMainThread(float delaySeconds) {
  co_await Seconds(delaySeconds).Under(LifeToken());
  EventBus<SDKEvents::IosIdfaResponded>::Raise({});
  OpenMetaScene();
}

}  // namespace quillon
