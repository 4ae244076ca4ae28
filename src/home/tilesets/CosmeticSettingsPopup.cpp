/*
 * Lists the tile sets that the player may buy or already owns, and carries out buying and choosing
 * them. Enabling the popup fetches the config and starts a task that loads the faces of one set
 * after another, then fills the list and slides the cards in. Gem purchases and those settled
 * elsewhere meet in Grant, which records the set, chooses it and saves. The chosen set is
 * announced by an event, and the rows are refreshed after it. Loading can outlast the popup, so
 * later steps test the widgets they touch.
 */
#include "home/tilesets/CosmeticSettingsPopup.h"

#include "app/Feedback.h"
#include "app/content/ContentDownloader.h"
#include "config/RemoteValues.h"
#include "config/models/shop/VeskShopConfig.h"
#include "data/Game.h"
#include "data/assets/MainAssetHolder.h"
#include "data/persistence/SaveManager.h"
#include "data/records/CurrencyEntity.h"
#include "data/records/UserEntity.h"
#include "engine/tween/Tweens.h"
#include "events/FirebaseEvents.h"
#include "framework/core/LogManager.h"
#include "home/tilesets/CosmeticSettingsItem.h"
#include "popups/CombinedPopupManager.h"
#include "popups/tutorial/TutorialController.h"
#include "popups/tutorial/TutorialHelper.h"

