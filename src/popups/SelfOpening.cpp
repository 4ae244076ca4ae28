// The popups that open by themselves: one function for each moment, which asks one after the other whether it has
// something to show. What joins the queue opens when the way home, or into the level, has come to its turn.
#include "config/RemoteValues.h"
#include "config/models/VeskAutoPopupConfig.h"
#include "data/Game.h"
#include "engine/core/Log.h"
#include "framework/popups/BaseFeaturePopup.h"
#include "gameplay/start/BoosterUnlockPopup.h"
#include "popups/AutoPopupManager.h"
#include "popups/CombinedPopupManager.h"
#include "rewards/RewardMechanicController.h"
#include "shop/piggy/PiggyBankPopup.h"

namespace quillon {

/// An offer joins the queue if `LastTriggerPoint` is the one that its steps in default_offer_popup_config.json name.
/// All that ship wait for a won or a lost level; those at a start or on the way into a level are for offers that are
/// sent.
static void AskSpecialOffers() {
  for (SpecialOfferPopupLabel label : EnumValues<SpecialOfferPopupLabel>()) {
    auto* popup = PopupManager::Template<BaseFeaturePopup>(EnumName(label));
    if (!popup) continue;
    EventBus<MetaEvents::CheckSpecialOfferAutoPopup>::Raise(
        {.Popup = popup, .Type = label, .TriggerPoint = *PopupManager::LastTriggerPoint});
  }
}

/// The game has started, and home is about to show.
void CombinedPopupManager::OnEvent(CommonEvents::EntitiesLoaded) {
  BoosterUnlockPopup::NoteKnownBoosters();
  AskSpecialOffers();
}

void CombinedPopupManager::OnEvent(MetaEvents::StartAutoPopupCheck e) {
  e.IsGameplay ? OnLevelBegins() : OnHomeIsBack();
}

/// After a level, or the level editor.
void CombinedPopupManager::OnHomeIsBack() {
  QueueSuperDealPopup();
  PiggyBankPopup::CheckForAutoPopups();
  AskSpecialOffers();
}

void CombinedPopupManager::OnLevelBegins() {
  *LastTriggerPoint = TriggerPoint::LevelEnter;
  AskSpecialOffers();
}

/// Rewards have landed at home. With an action, which is to follow the last popup, the icons have had their turns too;
/// without one a chest has just been opened, and they still have them before them.
void CombinedPopupManager::OnEvent(MetaEvents::CheckBoosterUnlocks e) {
  const Game& game = PlayedGame();
  AutoPopupManager& queue = *game.AutoPopupManager;
  queue.SetActiveRule(AutoPopupOpenRule::OpenAfterAllTokens);
  if (game.RewardMechanicController->LevelWon()) CheckRateUsPopup();
  if (const auto booster = e.Action ? BoosterUnlockPopup::FindNewBooster() : nullptr) AddBoosterUnlockPopup(booster);
  queue.IsNextPopupOpened(e.Action);
}

void CombinedPopupManager::LetOpenByItself(BaseFeaturePopup* popup, const Opener& open, bool oncePerRun) {
  const auto config = Remote<VeskAutoPopupConfig>();
  if (!popup || !config) return;
  if (popup->FeatureID == FeatureID::None)
    Log::Error(popup->GetName(), " can't open by itself: its layout names no FeatureID");
  const auto show = [open] {
    if (CombinedPopupManager* popups = GetInstance()) open(*popups);
  };
  config->InsertFeatureAutoPopup(*popup, show, oncePerRun);
}

}  // namespace quillon
