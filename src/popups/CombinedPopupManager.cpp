#include "popups/CombinedPopupManager.h"

#include "app/CombinedSceneController.h"
#include "app/GameController.h"
#include "competitions/LeaderboardEntity.h"
#include "config/Features.h"
#include "config/VeskClient.h"
#include "config/models/VeskAutoPopupConfig.h"
#include "config/models/VeskGeneralEconomyConfig.h"
#include "data/records/AnalyticsEntity.h"
#include "data/records/UserEntity.h"
#include "engine/Run.h"
#include "events/FirebaseEvents.h"
#include "framework/core/InputBlock.h"
#include "framework/core/MorvelBase.h"
#include "framework/utils/UtilsGeneral.h"
#include "gameplay/scene/GameplayScene.h"
#include "popups/AutoPopupManager.h"
#include "popups/BoosterPurchasePopup.h"
#include "popups/ChestAnimPopup.h"
#include "popups/LevelStartPopup.h"
#include "popups/LoadingPopup.h"
#include "popups/NamePopup.h"
#include "popups/PurchaseSuccessPopup.h"
#include "popups/RateUsRule.h"
#include "popups/WebViewPopup.h"
#include "services/SDKController.h"

namespace quillon {

void CombinedPopupManager::OnEnabled() {
  PopupManager::OnEnabled();
  SetInstance(this);
}

void CombinedPopupManager::GoBack(SceneName scene) {
  if (scene != SceneName::GameplayScene) OpenMetaQuitPopup();
}

void CombinedPopupManager::OpenNewLevelPopup() { ShowLayout<BasePopup>("NewLevelPopup", {}); }

void CombinedPopupManager::OpenMetaSettingsPopup() { ShowLayout<BasePopup>("MetaSettingsPopup", {}); }

void CombinedPopupManager::OpenMetaQuitPopup() {
  if (MorvelBase::IsMeta()) ShowLayout<BasePopup>("MetaQuitPopup", {});
}

void CombinedPopupManager::ShowProfilePopup() { ShowLayout<BasePopup>("ProfilePopup", {.DisableBackground = true}); }

void CombinedPopupManager::ShowNamePopup() {
  GameController* game = GameController::Instance();
  if (game && game->TutorialEntity) Show<NamePopup>({.DisableBackground = true});
}

void CombinedPopupManager::ShowAreYouSurePopup() {
  ShowLayout<BasePopup>("AreYouSurePopup", {.DisableBackground = true});
}

void CombinedPopupManager::OpenChestAnimPopup(const ChestOpening& opening, FeatureID id) {
  Show(Template<ChestAnimPopup>(), {.DisableBackground = true, .Alpha = 0}, [opening, id](BasePopup& popup) {
    auto& chest = dynamic_cast<ChestAnimPopup&>(popup);
    chest.FeatureID = id;
    ChestOpening dimmed = opening;
    dimmed.Alpha = 0.8f;
    chest.Initialize(dimmed);
  });
}

void CombinedPopupManager::AddChestAnimPopup(std::int32_t priority, const std::function<void()>& openCallback,
                                             const ChestOpening& opening, FeatureID id) {
  GameController* game = GameController::Instance();
  auto* popup = Template<ChestAnimPopup>();
  if (!game || !popup) return;
  auto open = [openCallback, opening, id] {
    CombinedPopupManager* manager = GetInstance();
    if (!manager) return;
    if (openCallback) openCallback();
    manager->OpenChestAnimPopup(opening, id);
  };
  game->AutoPopupManager->AddPendingRewardPopup(*popup, priority, open, id);
}

static void AskInStore(ReviewEntity& review) {
  EventBus<FirebaseEvents::RateUsPopupShown>::Raise({});
  if (UtilsGeneral::IsDeviceEditor()) {
    review.IncreaseReviewRequestCount();
  } else {
    EventBus<CommonEvents::OpenRateUsNativePopup>::Raise({});
  }
}

bool CombinedPopupManager::CheckRateUsPopup() {
  SDKController* services = SDKController::Instance();
  GameController* game = GameController::Instance();
  bool isReady = services && services->AnalyticsEntity && game && game->UserEntity;
  if (!isReady || !Run::Current().Platform().IsNetworkReachable) return false;

  auto* popup = Template<BaseFeaturePopup>("RateUsPopup");
  auto config = VeskClient::GetFeatureValue<VeskAutoPopupConfig>(Features::KeyAutoPopupConfig);
  if (!popup || !config) return false;
  AutoPopupOpenRule rule = game->AutoPopupManager->GetActiveRule();
  std::vector<FeatureID> features = config->GetSortedFeatures(*CombinedSceneController::CurrentScreen, rule);
  auto place = std::ranges::find(features, popup->FeatureID);
  if (place == features.end()) return false;

  auto economy = VeskClient::GetFeatureValue<VeskGeneralEconomyConfig>(Features::KeyGeneralEconomyConfig);
  bool isRemote = economy && economy->RateUsLevels && economy->RateUsLevels->size() >= 3;
  const auto& levels = isRemote ? *economy->RateUsLevels : game->GameData->RateUsLevels;
  RateUs kind = DecideRateUs(game->UserEntity->Level, levels, services->AnalyticsEntity->ReviewEntity);
  if (kind == RateUs::Never) return false;
  auto open = [kind, analytics = services->AnalyticsEntity] {
    if (kind == RateUs::InStore) return AskInStore(analytics->ReviewEntity);
    if (CombinedPopupManager* manager = GetInstance()) manager->ShowLayout<BasePopup>("RateUsPopup", {});
  };
  std::int32_t priority = VeskAutoPopupConfig::PriorityOf(rule, std::size_t(place - features.begin()));
  game->AutoPopupManager->InsertPopupToQueue(rule, *popup, priority, open, true, "");
  return true;
}

void CommonPopupManager::ShowLevelStartPopup(bool restart, bool nextLevel, bool crush) {
  if (!GameController::Instance() || IsHomeDuringLevel()) return;
  Show<LevelStartPopup>({.DisableBackground = true, .CrushPopups = crush}, restart, nextLevel);
}

void CommonPopupManager::OnEvent(MetaEvents::OpenLevelStartPopup e) {
  ShowLevelStartPopup(e.Restart, e.NextLevel, e.Crush);
}

void CommonPopupManager::ShowPreBoosterPopupStatic(PreBoosterType type, bool restart) {
  if (PopupManager* manager = CombinedPopupManager::GetInstance())
    manager->Show<BoosterPurchasePopup>({}, type, restart);
}

void CommonPopupManager::CloseLoadingPopup() { DismissPopup(FindPopup<LoadingPopup>(), true); }

void CommonPopupManager::OnEvent(ShopEvents::TriggerLoadingPopup) {
  if (!FindPopup<LoadingPopup>()) Show<LoadingPopup>({.DisableBackground = true});
}

void CommonPopupManager::OnEvent(ShopEvents::DismissLoadingPopup) { CloseLoadingPopup(); }

BasePopup* CommonPopupManager::ShowInterstitialLoadingScreen() {
  return ShowLayout<BasePopup>("AdDelayPopup", {.DisableBackground = true, .Alpha = 0, .CrushPopups = true});
}

void CommonPopupManager::ShowPurchaseFailurePopup() {
  Show(Template<BasePopup>("PurchaseFailurePopup"), {.DisableBackground = true, .CrushPopups = true},
       [this](BasePopup&) { CloseLoadingPopup(); });
}

void CommonPopupManager::ShowPurchaseSuccessPopup() {
  if (IsPopupOfTypeActive<PurchaseSuccessPopup>()) return;
  Show(Template<PurchaseSuccessPopup>(), {.DisableBackground = true}, [this](BasePopup&) { CloseLoadingPopup(); });
}

void CommonPopupManager::OnEvent(ShopEvents::PurchaseResult e) {
  if (!e.ShowResultPopup) return;
  if (e.IsSuccess && !e.IsSeasonPass) return ShowPurchaseSuccessPopup();

  CloseLoadingPopup();
  if (!e.IsSuccess) return;
  EventBus<ShopEvents::OpenSeasonPassPurchaseSuccessPopup>::Raise({e.TransactionID});
  GameController* game = GameController::Instance();
  if (!game || !game->LeaderboardEntity) return;
  // The owner of a season pass stands out among the others.
  const LeaderboardEntity& player = *game->LeaderboardEntity;
  EventBus<MetaEvents::OnChangeNameDoneClicked>::Raise(
      {.NickName = player.display_name, .AvatarIndex = player.picture, .IsSeasonPass = true});
}

void CommonPopupManager::OnEvent(CommonEvents::OpenPrivacyPolicyPopup) {
  if (GameController* game = GameController::Instance()) {
    Show<WebViewPopup>({}, game->GameData->PrivacyPolicyUrl, "Privacy Policy");
  }
}

void CommonPopupManager::OnEvent(CommonEvents::OpenTermsOfServicesPopup) {
  if (GameController* game = GameController::Instance()) {
    Show<WebViewPopup>({}, game->GameData->TermsOfServicesUrl, "Terms Of Services");
  }
}

}  // namespace quillon
