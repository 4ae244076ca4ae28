#pragma once
#include <array>
#include <vector>

#include "Design.h"
#include "data/levels/LevelProblems.h"

namespace quillon {

/// The tiles of a level while it is being made: shapes are put on each other and side by side.
class Pile {
 public:
  /// Lays a shape on whatever lies in its place.
  void Put(const Part& part, const Shape& shape);
  /// Takes away a few tiles until all come out in threes: hidden ones if there are any, and on both sides alike.
  void MakeEven();
  PhaseData Phase() const;
  std::vector<BoardLayout::Place> Places() const;

 private:
  /// Tiles of one layer keep apart.
  class Layer {
   public:
    bool Has(int x, int y) const {
      return x >= 0 && y >= 0 && x < BoardColumns && y < BoardRows && tiles_[std::size_t(y)][std::size_t(x)];
    }
    /// Whether a tile here would overlap another one.
    bool Touches(int x, int y) const;
    /// Whether a tile covers this cell.
    bool Covers(int x, int y) const { return Has(x, y) || Has(x - 1, y) || Has(x, y - 1) || Has(x - 1, y - 1); }
    bool CoversAll(int x, int y) const {
      return Covers(x, y) && Covers(x + 1, y) && Covers(x, y + 1) && Covers(x + 1, y + 1);
    }
    bool Overlaps(const Layer& other) const;
    template <class Visit>
    void Each(Visit visit) const {
      for (int y = 0; y < BoardRows; y++) {
        for (int x = 0; x < BoardColumns; x++) {
          if (Has(x, y)) visit(x, y);
        }
      }
    }
    void Add(int x, int y);
    void Remove(int x, int y);
    int Count() const { return count_; }

   private:
    std::array<std::array<bool, BoardColumns>, BoardRows> tiles_{};
    int count_ = 0;
  };
  enum class Sight { Hidden, Covered, Free };
  /// One tile, or two that are each other's image.
  struct Group {
    std::size_t Layer;
    int X, Y, Size;
    Sight Seen;
  };

  class Stencil;

  // The steps in which one part is made, on a pile of its own.
  void LayBody(const Part& part, const Stencil& stencil);
  void LayFan(const Part& part, const Stencil& stencil);
  void LayColumns(const Part& part, const Stencil& stencil);
  void LaySkirt(const Part& part, const Stencil& stencil);
  void LayRise(const Part& part, const Stencil& stencil);
  /// Leaves so many percent of the hidden tiles.
  void Thin(int fullness);

  Layer& At(std::size_t layer);
  std::vector<Group> Groups() const;
  Sight SightOf(std::size_t layer, int x, int y) const;
  void Remove(const Group& group);

  std::vector<Layer> layers_;
};

}  // namespace quillon
