#pragma once

#include <vector>

#include "data/assets/TileData.h"
#include "engine/scene/References.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "framework/lists/BaseRecycleScrollItem.h"

namespace quillon {

class CosmeticSettingsPopup;

/// A set of faces as it is offered.
struct CosmeticTileSetData {
  std::int32_t TileSetIndex = 0;  ///< 0 is the one that the game comes with
  std::int32_t CosmeticCurrencyCost = 0;
  std::int32_t MoneyCost = 0;  ///< in cents
  bool IsBought = false;
  std::shared_ptr<quillon::TileData> TileData;  ///< none if it isn't on the device
};

/// What one row of the tile sets shows.
struct CosmeticSettingsItemModel : BaseRecycleScrollModel {
  std::shared_ptr<quillon::CosmeticTileSetData> CosmeticTileSetData;
  Ref<quillon::CosmeticSettingsPopup> CosmeticSettingsPopup;

  /// One for each set that has faces to show.
  static RecycleScrollModels RowsOf(const std::vector<std::shared_ptr<quillon::CosmeticTileSetData>>& sets,
                                    quillon::CosmeticSettingsPopup& popup);
};

/// One set in the list: its name, some of its tiles, and either its prices or whether it is chosen.
class CosmeticSettingsItem : public BaseRecycleScrollItem {
 public:
  Ref<Object> BuyParent;
  Ref<Object> SelectedParent;
  Ref<Object> SelectedFill;
  Ref<Object> GemButton;
  Ref<Text> CosmeticCurrencyText;
  Ref<Text> MoneyText;
  Ref<Text> SelectedText;
  Ref<Text> NameText;
  std::vector<Ref<Image>> DemoImages;
  Ref<Image> Background;
  SpriteRef SelectedSprite;

  using Members = Fields<Field<&CosmeticSettingsItem::BuyParent>, Field<&CosmeticSettingsItem::SelectedParent>,
                         Field<&CosmeticSettingsItem::SelectedFill>, Field<&CosmeticSettingsItem::GemButton>,
                         Field<&CosmeticSettingsItem::CosmeticCurrencyText>, Field<&CosmeticSettingsItem::MoneyText>,
                         Field<&CosmeticSettingsItem::SelectedText>, Field<&CosmeticSettingsItem::NameText>,
                         Field<&CosmeticSettingsItem::DemoImages>, Field<&CosmeticSettingsItem::Background>,
                         Field<&CosmeticSettingsItem::SelectedSprite>>;

  void OnScrollRecycle(int index, std::shared_ptr<BaseRecycleScrollModel> model) override;

  void BuyClicked(bool isIAP);
  void SelectClicked();
  using Actions = Methods<Method<&CosmeticSettingsItem::BuyClicked>, Method<&CosmeticSettingsItem::SelectClicked>>;

 private:
  void ShowSamples(const TileData& faces);

  std::shared_ptr<CosmeticSettingsItemModel> model_;
};

}  // namespace quillon
