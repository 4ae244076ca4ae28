#include "Pile.h"

#include <algorithm>
#include <initializer_list>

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

void Pile::Put(const Part& part, const Shape& shape) {
  const int left = BoardColumns / 2 - (shape.Width() - 1) + part.X, right = left + 2 * shape.Width();
  const int top = BoardRows / 2 - (shape.Height() - 1) + part.Y, bottom = top + 2 * shape.Height();
  auto drawnAt = [&](int x, int y) { return shape.At((x - left) >> 1, (y - top) >> 1); };
  auto isAll = [&](int x, int y, auto is) {
    return is(drawnAt(x, y)) && is(drawnAt(x + 1, y)) && is(drawnAt(x, y + 1)) && is(drawnAt(x + 1, y + 1));
  };
  auto each = [&](std::initializer_list<std::pair<int, int>> shifts, auto visit) {
    for (auto [dx, dy] : shifts) {
      for (int y = top + dy; y < bottom; y += 2) {
        for (int x = left + dx; x < right; x += 2) visit(x, y);
      }
    }
  };

  std::size_t base = layers_.size();
  auto lies = [&](const Layer& layer) {
    bool found = false;
    for (int y = top; y < bottom; y++) {
      for (int x = left; x < right; x++) found |= drawnAt(x, y) != '.' && layer.Covers(x, y);
    }
    return found;
  };
  while (base > 0 && !lies(layers_[base - 1])) base--;

  // The top is the drawing itself. Below it every other layer lies like the top, and those between half a tile off.
  const std::size_t highest = base + std::size_t(part.Layers) - 1;
  each({{0, 0}}, [&](int x, int y) {
    const char letter = drawnAt(x, y);
    if (letter == '#' || letter == '+') At(highest).Add(x, y);
  });
  for (std::size_t number = base; number < highest; number++) {
    Layer whole;
    auto fill = [&](int x, int y) {
      if (whole.Touches(x, y) || !isAll(x, y, [](char letter) { return letter != '.'; })) return;
      whole.Add(x, y);
      if (Percent(x, y, number) < part.Fullness) At(number).Add(x, y);
    };
    if ((highest - number) % 2 == 0) {
      each({{0, 0}}, fill);
    } else {
      each({Shifts[0], Shifts[1], Shifts[2], Shifts[3]}, fill);
    }
  }
  // What is drawn low shows the layer below.
  each({{0, 0}}, [&](int x, int y) {
    if (drawnAt(x, y) == 'o') At(std::max(base + 1, highest) - 1).Add(x, y);
  });

  if (part.Rise == 0) {
    each({Shifts[0], Shifts[1], Shifts[2]}, [&](int x, int y) {
      if (isAll(x, y, [](char letter) { return letter == '+'; })) At(highest + 1).Add(x, y);
    });
  }
  for (int i = 1; i <= part.Rise; i++) {
    const std::size_t number = highest + std::size_t(i);
    At(number);
    each({{i % 2, i % 2}}, [&](int x, int y) {
      if (layers_[number - 1].CoversAll(x, y)) At(number).Add(x, y);
    });
  }
  while (!layers_.empty() && layers_.back().Count() == 0) layers_.pop_back();
}

void Pile::MakeEven() {
  const std::vector<Group> groups = Groups();
  int extra = 0;
  for (const Group& group : groups) extra += group.Size;
  extra %= 3;
  // One tile or a pair will do, or else two of the other kind: 1 + 1 is 2, and 2 + 2 is one more than three.
  auto take = [&](int size, int count) {
    if (std::ranges::count(groups, size, &Group::Size) < count) return false;
    for (const Group& group : groups) {
      if (group.Size == size && count-- > 0) Remove(group);
    }
    return true;
  };
  if (extra != 0 && !take(extra, 1)) take(3 - extra, 2);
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

bool Pile::Layer::Touches(int x, int y) const {
  for (int dy = -1; dy <= 1; dy++) {
    for (int dx = -1; dx <= 1; dx++) {
      if (Has(x + dx, y + dy)) return true;
    }
  }
  return false;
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

bool Pile::IsHidden(std::size_t layer, int x, int y) const {
  auto isCovered = [&](int column, int row) {
    return std::any_of(layers_.begin() + std::ptrdiff_t(layer) + 1, layers_.end(),
                       [&](const Layer& upper) { return upper.Covers(column, row); });
  };
  return isCovered(x, y) && isCovered(x + 1, y) && isCovered(x, y + 1) && isCovered(x + 1, y + 1);
}

std::vector<Pile::Group> Pile::Groups() const {
  std::vector<Group> hidden, seen;
  for (std::size_t layer = 0; layer < layers_.size(); layer++) {
    for (int y = BoardRows - 1; y >= 0; y--) {
      for (int x = BoardColumns - 1; x >= 0; x--) {
        if (!layers_[layer].Has(x, y)) continue;
        const int image = BoardColumns - 1 - x;
        const bool hasImage = image != x && layers_[layer].Has(image, y);
        if (hasImage && image > x) continue;  // it was the other one's
        (IsHidden(layer, x, y) ? hidden : seen).push_back({layer, x, y, hasImage ? 2 : 1});
      }
    }
  }
  hidden.insert(hidden.end(), seen.begin(), seen.end());
  return hidden;
}

void Pile::Remove(const Group& group) {
  layers_[group.Layer].Remove(group.X, group.Y);
  if (group.Size == 2) layers_[group.Layer].Remove(BoardColumns - 1 - group.X, group.Y);
}

}  // namespace quillon
