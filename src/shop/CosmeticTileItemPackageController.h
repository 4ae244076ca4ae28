#pragma once
#include "engine/scene/Object.h"
#include "framework/widgets/MorvelButton.h"
#include "shop/catalogue/ShopData.h"
#include "shop/views/ShopBasePackageController.h"

namespace quillon {

/// Sells a set of faces for money, from its row in their list.
class CosmeticTileItemPackageController : public ShopBasePackageController {
 public:
  /// Takes the catalogue's package of this set, as one that is sold in a popup at home. One that isn't on sale has no
  /// button.
  void InitializeTileSet(std::int32_t tileSetIndex) {
    const auto catalogue = ShopData::Current();
    const auto package = catalogue ? catalogue->TileSetOf(tileSetIndex) : nullptr;
    Initialize(package, {.IsPopup = true, .IsMeta = true});
    PurchaseButton->Owner().SetActive(package && catalogue->IsOnSale(*package));
  }
};

}  // namespace quillon
