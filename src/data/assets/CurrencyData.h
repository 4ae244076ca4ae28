#pragma once
#include <vector>

#include "engine/core/Fields.h"
#include "engine/draw/Art.h"
#include "events/kinds/CurrencyType.h"

namespace quillon {

/// What each currency looks like.
struct CurrencyData {
  struct CurrencyAssetData {
    quillon::CurrencyType CurrencyType{};
    SpriteRef Sprite;

    using Members = Fields<Field<&CurrencyAssetData::CurrencyType>, Field<&CurrencyAssetData::Sprite>>;
  };

  std::vector<CurrencyAssetData> Currencies;  ///< all but likes, which are a common picture

  using Members = Fields<Field<&CurrencyData::Currencies>>;

  SpriteRef GetCurrencySprite(CurrencyType type) const;
};

/// What players can look like, by number.
struct AvatarData {
  std::vector<SpriteRef> AvatarSprites;

  using Members = Fields<Field<&AvatarData::AvatarSprites>>;
};

}  // namespace quillon
