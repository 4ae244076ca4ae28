#include "engine/draw/pixels/Compositor.h"

#include <algorithm>
#include <bit>

#include "engine/draw/pixels/DrawingCrew.h"

namespace quillon {
namespace {

constexpr int CellSize = 64;
constexpr std::uint32_t Black = 0xFF000000;
constexpr Fingerprint EmptyCell(1);  // differs from a cell that was never drawn
// So many pictures in cells are drawn while a helper wakes up.
constexpr std::size_t WorthAHelper = 60;

/// All that decides how an item looks.
Fingerprint FingerprintOf(const DrawItem& item) {
  const auto& [picture, place, tint, clip, mode] = item;
  return Fingerprint()
      // The address tells parts of one picture apart.
      .Add(std::bit_cast<std::uintptr_t>(picture.Pixels), std::uint64_t(mode))
      .Add(int(picture.Id), picture.Width, picture.Height, 0)
      .Add(place.a, place.b, place.c, place.d)
      .Add(place.x, place.y, tint.r, tint.g)
      .Add(std::bit_cast<std::uint32_t>(tint.b), std::bit_cast<std::uint32_t>(tint.a))
      .Add(clip.Left, clip.Top, clip.Right, clip.Bottom);
}

void Copy(const PixelTarget& from, const PixelTarget& to, const PixelRect& area) {
  for (int y = area.Top; y < area.Bottom; ++y)
    std::copy_n(from.Row(y) + area.Left, area.Width(), to.Row(y) + area.Left);
}

}  // namespace

void Compositor::SetTarget(const PixelTarget& target) {
  target_ = target;
  resting_ = Bitmap(target.Width, target.Height);
  columns_ = std::size_t(target.Width + CellSize - 1) / CellSize;
  rows_ = std::size_t(target.Height + CellSize - 1) / CellSize;
  cells_.assign(columns_ * rows_, {});
  bands_.resize(rows_);
  isUpToDate_ = false;
}

void Compositor::RedrawAll() {
  for (Cell& cell : cells_) cell.Drawn = {};
  isUpToDate_ = false;
}

std::span<const PixelRect> Compositor::Draw(std::span<const DrawItem> items) {
  wanted_.clear();
  for (const DrawItem& item : items) wanted_.push_back(FingerprintOf(item));
  if (isUpToDate_ && wanted_ == drawn_) return changed_ = {};
  isUpToDate_ = true;
  drawn_.swap(wanted_);
  Sort(items);
  std::size_t work = 0;
  stale_.clear();
  for (std::size_t i = 0; i < cells_.size(); ++i) {
    if (cells_[i].Drawn == cells_[i].Wanted) continue;
    stale_.push_back(i);
    work += bands_[i / columns_].size();
  }
  CollectChanged();
  if (!stale_.empty()) {
    // Down the columns, so that the crew works in different rows: cells beside each other share pages of memory, and
    // who writes to a page first has to wait for it.
    std::ranges::sort(stale_, {}, [this](std::size_t i) { return std::pair(i % columns_, i / columns_); });
    DrawingCrew::Shared().Work(stale_.size(), work / WorthAHelper, [&](std::size_t i) { DrawCell(stale_[i], items); });
  }
  return changed_;
}

/// Enters each item in the cells that it touches.
void Compositor::Sort(std::span<const DrawItem> items) {
  for (Cell& cell : cells_) cell.Wanted = EmptyCell;
  for (std::vector<std::uint32_t>& band : bands_) band.clear();
  boxes_.clear();
  for (std::size_t i = 0; i < items.size(); ++i) {
    PixelRect box = BoundsOf(items[i]).Intersection(target_.Area());
    boxes_.push_back(box);
    if (box.IsEmpty()) continue;
    for (int row = box.Top / CellSize; row <= (box.Bottom - 1) / CellSize; ++row) {
      bands_[std::size_t(row)].push_back(std::uint32_t(i));
      Cell* cells = cells_.data() + std::size_t(row) * columns_;
      for (int column = box.Left / CellSize; column <= (box.Right - 1) / CellSize; ++column) {
        cells[column].Wanted.Add(drawn_[i].Value());
      }
    }
  }
}

PixelRect Compositor::AreaOf(std::size_t index) const {
  int left = int(index % columns_) * CellSize, top = int(index / columns_) * CellSize;
  return PixelRect{left, top, left + CellSize, top + CellSize}.Intersection(target_.Area());
}

/// Joins what is drawn to few rectangles: neighbours to rows, equally wide rows to blocks.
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

void Compositor::DrawCell(std::size_t index, std::span<const DrawItem> items) {
  static thread_local std::vector<const DrawItem*> found;
  static thread_local std::vector<Fingerprint> layers;
  found.clear();
  layers.clear();
  Cell& cell = cells_[index];
  PixelRect area = AreaOf(index);
  Fingerprint layer = EmptyCell;
  for (std::uint32_t item : bands_[index / columns_]) {
    if (boxes_[item].Intersection(area).IsEmpty()) continue;
    found.push_back(&items[item]);
    layers.push_back(layer.Add(drawn_[item].Value()));
  }

  std::size_t same = std::size_t(std::ranges::mismatch(layers, cell.Layers).in1 - layers.begin());
  if (cell.Resting > same) cell.Resting = 0;

  // Begins with the topmost item that hides all below it, or with the picture of what rests, or else on black.
  PixelTarget resting = TargetOf(resting_);
  std::size_t next = found.size();
  while (next > cell.Resting && !Hides(*found[next - 1], area)) --next;
  if (next > cell.Resting) {
    --next;
  } else if (cell.Resting > 0) {
    Copy(resting, target_, area);
  } else {
    for (int y = area.Top; y < area.Bottom; ++y) std::fill_n(target_.Row(y) + area.Left, area.Width(), Black);
  }
  if (next < same) {
    for (; next < same; ++next) quillon::Draw(*found[next], target_, area);
    Copy(target_, resting, area);
    cell.Resting = same;
  }
  for (; next < found.size(); ++next) quillon::Draw(*found[next], target_, area);
  cell.Layers.swap(layers);
  cell.Drawn = cell.Wanted;
}

}  // namespace quillon
