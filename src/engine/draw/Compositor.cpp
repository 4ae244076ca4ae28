#include "engine/draw/Compositor.h"

#include <algorithm>
#include <bit>

#include "engine/draw/DrawingCrew.h"

namespace quillon {
namespace {

constexpr int CellSize = 64;
constexpr std::uint32_t Black = 0xFF000000;
// So many pictures in cells are drawn while a helper wakes up.
constexpr std::size_t WorthAHelper = 60;

std::uint64_t Mix(std::uint64_t a, std::uint64_t b) {
  unsigned __int128 product = static_cast<unsigned __int128>(a ^ 0x9E3779B97F4A7C15) * (b ^ 0xD1B54A32D192ED03);
  return std::uint64_t(product) ^ std::uint64_t(product >> 64);
}

std::uint64_t Pair(float a, float b) {
  return std::uint64_t(std::bit_cast<std::uint32_t>(a)) << 32 | std::bit_cast<std::uint32_t>(b);
}
std::uint64_t Pair(int a, int b) { return std::uint64_t(std::uint32_t(a)) << 32 | std::uint32_t(b); }

/// One number for all that decides how an item looks.
std::uint64_t Fingerprint(const DrawItem& item) {
  const auto& [picture, place, tint, clip, mode] = item;
  // The address tells parts of one picture apart.
  std::uint64_t look = Mix(std::bit_cast<std::uintptr_t>(picture.Pixels), Pair(int(picture.Id), int(mode))) +
                       Mix(Pair(picture.Width, picture.Height), Pair(place.x, place.y));
  std::uint64_t shape = Mix(Pair(place.a, place.b), Pair(place.c, place.d));
  std::uint64_t color = Mix(Pair(tint.r, tint.g), Pair(tint.b, tint.a));
  std::uint64_t frame = Mix(Pair(clip.Left, clip.Top), Pair(clip.Right, clip.Bottom));
  return Mix(Mix(look, shape), Mix(color, frame));
}

}  // namespace

Compositor::Compositor() : crew_(std::make_unique<DrawingCrew>()) {}
Compositor::~Compositor() = default;

void Compositor::SetTarget(const PixelTarget& target) {
  target_ = target;
  columns_ = (target.Width + CellSize - 1) / CellSize;
  int rows = (target.Height + CellSize - 1) / CellSize;
  cells_.assign(std::size_t(columns_) * std::size_t(rows), {});
}

void Compositor::RedrawAll() {
  for (Cell& cell : cells_) cell.Drawn = 0;
}

std::span<const PixelRect> Compositor::Draw(std::span<const DrawItem> items) {
  Sort(items);
  stale_.clear();
  std::size_t work = 0;
  for (std::size_t i = 0; i < cells_.size(); ++i) {
    Cell& cell = cells_[i];
    if (cell.Drawn == cell.Wanted) continue;
    cell.Drawn = cell.Wanted;
    work += cell.Items.size() + 1;
    stale_.push_back(i);
  }
  CollectChanged();
  if (!stale_.empty()) {
    crew_->Work(stale_.size(), work / WorthAHelper, [&](std::size_t i) { DrawCell(stale_[i], items); });
  }
  return changed_;
}

/// Enters each item in the cells that it touches.
void Compositor::Sort(std::span<const DrawItem> items) {
  for (Cell& cell : cells_) {
    cell.Wanted = 1;  // an empty cell is still drawn once
    cell.Items.clear();
  }
  for (std::size_t i = 0; i < items.size(); ++i) {
    PixelRect box = BoundsOf(items[i]).Intersection(target_.Area());
    if (box.IsEmpty()) continue;
    std::uint64_t fingerprint = Fingerprint(items[i]);
    for (int row = box.Top / CellSize; row <= (box.Bottom - 1) / CellSize; ++row) {
      for (int column = box.Left / CellSize; column <= (box.Right - 1) / CellSize; ++column) {
        Cell& cell = cells_[std::size_t(row * columns_ + column)];
        cell.Wanted = Mix(cell.Wanted, fingerprint) | 1;
        cell.Items.push_back(std::uint32_t(i));
      }
    }
  }
}

PixelRect Compositor::AreaOf(std::size_t index) const {
  int left = int(index) % columns_ * CellSize, top = int(index) / columns_ * CellSize;
  return PixelRect{left, top, left + CellSize, top + CellSize}.Intersection(target_.Area());
}

void Compositor::DrawCell(std::size_t index, std::span<const DrawItem> items) const {
  PixelRect area = AreaOf(index);
  const std::vector<std::uint32_t>& order = cells_[index].Items;
  std::size_t first = order.size();
  while (first > 0 && !Hides(items[order[first - 1]], area)) --first;
  if (first > 0) {
    --first;
  } else {
    for (int y = area.Top; y < area.Bottom; ++y) std::fill_n(target_.Row(y) + area.Left, area.Width(), Black);
  }
  for (; first < order.size(); ++first) quillon::Draw(items[order[first]], target_, area);
}

/// Joins the drawn cells to few rectangles: neighbours to rows, equally wide rows to blocks.
void Compositor::CollectChanged() {
  changed_.clear();
  for (std::size_t i = 0; i < stale_.size();) {
    PixelRect row = AreaOf(stale_[i]);
    while (++i < stale_.size()) {
      PixelRect next = AreaOf(stale_[i]);
      if (next.Top != row.Top || next.Left != row.Right) break;
      row.Right = next.Right;
    }
    auto above = std::ranges::find_if(changed_, [&](const PixelRect& other) {
      return other.Left == row.Left && other.Right == row.Right && other.Bottom == row.Top;
    });
    if (above != changed_.end()) {
      above->Bottom = row.Bottom;
    } else {
      changed_.push_back(row);
    }
  }
}

}  // namespace quillon
