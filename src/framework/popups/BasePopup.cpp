/*
 * Does what popups have in common: dressing the frame, pausing the game, reporting to analytics
 * and ranking those that open by themselves. Creation sets the pictures, enabling pauses the game,
 * and SendShowEvent starts the timer and reports the opening. Closing only raises an event; the
 * closing report and the return to play come with OnDestroyed.
 */
#include "framework/popups/BasePopup.h"

#include <algorithm>

#include "data/Game.h"
#include "data/assets/AssetHolders.h"
#include "data/assets/MainAssetHolder.h"
#include "data/records/UserEntity.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Text.h"
#include "events/CommonEvents.h"
#include "events/FirebaseEvents.h"
#include "framework/core/MorvelBase.h"
#include "framework/popups/PopupManager.h"
#include "framework/popups/PopupPart.h"
#include "framework/tweens/TweenSequenceController.h"
#include "popups/AutoPopupManager.h"
#include "popups/tutorial/TutorialController.h"

namespace quillon {

void BasePopup::OnCreated() {
  MorvelSubscriber::OnCreated();
  SetPopupUI();
}

void BasePopup::OnEnabled() {
  MorvelSubscriber::OnEnabled();
  *Game::GameStatus = Game::State::GAMEPLAY_PAUSED;
}

void BasePopup::OnDestroyed() {
  MorvelSubscriber::OnDestroyed();
  if (auto* tweens = Owner().Get<TweenSequenceController>()) tweens->KillActiveLoops();
  openSequence_.Kill();
  // The timer must stop before the report, which works out its duration from both times.
  popupTimer_.Stop();
  SendPopupEvent(true);
  ResumeGame();
}

// It is static because it goes on after the popup that called it is destroyed. The state is chosen
// one frame later, so another popup that became active by then keeps the game paused.
Task<> BasePopup::ResumeGame() {
  co_await NextFrame().Under(MorvelBase::CancellationToken());
  using enum Game::State;
  // A tooltip that waited for this popup has begun meanwhile, and is to keep the back key and the tiles quiet.
  const TutorialController* tutorial = TutorialController::Instance();
  const bool isTeaching = tutorial && tutorial->TakesBackgroundClicks();
  *Game::GameStatus = PopupManager::IsAnyPopupActive() ? GAMEPLAY_PAUSED : isTeaching ? TUTORIAL : GAMEPLAY_ACTIVE;
}

void BasePopup::SetPopupUI() {
  const auto holder = MainAssetHolder::GetPopupAssetHolder();
  if (IgnoreAssetHolder || !holder) return;
  // Both in the order of `PopupPart::PartKind`.
  const Ref<Image> named[] = {Background, Inner, Header, CloseButton};
  // The kind of a part is used below as an index into this array without a check, so a new kind
  // needs its picture here, at the same position.
  const SpriteRef pictures[] = {IsSmallPopup ? holder->SmallPopupBackground : holder->StandardPopupBackground,
                                IsSmallPopup ? holder->SmallPopupInnerPanel : holder->StandardPopupInnerPanel,
                                holder->StandardPopupHeaderBackground, holder->StandardPopupCloseButton};
  for (std::size_t kind = 0; kind < std::size(named); ++kind) {
    // A layout needn't name all four; those left out are skipped.
    if (named[kind]) named[kind]->Sprite = pictures[kind];
  }
  std::vector<PopupPart*> parts;
  Owner().GetAllInChildren(parts);
  for (const PopupPart* part : parts) Ref(part->Owner().Get<Image>())->Sprite = pictures[std::size_t(part->Kind)];
}

// What analytics hears.

void BasePopup::SetTrigger(bool isUserClick, bool isGameplay, ClickTrigger clickTrigger) {
  // Assigning starts the text afresh, so repeated calls don't pile up. A player's click during
  // play gives "click_gameplay", an automatic opening elsewhere "auto_meta".
  trigger = isUserClick ? "click_" : "auto_";
  trigger += isGameplay ? "gameplay" : "meta";
  if (clickTrigger != ClickTrigger::none) trigger += EnumName(clickTrigger);
}

void BasePopup::SetShowEvent(bool isUserClick, bool isGameplay, ClickTrigger clickTrigger) {
  SetTrigger(isUserClick, isGameplay, clickTrigger);
  SendShowEvent();
}

void BasePopup::SendShowEvent() {
  popupTimer_.Start();
  SendPopupEvent(false);
}

void BasePopup::SendPopupEvent(bool isDismiss) const {
  std::string name = GetName();
  // Only the report is left out for a blank name; SendShowEvent has started the timer already.
  if (IsBlank(name)) return;
  EventBus<FirebaseEvents::ScreenStatus>::Raise({.IsDismiss = isDismiss,
                                                 .Name = name,
                                                 .Duration = isDismiss ? popupTimer_.DiffMilliSeconds() : 0,
                                                 .Trigger = trigger,
                                                 .Detail = detail_});
}

void BasePopup::PopupTimer::Start() { popupStartTime_ = std::int64_t(Game::CurrentTime()); }
void BasePopup::PopupTimer::Stop() { popupDismissTime_ = std::int64_t(Game::CurrentTime()); }
std::int64_t BasePopup::PopupTimer::DiffMilliSeconds() const {
  // Anything shorter counts as 500: from 1000 to 1200 gives 500, from 1000 to 4000 gives 3000.
  return std::max<std::int64_t>(popupDismissTime_ - popupStartTime_, 500);
}

// Opening by itself.

void BasePopup::Show() const {
  if (showAction_) showAction_();
}

int BasePopup::CompareTo(const BasePopup* other) const {
  if (other == this) return 0;
  if (!other) return 1;
  Game& game = PlayedGame();
  // At its own first level a popup goes ahead of any other, whatever their priorities.
  if (game.UserEntity && game.UserEntity->Level == AutoPopupFirstShowLevel) return -1;
  // The lower number comes first: 1 against 5 gives 0 - 1 = -1. Comparing instead of subtracting
  // the priorities can't overflow.
  return (PriorityOrder > other->PriorityOrder) - (PriorityOrder < other->PriorityOrder);
}

// Closing.

void BasePopup::ClosePopupClick(bool checkMute) {
  ClosePopupClickNoTutorial(checkMute);
  // PreventAutoPopup is read after the closing event was raised, so the popup has to outlive that
  // call.
  if (!PreventAutoPopup) PlayedGame().AutoPopupManager->IsNextPopupOpened();
}

void BasePopup::ClosePopupClickNoTutorial(bool checkMute) {
  EventBus<CommonEvents::DismissBasePopup>::Raise({.Popup = this, .CheckMute = checkMute});
}

void BasePopup::BackButtonAction() {
  // The call is virtual, so a popup with its own way of closing uses it for the back key too.
  if (!DisableBackButton) ClosePopupClick(true);
}

}  // namespace quillon
