/*
 * Fills home page by page in a coroutine, which starts when the view starts and runs under its
 * life token. The first page may have to wait for a win animation, and later ones load only while
 * home is showing. Once the first page is in, the canvas and content widths are set and the main
 * page is announced; a last event follows the whole round. Two other handlers take in new flight
 * targets and switch objects between the main and edit screens.
 */
#include "home/frame/MetaGameView.h"

#include "app/CombinedSceneController.h"
#include "data/Game.h"
#include "engine/core/Time.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/Layouts.h"
#include "events/kinds/GameScreenType.h"
#include "framework/core/InputBlock.h"
#include "framework/core/MorvelBase.h"
#include "home/frame/HomeTabs.h"
#include "home/frame/PageControllers.h"
#include "rewards/RewardMechanicController.h"

namespace quillon {

/// A player who taps a tab, or goes to the edit screen, needs the pages at once: the looks to choose from are on
/// one of them.
static Task<> PauseBetweenPages(double seconds) {
  co_await Until([end = Time::Now() + seconds] {
    return Time::Now() >= end || HomeTabs::IsPageAwaited() || CombinedSceneController::IsEditOnScreen();
  });
}

void MetaGameView::OnStarted() { InitializePages().Under(LifeToken()); }

Task<> MetaGameView::InitializePages() {
  const bool beganInLevel = MorvelBase::IsGameplay();
  for (std::size_t i = 0; i < MetaPageParentList.size(); ++i) {
    if (i > 0) {
      co_await Until(&MorvelBase::IsMeta);
    } else if (beganInLevel && PlayedGame().RewardMechanicController->LevelWon()) {
      co_await Until([this] { return levelWinAnimationEnded_; });
    }
    // A page without a layout is passed over, and its pause with it; the round goes on to the next
    // index.
    if (!co_await LoadPage(i).Under(LifeToken())) continue;

    // The pauses leave the first seconds to the main page.
    if (i == 0) {
      co_await NextFrame();
      Initialize();
      if (!beganInLevel) co_await PauseBetweenPages(2).Under(LifeToken());
    } else if (i >= 2) {
      co_await PauseBetweenPages(0.2).Under(LifeToken());
    }
  }
  EventBus<MetaEvents::AllPagesInitialized>::Raise({});
}

Task<bool> MetaGameView::LoadPage(std::size_t index) {
  const Ref<PageUIController> pageTemplate = Layouts::Find<PageUIController>(PageAssetReferences.at(index));
  co_await NextFrame();
  if (!pageTemplate) co_return false;
  co_await pageTemplate->LoadDummyDummyFallbackText();
  // The view may have gone during the wait, and the next lines use its members.
  if (IsObjectDestroyed()) co_return false;
  const PageUIController& page = Instantiate(*pageTemplate, MetaPageParentList[index].Get());
  std::ranges::copy(page.GetContentUIList(), std::back_inserter(pageContents_));
  co_return true;
}

void MetaGameView::Initialize() {
  RootCanvas->Fit();
  canvasSize_ = RootCanvas->Place().Size();
  // With a maximum of 1000, a canvas 1200 wide gives 1000 and one 800 wide gives 800.
  const float width = std::min(float(MaxContentWidth), canvasSize_.x);
  auto fit = [width](const Ref<Object>& content) {
    if (content) content->Place().SetSize({width, content->Place().Size().y});
  };
  fit(MiddleContentUI);
  fit(TopContentUI);
  // Called after the first page, so the list holds that page's bands alone.
  std::ranges::for_each(pageContents_, fit);

  if (MorvelBase::IsMeta()) BlockInput();
  EventBus<MetaEvents::MainPageInitialized>::Raise({});
  *MainPageInitialized = true;
}

void MetaGameView::OnEvent(MetaEvents::SetAnimationTransforms e) {
  // An empty target keeps the one already known.
  if (e.PlayButtonTarget) MetaPlayButtonTarget = e.PlayButtonTarget;
  if (e.AnimationArea) AnimationArea = e.AnimationArea;
  if (e.StarTarget) MetaStarIconTarget = e.StarTarget;
}

void MetaGameView::OnEvent(MetaEvents::SetMainSceneType e) {
  const bool isEdit = e.ScreenType == GameScreenType::MetaEdit;
  if (!isEdit && e.ScreenType != GameScreenType::Main) return;
  for (const Ref<Object>& object : EditSceneObjects) object->SetActive(isEdit);
  for (const Ref<Object>& object : MainSceneObjects) object->SetActive(!isEdit);
}

}  // namespace quillon
