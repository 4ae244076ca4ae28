/*
 * Keeps track of the scene in front, of whether input is open, and of the splash with its loading
 * bar and tips. LoadScene starts the task Load, which blocks input, waits out an optional delay
 * and hands over to the engine; FinishLoad then puts the scene in front or, if it was added, keeps
 * it waiting until UnloadScene brings it forward. isLoadDelayed_ and isLoading_ tell an unload
 * whether to call off the load, wait for it or go ahead. The bar and the tips advance at the fixed
 * step, and progress_ only grows.
 */
#include "framework/core/MorvelBase.h"

#include <cmath>

#include "app/Localizer.h"
#include "app/start/UpdateRequiredPopup.h"
#include "data/assets/MainAssetHolder.h"
#include "engine/Run.h"
#include "engine/core/Time.h"
#include "engine/scene/References.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/FirstSight.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "events/FirebaseEvents.h"
#include "framework/core/LogManager.h"
#include "framework/device/MorvelHaptic.h"
#include "framework/device/MorvelSound.h"
#include "framework/utils/UtilsData.h"
#include "framework/utils/UtilsDate.h"
#include "framework/widgets/MorvelClickableManager.h"
#include "framework/widgets/MorvelProgressBar.h"

namespace quillon {

template const ComponentType& ComponentType::Of<MorvelBase>();

/// What the engine loads for the scenes that can be asked for.
struct MorvelBase::SceneKind {
  SceneName Asked;
  const char* Name;
  SceneName Index;  ///< of its root
  int Number;       ///< in the list of all scenes

