/*
 * Sorts the tiles of a board by where they rest into a tree of rectangles, so that a tap is
 * checked against few of them. Insert carries a tile down to the leaves that its resting bounds
 * touch, and links it there with the tiles it covers or that cover it. A leaf that gets too full
 * is split and hands its tiles on. FindTile goes down to one leaf and picks from its list; without
 * a root, before InitQuadTree or after ClearQuadTree, it gives null.
 */
#include "gameplay/board/QuadTreeManager.h"

#include "engine/draw/Camera.h"
#include "gameplay/rules/BoardLayout.h"

namespace quillon {
namespace {

// Tiles that only touch an edge count too.
bool Reaches(const Rect& area, Vec2 point) {
  return point.x >= area.x && point.x <= area.High().x && point.y >= area.y && point.y <= area.High().y;
}

bool Touch(const Rect& a, const Rect& b) {
  return a.x <= b.High().x && b.x <= a.High().x && a.y <= b.High().y && b.y <= a.High().y;
}

}  // namespace

void QuadNode::Insert(TileItem& tile) {
  if (!Touch(bounds_, tile.RestingBounds()) || std::ranges::count(tiles_, Ref(tile))) return;
  if (!IsLeaf()) {
    for (auto& node : nodes_) node->Insert(tile);
    return;
  }
  // Linked before it goes into the list, so that it isn't compared with itself.
  LinkTiles(tile);
  tiles_.push_back(tile);
  // The 17th tile splits a leaf, but at level 4 the list just goes on growing.
  if (tiles_.size() > MAX_OBJECTS && level_ < MAX_LEVEL) Split();
}

void QuadNode::Split() {
  Vec2 half = bounds_.Size() / 2;
  // i % 2 picks the column and i / 2 the row: with bounds from 0,0 to 8,8, part 3 begins at 4,4.
  for (int i = 0; i < 4; ++i) {
    Vec2 corner = bounds_.Low() + half * Vec2{float(i % 2), float(i / 2)};
    nodes_[std::size_t(i)] = std::make_unique<QuadNode>(level_ + 1, Rect::FromCorners(corner, corner + half));
  }
  // A tile that lies across a cut goes into more than one part. Insert links it anew there, so the
  // same pair can reach SetChild and SetParent more than once.
  for (const Ref<TileItem>& tile : std::exchange(tiles_, {})) {
    for (auto& node : nodes_) {
      if (tile) node->Insert(*tile);
    }
  }
}

void QuadNode::LinkTiles(TileItem& tile) const {
  const BoardLayout::Place place = PlaceOf(*tile.TileItemData);
  for (const Ref<TileItem>& other : tiles_) {
    if (!other || !other->TileItemData) continue;
    const BoardLayout::Place otherPlace = PlaceOf(*other->TileItemData);
    if (Covers(place, otherPlace)) tile.SetChild(*other, true);
    if (Covers(otherPlace, place)) tile.SetParent(*other, true);
  }
}

void QuadNode::Remove(TileItem& tile) {
  std::erase(tiles_, Ref(tile));
  if (IsLeaf()) return;
  // The tile may sit in several leaves, so the search doesn't stop at the first.
  for (auto& node : nodes_) node->Remove(tile);
}

void QuadNode::Clear() {
  tiles_.clear();
  nodes_ = {};
}

void QuadNode::Move(Vec2 distance) {
  bounds_ = Rect::FromCorners(bounds_.Low() + distance, bounds_.High() + distance);
  if (IsLeaf()) return;
  for (auto& node : nodes_) node->Move(distance);
}

const QuadNode* QuadNode::FindDeepestQuadOnPosition(Vec2 position) const {
  if (!Reaches(bounds_, position)) return nullptr;
  if (IsLeaf()) return this;
  for (auto& node : nodes_) {
    // On a shared edge the first part wins. A tile that reaches a point on the edge touches both
    // parts, so it is in either list.
    if (const QuadNode* found = node->FindDeepestQuadOnPosition(position)) return found;
  }
  return this;
}

TileItem* QuadNode::FindClosestHighestLayerTile(const QuadNode* quad, Vec2 position) {
  if (!quad) return nullptr;
  TileItem* best = nullptr;
  auto distance = [&](const TileItem& tile) { return (tile.TileInitialPosition.Flat() - position).Length(); };
  for (const Ref<TileItem>& tile : quad->tiles_) {
    if (!tile || !tile->TileItemData || !Reaches(tile->RestingBounds(), position)) continue;
    std::int32_t layer = tile->TileItemData->Layer;
    // The layer counts before the distance: layer 3 at 0.4 beats layer 2 at 0.1.
    if (!best || layer > best->TileItemData->Layer ||
        (layer == best->TileItemData->Layer && distance(*tile) < distance(*best))) {
      best = tile.Get();
    }
  }
  return best;
}

void QuadTreeManager::InitQuadTree() {
  Camera* camera = Camera::Main();
  if (!camera) return;
  // Boards are as wide as they are high at most.
  Vec2 center = camera->Place().Position().Flat(), reach{camera->Size, camera->Size};
  *root_ = std::make_shared<quillon::QuadNode>(0, Rect::FromCorners(center - reach, center + reach));
}

void QuadTreeManager::ClearQuadTree() { root_->reset(); }

TileItem* QuadTreeManager::FindTile(Vec2 position) {
  const quillon::QuadNode* root = QuadNode();
  return root ? quillon::QuadNode::FindClosestHighestLayerTile(root->FindDeepestQuadOnPosition(position), position)
              : nullptr;
}

}  // namespace quillon
