#pragma once

#include <functional>

#include "data/assets/MetaEditSetting.h"
#include "engine/core/ClassState.h"
#include "engine/core/Task.h"
#include "engine/draw/animation/SkeletonView.h"
#include "engine/scene/ComponentType.h"
#include "engine/scene/References.h"
#include "events/CommonEvents.h"
#include "events/MetaEvents.h"
#include "framework/core/MorvelScene.h"
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

class MetaGameView;

/// Whether home, or another of its screens, is still on its way in.
enum class MetaState : std::int32_t { Pending, Intro };

/// Home. It brings itself up when the game starts: the episodes, the character, the next level. From then on it carries
/// out the tasks that the player chooses, draws the curtain when somebody new moves in, and looks after the banner.
class MetaScene : public MorvelSubscriber,
                  public IEventReceiver<CommonEvents::EntitiesLoaded>,
                  public IEventReceiver<MetaEvents::MainPageInitialized>,
                  public IEventReceiver<MetaEvents::AllPagesInitialized>,
                  public IEventReceiver<MetaEvents::ReInitializeCharacter>,
                  public IEventReceiver<MetaEvents::PlayMetaTaskAnimation>,
                  public IEventReceiver<MetaEvents::SetBackground>,
                  public IEventReceiver<MetaEvents::ApplyEditSettings>,
                  public IEventReceiver<MetaEvents::ResetEditScreen>,
                  public IEventReceiver<CommonEvents::OpenLevel> {
 public:
  /// The splash picture and the popups around a level wait for that.
  static inline ClassState<bool> IsCharacterInitialized;
  /// Before that, its pages can't be turned.
  static inline ClassState<bool> ArePagesInitialized;
  static inline ClassState<MetaState> CurrentState;
  /// The room that is made over.
  static inline ClassState<MetaEditType> CurrentEditType{MetaEditType::Main};
  /// None before the main page is there.
  static inline ClassState<std::shared_ptr<quillon::MetaData>> InitializedMetaData;

  Ref<quillon::MorvelScene> MorvelScene;
  Asset<quillon::MetaData> MetaData;
  Ref<quillon::SkeletonCharacterController> SkeletonCharacterController;
  Ref<SkeletonView> CurtainAnim;

  using Members = Fields<Field<&MetaScene::MorvelScene>, Field<&MetaScene::MetaData>,
                         Field<&MetaScene::SkeletonCharacterController>, Field<&MetaScene::CurtainAnim>>;

  void OnStarted() override;
  void OnStep() override;
  void OnDestroyed() override;

 private:
  void OnEvent(CommonEvents::EntitiesLoaded) override;
  void OnEvent(MetaEvents::MainPageInitialized) override;
  void OnEvent(MetaEvents::AllPagesInitialized) override;
  void OnEvent(MetaEvents::ReInitializeCharacter e) override;
  void OnEvent(MetaEvents::PlayMetaTaskAnimation e) override;
  void OnEvent(MetaEvents::SetBackground e) override;
  void OnEvent(MetaEvents::ApplyEditSettings e) override;
  void OnEvent(MetaEvents::ResetEditScreen e) override;
  void OnEvent(CommonEvents::OpenLevel e) override;

  void TryToInitSkeletonCharacter();
  /// Ends when the character is asked for; `whenReady` is called once it stands there.
  Task<> InitializeCharacters(std::int32_t metaLevel, std::function<void()> whenReady);
  static void OnFirstCharacterReady();
  static Task<> LoadTilesAndLevels();

  Task<> ChangeCharacter(MetaEvents::ReInitializeCharacter change);
  void OpenCurtain();
  void StretchCurtain();
  void StepBanner();

  Ref<MetaGameView> gameView_;
  bool isSkeletonInitWaiting_ = false;
  bool bannerActive_ = false;
};

// Made in one place, so that nobody else has to know all the classes that it refers to.
extern template const ComponentType& ComponentType::Of<MetaScene>();

}  // namespace quillon
