#pragma once
#include <string>
#include <vector>

#include "events/GameplayEvents.h"
#include "gameplay/board/obstacles/ObstacleBehaviour.h"

namespace quillon {

// All kinds of obstacles. No level has any of them yet.

/// A layer over the tile that breaks when enough tiles beside it were taken.
class LayerObstacleTile : public ObstacleBehaviour {
 public:
  void Init() override;
  void NeighbourCollected(Direction side) override;
  void ClearObstacle() override;

 protected:
  struct Kind {
    std::int32_t Layers;
    Sounds Crack, Break;
    std::size_t BreakParticle;
  };
  LayerObstacleTile(std::shared_ptr<const quillon::ObstacleData> data, TileItem& tile, const Kind& kind)
      : ObstacleBehaviour(std::move(data), tile), kind_(kind) {}
  std::int32_t ClosedPriority() const override { return kind_.Layers == 1 ? 4 : 6; }

 private:
  Kind kind_;
};

struct SeeThroughObstacleTileX1 final : LayerObstacleTile {
  SeeThroughObstacleTileX1(std::shared_ptr<const quillon::ObstacleData> data, TileItem& tile)
      : LayerObstacleTile(std::move(data), tile, {1, Sounds::Jelly, Sounds::Jelly, 0}) {}
};
struct SeeThroughObstacleTileX2 final : LayerObstacleTile {
  SeeThroughObstacleTileX2(std::shared_ptr<const quillon::ObstacleData> data, TileItem& tile)
      : LayerObstacleTile(std::move(data), tile, {2, Sounds::Ice, Sounds::Ice2, 0}) {}
};
struct MatteObstacleTileX1 final : LayerObstacleTile {
  MatteObstacleTileX1(std::shared_ptr<const quillon::ObstacleData> data, TileItem& tile)
      : LayerObstacleTile(std::move(data), tile, {1, Sounds::Grass, Sounds::Grass, 0}) {}
};
struct MatteObstacleTileX2 final : LayerObstacleTile {
  MatteObstacleTileX2(std::shared_ptr<const quillon::ObstacleData> data, TileItem& tile)
      : LayerObstacleTile(std::move(data), tile, {2, Sounds::Crate, Sounds::Crate2, 1}) {}
};

/// Glass: it breaks when three tiles were taken, wherever they lay, while nothing lies on it.
class SeeThroughObstacleTileX3 final : public ObstacleBehaviour, public IEventReceiver<GameplayEvents::TileCollected> {
 public:
  using ObstacleBehaviour::ObstacleBehaviour;
  void Init() override;
  void ClearObstacle() override;
  void OnEvent(GameplayEvents::TileCollected e) override;

 private:
  std::int32_t ClosedPriority() const override { return 10; }
};

/// Lies on its face until the layer above it is gone.
class FlippedObstacleTile final : public ObstacleBehaviour {
 public:
  using ObstacleBehaviour::ObstacleBehaviour;
  void HigherLayerCleared();

 private:
  std::int32_t ClosedPriority() const override { return 4; }
};

/// Shows its face only when it is taken.
class MysteryTile final : public ObstacleBehaviour {
 public:
  using ObstacleBehaviour::ObstacleBehaviour;
  void Init() override;
  void Collect() override { FlipTile(); }
  void FlipTile();

 private:
  std::int32_t ClosedPriority() const override { return 4; }
};

/// Framed on some sides: a tile has to be taken on each of them.
class FrameObstacleTile final : public ObstacleBehaviour {
 public:
  using ObstacleBehaviour::ObstacleBehaviour;
  void Init() override;
  void NeighbourCollected(Direction side) override;

  /// Whether a sum of sides holds one.
  static bool CheckFrameDirection(Direction side, std::int32_t sides);
  bool CheckFrameDirection(Direction side) const { return CheckFrameDirection(side, frameInt_); }

 private:
  std::int32_t ClosedPriority() const override { return 10; }
  /// Those that are left. Answers how many.
  std::int32_t ShowSides() const;

  std::int32_t frameInt_ = 0;  ///< the sides that are left
};

/// A cage, or a curtain, that opens and closes with every tile taken.
class CageTile final : public ObstacleBehaviour, public IEventReceiver<GameplayEvents::TileCollected> {
 public:
  using ObstacleBehaviour::ObstacleBehaviour;
  void Init() override;
  void Collect() override { DisableCageSkeleton(); }
  void SetPickPriority(bool initialize) override;
  void OnEvent(GameplayEvents::TileCollected e) override;

  /// Under others it is dark, as its tile is.
  void SetCageSkin(bool locked);
  void DisableCageSkeleton();

 private:
  std::int32_t ClosedPriority() const override { return 8; }
  bool KeepsPriority() const override { return true; }
  /// Opens or closes it. As a skeleton it takes its time for that.
  void SetCaged(bool isCaged);

  bool isCaged_ = false;
};

/// Zipped to other tiles. It can be taken all the same.
class TetheredObstacleTile final : public ObstacleBehaviour {
 public:
  using ObstacleBehaviour::ObstacleBehaviour;
  void Init() override;

 private:
  std::int32_t ClosedPriority() const override { return 12; }
  bool KeepsPriority() const override { return true; }
};

/// The tile that gives time in levels against the clock. No level is played so today.
class ChronoTile final : public TileBehaviourBase {
 public:
  using TileBehaviourBase::TileBehaviourBase;
  void SetPickPriority(bool initialize) override;
};

}  // namespace quillon
