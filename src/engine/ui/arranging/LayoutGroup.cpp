/*
 * Measures the children of an object, gives them slots and moves them there, one axis at a time.
 * `LayoutGroup::LayOut` gathers the children that count, lets `Arrange` of the derived group fill
 * in the slots, and passes these to `PlaceAlong`. `SizeAlong` tells those outside how much room
 * the same children would like. Slots and wishes are matched by index, so both must be gathered
 * with `Counts` and in the same order.
 */
#include "engine/ui/arranging/LayoutGroup.h"

#include "engine/scene/Object.h"

namespace quillon {

void PlaceAlong(Transform& place, Axis axis, float start, float size) {
  Vec2 min = place.AnchorMin(), max = place.AnchorMax(), sizes = place.Size();
  // Anchors run from 0 at the left and from 0 at the bottom, so the upper left corner is 0 across
  // and 1 down.
  float corner = axis == Axis::Across ? 0 : 1;
  if (Along(axis, min) != corner || Along(axis, max) != corner) {
    Along(axis, min) = Along(axis, max) = corner;
    place.SetAnchors(min, max);
  }
  Along(axis, sizes) = size;
  place.SetSize(sizes);
  Vec2 position = place.AnchoredPosition(), pivot = place.Pivot();
  // Positions mean the pivot and grow upwards, while `start` counts from the top. With start 10,
  // size 100 and a pivot of 0.25 this gives 35 across and -85 down.
  float wanted = axis == Axis::Across ? start + size * pivot.x : -start - size * (1 - pivot.y);
  if (Along(axis, position) == wanted) return;
  Along(axis, position) = wanted;
  place.SetAnchoredPosition(position);
}

// What all groups have in common.

void LayoutGroup::OnEnabled() {
  LayoutRule::OnEnabled();
  // Forgets the old slots, so that children moved in the meantime are placed again even if their
  // slots come out the same.
  for (std::vector<Slot>& slots : placed_) slots.clear();
}

bool LayoutGroup::Counts(const Object& child) {
  if (!child.IsSwitchedOn()) return false;
  const LayoutElement* element = LayoutElement::Of(child);
  return !element || !element->IgnoresLayout;
}

float LayoutGroup::PaddingAlong(Axis axis) const {
  return axis == Axis::Across ? Padding.Left + Padding.Right : Padding.Top + Padding.Bottom;
}

float LayoutGroup::ShareBefore(Axis axis) const {
  bool isAcross = axis == Axis::Across;
  if (isAcross ? Horizontal == HorizontalAlign::Center : Vertical == VerticalAlign::Middle) return 0.5f;
  return (isAcross ? Horizontal == HorizontalAlign::Left : Vertical == VerticalAlign::Top) ? 0 : 1;
}

bool LayoutGroup::LayOut(Axis axis, Moves moves) {
  wanted_.clear();
  for (Object* child : Owner().Children()) {
    if (Counts(*child)) wanted_.push_back({child, 0, 0});
  }
  Arrange(axis, Along(axis, Place().Size()) - PaddingAlong(axis), wanted_);
  std::vector<Slot>& placed = placed_[std::size_t(axis)];
  // Compares with the slots given last time, not with where the children are now. A child that
  // other code has moved stays there until a slot changes or the caller forces the moves.
  if (moves == Moves::IfChanged && wanted_ == placed) return false;
  std::swap(wanted_, placed);
  float before = axis == Axis::Across ? Padding.Left : Padding.Top;
  for (const Slot& slot : placed) PlaceAlong(slot.Child->Place(), axis, before + slot.Start, slot.Size);
  return true;
}

// Lines.

LayoutSize LineGroup::SizeOf(const Object& child, Axis axis) const {
  if (axis == Axis::Across ? ControlsWidth : ControlsHeight) return LayoutSizeOf(child, axis);
  // Least and preferred are the same and nothing is flexible, so the line neither shrinks nor
  // stretches this child.
  float size = Along(axis, child.Place().Size());
  return {size, size, 0};
}

const LineGroup::Wishes& LineGroup::WishesAlong(Axis axis) const {
  Wishes& wishes = wishes_[std::size_t(axis)];
  // Wishes hold for as long as the stamp stays the same. A stamp of 0 never matches, so they are
  // then measured at each call.
  if (wishes.Stamp != 0 && wishes.Stamp == LayoutPass::Stamp()) return wishes;
  bool isLine = axis == direction_;
  LayoutSize all{0, 0, 0};
  wishes.Each.clear();
  for (const Object* child : Owner().Children()) {
    if (!Counts(*child)) continue;
    LayoutSize size = wishes.Each.emplace_back(SizeOf(*child, axis));
    // Along the line sizes add up; across it the largest one decides.
    all.Least = isLine ? all.Least + size.Least : std::max(all.Least, size.Least);
    all.Preferred = isLine ? all.Preferred + size.Preferred : std::max(all.Preferred, size.Preferred);
    all.Flexible = isLine ? all.Flexible + size.Flexible : std::max(all.Flexible, size.Flexible);
  }
  float fixed = PaddingAlong(axis);
  // Gaps lie only between children. Without the check for none, the unsigned size less 1 would
  // wrap around to a huge number.
  if (isLine && !wishes.Each.empty()) fixed += Spacing * float(wishes.Each.size() - 1);
  wishes.All = {all.Least + fixed, all.Preferred + fixed, all.Flexible};
  wishes.Stamp = LayoutPass::Stamp();
  return wishes;
}

LayoutSize LineGroup::SizeAlong(Axis axis) const { return WishesAlong(axis).All; }

void LineGroup::Arrange(Axis axis, float room, std::span<Slot> slots) const {
  if (axis == direction_) return ArrangeLine(room, slots);
  const Wishes& wishes = WishesAlong(axis);
  for (std::size_t i = 0; i < slots.size(); ++i) {
    const LayoutSize& size = wishes.Each[i];
    // A child that prefers 60 and needs at least 20 gets 60 of a room of 100, or all 100 if it is
    // flexible. In a room of 10 it still gets 20 and sticks out.
    slots[i].Size = std::clamp(room, size.Least, size.Flexible > 0 ? std::max(room, size.Least) : size.Preferred);
    slots[i].Start = (room - slots[i].Size) * ShareBefore(axis);
  }
}

void LineGroup::ArrangeLine(float room, std::span<Slot> slots) const {
  const Wishes& wishes = WishesAlong(direction_);
  const LayoutSize& all = wishes.All;
  // The preferred total includes the padding, which `room` lacks, so it is added back. Two
  // children that prefer 200 and need 100 each, in a room of 300 without padding or spacing, leave
  // -100: `lacking` is 0.5 and each gets 150.
  float left = room + PaddingAlong(direction_) - all.Preferred;
  float lacking = left < 0 && all.Preferred > all.Least ? std::min(1.f, -left / (all.Preferred - all.Least)) : 0;
  float flexing = left > 0 && all.Flexible > 0 ? left / all.Flexible : 0;
  if (flexing > 0) left = 0;
  // Gives back what shrinking saved. What stays below 0 is the overflow when even the least sizes
  // don't fit, and the alignment decides on which side it sticks out.
  left += lacking * (all.Preferred - all.Least);

  float start = left * ShareBefore(direction_);
  for (std::size_t i = 0; i < slots.size(); ++i) {
    // Reversing changes only the order in which starts are given out; each slot keeps the index of
    // its child.
    std::size_t place = IsReversed ? slots.size() - 1 - i : i;
    const LayoutSize& size = wishes.Each[place];
    slots[place].Start = start;
    slots[place].Size = Lerp(size.Preferred, size.Least, lacking) + size.Flexible * flexing;
    start += slots[place].Size + Spacing;
  }
}

// Grids.

int GridGroup::CellsAlong(Axis axis, int children) const {
  // Division rounded up: 7 children with 3 to a line need 6 / 3 + 1 = 3 lines.
  auto needed = [&](int others) { return children > 0 ? (children - 1) / others + 1 : 0; };
  int columns = Columns;
  if (columns <= 0 && Rows > 0) {
    columns = needed(Rows);
  } else if (columns <= 0) {
    // The last cell needs no gap after it, so one is added to the room: cells of 100 with gaps of
    // 10 fit three times into 320, as 330 / 110.
    float room = Place().Size().x - PaddingAlong(Axis::Across) + Spacing.x;
    // The inner limit avoids dividing by 0 or less, the outer one keeps at least one column and a
    // number that fits an `int`.
    columns = int(std::clamp(room / std::max(1.f, CellSize.x + Spacing.x), 1.f, 1000.f));
  }
  if (axis == Axis::Across) return std::min(columns, children);
  return Columns <= 0 && Rows > 0 ? std::min(Rows, children) : needed(std::max(1, columns));
}

float GridGroup::Length(Axis axis, int cells) const {
  // Without cells the gap taken off would make the length negative.
  return std::max(0.f, float(cells) * Along(axis, CellSize + Spacing) - Along(axis, Spacing));
}

LayoutSize GridGroup::SizeAlong(Axis axis) const {
  int children = int(std::ranges::count_if(Owner().Children(), [](const Object* child) { return Counts(*child); }));
  float size = Length(axis, CellsAlong(axis, children)) + PaddingAlong(axis);
  return {size, size, 0};
}

void GridGroup::Arrange(Axis axis, float room, std::span<Slot> slots) const {
  int count = int(slots.size());
  float before = (room - Length(axis, CellsAlong(axis, count))) * ShareBefore(axis);
  bool goesDown = Columns <= 0 && Rows > 0;
  int line = std::max(1, CellsAlong(goesDown ? Axis::Down : Axis::Across, count));
  for (int i = 0; i < count; ++i) {
    // Along the direction of filling the cell is the remainder, in the other the quotient. With
    // rows of 3, child 4 lands in column 1 and row 1, both counted from 0.
    int cell = goesDown == (axis == Axis::Down) ? i % line : i / line;
    slots[std::size_t(i)].Start = before + float(cell) * Along(axis, CellSize + Spacing);
    slots[std::size_t(i)].Size = Along(axis, CellSize);
  }
}

// Fitters.

bool ContentSizeFitter::LayOut(Axis axis, Moves) {
  if (!(axis == Axis::Across ? FitsWidth : FitsHeight)) return false;
  Vec2 size = Place().Size();
  float wanted = LayoutSizeOf(Owner(), axis).Preferred;
  // Differences this small count as rounding, not as a change to report.
  if (std::abs(Along(axis, size) - wanted) < 1e-3f) return false;
  Along(axis, size) = wanted;
  Place().SetSize(size);
  return true;
}

}  // namespace quillon
