#pragma once

#include "engine/core/Task.h"
#include "events/CommonEvents.h"
#include "events/MetaEvents.h"
#include "events/kinds/FeatureID.h"
#include "home/icons/IconGrid.h"
#include "popups/ScreenTypeObjectHandler.h"

namespace quillon {

/// The page on which the player arrives. It owns the way into a level, and conducts everything that happens when home
/// is shown: the first popups, its elements, rewards and likes, more popups, and at last the turns of the icons.
class Page3MiddleView : public MorvelSubscriber,
                        public IEventReceiver<MetaEvents::StartGameplay>,
                        public IEventReceiver<MetaEvents::SetUIElementTransition>,
                        public IEventReceiver<MetaEvents::SetMainSceneType>,
                        public IEventReceiver<MetaEvents::AddObjectToUITransitionList>,
                        public IEventReceiver<CommonEvents::TutorialCompleted> {
 public:
  Ref<Object> PlayRect;
  Ref<Object> AnimationAreaRect;  ///< where rewards fly
  Ref<quillon::ScreenTypeObjectHandler> ScreenTypeObjectHandler;
  Ref<Page3IconGridManager> IconGridManager;

  using Members = Fields<Field<&Page3MiddleView::PlayRect>, Field<&Page3MiddleView::AnimationAreaRect>,
                         Field<&Page3MiddleView::ScreenTypeObjectHandler>, Field<&Page3MiddleView::IconGridManager>>;

  void ClickActionPlay() { Play({.Level = -1, .LevelEnterFromFeature = FeatureID::None}); }
  void ClickActionPlayByLevelChest() { ClickActionPlay(); }
  /// The tasks of the episode, or, when all are done, the way to the next one.
  void ClickActionTasks();
  /// From the edit screen to the main one.
  void ClickActionBack();
  using Actions =
      Methods<Method<&Page3MiddleView::ClickActionPlay>, Method<&Page3MiddleView::ClickActionPlayByLevelChest>,
              Method<&Page3MiddleView::ClickActionTasks>, Method<&Page3MiddleView::ClickActionBack>>;

  void OnCreated() override;
  void OnStarted() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  using Transition = MetaEvents::SetUIElementTransition;

  void OnEvent(MetaEvents::StartGameplay e) override { Play(e); }
  void OnEvent(Transition e) override;
  void OnEvent(MetaEvents::SetMainSceneType e) override;
  void OnEvent(MetaEvents::AddObjectToUITransitionList e) override;
  void OnEvent(CommonEvents::TutorialCompleted e) override;

  void Play(const MetaEvents::StartGameplay& request);
  static void LoadLevel(const MetaEvents::StartGameplay& request);
  Task<> ProcessPlay(MetaEvents::StartGameplay request);
  Task<> LetHomeFinish();
  void StayHome();

  Task<> Show(Transition transition);
  void MoveElements(const Transition& transition, std::function<void()> arrived);
  void OnElementsShown();
  void AutoPopupCallback();
  void ContinueHomeIconInitSequence();
  static void AnimateLike(const EventCallback<>& then);
  /// Calls a function of this page later, if it is still there.
  std::function<void()> Then(void (Page3MiddleView::*step)());

  bool initialTransitionDone_ = false;
  bool alreadyClicked_ = false;
};

/// The player's picture and rank, above the play button's row. They come last.
class Page3BottomView : public MorvelSubscriber,
                        public IEventReceiver<MetaEvents::SetMainSceneType>,
                        public IEventReceiver<MetaEvents::MetaSetUIElementTransition> {
 public:
  Ref<Object> ProfileButton;
  Ref<Object> LeaderboardButton;
  Ref<quillon::ScreenTypeObjectHandler> ScreenTypeObjectHandler;

  using Members = Fields<Field<&Page3BottomView::ProfileButton>, Field<&Page3BottomView::LeaderboardButton>,
                         Field<&Page3BottomView::ScreenTypeObjectHandler>>;

  void OnEnabled() override;

 private:
  void OnEvent(MetaEvents::MetaSetUIElementTransition e) override;
  void OnEvent(MetaEvents::SetMainSceneType e) override;
};

}  // namespace quillon