namespace quillon {

static CosmeticSettingsEntity& OwnedTileSets() { return *PlayedGame().UserEntity->CosmeticSettingsEntity; }

static std::string GemBalance() { return std::to_string(PlayedGame().MainCurrencyEntity->CosmeticCurrency); }

// Only stores the values: Open uses the flag once the list is filled, and the id tells later which
// tutorial's events concern this popup.
void CosmeticSettingsPopup::Initialize(bool tutorial, std::int32_t handlerId) {
  tutorial_ = tutorial;
  handlerId_ = handlerId;
}

void CosmeticSettingsPopup::OnCreated() {
  BasePopup::OnCreated();
  CurrencyText->Fill = MainAssetHolder::GetCommonAssetHolder()->AltTextColor;
  TitleText->Style = MainAssetHolder::GetPopupAssetHolder()->FullscreenTitleMaterial;
}

void CosmeticSettingsPopup::OnEnabled() {
  BasePopup::OnEnabled();
  config_ = Remote<VeskCosmeticConfig>();
  CurrencyText->SetContent(GemBalance());
  // Without a config no list is built, and BuyTileSet answers with the internet warning.
  if (config_) Open().Under(opening_.Renew());
}

// The list.

Task<std::shared_ptr<TileData>> CosmeticSettingsPopup::GetTileSet(std::int32_t index) {
  // Callers get null for a missing downloader, a refused download and a thrown error alike, and
  // then leave the set as it is. Set 0 needs no download.
  if (index == 0) co_return PlayedGame().OriginalTileData.Shared();
  const Ref<ContentDownloader> content = ContentDownloader::Instance();
  try {
    if (content && co_await content->CheckAndDownloadTileSet(index)) co_return content->GetTileSetContent(index);
  } catch (const std::exception& error) {
    LogManager::LogWarning("Tile set ", index, " can't be loaded: ", error.what());
  }
  co_return nullptr;
}

/// Those that are sold to this player, and whatever he owns, also if it isn't sold any more.
static std::vector<VeskCosmeticItemModel> ListedTileSets(const VeskCosmeticConfig& config) {
  std::vector<VeskCosmeticItemModel> sets = config.ShopCosmeticPackages;
  const bool isSold = PlayedGame().UserEntity->Level >= config.UnlockLevel;
  std::erase_if(sets, [&](const auto& set) {
    const bool hasPrice = set.CosmeticCurrencyCost > 0 || set.PriceCent > 0;
    // With an unlock level of 20 and a player at 15, an owned set 4 stays and an unowned set 5
    // goes. From level 20 on, set 5 stays too if it has a price in gems or money.
    return !(isSold && hasPrice) && !OwnedTileSets().Owns(set.TileSetIndex);
  });
  for (const std::int32_t index : OwnedTileSets().AvailableTileSets) {
    // Set 0 is skipped because Open puts it at the head of the list itself.
    const bool isListed = index == 0 || std::ranges::count(sets, index, &VeskCosmeticItemModel::TileSetIndex) > 0;
    if (!isListed) sets.emplace_back().TileSetIndex = index;
  }
  return sets;
}

Task<> CosmeticSettingsPopup::Open() {
  SingleRecyclingController->InitializeEmpty();
  availableTileSetData_ = {std::make_shared<CosmeticTileSetData>(
      CosmeticTileSetData{.IsBought = true, .TileData = PlayedGame().OriginalTileData.Shared()})};
  const std::vector<VeskCosmeticItemModel> listed = ListedTileSets(*config_);
  for (const VeskCosmeticItemModel& package : listed) {
    const auto faces = co_await GetTileSet(package.TileSetIndex);
    // The popup may have been destroyed during the load, and then its list must not be touched.
    if (IsObjectDestroyed()) co_return;
    // Ownership is asked after the load, so a set granted in the meantime is entered as bought.
    availableTileSetData_.push_back(std::make_shared<CosmeticTileSetData>(
        CosmeticTileSetData{package.TileSetIndex, package.CosmeticCurrencyCost, package.PriceCent,
                            OwnedTileSets().Owns(package.TileSetIndex), faces}));
  }
  // Sets whose faces couldn't be loaded stay in the data but get no row. The rows share the
  // entries, so a later change to IsBought reaches them.
  SingleRecyclingController->AddContentData(CosmeticSettingsItemModel::RowsOf(availableTileSetData_, *this));
  SingleRecyclingController->RefreshTotalCount();
  SingleRecyclingController->RefillCells();
  SingleRecyclingController->Open();

  co_await NextFrame().Under(LifeToken());
  SlideRowsIn();
  // The flag is used up here, so enabling the popup again doesn't repeat the tutorial unless
  // Initialize asks for it.
  if (std::exchange(tutorial_, false)) SetUpTutorial();
}

/// The list keeps its rows in their places, so what moves is what stands on them.
void CosmeticSettingsPopup::SlideRowsIn() {
  // The first missing cell ends the loop. Each card starts 0.1 seconds after the one above and
  // takes 0.4, so the fourth starts at 0.3 and rests at 0.7.
  for (int i = 0; Object* row = SingleRecyclingController->GetCell(i); ++i) {
    Object& card = row->Get<CosmeticSettingsItem>()->Background->Owner();
    card.Place().SetAnchoredPosition({-10, 0});
    Tweens::AnchoredMoveX(card, 0, 0.4f).Ease(Ease::OutBack).Delay(0.1f * float(i));
  }
}

// Buying and choosing. What the player has paid for arrives even if the popup is closed meanwhile.

Task<> CosmeticSettingsPopup::BuyTileSet(std::int32_t index) {
  if (!config_) co_return WarningText->ThrowInternetWarning({});
  const auto package = std::ranges::find(config_->ShopCosmeticPackages, index, &VeskCosmeticItemModel::TileSetIndex);
  if (package == config_->ShopCosmeticPackages.end()) co_return;
  const std::int32_t price = package->CosmeticCurrencyCost;
  if (price < 1) co_return;  // it isn't sold for gems
  const auto wallet = PlayedGame().MainCurrencyEntity;
  if (wallet->CosmeticCurrency < price)
    co_return CombinedPopupManager::GetInstance()->ShowNotEnoughCosmeticCurrencyPopup();

  // The faces are loaded before any gems are taken, so a failed download costs nothing.
  const auto faces = co_await GetTileSet(index);
  if (!faces && WarningText) WarningText->ThrowInternetWarning({});
  // Ownership and balance may have changed during the wait. If a set for 50 is tapped twice with
  // 120 gems, both taps pass the first test; the first pays, and the second finds the set owned
  // and stops here.
  if (!faces || OwnedTileSets().Owns(index) || wallet->CosmeticCurrency < price) co_return;
  const std::string trigger = JoinText("tile_set_", index);
  // Saving is left to the end of Grant, when the set has been added as well.
  wallet->ChangeCosmeticCurrency(-price, {.Trigger = trigger, .Save = false});
  EventBus<FirebaseEvents::CosmeticCurrencySpend>::Raise({.Trigger = trigger, .Amount = price});
  Grant(index, faces);
  PlaySound(Sounds::PurchaseSuccess);  // one that was paid with money has a popup that is heard
}

// Takes no gems and looks at no price, so payment must be settled before this is called.
Task<> CosmeticSettingsPopup::GrantWhenLoaded(std::int32_t index) {
  if (const auto faces = co_await GetTileSet(index)) Grant(index, faces);
}

void CosmeticSettingsPopup::Grant(std::int32_t index, std::shared_ptr<TileData> faces) {
  if (CurrencyText) CurrencyText->SetContent(GemBalance());
  // Granting a set again adds no second entry, but still chooses it and saves.
  if (!OwnedTileSets().Owns(index)) OwnedTileSets().AvailableTileSets.push_back(index);
  // This must come before Choose, whose refresh makes the rows show the set as bought. The |=
  // leaves the sets bought earlier as they are.
  for (const auto& set : availableTileSetData_) set->IsBought |= set->TileSetIndex == index;
  Choose(index, std::move(faces));
  SaveManager::SaveCurrencyEntity(0);
}

Task<> CosmeticSettingsPopup::TileSetClicked(std::int32_t index) {
  // A tap on the set in use, or on one not owned, ends here without a load or an event.
  if (!OwnedTileSets().Owns(index) || OwnedTileSets().SelectedTileSet == index) co_return;
  if (const auto faces = co_await GetTileSet(index)) Choose(index, faces);
}

void CosmeticSettingsPopup::Choose(std::int32_t index, std::shared_ptr<TileData> faces) {
  // SelectedTileSet isn't written here. The rows read it when they are refreshed, so a receiver of
  // this event must have set it by then.
  EventBus<ShopEvents::TileSetChanged>::Raise(
      {.TileSetIndex = index, .PreviousIndex = OwnedTileSets().SelectedTileSet, .TileData = std::move(faces)});
  if (SingleRecyclingController) SingleRecyclingController->RefreshCells();
}

void CosmeticSettingsPopup::OnCurrencyClick() {
  // While the tutorial points at it, it is the one thing that looks like a way on.
  if (TutorialController* tutorial = TutorialController::Instance()) tutorial->EndFeatureTutorialIfActive(handlerId_);
  CurrencyTooltip->Show();
}

// The tutorial.

Task<> CosmeticSettingsPopup::SetUpTutorial() {
  co_await Frames(2).Under(LifeToken());
  const Ref<TutorialController> tutorial = TutorialController::Instance();
  if (!tutorial) co_return;
  const Vec3 at = CurrencyTooltip->Place().Position();
  // The text is placed relative to the currency tooltip: with that at x = 3, it goes to 1.2 at the
  // same height.
  tutorial->SetTooltipText(true, Direction::Left, at.x - 1.8f, at.y);
  TutorialHelper::Highlight(Balance());
  tutorial->StartWaitingStep();
}

void CosmeticSettingsPopup::OnEvent(CommonEvents::TutorialCompleted e) {
  // The end of another handler's tutorial leaves the highlight alone.
  if (e.HandlerId == handlerId_) TutorialHelper::EndHighlight(Balance());
}

void CosmeticSettingsView::OnCreated() {
  Header->Sprite = MainAssetHolder::GetPopupAssetHolder()->FullscreenHeaderBackground;
}

// Too few gems.

void NotEnoughCosmeticCurrencyPopup::OnCreated() {
  BasePopup::OnCreated();
  CurrencyText->Fill = DescriptionText->Fill = MainAssetHolder::GetCommonAssetHolder()->AltTextColor;
}

void NotEnoughCosmeticCurrencyPopup::OnEnabled() {
  BasePopup::OnEnabled();
  CurrencyText->SetContent(GemBalance());
  // OnDisabled raises the counterpart with -1, so the two must be changed together.
  EventBus<CommonEvents::SetPopupBackgroundOrderInLayer>::Raise({.Order = 1});
}

void NotEnoughCosmeticCurrencyPopup::OnDisabled() {
  EventBus<CommonEvents::SetPopupBackgroundOrderInLayer>::Raise({.Order = -1});
  BasePopup::OnDisabled();
}

}  // namespace quillon
