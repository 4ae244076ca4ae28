#pragma once
#include <array>
#include <memory>

#include "engine/core/ClassState.h"
#include "gameplay/board/TileItem.h"

namespace quillon {

/// A part of the board, and the tiles that reach into it. One that holds many is cut into four.
///
/// Tiles are looked for where they rest, wherever a finger has pulled them meanwhile.
class QuadNode {
 public:
  static constexpr std::size_t MAX_OBJECTS = 16;
  static constexpr int MAX_LEVEL = 4;

  QuadNode(int level, Rect bounds) : level_(level), bounds_(bounds) {}

  /// Puts a tile in, and tells it and the tiles around it who covers whom.
  void Insert(TileItem& tile);
  /// Takes it out. It stays linked: `TileItem::RemoveFromQuads` does both.
  void Remove(TileItem& tile);
  /// For when all its tiles move by as much.
  void Move(Vec2 distance);

  /// The smallest part around a point of the world; none if it lies outside.
  const QuadNode* FindDeepestQuadOnPosition(Vec2 position) const;
  /// The tile to be seen at a point: the highest, of those the nearest.
  static TileItem* FindClosestHighestLayerTile(const QuadNode* quad, Vec2 position);

  // Nothing in this game calls these.
  void Clear();
  const TileList& HoldingTiles() const { return tiles_; }
  const Rect& Bounds() const { return bounds_; }

 private:
  bool IsLeaf() const { return !nodes_[0]; }
  void Split();
  void LinkTiles(TileItem& tile) const;

  int level_;
  Rect bounds_;
  std::array<std::unique_ptr<QuadNode>, 4> nodes_;
  TileList tiles_;
};

/// The tree of the board that is played.
class QuadTreeManager {
 public:
  /// Begins an empty one that reaches as far as the camera sees.
  static void InitQuadTree();
  static void ClearQuadTree();
  static quillon::QuadNode* QuadNode() { return root_->get(); }
  /// The tile under a finger; none beside the board.
  static TileItem* FindTile(Vec2 position);

 private:
  static inline ClassState<std::shared_ptr<quillon::QuadNode>> root_;
};

}  // namespace quillon