  static const SceneKind* Find(SceneName asked) {
    // Asking for GameplayScene or MetaScene loads CombinedScene, number 2, so the root is later
    // looked up by Index and not by the name asked for.
    static constexpr SceneKind kinds[] = {
        {SceneName::CombinedScene, "CombinedScene", SceneName::CombinedScene, 2},
        {SceneName::QuitScene, "QuitScene", SceneName::QuitScene, 3},
        {SceneName::GameplayScene, "CombinedScene", SceneName::CombinedScene, 2},
        {SceneName::MetaScene, "CombinedScene", SceneName::CombinedScene, 2},
        {SceneName::LevelCreatorScene, "LevelCreatorScene", SceneName::LevelCreatorScene, 4},
    };
    auto kind = std::ranges::find(kinds, asked, &SceneKind::Asked);
    return kind == std::end(kinds) ? nullptr : kind;
  }
};

// Its life.

void MorvelBase::OnCreated() {
  MorvelSingletonSubscriber::OnCreated();
  splashStart_ = UtilsDate::CurrentMillisecondUtc();
  *cancellationToken_ = LifeToken();
  *input_ = {};
  *currentScene_ = World::Find<MorvelScene>();
  Owner().Add<MorvelClickableManager>();
  SetSplashPictures();
  BeginLoadingDisplay();
}

void MorvelBase::OnStarted() { EventBus<CommonEvents::CurrentSceneSet>::Raise({*currentScene_}); }

void MorvelBase::OnFixedStep() {
  if (showsLoading_) StepLoadingBar();
  StepTips();
}

void MorvelBase::OnPause(bool isPaused) {
  state_ = isPaused ? GameState::Paused : GameState::Active;
  LogManager::Log("OnApplicationPause Game State: ", EnumName(state_));
}

// Where the game is.

bool MorvelBase::IsScene(SceneName name) { return CurrentScene() && CurrentScene()->IndexGetter() == name; }

Camera* MorvelBase::GetMainCamera() {
  return Instance() && CurrentScene() ? CurrentScene()->MainCamera.Get() : nullptr;
}

MorvelScene* MorvelBase::FindLoaded(SceneName index) const {
  for (const Ref<MorvelScene>& scene : LoadedScenes) {
    if (scene && scene->Index == index) return scene.Get();
  }
  return nullptr;
}

void MorvelBase::BringForward(MorvelScene* scene) {
  *currentScene_ = scene;
  EventBus<CommonEvents::CurrentSceneSet>::Raise({scene});
}

// Input.

void MorvelBase::OnEvent(CoreEvents::InputStateChange e) {
  // A refused change must not reach the scroll lock either, or scrolling and input would no longer
  // agree.
  if (!input_->Change(e)) return LogManager::Log("Input state change locked. Skipping change!");
  LogManager::Log("Input state changed: ", EnumName(input_->State));
  if (!e.IgnoreScroll) EventBus<CoreEvents::LockScroll>::Raise({.Lock = e.Block});
}

// Loading scenes.

void MorvelBase::LoadScene(SceneName sceneName, SceneLoad load) {
  const SceneKind* kind = SceneKind::Find(sceneName);
  if (!kind) return LogManager::Log("Invalid scene.");
  // Not cancelled: a load that already waits goes on, and only this new source can be called off.
  stopLoad_ = std::make_shared<TokenSource>();
  Load(kind, std::move(load), stopLoad_);
}

// The load and its token source are taken by value because the task can outlive its caller during
// the delay; kind points into a static table and stays valid.
Task<> MorvelBase::Load(const SceneKind* kind, SceneLoad load, std::shared_ptr<TokenSource> stop) {
  // A second load is dropped while one waits or runs, and its callback is not called.
  if (state_ == GameState::SceneLoading) {
    LogManager::LogWarning("Scene Index ", int(kind->Index), " wont be loaded");
    co_return;
  }
  EventBus<FirebaseEvents::ScreenView>::Raise({kind->Name});
  state_ = GameState::SceneLoading;
  // Called directly, so no other receiver hears this change. As a plain block it is refused while
  // a stronger lock holds, and FinishLoad does not give the input back.
  OnEvent(CoreEvents::InputStateChange{.Block = true, .IgnoreScroll = true});

  isLoadDelayed_ = true;
  if (load.DelaySecond > 0) co_await Seconds(load.DelaySecond).Under(stop->Get());
  isLoadDelayed_ = false;

  if (SplashImage) SplashImage->SetActive(load.ShowSplash);
  isLoading_ = true;
  SceneMode mode = load.Additive ? SceneMode::Added : SceneMode::Alone;
  // The clock starts after the delay, so the elapsed time is that of the load alone.
  Scenes::Load(kind->Number, mode,
               [self = Ref(this), kind, load = std::move(load), start = UtilsDate::CurrentMillisecondUtc()] {
                 self->FinishLoad(*kind, load, start);
               });
}

void MorvelBase::FinishLoad(const SceneKind& kind, const SceneLoad& load, std::int64_t start) {
  // Cleared before the unloads at the end, which go through UnloadScene and would queue themselves
  // again while this is set.
  isLoading_ = false;
  Run::Current().SoftenCut();
  std::int64_t elapsed = UtilsDate::CurrentMillisecondUtc() - start;

  MorvelScene* scene = FindLoaded(kind.Index);
  (load.Additive ? *waitingScene_ : *currentScene_) = scene;
  if (scene) {
    int current = CurrentScene() ? int(CurrentScene()->Index) : -1;
    LogManager::Log("Scene Index: ", current, " ,loading last: ", elapsed);
    // An added scene is not announced here; it stays in waitingScene_ until UnloadScene brings it
    // forward.
    if (!load.Additive) BringForward(scene);
  }
  if (load.AppOpen) ReportFirstLoadTime(elapsed);
  if (load.Callback) load.Callback(float(elapsed));
  state_ = GameState::Active;

  // The list is emptied before it is walked, since an unload whose callback starts a new load can
  // make the next one queue itself again.
  for (const std::function<void()>& unload : std::exchange(afterLoad_, {})) unload();
}

/// Every start of the game reports how long the very first load on this device took.
void MorvelBase::ReportFirstLoadTime(std::int64_t milliseconds) {
  std::int64_t known = UtilsData::GetInt(UtilsData::KeyFirstSceneLoadTime);
  // Below 1 means not measured yet. With 1800 stored, a later start that takes 950 still reports
  // 1800.
  if (known < 1) {
    known = milliseconds;
    LogManager::LogAll("Scene Loading time in ms: ", known);
    UtilsData::SaveInt(UtilsData::KeyFirstSceneLoadTime, std::int32_t(known));
  } else {
    LogManager::LogAll("First Scene Loading time in ms: ", known);
  }
  EventBus<FirebaseEvents::ScreenLoadFinished>::Raise({known});
}

void MorvelBase::UnloadScene(SceneName sceneName, std::function<void()> callback) {
  // During the delay an unload only calls off the waiting load: no scene is unloaded and the
  // callback is not run. Emptying stopLoad_ keeps the next unload from ending here for the same
  // load.
  if (isLoadDelayed_ && stopLoad_) {
    std::exchange(stopLoad_, nullptr)->Cancel();
    state_ = GameState::Active;
    return;
  }
  if (isLoading_) {
    afterLoad_.push_back([this, sceneName, callback = std::move(callback)] { UnloadScene(sceneName, callback); });
    return;
  }
  // If QuitScene was added over CombinedScene, unloading CombinedScene first makes QuitScene
  // current, so that currentScene_ does not go on pointing at the scene that leaves.
  if (WaitingScene() && WaitingScene()->Index != sceneName) BringForward(std::exchange(*waitingScene_, nullptr).Get());
  if (Scenes::IsLoaded(int(sceneName))) {
    Scenes::Unload(int(sceneName), std::move(callback));
  } else if (callback) {
    callback();
  }
}

// The splash picture and its loading bar.

void MorvelBase::SetSplashPictures() {
  std::shared_ptr<SplashAssetHolder> pictures = MainAssetHolder::GetSplashAssetHolder();
  if (!pictures) return;
  SplashBackground->Sprite = pictures->SplashBackground;
  SplashLogo->Sprite = pictures->SplashLogo;
  SplashLoadingBackground->Sprite = pictures->SplashLoadingBackground;
  SplashLoadingInner->Sprite = pictures->SplashLoadingInner;
}

void MorvelBase::OnEvent(CommonEvents::OpenSplashScreen) {
  HideSplash();
  if (std::exchange(wasSplashReported_, true)) return;
  EventBus<FirebaseEvents::SplashScreenFirstOpen>::Raise({UtilsDate::CurrentMillisecondUtc() - splashStart_});
}

Task<> MorvelBase::HideSplash() {
  co_await Until(&IsHomeReady);
  if (SplashImage) SplashImage->SetActive(false);
  showsLoading_ = false;
  Run::Current().SoftenCut();
  FirstSight::BeginAnew();
}

void MorvelBase::BeginLoadingDisplay() {
  // Fetched before the first LoadingStep, which shows it; ShowBar skips a blank text.
  loadingText_ = Localizer::GetLocalizedString("key_loading");
  LoadingStep(0);
  showsLoading_ = !*UpdateRequiredPopup::IsUpdatePopActive;
  tips_.Init();
  // Starts full, so the first fixed step already asks for a tip.
  tipSeconds_ = MakeoverRandomTextProcessor::InternalTextsTime;
}

/// Nobody knows how long a step takes: the bar moves towards its end, ever more slowly, and gets there with it.
void MorvelBase::StepLoadingBar() {
  constexpr float seconds = 1.2f;
  const StartProgress start = HowFarIsTheStart();
  progress_ = std::max(progress_, start.Done);
  // With progress_ at 0.4, Next at 0.7 and a step of 0.02 s, this adds 0.3 * 0.02 / 1.2 = 0.005;
  // the next step adds a little less. The lower limit of 0 keeps the bar from running back when it
  // is already past Next.
  progress_ += std::max(0.f, start.Next - progress_) * Time::FixedDelta / seconds;
  // Zero cannot lower the bar, so this call only redraws it.
  LoadingStep(0);
}

void MorvelBase::StepTips() {
  tipSeconds_ += Time::FixedDelta;
  if (tipSeconds_ < MakeoverRandomTextProcessor::InternalTextsTime) return;
  tipSeconds_ = 0;
  std::string tip = tips_.GetNextText();
  if (MakeoverText && !tip.empty()) MakeoverText->SetContent(std::move(tip));
}

void MorvelBase::LoadingStep(std::int32_t percentage) { ShowBar(percentage, /*isDownload=*/false); }

void MorvelBase::ArrangeProgressBar(bool enableProgressBar, std::int32_t percentage) {
  enableProgressBar ? ShowBar(percentage, /*isDownload=*/true) : HideStatusTexts();
}

void MorvelBase::ShowBar(std::int32_t percentage, bool isDownload) {
  // With progress_ at 0.42, a call with 30 still shows 42, while 55 moves it to 55. The value is
  // kept even if there is no ProgressRoot to show it.
  progress_ = std::max(progress_, float(percentage) / 100);
  if (!ProgressRoot) return;
  ProgressRoot->SetActive(true);
  percentage = std::int32_t(std::lround(100 * progress_));
  const std::string words = isDownload ? std::to_string(percentage) + "%" : loadingText_;
  // This is asked for at every fixed step of the start.
  if (!IsBlank(words) && words != ProgressPercentage->Content()) ProgressPercentage->SetContent(words);
  // The bar is refilled only when the whole percent changes: 0.421 and 0.424 both round to 42, so
  // the second stops here.
  if (percentage == std::exchange(shownPercentage_, percentage)) return;
  if (!ProgressBar->IsInitialized()) ProgressBar->Initialize(100, percentage);
  ProgressBar->SetFillAmount(percentage, FillMode::AtOnce);
}

void MorvelBase::HideStatusTexts() {
  if (ProgressRoot) ProgressRoot->SetActive(false);
}

void MorvelBase::OnFinishReveal() { LogManager::Log("OnFinishReveal"); }
void MorvelBase::OnFinishHide() { LogManager::Log("OnFinishHide"); }

}  // namespace quillon
