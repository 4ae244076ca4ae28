/*
 * Decides whether home shows the button to the tile sets, and keeps its mark and tooltip up to
 * date. Whenever the button or the home page is enabled, a check hides the button, waits for the
 * sets' files, and shows it again if the sale is open or the player already has a choice. Only
 * then is the icon reported, its tooltip queued and its mark set. Purchases and changes of the set
 * come in as events, and a click passes the state of the tutorial on to the popup.
 */
#include "home/tilesets/CosmeticSettingsButton.h"

#include <set>

#include "app/content/ContentDownloader.h"
#include "config/Features.h"
#include "config/RemoteValues.h"
#include "config/models/shop/VeskShopConfig.h"
#include "data/Game.h"
#include "data/assets/MainAssetHolder.h"
#include "data/records/CurrencyEntity.h"
#include "data/records/UserEntity.h"
#include "engine/Run.h"
#include "engine/core/Text.h"
#include "framework/core/LogManager.h"
#include "home/icons/BaseHomeIcon.h"
#include "popups/CombinedPopupManager.h"
#include "popups/tutorial/FeatureTutorialHandler.h"

namespace quillon {

static std::shared_ptr<VeskCosmeticConfig> TileSetOffers() { return Remote<VeskCosmeticConfig>(); }

void CosmeticSettingsButton::OnCreated() {
  MorvelSubscriber::OnCreated();
  ButtonImage->Sprite = MainAssetHolder::GetMetaAssetHolder()->CosmeticSettingsButton;
}

void CosmeticSettingsButton::OnEnabled() {
  MorvelSubscriber::OnEnabled();
  isReported_ = false;
  OnEvent(MetaEvents::MetaPageEnabled{});
}

void CosmeticSettingsButton::OnEvent(MetaEvents::MetaPageEnabled) {
  // While a check is waiting for downloads, further events start no second one.
  if (!check_.IsRunning()) check_ = CheckEnable();
}

/// One that this version has no pack for, or that is listed twice, mustn't keep the others from being sold.
static void LeaveOutUnknownSets(VeskCosmeticConfig& config) {
  std::set<std::string> packs;
  std::erase_if(config.ShopCosmeticPackages, [&](const VeskCosmeticItemModel& set) {
    const std::string pack = JoinText(ContentDownloader::TILESET_PREFIX, "_", set.TileSetIndex);
    const bool isKnown = Run::Current().ContentPacks().Knows(pack);
    // Inserting tells whether the pack is new: of two packages with tile set 3, the first stays
    // and the second is logged and erased.
    if (isKnown && packs.insert(pack).second) return false;
    LogManager::LogWarning(Features::KeyCosmeticConfig, ": package ", set.ID, " is left out, as ",
                           isKnown ? "another one has the pack " : "there is no pack ", pack);
    return true;
  });
}

/// All of them are on the device.
static Task<bool> AreSetsThere(std::shared_ptr<VeskCosmeticConfig> config) {
  for (const VeskCosmeticItemModel& set : config->ShopCosmeticPackages) {
    if (!co_await ContentDownloader::Instance()->CheckAndDownloadTileSet(set.TileSetIndex)) co_return false;
  }
  co_return true;
}

static bool IsSaleOpen(const VeskCosmeticConfig& config) {
  return !config.ShopCosmeticPackages.empty() && PlayedGame().UserEntity->Level >= config.UnlockLevel;
}

Task<> CosmeticSettingsButton::CheckEnable() {
  const auto config = TileSetOffers();
  // Without a config the button keeps the state it has; past this point it stays hidden unless the
  // check reaches its end.
  if (!config) co_return;
  const Ref<Object> button = Owner().Children().front();
  button->SetActive(false);
  co_await ContentDownloader::Instance()->CheckTileSets();
  LeaveOutUnknownSets(*config);
  // The level is compared only after the downloads, so one gained meanwhile counts. If no package
  // is left, the sets count as there, but the sale is closed.
  const bool canBuy = co_await AreSetsThere(config) && IsSaleOpen(*config);
  if (IsObjectDestroyed()) co_return;
  // A player who owns a choice keeps the button even if a download fails or nothing is for sale.
  if (!canBuy && !PlayedGame().UserEntity->CosmeticSettingsEntity->HasChoice()) co_return;

  button->SetActive(true);
  if (!std::exchange(isReported_, true)) ReportIconShown(GetName());
  QueueTooltip().Under(tooltipWait_.Renew());
  RefreshMark();
}

void CosmeticSettingsButton::OnEvent(ShopEvents::TileSetPurchased) {
  if (!Owner().Children().front()->IsActive()) OnEvent(MetaEvents::MetaPageEnabled{});  // now there is a choice
}

void CosmeticSettingsButton::RefreshMark() {
  const auto config = TileSetOffers();
  if (!config) return;
  const Game& game = PlayedGame();
  SetAvailableMark->SetActive(std::ranges::any_of(config->ShopCosmeticPackages, [&](const VeskCosmeticItemModel& set) {
    // With 50 gems, an unowned set at 40 lights the mark; one at 60 doesn't, nor does one at 0,
    // which has no gem price.
    return IsSaleOpen(*config) && !game.UserEntity->CosmeticSettingsEntity->Owns(set.TileSetIndex) &&
           set.CosmeticCurrencyCost > 0 && game.MainCurrencyEntity->CosmeticCurrency >= set.CosmeticCurrencyCost;
  }));
}

void CosmeticSettingsButton::AddTutorialTriggerEvent(std::function<void(TutorialTriggerAction)> action,
                                                     std::function<bool()> tooltipCheck) {
  constexpr std::int32_t priority = 2;
  tutorial_.AddListener(std::move(action));
  tutorial_.SetTooltip(GetName(), priority, std::move(tooltipCheck), [self = Ref(this)] {
    if (self) self->tutorial_.Fire(TutorialTriggerAction::Seen);
  });
}

Task<> CosmeticSettingsButton::QueueTooltip() {
  // The tooltip is handed over by AddTutorialTriggerEvent, which may come later than the end of
  // the check.
  co_await Until([this] { return tutorial_.HasTooltip(); }).Under(LifeToken());
  if (tutorial_.IsTooltipDue()) tutorial_.QueueTooltip();
}

void CosmeticSettingsButton::OnClick() {
  tutorial_.Fire(TutorialTriggerAction::Clicked);
  CombinedPopupManager* popups = CombinedPopupManager::GetInstance();
  if (!popups) return;
  FeatureTutorialHandler* tutorial = Owner().Get<FeatureTutorialHandler>();
  // The exchange clears the flag, so only the first click after it was set opens the popup as a
  // tutorial.
  popups->OpenCosmeticSettingsPopup(tutorial && std::exchange(tutorial->WaitingClickTutorial, false),
                                    tutorial ? std::int32_t(tutorial->HandlerId) : 0);
}

}  // namespace quillon
