/*
 * Fills the rows of the tile set list and passes their clicks on. RowsOf turns the offered sets
 * into row models, and the scrolling list hands one of them to a row each time the row is reused.
 * Clicks go to the popup with the index of the set, except a purchase with money, which goes to
 * the package controller on the row.
 */
#include "home/tilesets/CosmeticSettingsItem.h"

#include "app/Localizer.h"
#include "data/Game.h"
#include "data/assets/MainAssetHolder.h"
#include "data/records/UserEntity.h"
#include "home/tilesets/CosmeticSettingsPopup.h"
#include "shop/CosmeticTileItemPackageController.h"

namespace quillon {

RecycleScrollModels CosmeticSettingsItemModel::RowsOf(
    const std::vector<std::shared_ptr<quillon::CosmeticTileSetData>>& sets, quillon::CosmeticSettingsPopup& popup) {
  auto rows = std::make_shared<RecycleScrollModels::element_type>();
  for (const auto& set : sets) {
    // OnScrollRecycle reads the faces without a test, so a set without them must not become a row.
    if (!set->TileData) continue;
    auto row = std::make_shared<CosmeticSettingsItemModel>();
    row->CosmeticTileSetData = set;
    row->CosmeticSettingsPopup = popup;
    rows->push_back(std::move(row));
  }
  return rows;
}

static std::string TileSetText(std::string_view key) {
  return Localizer::GetLocalizedStringFromTable("CosmeticSettingsStrings", key);
}

static std::string DollarsOf(std::int32_t cents) {
  // Each digit of the cents is written by itself to keep leading zeros: 405 gives 4, then 40 % 10
  // = 0, then 5, so "$ 4.05". A negative amount would put a minus sign into several parts, hence
  // the caller's limit at 0.
  return JoinText("$ ", cents / 100, ".", cents / 10 % 10, cents % 10);
}

void CosmeticSettingsItem::OnScrollRecycle(int /*index*/, std::shared_ptr<BaseRecycleScrollModel> model) {
  model_ = std::dynamic_pointer_cast<CosmeticSettingsItemModel>(model);
  const CosmeticTileSetData& set = *model_->CosmeticTileSetData;
  // A reused row still shows its former set, so each of these parts is switched both ways.
  GemButton->SetActive(set.CosmeticCurrencyCost > 0);
  CosmeticCurrencyText->SetContent(std::to_string(set.CosmeticCurrencyCost));
  MoneyText->SetContent(DollarsOf(std::max(set.MoneyCost, 0)));
  BuyParent->SetActive(!set.IsBought);
  SelectedParent->SetActive(set.IsBought);

  const bool isSelected = PlayedGame().UserEntity->CosmeticSettingsEntity->SelectedTileSet == set.TileSetIndex;
  SelectedFill->SetActive(isSelected);
  SelectedText->SetContent(TileSetText(isSelected ? "key_selected" : "key_tap_to_select"));
  Background->Sprite = isSelected ? SelectedSprite : MainAssetHolder::GetPopupAssetHolder()->TileSetBackground;

  const bool isSibling = MainAssetHolder::GetMainAssetHolder()->GetGameName() == GameName::Brastow;
  NameText->SetContent(TileSetText("tile_set_" + set.TileData->SetName + (isSibling ? "_brastow" : "")));
  ShowSamples(*set.TileData);
  // Set 0 comes with the game and has no package to sell.
  if (set.TileSetIndex != 0) Owner().Get<CosmeticTileItemPackageController>()->InitializeTileSet(set.TileSetIndex);
}

/// Each from another group of faces.
void CosmeticSettingsItem::ShowSamples(const TileData& faces) {
  for (std::size_t i = 0; i < DemoImages.size() && !faces.TileSets.empty(); ++i) {
    // With 5 groups and 3 faces in each, image 5 takes group 5 % 7 % 5 = 0 and face 5 % 3 = 2. The
    // last remainders keep both indices in range when there are fewer.
    const auto& group = faces.TileSets[i % 7 % faces.TileSets.size()].TileSetItems;
    if (!group.empty()) DemoImages[i]->Sprite = group[i % 3 % group.size()].TileSetItemSprite;
  }
}

void CosmeticSettingsItem::BuyClicked(bool isIAP) {
  if (isIAP) return Owner().Get<CosmeticTileItemPackageController>()->PurchaseClick();
  model_->CosmeticSettingsPopup->BuyTileSet(model_->CosmeticTileSetData->TileSetIndex);
}

void CosmeticSettingsItem::SelectClicked() {
  model_->CosmeticSettingsPopup->TileSetClicked(model_->CosmeticTileSetData->TileSetIndex);
}

}  // namespace quillon
