#pragma once

#include "framework/core/MorvelSubscriber.h"

namespace quillon {

/// Sells a set of faces for money, from its row in their list.
///
/// Unfinished: it isn't one of the shop's package views yet, and asks the store for nothing.
class CosmeticTileItemPackageController : public MorvelSubscriber {
 public:
  /// Takes the catalogue's package of this set, as one that is sold in a popup at home.
  void InitializeTileSet(std::int32_t /*tileSetIndex*/) {}
  void PurchaseClick() {}
};

}  // namespace quillon
