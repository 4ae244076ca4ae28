#pragma once
#include "shop/catalogue/ShopData.h"
#include "shop/views/ShopBasePackageController.h"

namespace quillon {

/// Sells a set of faces for money, from its row in their list.
class CosmeticTileItemPackageController : public ShopBasePackageController {
 public:
  /// Takes the catalogue's package of this set, as one that is sold in a popup at home.
  void InitializeTileSet(std::int32_t tileSetIndex) {
    const auto catalogue = ShopData::Current();
    Initialize(catalogue ? catalogue->TileSetOf(tileSetIndex) : nullptr, {.IsPopup = true, .IsMeta = true});
  }
};

}  // namespace quillon
