/*
 * Turns the pages of home when tabs are tapped, and slides the bar of tabs in and out. A tap
 * reaches the pager at once, or waits in awaitedPage_ until AllPagesInitialized arrives. The
 * static queries go through instance_, which OnCreated sets, so they also answer when there is no
 * bar.
 */
#include "home/frame/HomeTabs.h"

#include "app/CombinedSceneController.h"
#include "app/Feedback.h"
#include "engine/tween/Tweens.h"
#include "framework/core/MorvelBase.h"
#include "home/MetaScene.h"
#include "home/character/SalonZoom.h"

namespace quillon {

/// The edit screen has no tabs, and no page beside it.
static bool MayTurnPages() {
  return !CombinedSceneController::IsEditOnScreen() && (MorvelBase::IsGameplay() || *MetaScene::ArePagesInitialized);
}

void HomeTabs::OnCreated() {
  MorvelSubscriber::OnCreated();
  Pager->MayTurnPages = &MayTurnPages;
  Pager->ZoomToSalon = &ZoomToSalon;
  restingPage_ = Pager->startingPage;
  *instance_ = this;
}

bool HomeTabs::IsMainPageInFront() {
  const Ref<FAScrollSnapBehaviour> pager = *instance_ ? (*instance_)->Pager : nullptr;
  return !pager || pager->GetCurrentPage() == pager->startingPage;
}

// Without a bar this is false, whereas IsMainPageInFront is true then.
bool HomeTabs::ArePagesAtRest() {
  const Ref<FAScrollSnapBehaviour> pager = *instance_ ? (*instance_)->Pager : nullptr;
  return pager && pager->IsAtRest() && !IsPageAwaited();
}

bool HomeTabs::IsPageAwaited() { return *instance_ && (*instance_)->awaitedPage_; }

/// The chosen tab stands out above the bar.
float HomeTabs::HiddenY() const { return -1.5f * Place().Size().y; }

// While the pages are missing, a later tap replaces the earlier one. On the edit screen a tap is
// dropped.
void HomeTabs::TabClicked(int page) {
  if (MayTurnPages()) return TurnTo(page);
  if (!CombinedSceneController::IsEditOnScreen()) awaitedPage_ = page;
}

void HomeTabs::OnEvent(MetaEvents::AllPagesInitialized) {
  if (awaitedPage_) TurnTo(*awaitedPage_);
}

// Clearing the wait first lets any turn, even one to the main page, cancel a tap that still waits.
void HomeTabs::TurnTo(int page) {
  awaitedPage_.reset();
  if (page != Pager->GetCurrentPage()) Pager->LerpToPage(page);
}

// A pull that falls back to the same page makes no sound.
void HomeTabs::OnEvent(MetaEvents::TabScrollEnd e) {
  if (std::exchange(restingPage_, e.Index) != e.Index) PlaySound(Sounds::MetaTabChange);
}

void HomeTabs::OnEvent(MetaEvents::SetMainSceneType e) {
  if (e.Animate) Slide(/*hide=*/false, /*instant=*/false);
}

void HomeTabs::Slide(bool hide, bool instant) {
  // On the edit screen even a request to show hides the bar.
  hide = hide || CombinedSceneController::IsEditOnScreen();
  if (hide) TurnTo(Pager->startingPage);
  slide_.Kill();
  slide_ = Tweens::AnchoredMoveY(Owner(), hide ? HiddenY() : 0, instant ? 0 : 0.3f)
               .Ease(hide ? Ease::InCubic : Ease::OutCubic);
}

}  // namespace quillon
