/*
 * Shows a long list with only the row objects near the view. rows_ holds them in order from index
 * first_ on, and the content is only as long as they are; Reckon turns an index into a place in
 * the whole list. Moving calls OnMoved, which adds rows at both ends or leaps over a distance, and
 * Trim gives back those that have left. When a line comes or goes at the front, Recount shifts the
 * content by its length, so that what is seen stays still.
 */
#include "engine/ui/arranging/RecyclingScrollView.h"

#include "engine/core/Boundary.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/scene/Object.h"
#include "engine/ui/arranging/LayoutGroup.h"

namespace quillon {

constexpr float LeastRow = 10;  // smaller ones would be too many

// Lines.

static int CellsALine(const GridGroup& grid, Axis direction) {
  // 0 means that the number in a line isn't fixed in this direction; Grid then answers none and
  // the list counts as a plain one.
  if (direction == Axis::Down) return grid.Columns;
  return grid.Columns > 0 ? 0 : grid.Rows;
}

void RecyclingScrollView::OnCreated() {
  ScrollView::OnCreated();
  if (Content && Content->Get<GridGroup>() && !Grid()) {
    Log::Error(Describe(), " needs a grid with a fixed number of ", IsVertical ? "columns" : "rows");
  }
}

const GridGroup* RecyclingScrollView::Grid() const {
  const GridGroup* grid = Content ? Content->Get<GridGroup>() : nullptr;
  return grid && CellsALine(*grid, Direction()) > 0 ? grid : nullptr;
}

int RecyclingScrollView::RowsALine() const { return Grid() ? CellsALine(*Grid(), Direction()) : 1; }

float RecyclingScrollView::Gap() const { return Grid() ? Along(Direction(), Grid()->Spacing) : Spacing; }

float RecyclingScrollView::RoomBefore() const {
  const GridGroup* grid = Grid();
  return grid ? Along(Direction(), Vec2{grid->Padding.Left, grid->Padding.Top}) : 0;
}

float RecyclingScrollView::RoomBehind() const {
  const GridGroup* grid = Grid();
  return grid ? Along(Direction(), Vec2{grid->Padding.Right, grid->Padding.Bottom}) : 0;
}

// Places.

float RecyclingScrollView::Length() const {
  // With 3 columns, cells of 100 and a spacing of 10, 7 rows fill 3 lines: 330, less the gap
  // behind the last, 320 and the padding.
  if (Grid()) return RoomBefore() + std::max(0.f, Reckon(int(rows_.size())) - Gap()) + RoomBehind();
  float length = rows_.empty() ? 0 : Spacing * float(rows_.size() - 1);
  for (const Row& row : rows_) length += row.Size;
  return length;
}

float RecyclingScrollView::Scrolled() const {
  Vec2 place = Content->Place().AnchoredPosition();
  return IsVertical ? place.y : -place.x;
}

// How far the rows before an index reach, each with the gap behind it. In a grid a line that has
// begun counts whole: with 3 columns, index 3 gives 1 line and index 4 gives 2, which is why
// StartOf passes the first of a line. A plain list uses the source's sum, or else the average of
// the rows seen: 10 rows of 40 with a spacing of 5 make 450.
float RecyclingScrollView::Reckon(int index) const {
  if (index <= 0) return 0;
  if (const GridGroup* grid = Grid()) {
    const int lines = (index - 1) / RowsALine() + 1;
    return float(lines) * Along(Direction(), grid->CellSize + grid->Spacing);
  }
  float sizes = Source ? Along(Direction(), Source->GetItemsSizeUntil(index)) : 0;
  return (sizes > 0 ? sizes : usualSize_ * float(index)) + Spacing * float(index);
}

float RecyclingScrollView::StartOf(int index) const {
  if (!IsVisible(index) || Grid()) return Reckon(FirstOfLine(index));
  float start = Reckon(first_);
  for (int i = 0; i < index - first_; ++i) start += rows_[std::size_t(i)].Size + Spacing;
  return start;
}

// Start leaves out RoomBefore, so a grid's padding stays in view before the line. Middle centres
// the row: one of 100 that starts at 1000 in a view of 500 gives 1000 - 200 = 800.
float RecyclingScrollView::PlaceFor(int index, RowAt at) const {
  if (at == RowAt::Start) return StartOf(index);
  float size = IsVisible(index) ? rows_[std::size_t(index - first_)].Size : Reckon(index + 1) - StartOf(index) - Gap();
  return RoomBefore() + StartOf(index) - (ViewLength() - size) / 2;
}

float RecyclingScrollView::HiddenLength() const {
  return Window() ? RoomBefore() + Reckon(TotalCount) - Gap() + RoomBehind() - ViewLength() : 0;
}

float RecyclingScrollView::NormalizedPositionOf(int index, RowAt at) const {
  float hidden = HiddenLength();
  float share = hidden > 0 ? std::clamp(PlaceFor(index, at) / hidden, 0.f, 1.f) : 0;
  return IsVertical ? 1 - share : share;
}

Vec2 RecyclingScrollView::NormalizedPosition() const {
  float hidden = HiddenLength();
  float share = hidden > 0 ? Position() / hidden : 0;
  return IsVertical ? Vec2{0, 1 - share} : Vec2{share, 1};
}

void RecyclingScrollView::SetNormalizedPosition(Vec2 position) {
  float hidden = HiddenLength();
  if (hidden <= 0) return;
  Velocity = {};
  Move(Forwards((IsVertical ? 1 - position.y : position.x) * hidden - Position()));
  Move(-Overshoot());
}

// Moves to a far place without making the rows between. The search finds the last row that starts
// at or before the place; middle is rounded up, since with 4 and 5 left a 4 could leave low where
// it is for ever. The place is read first, because it depends on first_, and Recount restores it
// afterwards. OnMoved then makes the new rows.
void RecyclingScrollView::Leap() {
  float place = Position();
  int low = 0, high = std::max(0, TotalCount - 1);
  while (low < high) {
    int middle = low + (high - low + 1) / 2;
    if (Reckon(middle) <= place) {
      low = middle;
    } else {
      high = middle - 1;
    }
  }
  ReturnAll();
  first_ = FirstOfLine(low);
  Recount(Forwards(place - Reckon(first_) - Scrolled()));
}

void RecyclingScrollView::OnMoved() {
  float view = ViewLength();
  if (view <= 0) return;
  // Rows that nobody would see on the way are passed over.
  bool isFarBehind = Scrolled() > Length() + view && LastVisible() < TotalCount - 1;
  bool isFarBefore = Scrolled() < -2 * view && first_ > 0;
  if (isFarBehind || isFarBefore) Leap();
  auto isLineOpen = [this] { return int(rows_.size()) % RowsALine() != 0; };
  while ((Length() - RoomBehind() - Scrolled() < view || isLineOpen()) && AddLast()) {
  }
  while ((Scrolled() < RoomBefore() || Length() < view) && AddFirstLine()) {
  }
}

// Rows.

Object* RecyclingScrollView::Take(int index) {
  Object* row = index >= 0 && index < TotalCount && Source ? Source->GetObject(index) : nullptr;
  if (!row) return nullptr;
  row->SetParent(Content.Get());
  Boundary([this] { return Describe(); }, [&] { Source->ProvideData(*row, index); });
  return row;
}

float RecyclingScrollView::SizeOf(const Object& row, int index) const {
  if (const GridGroup* grid = Grid()) return Along(Direction(), grid->CellSize);
  float size = Along(Direction(), Source->GetItemSize(index));
  // Without a lower bound, rows of 0 without spacing would never fill the view, and OnMoved would
  // go on to the end of the list.
  return std::max(LeastRow, size > 0 ? size : Along(Direction(), PreferredSizeOf(row)));
}

bool RecyclingScrollView::AddLast() {
  int index = LastVisible() + 1;
  Object* row = Take(index);
  if (!row) return false;
  row->SetAsLastSibling();
  rows_.push_back({row, SizeOf(*row, index)});
  Arrange();
  return true;
}

bool RecyclingScrollView::AddFirstLine() {
  for (int added = 0; added < RowsALine(); ++added) {
    Object* row = Take(first_ - 1);
    if (!row) {
      // A line that isn't whole would move all behind it.
      for (; added > 0; --added) ReturnFirst();
      return false;
    }
    row->SetSiblingIndex(0);
    --first_;
    rows_.push_front({row, SizeOf(*row, first_)});
  }
  // The new line pushes the others on by its length; the content goes back by as much, so that
  // nothing seen moves.
  Recount(Forwards(rows_.front().Size + Gap()));
  Arrange();
  return true;
}

void RecyclingScrollView::Return(Row row) {
  if (!row.What) return;
  if (Source) {
    Source->ReturnObject(*row.What);
  } else {
    row.What->Destroy();
  }
}

void RecyclingScrollView::ReturnFirst() {
  Row row = rows_.front();
  rows_.pop_front();
  ++first_;
  Return(row);
}

void RecyclingScrollView::ReturnLast() {
  Row row = rows_.back();
  rows_.pop_back();
  Return(row);
}

void RecyclingScrollView::ReturnAll() {
  for (const Row& row : std::exchange(rows_, {})) Return(row);
}

/// Gives back what has left the view, as long as the rest still fills it.
void RecyclingScrollView::Trim() {
  std::size_t before = rows_.size();
  const int line = RowsALine();
  while (int(rows_.size()) > line) {
    float view = ViewLength(), length = Length();
    float first = rows_.front().Size + Gap(), last = rows_.back().Size + Gap();
    if (length - RoomBehind() - last - Scrolled() >= view && length - last >= view) {
      // kept is worked out once, as LastVisible falls with each row: with 3 columns and 10 as the
      // last, 10 and 9 go.
      for (const int kept = FirstOfLine(LastVisible()); LastVisible() >= kept;) ReturnLast();
    } else if (Scrolled() - RoomBefore() >= first && length - first >= view) {
      Recount(Forwards(-first));
      for (int i = 0; i < line; ++i) ReturnFirst();
    } else {
      break;
    }
  }
  if (rows_.size() != before) Arrange();
}

void RecyclingScrollView::Measure() {
  bool isChanged = false;
  for (int i = 0; i < int(rows_.size()) && Source; ++i) {
    Row& row = rows_[std::size_t(i)];
    float size = row.What ? SizeOf(*row.What, first_ + i) : row.Size;
    isChanged |= std::exchange(row.Size, size) != size;
  }
  if (isChanged) Arrange();
}

void RecyclingScrollView::Arrange() {
  Transform& content = Content->Place();
  // Scrolled reads the anchored position as the way of the content's start, so the pivot has to
  // lie on the top or left edge; the content then grows at its far end only.
  Vec2 pivot = IsVertical ? Vec2{content.Pivot().x, 1} : Vec2{0, content.Pivot().y};
  if (pivot != content.Pivot()) content.SetPivot(pivot);
  PlaceAlong(content, Direction(), -Scrolled(), Length());
  if (Grid()) return;  // it places the rows itself
  float start = 0;
  for (const Row& row : rows_) {
    if (row.What) PlaceAlong(row.What->Place(), Direction(), start, row.Size);
    start += row.Size + Spacing;
  }
  // start holds one spacing per row: sizes of 40 and 60 with a spacing of 10 make 120, so 60 - 10
  // = 50.
  if (!rows_.empty()) usualSize_ = start / float(rows_.size()) - Spacing;
}

// What is asked of it.

void RecyclingScrollView::Settle() {
  // Rows have to be there first, since Overshoot measures the content they fill; trimming waits
  // until the place is final.
  OnMoved();
  Move(-Overshoot());
  Trim();
}

void RecyclingScrollView::Refill(int first, float offset) {
  if (!Window()) return;
  ReturnAll();
  journey_.reset();
  Velocity = {};
  first_ = FirstOfLine(std::clamp(first, 0, std::max(0, TotalCount - 1)));
  Arrange();
  Recount(Forwards(offset - Scrolled()));
  Settle();
}

void RecyclingScrollView::RefillFromEnd(int rowsBehind) {
  int last = std::clamp(TotalCount - 1 - rowsBehind, 0, std::max(0, TotalCount - 1));
  Refill(last);
  if (!IsVisible(last)) return;
  const float end = RoomBefore() + StartOf(last) + rows_[std::size_t(last - first_)].Size + RoomBehind();
  Move(Forwards(end - ViewLength() - Position()));
  Settle();
}

void RecyclingScrollView::Refresh() {
  if (!Window()) return;
  while (!rows_.empty() && LastVisible() >= TotalCount) ReturnLast();
  if (rows_.empty()) return Refill(first_);
  for (int i = 0; i < int(rows_.size()) && Source; ++i) {
    const Ref<Object> row = rows_[std::size_t(i)].What;
    if (row) Boundary([this] { return Describe(); }, [&] { Source->ProvideData(*row, first_ + i); });
  }
  Measure();
  Settle();
}

void RecyclingScrollView::Clear() {
  TotalCount = 0;
  Refill();
}

void RecyclingScrollView::JumpToRow(int index, RowAt at) {
  Refill(index);
  if (at == RowAt::Start || rows_.empty()) return;
  Move(Forwards(PlaceFor(index, at) - Position()));
  Settle();
}

void RecyclingScrollView::ScrollToRow(int index, float seconds, RowAt at) {
  if (seconds <= 0) return JumpToRow(index, at);
  // Glide would otherwise add the old speed to the journey.
  Velocity = {};
  journey_ = {std::clamp(index, 0, std::max(0, TotalCount - 1)), at, seconds};
}

// Covers 1 - rest * rest of the remaining way, so the way left shrinks with the square of the time
// left: from 0.5 to 0.4 seconds rest is 0.8, and 36% is covered. The way is reckoned anew each
// step, since estimates change as rows are seen. SecondsLeft is above 0 here: ScrollToRow starts
// no journey without time, and one that has run out is reset.
void RecyclingScrollView::Travel(float seconds) {
  Journey journey = *journey_;
  float left = std::max(0.f, journey.SecondsLeft - seconds), rest = left / journey.SecondsLeft;
  if (left > 0) {
    journey_->SecondsLeft = left;
  } else {
    journey_.reset();
  }
  auto way = [&] { return PlaceFor(journey.Index, journey.At) - Position(); };
  Move(Forwards(way() * (1 - rest * rest)));
  if (left <= 0) Move(Forwards(way()));  // its place is exact only now that it is seen
  Move(-Overshoot());
}

void RecyclingScrollView::OnStep() {
  if (IsPaused || !Window()) return;
  // Sizes come before places, as a row that has grown or shrunk changes what OnMoved must add.
  // Trim is last, after all that can move the content.
  Measure();
  OnMoved();
  if (IsDragged()) journey_.reset();
  if (journey_) Travel(Time::RealDelta());
  ScrollView::OnStep();
  Trim();
}

}  // namespace quillon
