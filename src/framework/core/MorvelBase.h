#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "engine/core/Task.h"
#include "engine/system/HearsPause.h"
#include "events/CommonEvents.h"
#include "events/kinds/SceneName.h"
#include "framework/core/InputLock.h"
#include "framework/core/MorvelScene.h"
#include "framework/core/MorvelSingletonSubscriber.h"
#include "framework/scenes/MakeoverRandomTextProcessor.h"

namespace quillon {

class Image;
class MorvelHaptic;
class MorvelProgressBar;
class MorvelSound;
class Text;
enum class GameScreenType : std::int32_t;

/// How a scene is loaded.
struct SceneLoad {
  bool ShowSplash = false;
  float DelaySecond = -1;
  bool Additive = false;  ///< it waits behind the current one until that is unloaded
  bool AppOpen = false;   ///< the first load of the run, whose time is reported
  std::function<void(float milliseconds)> Callback;
};

/// The application's shell. It outlives all scenes, loads them, knows which one is in front, and decides whether the
/// player may touch anything. While the game starts it shows the splash picture with the loading bar.
class MorvelBase : public MorvelSingletonSubscriber<MorvelBase>,
                   public IEventReceiver<CoreEvents::InputStateChange>,
                   public IEventReceiver<CommonEvents::OpenSplashScreen>,
                   public HearsPause {
 public:
  using SceneName = quillon::SceneName;
  enum class GameState : std::int32_t { Splash, SceneLoading, Paused, Active };

  Ref<Text> ProgressPercentage;
  Ref<Text> MakeoverText;  ///< tips, one after the other
  Ref<Object> ProgressRoot;
  Ref<MorvelProgressBar> ProgressBar;
  Ref<Image> SplashBackground;
  Ref<Image> SplashLogo;
  Ref<Image> SplashLoadingBackground;
  Ref<Image> SplashLoadingInner;
  Ref<Object> SplashImage;
  Ref<quillon::MorvelSound> MorvelSound;  ///< nobody plays on it
  Ref<quillon::MorvelHaptic> MorvelHaptic;
  Ref<Object> UserProfileTestPopupTemplate;  ///< for the debug panel
  using Members =
      Fields<MorvelSingletonSubscriber::Members, Field<&MorvelBase::ProgressPercentage>,
             Field<&MorvelBase::MakeoverText>, Field<&MorvelBase::ProgressRoot>, Field<&MorvelBase::ProgressBar>,
             Field<&MorvelBase::SplashBackground>, Field<&MorvelBase::SplashLogo>,
             Field<&MorvelBase::SplashLoadingBackground>, Field<&MorvelBase::SplashLoadingInner>,
             Field<&MorvelBase::SplashImage>, Field<&MorvelBase::MorvelSound>, Field<&MorvelBase::MorvelHaptic>,
             Field<&MorvelBase::UserProfileTestPopupTemplate>>;

  // Where the game is.
  static MorvelScene* CurrentScene() { return currentScene_->Get(); }
  /// Loaded behind the current one.
  static MorvelScene* WaitingScene() { return waitingScene_->Get(); }
  static bool IsScene(SceneName name);
  static bool IsMeta() { return IsScene(SceneName::MetaScene); }
  static bool IsGameplay() { return IsScene(SceneName::GameplayScene); }
  static Camera* GetMainCamera();
  /// Nothing in this game asks.
  GameState State() const { return state_; }
  std::vector<Ref<MorvelScene>> LoadedScenes;  ///< they enter themselves

  /// For tasks that last as long as the application may.
  static Token CancellationToken() { return *cancellationToken_; }

  // Input. To change it, raise `CoreEvents::InputStateChange`, or take an `InputBlock`.
  static bool IsInputActive() { return input_->State == InputState::Active; }
  static void SetPreventInputChanges(bool prevent) { input_->PreventsChanges = prevent; }

  // Scenes. A load blocks input; the scene that was loaded gives it back.
  void LoadScene(SceneName sceneName, SceneLoad load = {});
  /// Or calls off a load that still waits for its delay. The scene is named by its place in the list of all scenes.
  /// Nothing in this game calls it.
  void UnloadScene(SceneName sceneName, std::function<void()> callback = nullptr);

  // What the shell asks of home. Their bodies stand in `app/CombinedSceneController.cpp`.
  /// Its first character stands there.
  static bool IsHomeReady();
  /// From 0 to 1: how much of the start is done, and how much will be after the step that is under way.
  struct StartProgress {
    float Done = 0, Next = 1;
  };
  static StartProgress HowFarIsTheStart();
  static void MetaSceneSlideCallback(GameScreenType type);
  static void HideMeta();
  static void IsAnimating(bool animate);

  // The loading bar. It never goes back.
  /// For downloads: with the percentage written on it.
  void ArrangeProgressBar(bool enableProgressBar, std::int32_t percentage);
  /// It says that the game is loading.
  void LoadingStep(std::int32_t percentage);
  void HideStatusTexts();

  // For animations, of which none calls them.
  void OnFinishReveal();
  void OnFinishHide();
  using Actions = Methods<Method<&MorvelBase::OnFinishReveal>, Method<&MorvelBase::OnFinishHide>>;

  void OnCreated() override;
  void OnStarted() override;
  void OnFixedStep() override;
  void OnPause(bool isPaused) override;

 private:
  struct SceneKind;

  void OnEvent(CoreEvents::InputStateChange e) override;
  void OnEvent(CommonEvents::OpenSplashScreen) override;

  Task<> Load(const SceneKind* kind, SceneLoad load, std::shared_ptr<TokenSource> stop);
  void FinishLoad(const SceneKind& kind, const SceneLoad& load, std::int64_t start);
  MorvelScene* FindLoaded(SceneName index) const;
  static void ReportFirstLoadTime(std::int64_t milliseconds);
  Task<> HideSplash();
  void BringForward(MorvelScene* scene);

  void SetSplashPictures();
  void BeginLoadingDisplay();
  void StepLoadingBar();
  void ShowBar(std::int32_t percentage, bool isDownload);
  void StepTips();

  static inline ClassState<Ref<MorvelScene>> currentScene_;
  static inline ClassState<Ref<MorvelScene>> waitingScene_;
  static inline ClassState<Token> cancellationToken_;
  static inline ClassState<InputLock> input_;

  GameState state_ = GameState::Splash;
  std::shared_ptr<TokenSource> stopLoad_;
  bool isLoadDelayed_ = false;
  bool isLoading_ = false;                        ///< the engine is at it
  std::vector<std::function<void()>> afterLoad_;  ///< unloads that wait for it

  std::int64_t splashStart_ = 0;
  bool wasSplashReported_ = false;

  bool showsLoading_ = false;
  std::string loadingText_;
  float progress_ = 0;  ///< of the bar, from 0 to 1
  std::int32_t shownPercentage_ = -1;
  float tipSeconds_ = 0;
  MakeoverRandomTextProcessor tips_;
};

extern template const ComponentType& ComponentType::Of<MorvelBase>();

}  // namespace quillon
