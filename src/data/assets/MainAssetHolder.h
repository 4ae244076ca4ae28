#pragma once
#include <cstdint>
#include <memory>
#include <string>

#include "data/assets/AssetHolders.h"
#include "data/assets/SFXConfig.h"
#include "engine/core/ClassState.h"
#include "events/kinds/SpecialOfferType.h"
#include "framework/utils/SerializableDictionary.h"

namespace quillon {

/// Which game this is: another one is made of the same code.
enum class GameName : std::int32_t { None, Quillon, Brastow };

/// How the shop shows a kind of special offer.
struct SpecialOfferUIData {
  std::string BundleNameLocalizationKey;
  SpriteRef BackgroundSprite;
  SpriteRef ClockAreaSprite;
  SpriteRef OfferSpecificImage;

  using Members =
      Fields<Field<&SpecialOfferUIData::BundleNameLocalizationKey>, Field<&SpecialOfferUIData::BackgroundSprite>,
             Field<&SpecialOfferUIData::ClockAreaSprite>, Field<&SpecialOfferUIData::OfferSpecificImage>>;
};

/// The way to all art and sounds that designers exchange.
struct MainAssetHolder {
  std::string PackageName;  ///< the application's id
  Asset<quillon::CommonAssetHolder> CommonAssetHolder;
  Asset<quillon::GameplayAssetHolder> GameplayAssetHolder;
  Asset<quillon::MetaAssetHolder> MetaAssetHolder;
  Asset<quillon::PopupAssetHolder> PopupAssetHolder;
  Asset<quillon::SplashAssetHolder> SplashAssetHolder;
  Asset<SFXConfig> SfxConfig;
  std::string ShopData;  ///< the name of the catalogue, which `ShopData::Current` reads
  SerializableDictionary<SpecialOfferType, SpecialOfferUIData> SpecialOfferUIDatas;

  using Members = Fields<Field<&MainAssetHolder::PackageName>, Field<&MainAssetHolder::CommonAssetHolder>,
                         Field<&MainAssetHolder::GameplayAssetHolder>, Field<&MainAssetHolder::MetaAssetHolder>,
                         Field<&MainAssetHolder::PopupAssetHolder>, Field<&MainAssetHolder::SplashAssetHolder>,
                         Field<&MainAssetHolder::SfxConfig>, Field<&MainAssetHolder::ShopData>,
                         Field<&MainAssetHolder::SpecialOfferUIDatas>>;

  /// The one that came with `ContentDownloader`.
  static inline ClassState<std::shared_ptr<MainAssetHolder>> Current;
  // None before the content is there.
  static std::shared_ptr<MainAssetHolder> GetMainAssetHolder() { return *Current; }
  static std::shared_ptr<quillon::CommonAssetHolder> GetCommonAssetHolder();
  static std::shared_ptr<quillon::GameplayAssetHolder> GetGameplayAssetHolder();
  static std::shared_ptr<quillon::MetaAssetHolder> GetMetaAssetHolder();
  static std::shared_ptr<quillon::PopupAssetHolder> GetPopupAssetHolder();
  static std::shared_ptr<quillon::SplashAssetHolder> GetSplashAssetHolder();

  GameName GetGameName() const;
};

}  // namespace quillon
