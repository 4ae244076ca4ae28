#pragma once
#include "engine/core/ClassState.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/ui/Text.h"
#include "events/SceneLevelCreatorEvents.h"
#include "gameplay/board/TileItem.h"

namespace quillon {

/// A tile in the level editor. It shows what a designer wants to know of it: its layer, kind or item id in writing, its
/// kind and item id as pictures, whether a higher tile lies on it, and whether it is selected.
class LevelCreatorTile : public TileItem,
                         public IMorvelClickable,
                         public IEventReceiver<SceneLevelCreatorEvents::TileDisplayToggled>,
                         public IEventReceiver<SceneLevelCreatorEvents::ShowDisplayToggled>,
                         public IEventReceiver<SceneLevelCreatorEvents::TileSelected> {
 public:
  Ref<Text> TileLayerNo;
  Ref<SpriteRenderer> TypeImage;
  Ref<SpriteRenderer> IdImage;
  Ref<SpriteRenderer> TileMask;  ///< darkens a tile that others lie on
  using Members = Fields<TileItem::Members, Field<&LevelCreatorTile::TileLayerNo>, Field<&LevelCreatorTile::TypeImage>,
                         Field<&LevelCreatorTile::IdImage>, Field<&LevelCreatorTile::TileMask>>;

  void Initialize(Setup setup) override;
  void ResetTile() override;

  // After its record has changed.
  void SetLevelCreatorDisplay();
  void SetTileTypeSprite();
  void SetIdSprite();
  void SetTileColor();
  /// After it was moved to another cell of a grid with so many.
  void Settle(std::int32_t gridCount);
  /// Tiles above the layer that is edited let the others shine through.
  void AdjustOpacity(bool upLayer);

  void OnClick(ClickType type) override { TileItem::OnClick(type); }
  void OnClickRelease(ClickType /*type*/, bool /*sameObject*/) override {}

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnEvent(SceneLevelCreatorEvents::TileDisplayToggled e) override;
  void OnEvent(SceneLevelCreatorEvents::ShowDisplayToggled e) override;
  void OnEvent(SceneLevelCreatorEvents::TileSelected e) override;

  void MeetOthers();
  void LeaveOthers();
  void ChangeContact(LevelCreatorTile& other, bool touches);

  // What all tiles of the editor show.
  static inline ClassState<bool> showId_, showType_, showLayerNo_;

  std::vector<Ref<LevelCreatorTile>> contacts_;  ///< tiles in sight that overlap it
  bool showingLayer_ = true;
  bool showingType_ = false;
  bool upLayer_ = false;
  bool isSelected_ = false;
};

}  // namespace quillon
