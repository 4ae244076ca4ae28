/*
 * Runs the top bar of home: it fills in the balances, scales the buttons in and out, and lets two
 * counters take turns in one place. Counter movements go through one shared tween, so a new one
 * stops the last, and a running number tells a swap whether a later one has replaced it. Applying
 * an edit blocks input and swaps stars for likes; when the count of likes calls back, the stars
 * return and input is released.
 */
#include "home/frame/MetaTopView.h"

#include "app/CombinedSceneController.h"
#include "data/Game.h"
#include "data/assets/MainAssetHolder.h"
#include "data/records/CurrencyEntity.h"
#include "engine/tween/Tweens.h"
#include "events/SDKEvents.h"
#include "events/kinds/TriggerPrefix.h"
#include "framework/core/InputBlock.h"
#include "framework/core/LogManager.h"
#include "framework/core/MorvelBase.h"
#include "framework/utils/UtilsScreen.h"
#include "home/tasks/StarPopup.h"
#include "popups/CombinedPopupManager.h"
#include "popups/GameViewHelper.h"
#include "rewards/RewardAnimationController.h"
#include "rewards/RewardMechanicController.h"
#include "shop/ShopIcon.h"
#include "shop/ShopPopup.h"

namespace quillon {

constexpr float CounterHiddenY = 400;
constexpr float CounterShownY = -36.6f;

void MetaTopView::OnCreated() {
  MorvelSubscriber::OnCreated();
  // Kept before anything moves the bar, as the starting point for the top margin.
  defaultY_ = Place().AnchoredPosition().y;
}

// The numbers. They leave out what has yet to fly in.

void MetaTopView::Initialize() {
  const Game& game = PlayedGame();
  const CurrencyEntity& wallet = *game.MainCurrencyEntity;
  const RewardMechanicController& held = *game.RewardMechanicController;
  // With 500 coins in the wallet and a margin of 40, the bar shows 460.
  OnEvent(CommonEvents::CoinUpdated{.Coins = wallet.Coins - held.LevelCoinDisplayMargin});
  LogManager::Log("Coins: ", wallet.Coins, " CoinDisplayMargin: ", held.CoinDisplayMargin,
                  " LevelCoinDisplayMargin: ", held.LevelCoinDisplayMargin);
  const std::int32_t heldStars = game.RewardAnimationController->GetDisplayValues().Star;
  // A negative value means that no number is held back: -1 shows the wallet's stars, while 0 is
  // shown as 0.
  OnEvent(CommonEvents::StarUpdated{.Stars = heldStars >= 0 ? heldStars : wallet.Stars});
  EventBus<CommonEvents::LikesUpdated>::Raise({.Likes = wallet.Likes});

  // The buttons start at nothing and grow when a transition with `Hide` off arrives.
  for (const Ref<Object>& button : Buttons) button->Place().SetLocalScale(0);
  ArrangeHudPosition();
}

void MetaTopView::ArrangeHudPosition() {
  const float margin = UtilsScreen::GetTopScreenMargin();
  LogManager::LogAll("Notch Height: ", UtilsScreen::GetNotchHeight(), " Top margin: ", margin);
  // Measured from the stored height, so a second call does not add up: -50 with a margin of 80
  // gives -130 both times.
  if (margin > 0) UtilsScreen::SetPosY(Place(), defaultY_ - margin);
}

void MetaTopView::OnEvent(CommonEvents::CoinUpdated e) { ShopCoin->Get<ShopIcon>()->UpdateCoin(e.Coins, e.Increment); }

void MetaTopView::OnEvent(CommonEvents::StarUpdated e) {
  GameViewHelper::UpdateCurrencyText(*StarCount, e.Stars, e.Increment);
}

// Coming and going.

void MetaTopView::OnEvent(MetaEvents::MetaSetUIElementTransition e) { AnimateButton(e.Hide).Under(buttonRun_.Renew()); }

Task<> MetaTopView::AnimateButton(bool isQuit) {
  constexpr float duration = 0.3f, betweenDelay = 0.05f;
  *IsAnimating = true;
  // Old tweens would pull at the same scales. Emptying the list also leaves just this run's tweens
  // to wait for below.
  for (const Tween& tween : std::exchange(buttonTweens_, {})) tween.Kill();
  std::vector<Ref<Object>> walk = Buttons;
  // They leave in the opposite order to the one in which they came.
  if (isQuit) std::ranges::reverse(walk);
  for (const Ref<Object>& button : walk) {
    if (IsObjectDestroyed()) co_return;
    if (!button->IsSwitchedOn()) continue;
    buttonTweens_.push_back(Tweens::Scale(button, isQuit ? 0.f : 1.f, duration));
    // Three buttons start at 0, 0.05 and 0.1 seconds, so the last is done at about 0.4.
    co_await Seconds(betweenDelay);
  }
  // All have the same duration, so the one that started last also ends last.
  if (!buttonTweens_.empty()) co_await Tween(buttonTweens_.back());
  *IsAnimating = false;
}

// Likes and stars.

Tween MetaTopView::Move(Ref<Object> counter, float y, float duration, Ease ease) {
  counterTween_.Kill();
  return counterTween_ = Tweens::AnchoredMoveY(counter, y, duration).Ease(ease);
}

/// A later one takes over wherever this one has come to.
Task<> MetaTopView::SwapCounters(Swap swap) {
  if (swap.Delay > 0) co_await Seconds(swap.Delay).Under(LifeToken());
  // Taken after the delay, so what counts is when a swap begins to move, not when it was asked
  // for. One that waits 1.5 seconds overrides another that began in the meantime.
  const int number = ++swapNumber_;
  co_await Move(swap.Leaving, CounterHiddenY, swap.Duration, Ease::InBack);
  // A swap that has been overtaken must not bring in its own counter over the later one's choice.
  if (IsObjectDestroyed() || number != swapNumber_) co_return;
  co_await Move(swap.Coming, CounterShownY, swap.Duration, Ease::OutBack);
}

void MetaTopView::OnEvent(MetaEvents::SetMainSceneType e) {
  const bool isEdit = e.ScreenType == GameScreenType::MetaEdit;
  // Stored so that `FinishMetaTask` can wait for it. To the edit screen each half takes 0.5
  // seconds, back to the main one 0.3.
  swap_ = SwapCounters(isEdit ? Swap{.Leaving = LikeUI, .Coming = StarUI, .Duration = 0.5f}
                              : Swap{.Leaving = StarUI, .Coming = LikeUI, .Duration = 0.3f});
}

void MetaTopView::OnEvent(MetaEvents::RevealTaskClicked) {
  // `Duration` stays 0 here, so after the delay the counters change places without a glide.
  SwapCounters({.Leaving = StarUI, .Coming = LikeUI, .Delay = 1.5f});
}

void MetaTopView::OnEvent(MetaEvents::ReInitializeCharacter e) {
  if (!e.UseCurtain) return;
  if (CombinedSceneController::IsEditOnScreen()) SwapCounters({.Leaving = LikeUI, .Coming = StarUI, .Delay = 1});
}

/// The block ends with the make-over's count of likes, or, before a reveal, with the reveal.
void MetaTopView::OnEvent(MetaEvents::ApplyEditSettings e) {
  if (e.Visit) return;
  BlockInput(InputBlock::Prioritized);
  swap_ = SwapCounters({.Leaving = StarUI, .Coming = LikeUI, .Duration = 0.3f});
  if (!e.AnimEnd) return;
  // The count may end after this view has gone, hence the check in the callback.
  auto finish = [self = Ref(this)] {
    if (self) self->FinishMetaTask();
  };
  EventBus<CommonEvents::AnimateLikeCount>::Raise({.CallbackMetaTask = finish, .IsMetaTask = true});
}

Task<> MetaTopView::FinishMetaTask() {
  // Both use the one counter tween, so moving on early would cut the swap short.
  if (swap_.IsRunning()) co_await Task<>(swap_);
  if (IsObjectDestroyed()) co_return;
  co_await Move(LikeUI, CounterHiddenY, 0.5f, Ease::InBack);
  if (IsObjectDestroyed()) co_return;
  EventBus<SDKEvents::ShowInterstitial>::Raise({.TriggerType = InterstitialTriggerType::MetaTaskComplete});
  EventBus<MetaEvents::SetEditButtonState>::Raise({.Active = true, .Sequential = true});
  co_await Move(StarUI, CounterShownY, 0.5f, Ease::OutBack);
  // Must name the same kind of block that `ApplyEditSettings` set, and comes after the stars are
  // back in place.
  GiveInputBack(InputBlock::Prioritized);
}

// Taps.

void MetaTopView::StarUIClicked() {
  CombinedPopupManager* popups = CombinedPopupManager::GetInstance();
  if (!popups) return;
  // A second tap closes the popup as a tap beside it would.
  popups->IsPopupOfTypeActive<StarPopup>() ? popups->PopupBackgroundClicked()
                                           : popups->ShowStarPopup(/*insufficient=*/false);
}

void MetaTopView::CoinUIClicked() {
  const bool isEdit = CombinedSceneController::IsEditOnScreen();
  CommonPopupManager::ShowShopPopupStatic({.IsMeta = true, .Trigger = TriggerPrefix::Hud, .EditPage = isEdit});
}

void MetaTopView::SettingsClicked() {
  if (CombinedPopupManager* popups = CombinedPopupManager::GetInstance()) popups->OpenMetaSettingsPopup();
}

// Its small parts.

void SettingsButton::OnCreated() {
  MorvelSubscriber::OnCreated();
  const auto common = MainAssetHolder::GetCommonAssetHolder();
  if (Background) Background->Sprite = common->BackButtonBackground;
  if (Inner) Inner->Sprite = common->BackButtonInner;
  if (Border) Border->Sprite = common->BackButtonBorder;
  if (Icon) Icon->Sprite = common->SettingsIcon;
}

void SettingsButton::OnEvent(MetaEvents::AllPagesInitialized) {
  // Sent after the loading round, so receivers on the later pages can hear it too.
  EventBus<MetaEvents::RegisterSettingsButton>::Raise({Owner()});
}

void StarUI::OnCreated() {
  Background->Sprite = MainAssetHolder::GetCommonAssetHolder()->StandardTopViewPanelBackground;
}

}  // namespace quillon
