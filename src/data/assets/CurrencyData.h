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

  /// The first, if there is no such picture.
  const SpriteRef& PictureOf(std::int32_t avatar) const {
    return AvatarSprites.at(std::size_t(avatar) < AvatarSprites.size() ? std::size_t(avatar) : 0);
  }
};

}  // namespace quillon
