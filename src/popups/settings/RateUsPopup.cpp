/*
 * Decides whether the rating question joins the queue of automatic popups, and carries out either
 * form of it. CheckRateUsPopup has the rule pick the form and queues the matching action; when its
 * turn comes, that action shows the game's own popup or goes straight to the store. A yes in the
 * popup raises the same store event, marked as coming after a popup.
 */
#include "popups/settings/RateUsPopup.h"

#include "app/CombinedSceneController.h"
#include "config/RemoteValues.h"
#include "config/models/VeskAutoPopupConfig.h"
#include "config/models/VeskGeneralEconomyConfig.h"
#include "data/Game.h"
#include "data/assets/GameData.h"
#include "data/persistence/SaveManager.h"
#include "data/records/UserEntity.h"
#include "engine/Run.h"
#include "events/FirebaseEvents.h"
#include "framework/utils/UtilsGeneral.h"
#include "popups/AutoPopupManager.h"
#include "popups/CombinedPopupManager.h"
#include "popups/settings/RateUsRule.h"

namespace quillon {

static void AskInStore() {
  // No popup opens that would leave the queue and, when it closes, let the next one come.
  const RateUsPopup& waiting = *PopupManager::Template<RateUsPopup>();
  AutoPopupManager& queue = *PlayedGame().AutoPopupManager;
  queue.PopupOpened(waiting, waiting.GetName(), waiting.FeatureID);
  queue.IsNextPopupOpened();
  EventBus<FirebaseEvents::RateUsPopupShown>::Raise({});
  // In the editor the request is counted as if the store had asked, and no store event is raised.
  if (UtilsGeneral::IsDeviceEditor()) {
    PlayerReviews()->IncreaseReviewRequestCount();
  } else {
    EventBus<CommonEvents::OpenRateUsNativePopup>::Raise({});
  }
}

std::function<void()> RateUsAction(RateUs kind) {
  if (kind == RateUs::InStore) return AskInStore;
  return [] { PopupManager::Instance()->Show<RateUsPopup>(); };
}

bool CombinedPopupManager::CheckRateUsPopup() {
  const ReviewEntity* reviews = PlayerReviews();
  const Game& game = PlayedGame();
  if (!reviews || !Run::Current().Platform().IsNetworkReachable) return false;

  auto* popup = Template<RateUsPopup>();
  auto config = Remote<VeskAutoPopupConfig>();
  if (!popup || !config) return false;
  AutoPopupOpenRule rule = game.AutoPopupManager->GetActiveRule();
  // The feature's place in this sorted list becomes its priority below. A feature that isn't
  // listed for the current screen and rule is never queued.
  std::vector<FeatureID> features = config->GetSortedFeatures(*CombinedSceneController::CurrentScreen, rule);
  auto place = std::ranges::find(features, popup->FeatureID);
  if (place == features.end()) return false;

  auto economy = VeskGeneralEconomyConfig::GetConfig();
  // The rule reads the entries 0, 1 and 2, so a remote list of only two levels is passed over for
  // the one in the game's data.
  bool isRemote = economy && economy->RateUsLevels && economy->RateUsLevels->size() >= 3;
  const auto& levels = isRemote ? *economy->RateUsLevels : game.GameData->RateUsLevels;
  RateUs kind = DecideRateUs(game.UserEntity->Level, levels, *reviews);
  if (kind == RateUs::Never) return false;
  std::int32_t priority = VeskAutoPopupConfig::PriorityOf(rule, std::size_t(place - features.begin()));
  game.AutoPopupManager->InsertPopupToQueue(rule, *popup, priority, RateUsAction(kind), /*checkPrevious=*/true);
  return true;
}

void RateUsPopup::OnCreated() {
  BaseFeaturePopup::OnCreated();
  ReviewEntity* reviews = PlayerReviews();
  if (!reviews) return;
  // Counted when the popup is created, whatever the answer will be, and saved at once:
  // DecideRateUs offers the game's own question only while this count is 0.
  ++reviews->RateUsPopupShownCount;
  SaveManager::SaveAnalyticsEntity();
}

void RateUsPopup::ClickActionYes() {
  // Set before closing, because ClosePopupClick reports it. Closed in another way, the popup
  // reports the initial false.
  answer_ = true;
  ClosePopupClick(true);
  EventBus<CommonEvents::OpenRateUsNativePopup>::Raise({.IsAfterPrePopup = true});
}

void RateUsPopup::ClosePopupClick(bool checkMute) {
  BaseFeaturePopup::ClosePopupClick(checkMute);
  EventBus<FirebaseEvents::RateUsPrePopupShown>::Raise({.Answer = answer_});
}

}  // namespace quillon
