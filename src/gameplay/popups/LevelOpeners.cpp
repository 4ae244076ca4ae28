/*
 * Opens the popups around a level. OpenGameResultPopup is the main path: it announces the result,
 * then either counts the win or shows the fail popup after a short wait, and at the end stores the
 * result and sets the paused status.
 */
#include "data/Game.h"
#include "data/levels/LevelCreateData.h"
#include "data/records/MetaEntity.h"
#include "data/records/UserEntity.h"
#include "engine/core/Boundary.h"
#include "events/SoundEvents.h"
#include "framework/core/InputBlock.h"
#include "gameplay/LevelResult.h"
#include "gameplay/popups/GameplaySettingsPopup.h"
#include "gameplay/popups/LevelFailPopup.h"
#include "gameplay/popups/LevelGiftPopup.h"
#include "gameplay/popups/LevelQuitPopup.h"
#include "popups/CombinedPopupManager.h"
#include "services/SDKController.h"

namespace quillon {

static void TellOfResult(const LevelResult& result) {
  if (!PlayedGame().UserEntity->SettingsEntity.IsMusicMuted) {
    EventBus<SoundEvents::MusicSettings>::Raise({.SkipSave = true});
  }
  if (result.Type != ResultType::Win) {
    EventBus<SDKEvents::ShowInterstitial>::Raise({.TriggerType = InterstitialTriggerType::LevelFail});
  }
}

Task<> CombinedPopupManager::OpenGameResultPopup(LevelResult result) {
  // Held as a Ref because the game may go away during the wait, so it is checked again before
  // saving.
  const Ref game = Game::Instance();
  // Whatever fails on the way: the result has to be stored, and the player has to get on.
  auto where = [] { return std::string("the end of a level"); };
  Boundary(where, [&] { TellOfResult(result); });
  if (result.Type == ResultType::Win) {
    *LastTriggerPoint = TriggerPoint::LevelWin;
    *SDKController::PreventInterstitial = false;
    game->MetaEntity->IncreaseLevelCount();
  } else {
    co_await Seconds(0.1);
    // The manager itself may be destroyed after the wait. A result of None shows no popup but is
    // still stored as not won.
    if (result.Type != ResultType::None && !IsObjectDestroyed()) Boundary(where, [&] { ShowLevelFail(result); });
  }
  if (game) game->UserEntity->SaveLevelResult(result.Type == ResultType::Win);
  // LevelFailPopup blocks input in Initialize, and this gives it back. After a win LevelWinPopup
  // does so when its button is ready.
  if (result.Type != ResultType::Win) GiveInputBack();
  *Game::GameStatus = Game::State::GAMEPLAY_PAUSED;
}

void CombinedPopupManager::ShowLevelFail(const LevelResult& result) {
  *LastTriggerPoint = TriggerPoint::LevelFail;
  // A second loss while the popup is up is dropped.
  if (IsPopupOfTypeActive<LevelFailPopup>()) return;
  Show<LevelFailPopup>({.DisableBackground = true, .Alpha = 0, .CrushPopups = true}, result,
                       result.LevelData->CurrentPhase - 1);
}

void CombinedPopupManager::OpenGameplaySettings(Ref<Object> button) {
  bool isOpen = IsPopupOfTypeActive<GameplaySettingsPopup>();
  // This is the state before the click: an open popup is about to close, so the clock is told to
  // be visible.
  EventBus<GameplayEvents::ChangeCountdownClockStatusOnSetting>::Raise({.IsVisible = isOpen});
  if (isOpen) {
    PopupBackgroundClicked();
  } else {
    Show<GameplaySettingsPopup>({}, button);
  }
}

void CombinedPopupManager::OpenLevelQuitPopup(std::int32_t starCount, bool spentLifeToEnter,
                                              Ref<GameplayScene> gameplayScene) {
  Show<LevelQuitPopup>({}, starCount, spentLifeToEnter, gameplayScene);
}

void CombinedPopupManager::ShowLevelGift(const std::shared_ptr<const GiftModel>& gift) {
  Show<LevelGiftPopup>({.DisableBackground = true}, gift);
}

}  // namespace quillon
