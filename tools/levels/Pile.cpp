#include "Pile.h"

#include <algorithm>
#include <span>
#include <string_view>

namespace quillon {
namespace {

/// How a layer may lie against the next one, in cells: half a tile off in both ways where the shape is wide enough,
/// else along a line of tiles.
constexpr std::pair<int, int> Shifts[] = {{1, 1}, {0, 1}, {1, 0}, {0, 0}};

/// A chance for each place that is the same on both sides of the board.
int Percent(int x, int y, std::size_t layer) {
  const auto column = std::uint32_t(std::abs(x - BoardColumns / 2));
  std::uint32_t hash = column * 73856093 ^ std::uint32_t(y) * 19349663 ^ std::uint32_t(layer) * 83492791;
  hash = (hash ^ hash >> 13) * 0x5bd1e995;
  return int((hash ^ hash >> 15) % 100);
}

}  // namespace

/// A shape at its place on the board, seen in cells.
class Pile::Stencil {
 public:
  Stencil(const Shape& shape, int x, int y)
      : shape_(shape),
        left_(BoardColumns / 2 - (shape.Width() - 1) + x),
        top_(BoardRows / 2 - (shape.Height() - 1) + y) {}

  char At(int x, int y) const { return shape_.At((x - left_) >> 1, (y - top_) >> 1); }
  /// Whether all four cells of a tile here are drawn with one of these letters.
  bool IsAll(int x, int y, std::string_view letters) const {
    auto is = [&](int column, int row) { return letters.find(At(column, row)) != letters.npos; };
    return is(x, y) && is(x + 1, y) && is(x, y + 1) && is(x + 1, y + 1);
  }
  bool IsOnOutline(int x, int y) const {
    return At(x - 2, y) == '.' || At(x + 2, y) == '.' || At(x, y - 2) == '.' || At(x, y + 2) == '.';
  }
  /// Visits the places of the drawing's rectangle that lie so many cells off its own tiles.
  template <class Visit>
  void Each(std::pair<int, int> shift, Visit visit) const {
    for (int y = top_ + shift.second; y < top_ + 2 * shape_.Height(); y += 2) {
      for (int x = left_ + shift.first; x < left_ + 2 * shape_.Width(); x += 2) visit(x, y);
    }
  }
  template <class Visit>
  void EachTile(Visit visit) const {
    Each({0, 0}, [&](int x, int y) {
      if (At(x, y) != '.') visit(x, y);
    });
  }

