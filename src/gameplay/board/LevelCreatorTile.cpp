/*
 * Keeps an editor tile's look in step with its record, the shared display switches, the selection
 * and the tiles that overlap it. Contacts are kept on both sides: MeetOthers enters each pair in
 * both tiles, LeaveOthers takes it out again, and ChangeContact derives the mask from the drawing
 * orders. SetTileColor then redraws the pictures and tints from the current state. A moved tile
 * needs its new position before Settle is called.
 */
#include "gameplay/board/LevelCreatorTile.h"

#include "data/Game.h"
#include "devtools/editor/LevelCreatorSpriteManager.h"
#include "engine/core/Text.h"
#include "gameplay/board/TileGenerator.h"
#include "gameplay/board/TilePicture.h"

namespace quillon {

static constexpr Color CollectableObstacleColor{1, 1, 1, 0.9f};

void LevelCreatorTile::Initialize(Setup setup) {
  TypeImage->Place().SetLocalPosition({});
  // Its parts lie on it, and below the next layer.
  TileLayerNo->Order = TypeImage->Order = IdImage->Order = TileMask->Order = TileSortingOrder;
  TileItem::Initialize(std::move(setup));
  TileLayerNo->SetEnabled(isCreatorMode_ && *showLayerNo_);
  upLayer_ = false;
  MeetOthers();
}

void LevelCreatorTile::ResetTile() {
  TileItem::ResetTile();
  isSelected_ = false;
  TypeImage->Place().SetLocalPosition({});
  TypeImage->Sprite = IdImage->Sprite = {};
}

// What it shows.

void LevelCreatorTile::SetLevelCreatorDisplay() {
  if (!isCreatorMode_ || !TileItemData) return;
  SetTileColor();
  // The layer wins over the type, and the id is shown when neither is asked for; an id of 0 gives
  // NaN.
  TileLayerNo->SetContent(showingLayer_   ? JoinText("L", TileItemData->Layer)
                          : showingType_  ? JoinText("T", std::int32_t(TileItemData->Type))
                          : ItemId() != 0 ? JoinText("ID", ItemId())
                                          : "NaN");
}

void LevelCreatorTile::SetTileColor() {
  if (!TileItemData) return;
  SetTileTypeSprite();
  SetIdSprite();
  TileLayerNo->SetEnabled(*showLayerNo_);
  TileMask->SetEnabled(isMaskActive_);
  const bool isShownById = *showId_ && ItemId() >= 1;
  const float light = isSelected_ ? 0.2f : 1;
  // Upper tiles are at 0.6 and others at 1; while the id picture stands in for the tile's own,
  // they drop to 0 and 0.2.
  const float opacity = upLayer_ ? (isShownById ? 0 : 0.6f) : (isShownById ? 0.2f : 1);
  TileImageNew->Tint = {light, light, light, opacity};
  Shadow->Tint = White.WithAlpha(opacity);
}

void LevelCreatorTile::SetIdSprite() {
  const std::vector<SpriteRef>& pictures = *LevelCreatorSpriteManager::idSprites;
  const std::int32_t id = ItemId();
  IdImage->SetEnabled(*showId_);
  // Ids count from 1 and pictures from 0, so id 3 takes the picture at 2. Id 0 and ids beyond the
  // list show nothing.
  IdImage->Sprite = id >= 1 && id <= std::ssize(pictures) ? pictures[std::size_t(id) - 1] : SpriteRef();
  IdImage->Tint = White.WithAlpha(upLayer_ ? 0.5f : 1);
}

void LevelCreatorTile::SetTileTypeSprite() {
  TypeImage->SetEnabled(*showType_);
  const LevelCreatorSpriteManager* pictures = LevelCreatorSpriteManager::Instance();
  if (!*showType_ || !TileItemData || !pictures) return;
  const quillon::TileType type = TileItemData->Type;
  const bool isOpen = TileItemData->InitiallyCollectable;
  const auto open = pictures->collectableObstacleSprites.find(type);
  // An open obstacle without a picture of its own falls back to the one for its type, and a type
  // beyond the list shows none.
  if (isOpen && open != pictures->collectableObstacleSprites.end()) {
    TypeImage->Sprite = open->second;
  } else {
    const auto kind = std::size_t(type);
    TypeImage->Sprite = kind < pictures->obstacleSprites.size() ? pictures->obstacleSprites[kind] : SpriteRef();
  }

  // The lock of an open cage hangs below it.
  const bool isOpenCage =
      isOpen && (type == quillon::TileType::CageMatteTile || type == quillon::TileType::CageSeeThroughTile);
  TypeImage->Tint = isOpenCage ? CollectableObstacleColor : White;
  TypeImage->Place().SetLocalPosition({0, isOpenCage ? -0.5f : 0, 0});
  TypeImage->Place().SetLocalScale(type == quillon::TileType::TetheredTile                  ? 0.4f
                                   : isOpenCage && type == quillon::TileType::CageMatteTile ? 0.25f
                                   : isOpenCage                                             ? 1
                                                                                            : 0.9f);
}

void LevelCreatorTile::AdjustOpacity(bool upLayer) {
  upLayer_ = upLayer;
  SetTileColor();
}

void LevelCreatorTile::OnEvent(SceneLevelCreatorEvents::TileDisplayToggled e) {
  if (!TileItemData) return;
  showingLayer_ = e.ShowLayers;
  showingType_ = !e.ShowLayers && e.ShowType;
  SetLevelCreatorDisplay();
}

void LevelCreatorTile::OnEvent(SceneLevelCreatorEvents::ShowDisplayToggled e) {
  if (!TileItemData) return;
  *showId_ = e.Tiles;
  *showType_ = e.Obstacles;
  *showLayerNo_ = e.LayerNo;
  SetTileColor();
}

void LevelCreatorTile::OnEvent(SceneLevelCreatorEvents::TileSelected e) {
  if (!TileItemData) return;
  // Selection is worked out anew from the whole list, so a tile dropped from it lights up again
  // without an event of its own.
  isSelected_ = e.TileItem && e.SelectedTiles && std::ranges::count(*e.SelectedTiles, Ref<TileItem>(this)) > 0;
  SetTileColor();
}

// What lies on it.

void LevelCreatorTile::OnEnabled() {
  TileItem::OnEnabled();
  MeetOthers();
}

void LevelCreatorTile::OnDisabled() {
  TileItem::OnDisabled();
  LeaveOthers();
}

void LevelCreatorTile::Settle(std::int32_t gridCount) {
  // The order comes first because contacts are compared by it. Old neighbours are left next, and
  // the mask is cleared by hand since LeaveOthers doesn't recompute it and ChangeContact may keep
  // it.
  SetSortingOrder(gridCount, TileItemData->Layer, TileItemData->GridData);
  TileLayerNo->Order = TypeImage->Order = IdImage->Order = TileMask->Order = TileSortingOrder;
  LeaveOthers();
  isMaskActive_ = false;
  if (IsActive()) MeetOthers();
  SetTileColor();
}

void LevelCreatorTile::LeaveOthers() {
  for (const Ref<LevelCreatorTile>& other : std::exchange(contacts_, {})) {
    if (other) other->ChangeContact(*this, false);
  }
}

void LevelCreatorTile::MeetOthers() {
  if (!TileItemData) return;
  constexpr float edge = 0.01f;  // tiles side by side only touch
  const Vec2 place = Place().Position().Flat();
  for (const Ref<TileItem>& tile : PlayedGame().TileGenerator->GetTileItemsOfPhase(TileItemData->Phase)) {
    auto* other = dynamic_cast<LevelCreatorTile*>(tile.Get());
    if (!other || other == this || !other->IsActive()) continue;
    const Vec2 distance = other->Place().Position().Flat() - place;
    // Tiles overlap when they are closer than one tile on both axes. With a DefaultScale of 1, an
    // offset of (0.5, 0.5) counts and one of (1, 0) doesn't.
    if (std::max(std::abs(distance.x), std::abs(distance.y)) > DefaultScale - edge) continue;
    ChangeContact(*other, true);
    other->ChangeContact(*this, true);
  }
}

void LevelCreatorTile::ChangeContact(LevelCreatorTile& other, bool touches) {
  // Erasing first keeps each neighbour in the list once, though Initialize and OnEnabled may both
  // report it.
  std::erase(contacts_, Ref(other));
  if (touches) contacts_.push_back(other);
  constexpr std::int32_t nextLayer = 200;  // in the order of drawing, layers are further apart than tiles of one
  const bool isCovered = std::ranges::any_of(contacts_, [&](const Ref<LevelCreatorTile>& tile) {
    return tile->TileSortingOrder > TileSortingOrder + nextLayer;
  });
  const bool covers = std::ranges::any_of(contacts_, [&](const Ref<LevelCreatorTile>& tile) {
    return tile->TileSortingOrder < TileSortingOrder - nextLayer;
  });
  // Orders 1000 and 1300 are layers apart, so the lower tile is masked; 1000 and 1150 belong to
  // one layer. If only such neighbours remain, the mask stays as it was.
  if (isCovered || covers || contacts_.empty()) isMaskActive_ = isCovered;
  SetTileColor();
}

}  // namespace quillon
