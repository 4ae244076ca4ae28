#pragma once
#include "engine/core/ClassState.h"
#include "engine/core/Task.h"
#include "engine/draw/Camera.h"
#include "engine/scene/References.h"
#include "events/kinds/GameScreenType.h"
#include "framework/core/MorvelScene.h"

namespace quillon {

enum class FeatureID : std::int32_t;

/// Home and the board live in one scene, side by side. This switches between them without loading anything: the view
/// glides to the other one's camera, the backgrounds fade into each other, and what is left behind sleeps.
class CombinedSceneController : public Component {
 public:
  static CombinedSceneController* Instance() { return instance_->Get(); }

  /// What the player looks at, and what it was before.
  static inline ClassState<GameScreenType> CurrentScreen;
  static inline ClassState<GameScreenType> PreviousScreen;
  /// From the tap on the play button on.
  static bool IsLevelOnScreen() {
    return *CurrentScreen == GameScreenType::Gameplay || *CurrentScreen == GameScreenType::DailyChallenge;
  }
  static bool IsEditOnScreen() { return *CurrentScreen == GameScreenType::MetaEdit; }
  static void SetCurrentScreen(GameScreenType screen);

  Ref<MorvelScene> CombinedScene;  ///< nobody reads it
  Ref<MorvelScene> GameplayScene;
  Ref<MorvelScene> MetaScene;
  Ref<Camera> GameplayCamera;
  Ref<Camera> MetaCamera;
  using Members = Fields<Field<&CombinedSceneController::CombinedScene>, Field<&CombinedSceneController::GameplayScene>,
                         Field<&CombinedSceneController::MetaScene>, Field<&CombinedSceneController::GameplayCamera>,
                         Field<&CombinedSceneController::MetaCamera>>;

  /// The part in front.
  const Ref<MorvelScene>& ActiveSubScene() const { return activeSubScene_; }
  void SetActiveSubScene(Ref<MorvelScene> scene) { activeSubScene_ = scene; }
  bool IsMeta() const;

  // Each is possible from the other side only. Whoever asks blocks input first.
  /// From home into a level, which may begin with an introduction.
  Task<> SwitchToGameplay(GameScreenType screenType, FeatureID enteredFromFeatureID, bool intro);
  Task<> SwitchToMeta(GameScreenType screenType);

  // At home: to the rooms where the character is dressed, and back.
  void SwitchToEdit();
  void SwitchToMain();

  void OnCreated() override;

 private:
  void BringForward(Ref<MorvelScene> scene, Camera* camera, Camera* other);
  Task<> ChangeBackground(bool fromMeta);
  void SwitchMainSceneType(GameScreenType screen);

  static inline ClassState<Ref<CombinedSceneController>> instance_;
  Ref<MorvelScene> activeSubScene_;
  float blendTime_ = 0;
};

/// Remembers the scene's camera for those who need one.
class CameraController : public Component {
 public:
  /// Or the one that counts now, when that one is gone. Nothing calls it.
  static Camera* GetCurrentCamera() {
    Camera* camera = currentCamera_->Get();
    return camera ? camera : Camera::Main();
  }

  void OnStarted() override { *currentCamera_ = Camera::Main(); }

 private:
  static inline ClassState<Ref<Camera>> currentCamera_;
};

}  // namespace quillon
