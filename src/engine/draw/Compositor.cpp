/*
 * Redraws only the cells whose content differs from the last call. Sort folds the fingerprints of
 * the items touching a cell into one number, CollectStale picks the cells where it isn't the
 * number drawn before, CollectChanged joins these into rectangles for the caller, and the crew
 * draws the stale parts. Boxes and bands hold indexes into the items of the current call, so Sort
 * has to come first. The parts don't overlap, so they can be drawn at the same time.
 */
#include "engine/draw/Compositor.h"

#include <algorithm>
#include <bit>

#include "engine/draw/DrawingCrew.h"

namespace quillon {
namespace {

constexpr int CellSize = 64;
constexpr int CellsInAPart = 4;  // drawn at once: fewer, longer rows
constexpr std::uint32_t Black = 0xFF000000;
// So many pictures in cells are drawn while a helper wakes up.
constexpr std::size_t WorthAHelper = 60;

// Folds a 128-bit product into 64 bits. The two constants differ, so swapping a and b generally
// gives another number.
std::uint64_t Mix(std::uint64_t a, std::uint64_t b) {
  unsigned __int128 product = static_cast<unsigned __int128>(a ^ 0x9E3779B97F4A7C15) * (b ^ 0xD1B54A32D192ED03);
  return std::uint64_t(product) ^ std::uint64_t(product >> 64);
}

// Floats count by their bits, so 0 and -0 are different.
std::uint64_t Pair(float a, float b) {
  return std::uint64_t(std::bit_cast<std::uint32_t>(a)) << 32 | std::bit_cast<std::uint32_t>(b);
}
std::uint64_t Pair(int a, int b) { return std::uint64_t(std::uint32_t(a)) << 32 | std::uint32_t(b); }

/// One number for all that decides how an item looks.
std::uint64_t Fingerprint(const DrawItem& item) {
  // Whatever changes an item's look must be mixed in, or the change isn't redrawn. This binding
  // names each field, so it no longer compiles when DrawItem gains one. Pixels rewritten in place
  // are noticed only if the picture gets a new Id.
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
// Defined here because unique_ptr needs the complete DrawingCrew to delete it, and the header only
// declares that class.
Compositor::~Compositor() = default;

void Compositor::SetTarget(const PixelTarget& target) {
  target_ = target;
  columns_ = std::size_t(target.Width + CellSize - 1) / CellSize;
  // Rounded up: a height of 1080 gives 17 rows, the last of them 56 pixels high.
  rows_ = std::size_t(target.Height + CellSize - 1) / CellSize;
  cells_.assign(columns_ * rows_, {});
  bands_.resize(rows_);
}

void Compositor::RedrawAll() {
  // Sort never leaves 0 in Wanted, so each cell is stale at the next Draw. New cells from
  // SetTarget start with 0 for the same effect.
  for (Cell& cell : cells_) cell.Drawn = 0;
}

std::span<const PixelRect> Compositor::Draw(std::span<const DrawItem> items) {
  Sort(items);
  CollectStale();
  CollectChanged();
  if (!stale_.empty()) {
    std::size_t work = 0;
    // This counts the items of the whole row of cells, so it can be too high for a narrow part.
    for (const PixelRect& part : stale_) work += bands_[std::size_t(part.Top / CellSize)].size();
    crew_->Work(stale_.size(), work / WorthAHelper, [&](std::size_t i) { DrawPart(stale_[i], items); });
  }
  return changed_;
}

/// Enters each item in the cells that it touches.
void Compositor::Sort(std::span<const DrawItem> items) {
  for (Cell& cell : cells_) cell.Wanted = 1;  // an empty cell is still drawn once
  for (std::vector<std::uint32_t>& band : bands_) band.clear();
  boxes_.clear();
  for (const DrawItem& item : items) {
    PixelRect box = BoundsOf(item).Intersection(target_.Area());
    // Empty boxes are stored too, so that boxes_ and items share their indexes.
    boxes_.push_back(box);
    if (box.IsEmpty()) continue;
    std::uint64_t fingerprint = Fingerprint(item);
    // Right and Bottom lie just outside the box: one from 0 to 64 touches cell 0 only.
    for (int row = box.Top / CellSize; row <= (box.Bottom - 1) / CellSize; ++row) {
      bands_[std::size_t(row)].push_back(std::uint32_t(boxes_.size() - 1));
      Cell* cells = cells_.data() + std::size_t(row) * columns_;
      for (int column = box.Left / CellSize; column <= (box.Right - 1) / CellSize; ++column) {
        // Mixing in list order makes the number depend on what lies above what. The lowest bit
        // keeps it from being 0.
        cells[column].Wanted = Mix(cells[column].Wanted, fingerprint) | 1;
      }
    }
  }
}

/// Finds the cells that must be drawn, a few neighbours in a row as one part.
void Compositor::CollectStale() {
  stale_.clear();
  for (std::size_t i = 0; i < cells_.size(); ++i) {
    if (cells_[i].Drawn == cells_[i].Wanted) continue;
    cells_[i].Drawn = cells_[i].Wanted;
    int left = int(i % columns_) * CellSize, top = int(i / columns_) * CellSize;
    PixelRect cell = PixelRect{left, top, left + CellSize, top + CellSize}.Intersection(target_.Area());
    // The width is tested before joining, so a part grows to 256 pixels at most. It must stay
    // within one row of cells, since DrawPart looks at a single band.
    if (!stale_.empty() && stale_.back().Top == top && stale_.back().Right == left &&
        stale_.back().Width() < CellsInAPart * CellSize) {
      stale_.back().Right = cell.Right;
    } else {
      stale_.push_back(cell);
    }
  }
}

/// Joins what is drawn to few rectangles: neighbours to rows, equally wide rows to blocks.
void Compositor::CollectChanged() {
  changed_.clear();
  for (std::size_t i = 0; i < stale_.size();) {
    PixelRect row = stale_[i];
    while (++i < stale_.size() && stale_[i].Top == row.Top && stale_[i].Left == row.Right) row.Right = stale_[i].Right;
    // Stale parts come from top to bottom, so a block can only grow at its lower edge.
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

void Compositor::DrawPart(const PixelRect& part, std::span<const DrawItem> items) const {
  const std::vector<std::uint32_t>& band = bands_[std::size_t(part.Top / CellSize)];
  auto hides = [&](std::uint32_t item) { return boxes_[item].Contains(part) && Hides(items[item], part); };
  // Searches from the top for the highest item that covers the whole part and hides what is below.
  // The search ends just past that item, or at 0 if there is none, and then black goes first.
  std::size_t first = band.size();
  while (first > 0 && !hides(band[first - 1])) --first;
  if (first > 0) {
    --first;  // nothing below this one can be seen
  } else {
    for (int y = part.Top; y < part.Bottom; ++y) std::fill_n(target_.Row(y) + part.Left, part.Width(), Black);
  }
  for (; first < band.size(); ++first) {
    // The band belongs to the whole row of cells, so some of its items may miss this part.
    if (!boxes_[band[first]].Intersection(part).IsEmpty()) quillon::Draw(items[band[first]], target_, part);
  }
}

}  // namespace quillon
