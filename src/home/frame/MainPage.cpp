/*
 * Starts levels from home, switches between the main and the edit screen, and brings the elements
 * of home in and out. Play blocks input and loads the level, and ProcessPlay waits for home to
 * finish before it changes the scene; once input is blocked, a start that is called off goes
 * through StayHome. When home is shown, control passes from Show to OnElementsShown, then to the
 * count of likes, the queue of popups and the turns of the icons. MoveElements also raises the
 * event that moves the tabs and the bottom bar.
 */
#include "home/frame/MainPage.h"

#include "app/CombinedSceneController.h"
#include "config/models/VeskAutoPopupConfig.h"
#include "data/Game.h"
#include "data/persistence/SaveManager.h"
#include "data/records/MetaEntity.h"
#include "data/records/UserEntity.h"
#include "engine/ui/Canvas.h"
#include "events/SDKEvents.h"
#include "features/checkpoints/RewardScreen.h"
#include "framework/core/InputBlock.h"
#include "framework/core/LogManager.h"
#include "framework/core/MorvelBase.h"
#include "home/MetaScene.h"
#include "home/episodes/NewCharacterPopup.h"
#include "home/episodes/RevealPopup.h"
#include "popups/AutoPopupManager.h"
#include "popups/CombinedPopupManager.h"
#include "popups/tutorial/TutorialHelper.h"
#include "program/GameController.h"
#include "rewards/RewardAnimationController.h"
#include "rewards/RewardMechanicController.h"

