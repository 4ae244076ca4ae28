/*
 * Finds a currency's picture: likes come from the common asset holder, others from the first entry
 * of their type.
 */
#include "data/assets/CurrencyData.h"

#include <algorithm>

#include "data/assets/MainAssetHolder.h"

namespace quillon {

SpriteRef CurrencyData::GetCurrencySprite(CurrencyType type) const {
  if (type == CurrencyType::Like) {
    // Without the holder, as without an entry below, the result is an empty `SpriteRef`.
    const auto common = MainAssetHolder::GetCommonAssetHolder();
    return common ? common->LikeIcon : SpriteRef();
  }
  auto found = std::ranges::find(Currencies, type, &CurrencyAssetData::CurrencyType);
  return found == Currencies.end() ? SpriteRef() : found->Sprite;
}

}  // namespace quillon
