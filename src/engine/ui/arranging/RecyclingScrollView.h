#pragma once
#include <deque>

#include "engine/ui/arranging/LayoutSize.h"
#include "engine/ui/arranging/ScrollView.h"

namespace quillon {

class GridGroup;

/// Where the rows of a recycling list come from: a component that makes their objects, and keeps those that aren't seen
/// for the next ones.
class RowSource {
 public:
  /// An object for a row, new or used before; none for a row without data, where the list then ends.
  virtual Object* GetObject(int index) = 0;
  /// Takes back an object that isn't seen any more, and finds it another parent.
  virtual void ReturnObject(Object& row) = 0;
  /// Fills the object with what the row has to show.
  virtual void ProvideData(Object& row, int index) = 0;
  /// (0, 0) has the object measured.
  virtual Vec2 GetItemSize(int index) = 0;
  /// The size of all rows before one. (0, 0) has it reckoned from the rows that are seen.
  virtual Vec2 GetItemsSizeUntil(int index) = 0;

 protected:
  ~RowSource() = default;
};

/// Where a row is wanted in the view.
enum class RowAt { Start, Middle };

/// A list of any length, of which only the rows exist that can be seen: they are the children of its content, in order.
/// It goes down, or to the right if it is horizontal.
///
/// With a `GridGroup` on its content, several rows stand side by side in a line: the grid's `Columns`, or its `Rows` if
/// the list is horizontal. They come and go line by line, and the grid's sizes, spacing and padding hold.
///
///     list.Source = this;
///     list.TotalCount = 10'000;
///     list.Refill();
class RecyclingScrollView : public ScrollView {
 public:
  float Spacing = 0;
  using Members = Fields<ScrollView::Members, Field<&RecyclingScrollView::Spacing>>;

  Ref<RowSource> Source;
  int TotalCount = 0;     ///< a negative one is an empty list
  bool IsPaused = false;  ///< nothing moves by itself

  int FirstVisible() const { return first_; }
  int LastVisible() const { return first_ + int(rows_.size()) - 1; }
  bool IsVisible(int index) const { return index >= first_ && index <= LastVisible(); }

  /// Makes all rows anew, from one whose first `offset` units are hidden.
  void Refill(int first = 0, float offset = 0);
  /// The same up to the last row, or one so many before it.
  void RefillFromEnd(int rowsBehind = 0);
  /// Provides the data of the rows that are seen once more, after the data or their number have changed.
  void Refresh();
  /// Takes away all rows.
  void Clear();

  void JumpToRow(int index, RowAt at = RowAt::Start);
  /// Slows down as it arrives. A finger stops it.
  void ScrollToRow(int index, float seconds, RowAt at = RowAt::Start);
  /// The normalized position that shows a row, in the direction of the list.
  float NormalizedPositionOf(int index, RowAt at = RowAt::Start) const;

  Vec2 NormalizedPosition() const override;
  void SetNormalizedPosition(Vec2 position) override;

  void OnCreated() override;
  void OnStep() override;

 protected:
  void OnMoved() override;

 private:
  struct Row {
    Ref<Object> What;
    float Size;
  };
  struct Journey {
    int Index;
    RowAt At;
    float SecondsLeft;
  };

  Axis Direction() const { return IsVertical ? Axis::Down : Axis::Across; }
  Vec2 Forwards(float way) const { return IsVertical ? Vec2{0, way} : Vec2{-way, 0}; }
  float ViewLength() const { return Along(Direction(), ViewRect().Size()); }
  /// None for a plain list, and for a grid that doesn't say how many rows stand in a line.
  const GridGroup* Grid() const;
  int RowsALine() const;
  int FirstOfLine(int index) const { return index - index % RowsALine(); }
  float Gap() const;
  // What stays empty before the first line and behind the last.
  float RoomBefore() const;
  float RoomBehind() const;
  /// Of the present rows, with that room.
  float Length() const;
  /// How much of the present rows lies before the view.
  float Scrolled() const;

  // Places in the whole list. They are exact where the source knows sizes, or all rows are alike.
  float Reckon(int index) const;
  float StartOf(int index) const;
  float PlaceFor(int index, RowAt at) const;
  float Position() const { return Reckon(first_) + Scrolled(); }
  float HiddenLength() const;
  void Leap();
  void Travel(float seconds);

  bool AddFirstLine();
  bool AddLast();
  Object* Take(int index);
  float SizeOf(const Object& row, int index) const;
  void Return(Row row);
  void ReturnFirst();
  void ReturnLast();
  void ReturnAll();
  void Trim();
  void Measure();
  void Arrange();
  /// Rows where there are none, and nothing beyond the ends.
  void Settle();

  std::deque<Row> rows_;
  int first_ = 0;
  float usualSize_ = 0;
  std::optional<Journey> journey_;
};

}  // namespace quillon