namespace quillon {

void Page3MiddleView::OnCreated() {
  MorvelSubscriber::OnCreated();
  EventBus<MetaEvents::SetAnimationTransforms>::Raise(
      {.PlayButtonTarget = PlayRect, .AnimationArea = AnimationAreaRect});
}

void Page3MiddleView::OnStarted() {
  ScreenTypeObjectHandler->SetScreenTypeObjects();
  GameController::Instance()->InitializeFeaturesOnMeta().Under(MorvelBase::CancellationToken());
}

void Page3MiddleView::OnEnabled() {
  MorvelSubscriber::OnEnabled();
  // After a level was started the flag is still set, because on that way StayHome isn't called.
  // Without the resets here and in OnDisabled, the next plain tap at home would be dropped.
  alreadyClicked_ = false;
}

void Page3MiddleView::OnDisabled() {
  alreadyClicked_ = false;
  MorvelSubscriber::OnDisabled();
}

void Page3MiddleView::OnEvent(MetaEvents::AddObjectToUITransitionList e) {
  ScreenTypeObjectHandler->AddObjectToScreenTypeObjectList(e.ScreenTypeObjectModel);
}

void Page3MiddleView::OnEvent(CommonEvents::TutorialCompleted e) {
  constexpr std::int32_t playButtonStep = 4;  // it sleeps
  if (e.Index == playButtonStep) TutorialHelper::SetToDefaultSorting(PlayRect->Get<Canvas>());
}

// The way into a level.

void Page3MiddleView::Play(const MetaEvents::StartGameplay& request) {
  // Landing coins give input back a moment before a chest opens. In a level its rewards would have nowhere to land.
  if (PlayedGame().AutoPopupManager->IsRewardPopupComing()) return;
  const bool isPlainTap = request.LevelEnterFromFeature == FeatureID::None && !request.IsDailyChallenge;
  // Only a repeated plain tap is dropped; a request from a feature or for a daily challenge passes
  // even when the flag is set. The exchange comes first in the condition so that those requests
  // set the flag too.
  if (std::exchange(alreadyClicked_, true) && isPlainTap) return;
  BlockInput(InputBlock::Prioritized);
  if (!CombinedPopupManager::GetInstance()) return StayHome();
  try {
    LoadLevel(request);
  } catch (const std::exception& error) {
    // LoadLevel reports failure by throwing. Input is already blocked here, so it has to be given
    // back before leaving.
    StayHome();
    return LogManager::LogWarning("Play: Level input might be invalid. Exception: ", error.what());
  }
  LogManager::Log("Play: Process play.");
  ProcessPlay(request);
}

void Page3MiddleView::LoadLevel(const MetaEvents::StartGameplay& request) {
  const Game& game = PlayedGame();
  const std::int32_t level = request.IsDailyChallenge ? request.Level : game.UserEntity->GetLoopLevel();
  const SaveManager::LoadData& loaded = game.SaveManager->LoadedData;
  // The pointers are tested before the level is read through them. Debug data never counts as the
  // wanted level, even if the number matches.
  const bool isThere = loaded.LevelCreateData && loaded.LevelCreateData->LevelData && !loaded.Debug &&
                       loaded.LevelCreateData->LevelData->Level == level;
  // Only a normal level can be reused. A daily challenge is loaded each time, as the check above
  // looks at the normal data alone.
  if (!request.IsDailyChallenge && isThere) return;
  const auto bundle = request.IsDailyChallenge ? SaveManager::Bundle::DailyChallenge : SaveManager::Bundle::Normal;
  if (!game.SaveManager->LoadGameplayData({.Level = level, .Meta = true, .Bundle = bundle})) {
    throw std::runtime_error("Level load unsuccessful.");
  }
}

/// Something has come up at home that the player has to answer first.
static bool IsPlayerAwaited() {
  return PopupManager::IsAnyPopupActive() || RewardScreen::InFront() ||
         PlayedGame().AutoPopupManager->IsRewardPopupComing();
}

/// Rewards land, and the icons have their turns: a chest that one of them opens would block the level. None of them,
/// nor a tooltip, may give input back meanwhile: a second level could be asked for.
Task<> Page3MiddleView::LetHomeFinish() {
  MorvelBase::SetPreventInputChanges(true);
  // Covers the ways out that don't reach the end of this task, such as an exception during the
  // wait; input changes would otherwise stay forbidden. On the usual way it is disarmed, and the
  // ban is lifted by hand.
  Guard forgotten([] { MorvelBase::SetPreventInputChanges(false); });
  const Ref<RewardAnimationController> rewards = PlayedGame().RewardAnimationController;
  if (!rewards->IsAnimating()) rewards->AnimateWaitingRewards();
  // Rewards in flight are always waited for. The turns of the icons are not, once a popup or a
  // reward screen wants the player: ProcessPlay asks the same question afterwards and, at home and
  // without an intro, stays there.
  co_await Until([&] { return !rewards->IsAnimating() && (!IconGridManager->AreTurnsLeft() || IsPlayerAwaited()); });
  rewards->ShowWhatIsLost();
  forgotten.Disarm();
  MorvelBase::SetPreventInputChanges(false);
}

// The request is taken by value, because this task can go on after Play has returned, when a
// reference to the caller's request might no longer hold.
Task<> Page3MiddleView::ProcessPlay(MetaEvents::StartGameplay request) {
  const Ref<Game> game = Game::Instance();
  const SaveManager& saves = *game->SaveManager;
  const auto& loaded = request.IsDailyChallenge ? saves.LoadedDailyChallengeData : saves.LoadedData;
  const bool lacksWallet = !game->MainCurrencyEntity, lacksLevel = !loaded.LevelCreateData;
  if (lacksWallet || lacksLevel) {
    LogManager::LogWarning("Play: Cannot process play. Currency entity null: ", lacksWallet ? "True" : "False",
                           " Level data null: ", lacksLevel ? "True" : "False");
    co_return StayHome();
  }
  const Ref<CombinedSceneController> scenes = CombinedSceneController::Instance();
  if (!scenes) co_return StayHome();

  co_await LetHomeFinish().Under(LifeToken());
  // A popup has opened meanwhile, was hidden while its coins flew, or lay under the one whose button this was.
  if (scenes->IsMeta() && !request.Intro && IsPlayerAwaited()) co_return StayHome();
  // Raised only after the last check that can keep the player at home, so a start that is called
  // off shows no interstitial.
  EventBus<SDKEvents::ShowInterstitial>::Raise({.TriggerType = InterstitialTriggerType::LevelStart});
  LogManager::Log("Play: Switch to gameplay.");
  const GameScreenType screen = request.IsDailyChallenge ? GameScreenType::DailyChallenge : GameScreenType::Gameplay;
  co_await scenes->SwitchToGameplay(screen, request.LevelEnterFromFeature, request.Intro);
  // The page may have been destroyed during the switch, so its members are touched only after this
  // test.
  if (!IsObjectDestroyed()) ScreenTypeObjectHandler->SetScreenTypeObjects();
}

// Undoes both things that Play did: the flag, which would swallow the next plain tap, and the
// input block, which is named by the same InputBlock::Prioritized.
void Page3MiddleView::StayHome() {
  alreadyClicked_ = false;
  PlayedGame().AutoPopupManager->GiveInputBack(InputBlock::Prioritized);
}

// The edit screen.

void Page3MiddleView::ClickActionTasks() {
  // On its way out the button still takes taps, but the main screen has neither stars nor a chest to show.
  if (!CombinedSceneController::IsEditOnScreen()) return;
  // As long as a new character waits, the tap leads to its offer and the tasks can't be opened
  // from here.
  if (PlayedGame().MetaEntity->WaitingNewCharacter) return NewCharacterPopup::Offer();
  Ref(CombinedPopupManager::GetInstance())->OpenMetaTaskPopup(/*reveal=*/false);
}

void Page3MiddleView::ClickActionBack() {
  if (CombinedSceneController::IsEditOnScreen()) CombinedSceneController::Instance()->SwitchToMain();
}

void Page3MiddleView::OnEvent(MetaEvents::SetMainSceneType e) {
  if (!e.Animate) return;
  *MetaScene::CurrentState = MetaState::Intro;
  // The elements are chosen anew only when the old ones are out, between the two moves. The state
  // stays Intro until the new ones have arrived, and is then Pending.
  auto showNewOnes = [elements = ScreenTypeObjectHandler] {
    elements->SetScreenTypeObjects();
    elements->SetUIElementTransition(
        {.Hide = false, .Callback = [] { *MetaScene::CurrentState = MetaState::Pending; }});
  };
  ScreenTypeObjectHandler->SetUIElementTransition({.Hide = true, .Callback = showNewOnes});
}

// Showing and hiding home.

std::function<void()> Page3MiddleView::Then(void (Page3MiddleView::*step)()) {
  // The page is tested when the step is called, not when it is handed out, so a callback that
  // comes after the page is gone does nothing.
  return [self = Ref(this), step] {
    if (self) (*self.*step)();
  };
}

void Page3MiddleView::OnEvent(Transition e) {
  // Hiding starts at once, while showing first gives the popups in the queue their chance and
  // therefore runs as a task.
  if (e.Hide) return MoveElements(e, e.Callback);
  Show(e).Under(MorvelBase::CancellationToken());
}

void Page3MiddleView::MoveElements(const Transition& transition, std::function<void()> arrived) {
  EventBus<MetaEvents::MetaSetUIElementTransition>::Raise(
      {transition.Hide, transition.Instant, transition.Delay, transition.Callback});
  // The arrived callback belongs to the elements of this view alone; the tabs and the bottom bar
  // move by the event above, at their own pace.
  ScreenTypeObjectHandler->SetUIElementTransition(
      {.Hide = transition.Hide, .Instant = transition.Instant, .Callback = std::move(arrived)});
}

Task<> Page3MiddleView::Show(Transition transition) {
  IconGridManager->SetGrids();
  ScreenTypeObjectHandler->SetScreenTypeObjects();
  const auto queue = PlayedGame().AutoPopupManager;
  // The first of three rules that are set in turn while home appears: AutoPopupCallback sets
  // OpenBeforeTokensAllowTile and, when the queue calls back, OpenAfterSelfToken.
  queue->SetActiveRule(AutoPopupOpenRule::OpenBeforeCurrencyHoldTile);
  co_await Seconds(0.2).Under(LifeToken());
  co_await queue->IsNextPopupOpened([self = Ref(this), transition] {
    if (!self) return;
    // The callback still runs, so that whoever asked for the transition isn't left waiting, but no
    // element of home is moved over the level.
    if (CombinedSceneController::IsLevelOnScreen()) return transition.Callback();  // the player has left meanwhile
    self->MoveElements(transition,
                       [callback = transition.Callback, goOn = self->Then(&Page3MiddleView::OnElementsShown)] {
                         callback();
                         goOn();
                       });
  });
}

void Page3MiddleView::OnElementsShown() {
  Game& game = PlayedGame();
  if (game.AutoPopupManager->IsRewardPopupWaiting()) {
    // It opens in the turn of its icon, and the popups of this moment come behind it.
    AnimateLike(nullptr);
    ContinueHomeIconInitSequence();
  } else if (game.AutoPopupManager->IsPopupWaitingForRule(AutoPopupOpenRule::OpenBeforeTokensAllowTile)) {
    // The popup has to wait until the likes are counted. In the last case none is waiting for this
    // rule, so the count and the next steps go on side by side.
    AnimateLike(Then(&Page3MiddleView::AutoPopupCallback));
  } else {
    AnimateLike(nullptr);
    AutoPopupCallback();
  }
}

void Page3MiddleView::AnimateLike(const EventCallback<>& then) {
  // While the heart of a reveal is still on its way, LikeUI does the counting with it, so no
  // second count is asked for and the next step follows at once.
  if (*RevealPopup::IsAnimating) return then();
  EventBus<CommonEvents::AnimateLikeCount>::Raise({.Callback = then});
}

void Page3MiddleView::AutoPopupCallback() {
  AutoPopupManager& queue = *PlayedGame().AutoPopupManager;
  queue.SetActiveRule(AutoPopupOpenRule::OpenBeforeTokensAllowTile);
  queue.IsNextPopupOpened([self = Ref(this)] {
    if (!self) return;
    PlayedGame().AutoPopupManager->SetActiveRule(AutoPopupOpenRule::OpenAfterSelfToken);
    self->ContinueHomeIconInitSequence();
  });
}

void Page3MiddleView::ContinueHomeIconInitSequence() {
  // InitialLoad is true only for the first pass of this page object. Disabling and enabling the
  // page doesn't reset it.
  EventBus<MetaEvents::ContinueHomeIconInitSequence>::Raise({.InitialLoad = !initialTransitionDone_});
  initialTransitionDone_ = true;
  if (PlayedGame().RewardMechanicController->LevelLost()) IconGridManager->CheckLevelLose();
}

// The bottom bar.

void Page3BottomView::OnEnabled() {
  MorvelSubscriber::OnEnabled();
  // Both buttons start at zero size whenever the bar is enabled, so they aren't seen before they
  // are brought in.
  ProfileButton->Place().SetLocalScale(0);
  LeaderboardButton->Place().SetLocalScale(0);
}

/// They come anew after the edit screen.
void Page3BottomView::OnEvent(MetaEvents::SetMainSceneType e) {
  if (e.Animate && e.ScreenType == GameScreenType::Main)
    ScreenTypeObjectHandler->SetUIElementTransition({.Hide = false});
}

/// How late its elements come stands in the layout.
void Page3BottomView::OnEvent(MetaEvents::MetaSetUIElementTransition e) {
  // Runs after hiding too: the state becomes Pending either way, and only the rank event tells the
  // two apart.
  auto arrived = [isShown = !e.Hide] {
    *MetaScene::CurrentState = MetaState::Pending;
    EventBus<MetaEvents::AnimateWeeklyRank>::Raise({.Animate = isShown});
  };
  ScreenTypeObjectHandler->SetUIElementTransition({.Hide = e.Hide, .Instant = e.Instant, .Callback = arrived});
}

}  // namespace quillon
