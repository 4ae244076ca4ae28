/*
 * Shows the coin count, hides itself until the player's level allows the shop, and opens the shop
 * on a tap. The icon on the board also runs a tutorial step: CheckTutorial waits for a quiet
 * moment and starts it, InitializeTutorial sets up highlight and tooltip, and a tap or the
 * completion event ends it. The flag tutorialActive_ links these handlers, so that only an icon
 * which began the highlight takes it away.
 */
#include "shop/ShopIcon.h"

#include "config/models/shop/VeskShopConfig.h"
#include "data/Game.h"
#include "data/assets/MainAssetHolder.h"
#include "data/assets/TutorialData.h"
#include "data/records/UserEntity.h"
#include "data/records/services/AnalyticsEntity.h"
#include "framework/core/MorvelBase.h"
#include "gameplay/scene/GameplayScene.h"
#include "popups/CombinedPopupManager.h"
#include "popups/GameViewHelper.h"
#include "popups/tutorial/TutorialController.h"
#include "popups/tutorial/TutorialHelper.h"
#include "services/SDKController.h"
#include "shop/catalogue/ShopPackages.h"

namespace quillon {

void ShopIcon::OnCreated() {
  MorvelSubscriber::OnCreated();
  // The events for loaded entities and for the home page repeat this check, so an icon hidden now
  // can still appear later.
  CheckShopUnlock();
  if (const auto art = MainAssetHolder::GetCommonAssetHolder())
    Background->Sprite = art->StandardTopViewPanelBackground;
}

void ShopIcon::CheckShopUnlock() {
  const VeskShopConfig* config = CurrentShopConfig();
  // Without a config the icon stays hidden. With an unlock level of 5 it is hidden at level 4 and
  // shown from 5 on.
  InnerParent->SetActive(config && PlayedGame().UserEntity->Level >= config->ShopUnlockLevel);
}

void ShopIcon::UpdateCoin(std::int32_t coins, bool increment) {
  GameViewHelper::UpdateCoinText(*CoinCount, coins, increment);
  FitPill(Background->Place(), *CoinCount);
}

void ShopIcon::FitPill(Transform& pill, const Text& coinCount) {
  constexpr float narrow = 160, wide = 190, coinAndPlus = 130;
  // The width depends on the length of the text, not on its value: "999" gives 160 + 130 = 290,
  // "1000" gives 190 + 130 = 320. The height is kept.
  const float width = (coinCount.Content().size() < 4 ? narrow : wide) + coinAndPlus;
  pill.SetSize({width, pill.Size().y});
}

void ShopIcon::OnClick() {
  CombinedPopupManager* popups = CombinedPopupManager::GetInstance();
  if (!popups) return;
  // The temporary shared pointer keeps the step alive until CompleteStep returns, even if that
  // call lets go of ActiveStep.
  if (const TutorialController* tutorial = TutorialController::Instance();
      tutorial && tutorial->IsRunning(TutorialStep::ShopInLevel))
    std::shared_ptr(tutorial->ActiveStep)->CompleteStep(/*setFinished=*/true, TutorialFinishTrigger::FEATURE_TAP);
  popups->ShowShopPopup(IsMeta);
}

// Its tooltip.

Task<> ShopIcon::CheckTutorial() {
  const SDKController* services = SDKController::Instance();
  if (IsMeta || tutorialActive_ || !services || !services->AnalyticsEntity || !services->AnalyticsEntity->SeenFirstAd)
    co_return;
  if (TutorialController::IsStepCompleted(TutorialStep::ShopInLevel)) co_return;
  co_await NextFrame();
  // The waits run one after another, and an earlier condition is not tested again once it has
  // held.
  co_await Until([] { return !PlayedGame().IsAnimating; });
  co_await Until([] { return GameplayScene::Instance() && !GameplayScene::Instance()->ProcessingLevelResult(); });
  co_await Until([] { return MorvelBase::IsInputActive() && !PopupManager::IsAnyPopupActive(); });
  // Time has passed since the first checks, so the controller is fetched anew, and the step starts
  // only if no other is active, the player is still on the board and the icon is visible.
  TutorialController* tutorial = TutorialController::Instance();
  if (tutorial && !tutorial->ActiveStep && !MorvelBase::IsMeta() && InnerParent->IsActive())
    tutorial->StartStep(TutorialStep::ShopInLevel);
}

void ShopIcon::OnEvent(CommonEvents::InitializeTutorial e) {
  if (e.StepData->Index != TutorialStep::ShopInLevel || IsMeta || MorvelBase::IsMeta()) return;
  TutorialController& tutorial = *TutorialController::Instance();
  // A popup may have opened since the step was started; then the tooltip is dropped and the flag
  // stays false.
  if (PopupManager::IsAnyPopupActive()) return tutorial.DropTooltip();
  tutorialActive_ = true;
  TutorialHelper::Highlight(Owner());
  tutorial.SetTooltipText(true, Direction::Left, 15.25f, Place().Position().y);
  tutorial.StartWaitingStep();
}

void ShopIcon::OnEvent(CommonEvents::TutorialCompleted e) {
  // The index is tested first, so the end of another step leaves the flag alone; exchange clears
  // it and lets the highlight end just once.
  if (e.Index == TutorialStep::ShopInLevel && std::exchange(tutorialActive_, false))
    TutorialHelper::EndHighlight(Owner());
}

}  // namespace quillon