 private:
  const Shape& shape_;
  const int left_, top_;
};

void Pile::Put(const Part& part, const Shape& shape) {
  const Stencil stencil(shape, part.X, part.Y);
  Pile made;
  if (part.OnTop != Ends::None) {
    made.LayColumns(part, stencil);
  } else if (part.LeanX != 0 || part.LeanY != 0) {
    made.LayFan(part, stencil);
  } else {
    made.LayBody(part, stencil);
  }
  made.LaySkirt(part, stencil);
  made.LayRise(part, stencil);
  made.Thin(part.Fullness);

  std::size_t base = layers_.size();
  auto liesOn = [&](const Layer& lower) {
    return std::ranges::any_of(made.layers_, [&](const Layer& upper) { return upper.Overlaps(lower); });
  };
  while (base > 0 && !liesOn(layers_[base - 1])) base--;
  for (const Layer& layer : made.layers_) {
    if (layer.Count() == 0) continue;
    Layer& own = At(base++);
    layer.Each([&](int x, int y) { own.Add(x, y); });
  }
}

/// The top is the drawing itself. Below it every other layer lies like the top, and those between half a tile off.
void Pile::LayBody(const Part& part, const Stencil& stencil) {
  const auto lowest = std::size_t(part.Skirt), highest = lowest + std::size_t(part.Layers) - 1;
  for (std::size_t number = lowest; number < highest; number++) {
    for (const auto& shift : std::span(Shifts).last((highest - number) % 2 == 0 ? 1 : 4)) {
      stencil.Each(shift, [&](int x, int y) {
        if (stencil.IsAll(x, y, "#+o")) At(number).Add(x, y);
      });
    }
  }
  // What is drawn low shows the layer below. If that is a skirt, only holes do, or the outline would be lost.
  stencil.EachTile([&](int x, int y) {
    const bool canSink = highest > lowest || (part.Skirt > 0 && !stencil.IsOnOutline(x, y));
    if (stencil.At(x, y) != 'o' || !canSink) {
      At(highest).Add(x, y);
    } else if (highest > lowest) {
      At(highest - 1).Add(x, y);
    }
  });
  if (part.Rise > 0) return;
  for (const auto& shift : std::span(Shifts).first(3)) {
    stencil.Each(shift, [&](int x, int y) {
      if (stencil.IsAll(x, y, "+")) At(highest + 1).Add(x, y);
    });
  }
}

void Pile::LayFan(const Part& part, const Stencil& stencil) {
  for (int depth = 0; depth < part.Layers; depth++) {
    Layer& layer = At(std::size_t(part.Skirt + part.Layers - 1 - depth));
    stencil.EachTile([&](int x, int y) { layer.Add(x + depth * part.LeanX, y + depth * part.LeanY); });
  }
}

/// Each unbroken column of the drawing has a tile every half tile. A long one slopes to both ends from its middle.
void Pile::LayColumns(const Part& part, const Stencil& stencil) {
  constexpr int longestSlope = 10;
  stencil.EachTile([&](int x, int y) {
    if (stencil.At(x, y - 2) != '.') return;
    int steps = 1;
    while (stencil.At(x, y + 2 * steps) != '.') steps++;
    steps = 2 * steps - 1;
    const bool isTurn = part.OnTop == Ends::InTurns && (x - BoardColumns / 2) / 2 % 2 != 0;
    const int top = steps > longestSlope ? steps / 2 : part.OnTop == Ends::Lower || isTurn ? steps - 1 : 0;
    for (int step = 0; step < steps; step++) {
      At(std::size_t(part.Skirt + BoardRows - std::abs(step - top))).Add(x, y + step);
    }
  });
}

/// Each layer reaches half a tile further than the one above it, with round corners.
void Pile::LaySkirt(const Part& part, const Stencil& stencil) {
  for (int reach = 1; reach <= part.Skirt; reach++) {
    Layer& layer = At(std::size_t(part.Skirt - reach));
    for (int dy = -reach; dy <= reach; dy += 2) {
      for (int dx = -reach; dx <= reach; dx += 2) {
        if (dx * dx + dy * dy <= reach * reach + 1) stencil.EachTile([&](int x, int y) { layer.Add(x + dx, y + dy); });
      }
    }
  }
}

/// Each tile lies wholly on the layer below, but never on a single tile: so a pile narrows to a ridge, and that to a
/// peak.
void Pile::LayRise(const Part& part, const Stencil& stencil) {
  for (int step = 0; step < part.Rise && !layers_.empty(); step++) {
    Layer higher;
    for (auto [dx, dy] : Shifts) {
      stencil.Each({dx ^ step % 2, dy ^ step % 2}, [&](int x, int y) {
        if (layers_.back().CoversAll(x, y) && !layers_.back().Has(x, y)) higher.Add(x, y);
      });
    }
    if (higher.Count() == 0) return;
    layers_.push_back(higher);
  }
}

void Pile::Thin(int fullness) {
  if (fullness >= 100) return;
  for (std::size_t number = 0; number < layers_.size(); number++) {
    layers_[number].Each([&](int x, int y) {
      if (Percent(x, y, number) >= fullness && SightOf(number, x, y) == Sight::Hidden) layers_[number].Remove(x, y);
    });
  }
}

void Pile::MakeEven() {
  const std::vector<Group> groups = Groups();
  int extra = 0;
  for (const Group& group : groups) extra += group.Size;
  extra %= 3;
  if (extra == 0) return;
  // One tile or a pair will do, or else two of the other kind: 1 + 1 is 2, and 2 + 2 is one more than three.
  auto take = [&](Sight sight, int size, int count) {
    auto suits = [&](const Group& group) { return group.Size == size && group.Seen <= sight; };
    if (std::ranges::count_if(groups, suits) < count) return false;
    for (const Group& group : groups) {  // the lowest first
      if (suits(group) && count-- > 0) Remove(group);
    }
    return true;
  };
  for (Sight sight : {Sight::Hidden, Sight::Covered, Sight::Free}) {
    if (take(sight, extra, 1) || take(sight, 3 - extra, 2)) return;
  }
}

PhaseData Pile::Phase() const {
  PhaseData phase{1, {}};
  for (const Layer& layer : layers_) {
    if (layer.Count() == 0) continue;
    phase.AddLayer();
    for (int y = 0; y < BoardRows; y++) {
      for (int x = 0; x < BoardColumns; x++) {
        if (!layer.Has(x, y)) continue;
        auto tile = std::make_shared<TileItemData>();
        tile->GridData = {x, y, {}};
        tile->Layer = phase.Layers.back().Id;
        tile->Phase = phase.Index;
        phase.Layers.back().AddTileItem(std::move(tile));
      }
    }
  }
  return phase;
}

std::vector<BoardLayout::Place> Pile::Places() const {
  std::vector<BoardLayout::Place> places;
  int number = 0;
  for (const Layer& layer : layers_) {
    number += layer.Count() > 0;
    layer.Each([&](int x, int y) { places.push_back({x, y, number}); });
  }
  return places;
}

bool Pile::Layer::Touches(int x, int y) const {
  for (int dy = -1; dy <= 1; dy++) {
    for (int dx = -1; dx <= 1; dx++) {
      if (Has(x + dx, y + dy)) return true;
    }
  }
  return false;
}

bool Pile::Layer::Overlaps(const Layer& other) const {
  bool overlaps = false;
  Each([&](int x, int y) { overlaps = overlaps || other.Touches(x, y); });
  return overlaps;
}

void Pile::Layer::Add(int x, int y) {
  if (x < 0 || y < 0 || x >= BoardColumns || y >= BoardRows || Touches(x, y)) return;
  tiles_[std::size_t(y)][std::size_t(x)] = true;
  count_++;
}

void Pile::Layer::Remove(int x, int y) {
  tiles_[std::size_t(y)][std::size_t(x)] = false;
  count_--;
}

Pile::Layer& Pile::At(std::size_t layer) {
  if (layer >= layers_.size()) layers_.resize(layer + 1);
  return layers_[layer];
}

Pile::Sight Pile::SightOf(std::size_t layer, int x, int y) const {
  auto isCovered = [&](int column, int row) {
    return std::any_of(layers_.begin() + std::ptrdiff_t(layer) + 1, layers_.end(),
                       [&](const Layer& upper) { return upper.Covers(column, row); });
  };
  const int covered = isCovered(x, y) + isCovered(x + 1, y) + isCovered(x, y + 1) + isCovered(x + 1, y + 1);
  return covered == 4 ? Sight::Hidden : covered > 0 ? Sight::Covered : Sight::Free;
}

std::vector<Pile::Group> Pile::Groups() const {
  std::vector<Group> groups;
  for (std::size_t layer = 0; layer < layers_.size(); layer++) {
    for (int y = BoardRows - 1; y >= 0; y--) {
      for (int x = BoardColumns - 1; x >= 0; x--) {
        if (!layers_[layer].Has(x, y)) continue;
        const int image = BoardColumns - 1 - x;
        const bool hasImage = image != x && layers_[layer].Has(image, y);
        if (hasImage && image > x) continue;  // it was the other one's
        groups.push_back({layer, x, y, hasImage ? 2 : 1, SightOf(layer, x, y)});
      }
    }
  }
  return groups;
}

void Pile::Remove(const Group& group) {
  layers_[group.Layer].Remove(group.X, group.Y);
  if (group.Size == 2) layers_[group.Layer].Remove(BoardColumns - 1 - group.X, group.Y);
}

}  // namespace quillon
