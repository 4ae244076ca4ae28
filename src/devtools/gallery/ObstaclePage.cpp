/*
 * Sets out one sample tile for each obstacle in a table and lets a button act as if tiles beside
 * them were taken. OnStarted makes a tile and its behaviour from each entry. TakeTile then calls
 * the behaviours directly, one side at a time, and taken_ remembers how far the round has come.
 */
#include "devtools/gallery/ObstaclePage.h"

#include "engine/core/EnumNames.h"
#include "engine/scene/Instantiate.h"
#include "engine/ui/Text.h"
#include "gameplay/board/TileItem.h"
#include "gameplay/board/obstacles/ObstacleTiles.h"

namespace quillon {
namespace {

// TakeTile goes through the sides in this order.
constexpr Direction Sides[] = {Direction::Left, Direction::Up, Direction::Right, Direction::Down};
constexpr std::int32_t AllSides = 17;

// Gives every constructor the same plain function signature, so that a constant table can hold
// pointers to them.
template <class T>
std::unique_ptr<ObstacleBehaviour> Make(std::shared_ptr<const ObstacleData> data, TileItem& tile) {
  return std::make_unique<T>(std::move(data), tile);
}

struct Kind {
  TileType Type;
  std::unique_ptr<ObstacleBehaviour> (*MakeObstacle)(std::shared_ptr<const ObstacleData>, TileItem&);
  // The two cage kinds that set this are in the table twice, once open and once covered from the
  // start.
  bool IsCovered = false;
};
constexpr Kind Kinds[] = {
    {TileType::SeeThroughTileX1, Make<SeeThroughObstacleTileX1>},
    {TileType::SeeThroughTileX2, Make<SeeThroughObstacleTileX2>},
    {TileType::SeeThroughTileX3, Make<SeeThroughObstacleTileX3>},
    {TileType::MatteObstacleX1, Make<MatteObstacleTileX1>},
    {TileType::MatteObstacleX2, Make<MatteObstacleTileX2>},
    {TileType::FlippedObstacle, Make<FlippedObstacleTile>},
    {TileType::MysteryTile, Make<MysteryTile>},
    {TileType::FrameObstacle, Make<FrameObstacleTile>},
    {TileType::CageSeeThroughTile, Make<CageTile>},
    {TileType::CageMatteTile, Make<CageTile>},
    {TileType::CageMysteryTile, Make<CageTile>},
    {TileType::TetheredTile, Make<TetheredObstacleTile>},
    {TileType::CageSeeThroughTile, Make<CageTile>, /*IsCovered=*/true},
    {TileType::CageMatteTile, Make<CageTile>, /*IsCovered=*/true},
};

}  // namespace

ObstaclePage::ObstaclePage() = default;
// Defined here, where ObstacleBehaviour is a complete type, as destroying a unique_ptr to it
// requires.
ObstaclePage::~ObstaclePage() = default;

void ObstaclePage::OnStarted() {
  for (const Kind& kind : Kinds) {
    auto data = Assets::Find<ObstacleData>(EnumName(kind.Type));
    // A kind without an asset under its enum name gets no sample, so positions in obstacles_ need
    // not match those in Kinds.
    if (!data) continue;
    Object& sample = Instantiate(*Sample, Samples.Get());
    sample.GetInChildren<Text>()->SetKey(data->NameKey);
    auto& tile = *sample.GetInChildren<TileItem>();
    auto record = std::make_shared<TileItemData>();
    record->Type = kind.Type;
    record->FrameInt = AllSides;
    tile.Initialize({.Data = record,
                     .Scale = tile.Place().LocalScale().x,
                     .IsCreatorMode = true,
                     .MaskedFromStart = kind.IsCovered});
    if (kind.IsCovered) tile.SetTileMaskAlpha();
    tile.SetSortingOrder(0, true);
    tile.SetSprite(SpriteRef("face/strawberry"), 1);
    // The behaviour is made last, when the tile it refers to has its data, mask and sprite.
    obstacles_.push_back(kind.MakeObstacle(data, tile));
    obstacles_.back()->Init();
  }
}

/// Only the samples hear of it: no level is played here. After a tile on each side, all start again.
void ObstaclePage::TakeTile() {
  // Four clicks report left, up, right and down; the fifth only starts the samples again. The test
  // comes before Sides is indexed, as taken_ is then 4.
  if (taken_ == std::size(Sides)) {
    for (const auto& obstacle : obstacles_) obstacle->Init();
    taken_ = 0;
    return;
  }
  for (const auto& obstacle : obstacles_) {
    obstacle->NeighbourCollected(Sides[taken_]);
    // The cast gives null for obstacles that do not listen to this event, and they are passed
    // over.
    if (auto* listener = dynamic_cast<IEventReceiver<GameplayEvents::TileCollected>*>(obstacle.get())) {
      listener->OnEvent({});
    }
    // These two kinds are also called by their own methods, so that they respond without a higher
    // layer or a collected tile.
    if (auto* flipped = dynamic_cast<FlippedObstacleTile*>(obstacle.get())) flipped->HigherLayerCleared();
    if (auto* mystery = dynamic_cast<MysteryTile*>(obstacle.get())) mystery->Collect();
  }
  ++taken_;
}

}  // namespace quillon
