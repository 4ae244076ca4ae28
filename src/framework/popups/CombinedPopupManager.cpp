/*
 * Decides which of the game's popups opens, with what options and set-up, and when. Most methods
 * pass a layout name, the opening options and an initializer to Show. Popups that have to wait
 * their turn are wrapped in closures and queued; those that need the manager look it up again when
 * they run, since the one that queued them may be gone by then. LastTriggerPoint links the end of
 * a level to the offers: the result methods and the gameplay check write it, and
 * CheckSpecialOffers passes it on.
 */
#include "framework/popups/CombinedPopupManager.h"

#include "app/CombinedSceneController.h"
#include "app/GameController.h"
#include "competitions/LeaderboardController.h"
#include "config/Features.h"
#include "config/VeskClient.h"
#include "config/models/VeskAutoPopupConfig.h"
#include "config/models/VeskGeneralEconomyConfig.h"
#include "data/assets/TutorialData.h"
#include "data/levels/LevelCreateData.h"
#include "data/records/AnalyticsEntity.h"
#include "data/records/MetaEntity.h"
#include "data/records/RewardMechanicEntity.h"
#include "data/records/UserEntity.h"
#include "engine/Run.h"
#include "engine/core/Boundary.h"
#include "engine/scene/Layouts.h"
#include "events/FirebaseEvents.h"
#include "events/SoundEvents.h"
#include "features/DailyChallengePopup.h"
#include "features/FeatureHandler.h"
#include "features/StreakPopup.h"
#include "framework/core/InputBlock.h"
#include "framework/core/MorvelBase.h"
#include "framework/popups/BaseFeaturePopup.h"
#include "framework/popups/RateUsRule.h"
#include "framework/utils/UtilsGeneral.h"
#include "gameplay/LevelResult.h"
#include "gameplay/popups/GameplaySettingsPopup.h"
#include "gameplay/popups/LevelFailPopup.h"
#include "gameplay/popups/LevelGiftPopup.h"
#include "gameplay/scene/GameplayScene.h"
#include "home/CosmeticSettingsPopup.h"
#include "home/MetaTaskPopup.h"
#include "home/NewCharacterPopup.h"
#include "home/RevealPopup.h"
#include "home/StarPopup.h"
#include "popups/AutoPopupManager.h"
#include "popups/ChestAnimPopup.h"
#include "popups/NamePopup.h"
#include "rewards/DailyGiftPopup.h"
#include "rewards/PiggyBankPopup.h"
#include "seasonpass/SeasonPassMainPopupCustom.h"
#include "services/SDKController.h"
#include "shop/ShopPopup.h"

