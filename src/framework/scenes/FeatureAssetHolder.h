/*
 * Bundles the sprites of one feature in a single record, with separate ones for small and standard
 * popups. Each sprite is declared as a field and listed again in Members, so a new one has to be
 * added in both places.
 */
#pragma once
#include "engine/draw/Art.h"
#include "framework/scenes/BaseAssetHolder.h"

namespace quillon {

/// The pictures with which a downloaded feature dresses its popups and its icon.
struct FeatureAssetHolder : BaseAssetHolder {
  // Lets a derived holder be deleted through a FeatureAssetHolder pointer. BaseAssetHolder has no
  // virtual destructor, so a pointer to that type must not be used for deleting.
  virtual ~FeatureAssetHolder() = default;

  SpriteRef SmallPopupBackground;
  SpriteRef StandardPopupBackground;
  SpriteRef StandardPopupCloseButton;
  SpriteRef StandardPopupHeaderBackground;
  SpriteRef SmallPopupInnerPanel;
  SpriteRef StandardPopupInnerPanel;
  SpriteRef PopupClockArea;
  SpriteRef IconBackground;
  SpriteRef IconImage;
  SpriteRef IconRibbon;
  SpriteRef Token;  ///< nobody reads it
  SpriteRef Currency;
  using Members =
      Fields<Field<&FeatureAssetHolder::SmallPopupBackground>, Field<&FeatureAssetHolder::StandardPopupBackground>,
             Field<&FeatureAssetHolder::StandardPopupCloseButton>,
             Field<&FeatureAssetHolder::StandardPopupHeaderBackground>,
             Field<&FeatureAssetHolder::SmallPopupInnerPanel>, Field<&FeatureAssetHolder::StandardPopupInnerPanel>,
             Field<&FeatureAssetHolder::PopupClockArea>, Field<&FeatureAssetHolder::IconBackground>,
             Field<&FeatureAssetHolder::IconImage>, Field<&FeatureAssetHolder::IconRibbon>,
             Field<&FeatureAssetHolder::Token>, Field<&FeatureAssetHolder::Currency>>;
};

}  // namespace quillon
