#pragma once
#include "engine/core/Task.h"
#include "engine/scene/References.h"
#include "events/CoreEvents.h"
#include "events/SplashEvents.h"
#include "framework/core/MorvelSubscriber.h"
#include "framework/widgets/GameView.h"

namespace quillon {

/// Where the game starts for real, behind the picture with the loading bar. It makes what lasts as long as the game,
/// has the records loaded and the content checked, asks for an update if one is due, and then loads home.
class SplashScene : public MorvelSubscriber,
                    public IEventReceiver<SplashEvents::GdprOkClicked>,
                    public IEventReceiver<CoreEvents::OpenFirstScene> {
 public:
  /// So many seconds the remote configuration may take before it is decided whether to ask for an update.
  static constexpr float MaxConfigFetchTime = 5;

  Ref<Object> GameControllerTemplate;
  Ref<Object> MorvelBaseTemplate;
  using Members = Fields<Field<&SplashScene::GameControllerTemplate>, Field<&SplashScene::MorvelBaseTemplate>>;

  // For a start that asks for the player's consent first. This game's doesn't, so nothing calls these.
  static void ShowGdprPopup();
  /// Goes on as if the player had answered whether he may be tracked.
  Task<> OpenMainSceneInMainThread(float delaySeconds);
  static bool CheckIdfaAuthorizationStatus() { return true; }

  void OnCreated() override;

 private:
  void OnEvent(SplashEvents::GdprOkClicked) override;
  void OnEvent(CoreEvents::OpenFirstScene) override { OpenFirstScene(); }

  Task<> InitializeScene();
  Task<> LocalizationRoutine();
  Task<> OpenMetaScene();
  Task<> LoadFirstScene();
  Task<> OpenFirstScene();

  bool firstSceneLoadStarted_ = false;
  float waitingTimeForConfigFetch_ = 0;
  std::int32_t localizationInitRetryCount_ = 0;
};

/// The view of the splash scene. Nobody else brings it up, so it does that itself.
class SplashGameView : public GameView {
 public:
  void OnCreated() override {
    GameView::OnCreated();
    Initialize();
  }
};

}  // namespace quillon
