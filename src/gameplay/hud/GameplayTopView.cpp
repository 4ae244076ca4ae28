/*
 * Runs the bar above the board by answering events: it shows the coins, the level's title and the
 * signs for hard levels, and it leads out of the level. Enabling the bar or starting gameplay
 * hides the buttons and the title, and the two animation methods bring them back or hide them
 * again. The setup event fills in the title, using the daily flag that the gameplay event stored
 * earlier, so that event has to come first.
 */
#include "gameplay/hud/GameplayTopView.h"

#include "app/Localizer.h"
#include "config/models/VeskLevelConfig.h"
#include "data/Game.h"
#include "data/assets/AssetHolders.h"
#include "data/assets/MainAssetHolder.h"
#include "data/levels/LevelKinds.h"
#include "data/records/CurrencyEntity.h"
#include "data/records/UserEntity.h"
#include "engine/tween/Tweens.h"
#include "engine/ui/Canvas.h"
#include "framework/core/InputBlock.h"
#include "framework/core/LogManager.h"
#include "framework/utils/UtilsScreen.h"
#include "gameplay/hud/GameplayCountdownParent.h"
#include "gameplay/scene/GameplayScene.h"
#include "rewards/RewardMechanicController.h"
#include "shop/ShopIcon.h"

namespace quillon {

template const ComponentType& ComponentType::Of<GameplayTopView>();

void GameplayTopView::OnCreated() {
  MorvelSubscriber::OnCreated();
  if (const auto assets = MainAssetHolder::GetGameplayAssetHolder()) LevelText->SetColor(assets->LevelTextColor);
}

void GameplayTopView::OnEnabled() {
  MorvelSubscriber::OnEnabled();
  SetCoinText();
  InitScale();
}

void GameplayTopView::SetCoinText() { ShopCoin->UpdateCoin(PlayedGame().MainCurrencyEntity->Coins, false); }

void GameplayTopView::OnEvent(CommonEvents::CoinUpdated e) { ShopCoin->UpdateCoin(e.Coins, e.Increment); }

/// Everything waits to be shown.
void GameplayTopView::InitScale() {
  // A scale of 0 and an alpha of 0 hide the parts while the objects stay active, so the tweens can
  // start from there.
  for (const Ref<Object>& button : Buttons) button->Place().SetLocalScale(0);
  LevelText->SetColor(LevelText->GetColor().WithAlpha(0));
}

void GameplayTopView::OnEvent(GameplayEvents::InitializeGameplay e) {
  // The flag is kept for later: it decides the title at setup, and in `BackClicked` whether
  // leaving may count as a loss.
  isDailyChallenge_ = e.IsDailyChallenge;
  InitScale();
}

void GameplayTopView::OnEvent(GameplayEvents::SetUpTopAndBottomUI e) {
  // The shift is relative to the present position, so a second pass would push the bar down once
  // more.
  if (!std::exchange(positionSet_, true)) ArrangeHudPosition();
  if (!e.LevelCreateData) return;
  const std::int32_t level = e.Debug ? e.LevelCreateData->LevelData->Level : PlayedGame().UserEntity->Level;
  LevelText->SetContent(isDailyChallenge_
                            ? Localizer::GetLocalizedString("key_daily_challenge")
                            : Localizer::GetLocalizedString("key_level_numbered_lower", std::to_string(level)));
  const LevelType type = e.LevelCreateData->GetLevelType();
  HardSign->SetActive(IsHard(type));
  SuperHardSign->SetActive(IsSuperHard(type));
  // `SetTopUIForwardOnly` leaves the bar at scale 0; here it grows back to full size in half a
  // second.
  if (Place().LocalScale().x < 1) Tweens::Scale(&Owner(), 1, 0.5f).Ease(Ease::InQuad);
}

void GameplayTopView::ArrangeHudPosition() {
  const float margin = UtilsScreen::GetTopScreenMargin();
  LogManager::LogAll("Notch Height: ", UtilsScreen::GetNotchHeight(), " Top margin: ", margin);
  // With a margin of 80, an anchored y of -20 becomes -100.
  if (margin > 0) Place().SetAnchoredPosition(Place().AnchoredPosition() - Vec2(0, margin));
}

void GameplayTopView::OnEvent(GameplayEvents::SetTopUIForwardOnly) {
  if (auto* canvas = Owner().Get<Canvas>()) canvas->OverridesSorting = true;
  Place().SetLocalScale(0);
}

Task<> GameplayTopView::AnimateButton(float duration, float betweenDelay, bool isQuit) {
  // The list is copied because quitting reverses it, and the member must keep its order for the
  // next arrival.
  std::vector<Ref<Object>> buttons = Buttons;
  if (isQuit) std::ranges::reverse(buttons);
  for (const Ref<Object>& button : buttons) {
    // An empty reference ends the whole run, so the buttons after it are left as they are.
    if (!button) co_return;
    Tweens::Scale(button, isQuit ? 0.f : 1.f, duration).Ease(isQuit ? Ease::InQuad : Ease::OutBack);
    co_await Seconds(betweenDelay);
  }
}

void GameplayTopView::AnimateLevelText(float duration, float alpha, bool isQuit) {
  Tweens::Fade(LevelText, isQuit ? 0 : alpha, duration);
}

void GameplayTopView::BackClicked() {
  const Ref scene = GameplayScene::Instance();
  BlockInput();
  // A board that is kept is not lost yet.
  if (!VeskLevelConfig::GetLevelConfig()->SaveEnabled && !isDailyChallenge_) {
    PlayedGame().RewardMechanicController->SetLevelLost(true);
  }
  scene->SaveState();
  scene->SendQuitEvent();
  scene->ProcessLevelFailAnimation(GameplayScene::ExtraSlot::Stays);
}

}  // namespace quillon
