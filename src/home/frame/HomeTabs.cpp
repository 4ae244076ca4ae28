#include "home/frame/HomeTabs.h"

#include "app/CombinedSceneController.h"
#include "app/Feedback.h"
#include "engine/tween/Tweens.h"
#include "home/MetaScene.h"

namespace quillon {

void HomeTabs::OnCreated() {
  MorvelSubscriber::OnCreated();
  restingPage_ = Pager->startingPage;
  *instance_ = this;
}

bool HomeTabs::IsMainPageInFront() {
  const Ref<FAScrollSnapBehaviour> pager = *instance_ ? (*instance_)->Pager : nullptr;
  return pager && pager->GetCurrentPage() == pager->startingPage;
}

bool HomeTabs::ArePagesAtRest() {
  const Ref<FAScrollSnapBehaviour> pager = *instance_ ? (*instance_)->Pager : nullptr;
  return pager && pager->IsAtRest();
}

/// The chosen tab stands out above the bar.
float HomeTabs::HiddenY() const { return -1.5f * Place().Size().y; }

void HomeTabs::TabClicked(int page) {
  if (*MetaScene::ArePagesInitialized && *CombinedSceneController::CurrentScreen != GameScreenType::MetaEdit)
    TurnTo(page);
}

void HomeTabs::TurnTo(int page) {
  if (page != Pager->GetCurrentPage()) Pager->LerpToPage(page);
}

void HomeTabs::OnEvent(MetaEvents::TabScrollEnd e) {
  if (std::exchange(restingPage_, e.Index) != e.Index) PlaySound(Sounds::MetaTabChange);
}

void HomeTabs::OnEvent(MetaEvents::SetMainSceneType e) {
  if (e.Animate) Slide(/*hide=*/false, /*instant=*/false);
}

void HomeTabs::Slide(bool hide, bool instant) {
  hide = hide || *CombinedSceneController::CurrentScreen == GameScreenType::MetaEdit;
  if (hide) TurnTo(Pager->startingPage);
  slide_.Kill();
  slide_ = Tweens::AnchoredMoveY(Owner(), hide ? HiddenY() : 0, instant ? 0 : 0.3f)
               .Ease(hide ? Ease::InCubic : Ease::OutCubic);
}

}  // namespace quillon