namespace quillon {

// Runs the base's set-up first and only then registers this manager, because the queued closures
// reach it through GetInstance.
void CombinedPopupManager::OnEnabled() {
  PopupManager::OnEnabled();
  SetInstance(this);
}

// In the gameplay scene the back key does nothing once no popup is open. Elsewhere it asks whether
// to quit, and OpenMetaQuitPopup narrows that down further to the meta scene.
void CombinedPopupManager::GoBack(SceneName scene) {
  if (scene != SceneName::GameplayScene) OpenMetaQuitPopup();
}

// The end of a level.

static void TellOfResult(const LevelResult& result) {
  if (!GameController::Instance()->UserEntity->SettingsEntity.IsMusicMuted) {
    EventBus<SoundEvents::MusicSettings>::Raise({.SkipSave = true});
  }
  // Everything but a win counts here, so ResultType::None raises the interstitial event too,
  // although it gets no fail popup later.
  if (result.Type != ResultType::Win) {
    EventBus<SDKEvents::ShowInterstitial>::Raise({.TriggerType = InterstitialTriggerType::LevelFail});
  }
}

// Takes the result by value, because the coroutine reads it again after its wait, when the
// caller's object may be gone. The order is: tell the listeners, raise the level count or show the
// fail popup, store the result, then set the paused state.
Task<> CombinedPopupManager::OpenGameResultPopup(LevelResult result) {
  GameController* game = GameController::Instance();
  if (!game || !game->UserEntity || !game->MetaEntity) co_return;
  // Whatever fails on the way: the result has to be stored, and the player has to get on.
  auto where = [] { return std::string("the end of a level"); };
  Boundary(where, [&] { TellOfResult(result); });
  if (result.Type == ResultType::Win) {
    *LastTriggerPoint = TriggerPoint::LevelWin;
    *SDKController::PreventInterstitial = false;
    // The count goes up before SaveLevelResult is called below, and only for a win.
    game->MetaEntity->IncreaseLevelCount();
  } else {
    // The manager may be destroyed during this wait, so IsObjectDestroyed is asked before
    // ShowLevelFail touches it. Storing the result goes through GameController and so doesn't
    // depend on this object.
    co_await Seconds(0.1);
    if (result.Type != ResultType::None && !IsObjectDestroyed()) Boundary(where, [&] { ShowLevelFail(result); });
  }
  // The pointer from before the wait may be stale, so it is fetched again.
  game = GameController::Instance();
  if (game) game->UserEntity->SaveLevelResult(result.Type == ResultType::Win);
  if (result.Type != ResultType::Win) EventBus<CoreEvents::InputStateChange>::Raise({});
  *GameController::GameStatus = GameController::State::GAMEPLAY_PAUSED;
}

// Records the trigger point even if the popup is already open, so a repeated call still updates
// what the offers are told, but stacks no second popup.
void CombinedPopupManager::ShowLevelFail(const LevelResult& result) {
  *LastTriggerPoint = TriggerPoint::LevelFail;
  if (IsPopupOfTypeActive<LevelFailPopup>()) return;
  // The popup gets the phase less one: a CurrentPhase of 3 is handed over as 2. CrushPopups first
  // closes the others that allow it, and an Alpha of 0 leaves the dim invisible.
  Show("LevelFailPopup", {.DisableBackground = true, .Alpha = 0, .CrushPopups = true},
       Initialize<LevelFailPopup>(result, result.LevelData->CurrentPhase - 1));
}

// Levels.

void CombinedPopupManager::OpenGameplaySettings(Ref<Object> button) {
  // Works as a toggle. The state is read before anything changes, so the clock event carries true
  // when the popup is about to close and false when it is about to open.
  bool isOpen = IsPopupOfTypeActive<GameplaySettingsPopup>();
  EventBus<GameplayEvents::ChangeCountdownClockStatusOnSetting>::Raise({.IsVisible = isOpen});
  if (isOpen) {
    // Takes the same path as a tap on the dim: a tutorial that takes background clicks comes
    // first, then whichever popup is on top.
    PopupBackgroundClicked();
  } else {
    Show("GameplaySettingsPopup", {}, Initialize<GameplaySettingsPopup>(button));
  }
}

Task<> CombinedPopupManager::ShowGameplayTutorialPopup(Ref<GameplayScene> gameplayScene) {
  // Both waits are bound to the manager's life token, since the code after them still uses this
  // object.
  co_await Until([] { return *GameplayScene::IsStarted; }).Under(LifeToken());
  // Input is blocked only once the level has started, and stays so through the pause and the
  // collecting of tiles until the popup is open.
  InputBlock block;
  co_await Seconds(0.2).Under(LifeToken());
  gameplayScene->CollectStep100Tiles();
  Show("GameplayTutorialPopup", {.DisableBackground = true});
  block.Release();
}

void CombinedPopupManager::ShowLevelGift(const std::shared_ptr<const GiftModel>& gift) {
  Show("LevelGiftPopup", {.DisableBackground = true}, Initialize<LevelGiftPopup>(gift));
}

// Home and its characters.

void CombinedPopupManager::OpenMetaTaskPopup(bool reveal) {
  EventBus<MetaEvents::OpenMetaTaskPopup>::Raise({});
  Show("MetaTaskPopup", {}, Initialize<MetaTaskPopup>(metaData_, reveal));
}

void CombinedPopupManager::OnEvent(CommonEvents::InitializeTutorial e) {
  constexpr std::int32_t firstTask = 3;
  // Only the step with index 3 opens the popup, without the reveal; other steps are ignored.
  if (e.StepData->Index == firstTask) OpenMetaTaskPopup(false);
}

void CombinedPopupManager::OpenNewCharacterPopup(bool finished) {
  Show("NewCharacterPopup", {}, Initialize<NewCharacterPopup>(metaData_, finished));
}

void CombinedPopupManager::OpenNewLevelPopup() { Show("NewLevelPopup", {}); }

void CombinedPopupManager::ShowStarPopup(bool insufficient) {
  Show("StarPopup", {.CrushPopups = true}, Initialize<StarPopup>(insufficient));
}

// With Alpha 0 and DisableBackground the dim is neither seen nor closes the popup when tapped.
void CombinedPopupManager::ShowReveal(const Reveal& reveal) {
  Show("RevealPopup", {.DisableBackground = true, .Alpha = 0}, Initialize<RevealPopup>(reveal));
}

void CombinedPopupManager::OpenCosmeticSettingsPopup(bool tutorial, std::int32_t handlerId) {
  Show("CosmeticSettingsPopup", {.DisableBackground = true}, Initialize<CosmeticSettingsPopup>(tutorial, handlerId));
}

// Settings and the player.

void CombinedPopupManager::OpenMetaSettingsPopup() { Show("MetaSettingsPopup", {}); }

// The scene is checked here as well as in GoBack, so callers may ask from anywhere and get nothing
// outside the meta scene.
void CombinedPopupManager::OpenMetaQuitPopup() {
  if (MorvelBase::IsMeta()) Show("MetaQuitPopup", {});
}

void CombinedPopupManager::ShowProfilePopup() { Show("ProfilePopup", {.DisableBackground = true}); }

void CombinedPopupManager::ShowNamePopup() {
  GameController* game = GameController::Instance();
  if (game && game->TutorialEntity) Show("NamePopup", {.DisableBackground = true}, Initialize<NamePopup>());
}

void CombinedPopupManager::ShowAreYouSurePopup() { Show("AreYouSurePopup", {.DisableBackground = true}); }

// Answers null if there is no leaderboard entity or the popup could not be opened, so callers have
// to check. Otherwise the controller is taken from the new popup's own object.
LeaderboardController* CombinedPopupManager::OpenLeaderboardPopup(const LeaderboardRequest& request) {
  GameController* game = GameController::Instance();
  if (!game || !game->LeaderboardEntity) return nullptr;
  BasePopup* popup =
      Show("LeaderboardPopup", {.DisableBackground = true, .Alpha = 0}, Initialize<LeaderboardController>(request));
  return popup ? popup->Owner().Get<LeaderboardController>() : nullptr;
}

// Rewards.

void CombinedPopupManager::OpenChestAnimPopup(const ChestOpening& opening, FeatureID id) {
  // The id is set before Initialize, and PopupManager::Show runs its callback before it reports a
  // feature popup to the queue, so that report reads this id and not the layout's. Everything is
  // captured by copy.
  Show("ChestAnimPopup", {.DisableBackground = true, .Alpha = 0}, [opening, id](BasePopup& popup) {
    auto& chest = dynamic_cast<ChestAnimPopup&>(popup);
    chest.FeatureID = id;
    chest.Initialize(opening);
  });
}

// Queues the chest instead of opening it at once. Without a game controller or the layout nothing
// is queued, and openCallback never runs.
void CombinedPopupManager::AddChestAnimPopup(std::int32_t priority, const std::function<void()>& openCallback,
                                             const ChestOpening& opening, FeatureID id) {
  GameController* game = GameController::Instance();
  auto* popup = Layouts::Find<BasePopup>("ChestAnimPopup");
  if (!game || !popup) return;
  auto open = [openCallback, opening, id] {
    // Looked up when the queue gets here, perhaps in another scene. Without a manager neither the
    // callback nor the popup happens; with one, the callback runs before the popup opens.
    CombinedPopupManager* manager = GetInstance();
    if (!manager) return;
    if (openCallback) openCallback();
    manager->OpenChestAnimPopup(opening, id);
  };
  game->AutoPopupManager->AddPendingRewardPopup(*popup, priority, open, id);
}

void CombinedPopupManager::ShowDailyGift(const std::shared_ptr<const VeskDailyGiftConfig>& config) {
  Show("DailyGiftPopup", {.DisableBackground = true}, Initialize<DailyGiftPopup>(config));
}

void CombinedPopupManager::ShowDailyChallengePopup(bool isWin, const std::function<void()>& action,
                                                   bool fromButtonClick) {
  Show("DailyChallengePopup", {.DisableBackground = true},
       Initialize<DailyChallengePopup>(isWin, action, fromButtonClick));
}

void CombinedPopupManager::ShowPiggyBank(const std::shared_ptr<ShopPiggyBankPackage>& package) {
  Show("PiggyBank", {.DisableBackground = true}, Initialize<PiggyBankPopup>(package));
}

// Queued through the auto-popup config, so without that config, or without the layout, the piggy
// bank doesn't open by itself. The closure shares ownership of package and entity, which keeps
// both alive until it runs.
void CombinedPopupManager::AddPiggyBankToAutoPopup(const std::shared_ptr<ShopPiggyBankPackage>& package,
                                                   const std::shared_ptr<PiggyBankEntity>& piggyBank, bool isMin) {
  auto* popup = Layouts::Find<BaseFeaturePopup>("PiggyBank");
  auto config = VeskClient::GetFeatureValue<VeskAutoPopupConfig>(Features::KeyAutoPopupConfig);
  if (!popup || !config) return;
  auto open = [package, piggyBank, isMin] {
    if (CombinedPopupManager* manager = GetInstance()) manager->ShowPiggyBank(package);
    if (piggyBank) piggyBank->PiggyAutoPopupOpen(isMin, GameController::CurrentTime());
  };
  config->InsertFeatureAutoPopup(*popup, open, false, "");
}

// Rows of wins.

void CombinedPopupManager::ShowStreakPopup(const BasePopup& popupTemplate,
                                           const std::shared_ptr<FeatureHandler>& handler,
                                           const StreakOpening& opening) {
  // Without a handler there is no start time to show, so nothing is saved or opened.
  if (!handler) return;
  SaveManager::SaveRewardMechanicEntity();
  // StreakPopup gets its start in milliseconds: 90 seconds become 90000.
  std::int64_t start = handler->FeatureRuntimeData.StartSeconds * 1000;
  Show(&popupTemplate, {.DisableBackground = true, .Alpha = 0, .IsUserClick = opening.IsUserClick},
       Initialize<StreakPopup>(start, opening.AutoScroll, opening.AnimateRewards));
}

void CombinedPopupManager::AddStreakRewardPopup(BasePopup& popupTemplate,
                                                const std::shared_ptr<FeatureHandler>& handler) {
  GameController* game = GameController::Instance();
  if (!game) return;
  // Holds a Ref to the template and a share in the handler, because the closure outlives this
  // call. Only AnimateRewards is set; the other fields of StreakOpening keep their defaults.
  auto open = [streak = Ref(popupTemplate), handler] {
    if (CombinedPopupManager* manager = GetInstance()) {
      manager->ShowStreakPopup(*streak, handler, {.AnimateRewards = true});
    }
  };
  game->AutoPopupManager->AddPendingRewardPopup(popupTemplate, 1, open, FeatureID::Streak);
}

void CombinedPopupManager::ShowStreakEligibilityPopup(const BasePopup& popupTemplate, bool isUserClick) {
  Show(&popupTemplate, {.IsUserClick = isUserClick});
}

// Offers, the season and the shop.

void CombinedPopupManager::CheckSpecialOffers() {
  for (SpecialOfferPopupLabel label : EnumValues<SpecialOfferPopupLabel>()) {
    // The enumerator's name doubles as the layout's name, so renaming one without the other makes
    // that offer drop out silently here.
    auto* popup = Layouts::Find<BaseFeaturePopup>(EnumName(label));
    if (!popup) continue;
    // Nothing is opened here: the event hands template, label and trigger point to its listeners.
    EventBus<MetaEvents::CheckSpecialOfferAutoPopup>::Raise(
        {.Popup = popup, .Type = label, .TriggerPoint = *LastTriggerPoint});
  }
}

void CombinedPopupManager::OnEvent(MetaEvents::StartAutoPopupCheck e) {
  // Only a gameplay check overwrites the trigger point. After a win, a check from elsewhere
  // therefore still passes on LevelWin, as left by OpenGameResultPopup.
  if (e.IsGameplay) *LastTriggerPoint = TriggerPoint::LevelEnter;
  CheckSpecialOffers();
}

void CombinedPopupManager::OnEvent(MetaEvents::OpenSeasonPassPopup e) {
  // FindPopup also matches derived classes, so an open variant of the season popup prevents a
  // second one as well.
  if (!e.IsMain || MorvelBase::IsGameplay() || FindPopup<SeasonPassMainPopupCustom>()) return;
  Show("SeasonPassMainPopup", {.DisableBackground = true}, Initialize<SeasonPassMainPopupCustom>(e.ActiveSeason));
}

void CombinedPopupManager::ShowShopPopup(bool isMeta) {
  GameScreenType screen = *CombinedSceneController::CurrentScreen;
  // The trigger's suffix follows the current screen, while IsMeta and DuringLevel follow the
  // argument. Called with true on the DailyChallenge screen, it yields "_gameplay" with
  // DuringLevel false.
  bool isLevel = screen == GameScreenType::Gameplay || screen == GameScreenType::DailyChallenge;
  std::string trigger = std::string(TriggerPrefix::Shop) + (isLevel ? "_gameplay" : "_meta");
  ShowShopPopup({.IsMeta = isMeta, .Trigger = trigger, .DuringLevel = !isMeta});
}

// Ratings.

static void AskInStore(ReviewEntity& review) {
  EventBus<FirebaseEvents::RateUsPopupShown>::Raise({});
  // In the editor only the request counter goes up; on a device the native popup is asked for by
  // event.
  if (UtilsGeneral::IsDeviceEditor()) {
    review.IncreaseReviewRequestCount();
  } else {
    EventBus<CommonEvents::OpenRateUsNativePopup>::Raise({});
  }
}

// Answers whether a rating request was queued, not whether it was shown. It needs the network, the
// layout, the config and a place for the feature in the list for the current screen and rule.
bool CombinedPopupManager::CheckRateUsPopup() {
  SDKController* services = SDKController::Instance();
  GameController* game = GameController::Instance();
  bool isReady = services && services->AnalyticsEntity && game && game->UserEntity;
  if (!isReady || !Run::Current().Platform().IsNetworkReachable) return false;

  auto* popup = Layouts::Find<BaseFeaturePopup>("RateUsPopup");
  auto config = VeskClient::GetFeatureValue<VeskAutoPopupConfig>(Features::KeyAutoPopupConfig);
  if (!popup || !config) return false;
  AutoPopupOpenRule rule = game->AutoPopupManager->GetActiveRule();
  std::vector<FeatureID> features = config->GetSortedFeatures(*CombinedSceneController::CurrentScreen, rule);
  auto place = std::ranges::find(features, popup->FeatureID);
  if (place == features.end()) return false;

  auto economy = VeskClient::GetFeatureValue<VeskGeneralEconomyConfig>(Features::KeyGeneralEconomyConfig);
  // The remote list counts only with at least three entries; with two, the built-in levels are
  // used. Since levels is a reference, economy has to stay alive until DecideRateUs has returned.
  bool isRemote = economy && economy->RateUsLevels && economy->RateUsLevels->size() >= 3;
  const auto& levels = isRemote ? *economy->RateUsLevels : game->GameData->RateUsLevels;
  RateUs kind = DecideRateUs(game->UserEntity->Level, levels, services->AnalyticsEntity->ReviewEntity);
  if (kind == RateUs::Never) return false;
  // The kind is decided now and kept, so progress made while the entry waits doesn't change which
  // of the two dialogs appears.
  auto open = [kind, analytics = services->AnalyticsEntity] {
    if (kind == RateUs::InStore) return AskInStore(analytics->ReviewEntity);
    if (CombinedPopupManager* manager = GetInstance()) manager->Show("RateUsPopup", {});
  };
  // The place in the sorted list is turned into the priority: the first feature passes 0, the
  // third passes 2.
  std::int32_t priority = VeskAutoPopupConfig::PriorityOf(rule, std::size_t(place - features.begin()));
  game->AutoPopupManager->InsertPopupToQueue(rule, *popup, priority, open, true, "");
  return true;
}

}  // namespace quillon
