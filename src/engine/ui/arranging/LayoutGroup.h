#pragma once
#include <array>
#include <vector>

#include "engine/draw/text/TextLayout.h"
#include "engine/ui/arranging/LayoutPass.h"

namespace quillon {

/// Hangs a child on the upper left corner of its parent, in one direction, and leaves the other as it is.
void PlaceAlong(Transform& place, Axis axis, float start, float size);

/// The strips of a group's rectangle that stay empty.
struct Padding {
  float Left = 0, Top = 0, Right = 0, Bottom = 0;
  using Members = Fields<Field<&Padding::Left>, Field<&Padding::Top>, Field<&Padding::Right>, Field<&Padding::Bottom>>;
};

/// Puts the children of its object in order, from the top left. Those that are switched off, or that have a
/// `LayoutElement` which says so, are passed over.
class LayoutGroup : public LayoutRule, public HasLayoutSize {
 public:
  quillon::Padding Padding;
  HorizontalAlign Horizontal = HorizontalAlign::Left;
  VerticalAlign Vertical = VerticalAlign::Top;
  using Members = Fields<Field<&LayoutGroup::Padding>, Field<&LayoutGroup::Horizontal>, Field<&LayoutGroup::Vertical>>;

  void OnEnabled() override;
  bool LayOut(Axis axis, Moves moves) override;

 protected:
  /// A child's stretch in one direction, from the left or from the top.
  struct Slot {
    Ref<Object> Child;  ///< an address alone may soon be another child's
    float Start, Size;
    bool operator==(const Slot&) const = default;
  };
  /// Gives each child its slot within `room`, the rectangle without its padding.
  virtual void Arrange(Axis axis, float room, std::span<Slot> slots) const = 0;

  /// Whether a child takes part.
  static bool Counts(const Object& child);
  float PaddingAlong(Axis axis) const;
  /// How much of the room that is left over lies before the children: 0 to 1.
  float ShareBefore(Axis axis) const;

 private:
  std::array<std::vector<Slot>, 2> placed_;
  std::vector<Slot> wanted_;
};

/// Children in a line. Where the group controls their sizes, each gets what it prefers, flexible ones share what is
/// left, and all shrink towards their least size when there is too little.
///
///     "HorizontalGroup": { "Spacing": 20, "Padding": { "Left": 40 }, "Vertical": "Middle", "ControlsWidth": true }
class LineGroup : public LayoutGroup {
 public:
  float Spacing = 0;
  bool ControlsWidth = false;
  bool ControlsHeight = false;
  bool IsReversed = false;
  using Members = Fields<LayoutGroup::Members, Field<&LineGroup::Spacing>, Field<&LineGroup::ControlsWidth>,
                         Field<&LineGroup::ControlsHeight>, Field<&LineGroup::IsReversed>>;

  LayoutSize SizeAlong(Axis axis) const override;

 protected:
  explicit LineGroup(Axis direction) : direction_(direction) {}
  void Arrange(Axis axis, float room, std::span<Slot> slots) const override;

 private:
  /// What the children want in one direction, each and all together.
  struct Wishes {
    std::vector<LayoutSize> Each;
    LayoutSize All;
    std::uint64_t Stamp = 0;
  };

  const Wishes& WishesAlong(Axis axis) const;
  LayoutSize SizeOf(const Object& child, Axis axis) const;
  void ArrangeLine(float room, std::span<Slot> slots) const;

  Axis direction_;
  mutable std::array<Wishes, 2> wishes_;
};

/// Children side by side.
class HorizontalGroup : public LineGroup {
 public:
  HorizontalGroup() : LineGroup(Axis::Across) {}
};

/// Children one below the other.
class VerticalGroup : public LineGroup {
 public:
  VerticalGroup() : LineGroup(Axis::Down) {}
};

/// Children in cells of one size: row by row with a fixed number of columns, column by column with a fixed number of
/// rows, and with neither in rows as long as the rectangle allows.
class GridGroup : public LayoutGroup {
 public:
  Vec2 CellSize{100, 100};
  Vec2 Spacing;
  std::int32_t Columns = 0;
  std::int32_t Rows = 0;
  using Members = Fields<LayoutGroup::Members, Field<&GridGroup::CellSize>, Field<&GridGroup::Spacing>,
                         Field<&GridGroup::Columns>, Field<&GridGroup::Rows>>;

  LayoutSize SizeAlong(Axis axis) const override;

 protected:
  void Arrange(Axis axis, float room, std::span<Slot> slots) const override;

 private:
  /// Cells to a row, or to a column.
  int CellsAlong(Axis axis, int children) const;
  float Length(Axis axis, int cells) const;
};

/// Makes the rectangle of its object as large as its content would like: a bubble around its text, a list around its
/// rows.
class ContentSizeFitter : public LayoutRule {
 public:
  bool FitsWidth = false;
  bool FitsHeight = true;
  using Members = Fields<Field<&ContentSizeFitter::FitsWidth>, Field<&ContentSizeFitter::FitsHeight>>;

  bool LayOut(Axis axis, Moves moves) override;
};

}  // namespace quillon
