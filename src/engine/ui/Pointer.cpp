#include "engine/ui/Pointer.h"

#include <array>

#include "engine/core/ClassState.h"
#include "engine/draw/DrawList.h"
#include "engine/system/Input.h"
#include "engine/ui/FirstSight.h"
#include "engine/ui/Selection.h"
#include "engine/ui/arranging/ScrollView.h"

namespace quillon {
namespace {

constexpr float Trembling = 16;  // canvas units

/// A finger that comes down on a list in full swing wants to stop it, and means nothing that stands on it.
bool IsOnGlidingList(const Object* hit) {
  constexpr float swing = 150;  // units a second
  for (; hit; hit = hit->Parent()) {
    const ScrollView* list = hit->Get<ScrollView>();
    if (list && list->IsActive() && list->Velocity.Length() > swing) return true;
  }
  return false;
}

/// A finger that comes down on what has only just appeared meant what had been there before.
bool IsNew(Object* hit) {
  const Object* taker = Pointer::Nearest<TakesClick>(hit);
  if (!taker) taker = Pointer::Nearest<TakesPress>(hit);
  return taker && !FirstSight::IsOver(*taker);
}

ClassState<Ref<Object>> lastClicked;

/// A bubble that has just popped up isn't to be hidden by the second half of the double click that called it.
bool HasCalledSelection(Object* hit) {
  const Object* selected = Selection::Current();
  const Object* clicked = Pointer::Nearest<TakesClick>(hit);
  return selected && !FirstSight::IsOver(*selected) && clicked && clicked == lastClicked->Get();
}

/// A finger that is down, and who deals with it.
class Grip {
 public:
  void Begin(const Touch& touch) {
    Object* hit = Pointer::ObjectAt(touch.Position);
    const bool isNew = IsNew(hit);
    start_ = touch.Position;
    Object* meant = isNew || IsOnGlidingList(hit) ? nullptr : hit;
    pressed_ = Pointer::Nearest<TakesPress>(meant);
    clicked_ = Pointer::Nearest<TakesClick>(meant);
    dragged_ = Pointer::Nearest<TakesDrag>(hit);
    if (!meant && dragged_ == Pointer::Nearest<TakesPress>(hit)) dragged_ = nullptr;  // like a slider's knob
    isDragging_ = false;

    if (!isNew && !HasCalledSelection(hit)) Selection::Set(Pointer::Nearest<TakesSelection>(hit), SelectedBy::Pointer);
    PointerEvent event = EventOf(touch);
    Pointer::Tell<TakesPress>(pressed_.Get(), [&](TakesPress& taker) { taker.OnPress(event); });
    Pointer::Tell<TakesDrag>(dragged_.Get(), [&](TakesDrag& taker) { taker.OnDragPossible(event); });
  }

  void Move(const Touch& touch) {
    if (!dragged_) return;
    PointerEvent event = EventOf(touch);
    if (!isDragging_) {
      if ((touch.Position - start_).Length() < Pointer::DragThreshold()) return;
      isDragging_ = true;
      if (pressed_ != dragged_) Release(event);
      if (clicked_ != dragged_) clicked_ = nullptr;
      Pointer::Tell<TakesDrag>(dragged_.Get(), [&](TakesDrag& taker) { taker.OnDragBegan(event); });
    }
    Pointer::Tell<TakesDrag>(dragged_.Get(), [&](TakesDrag& taker) { taker.OnDrag(event); });
  }

  void End(const Touch& touch) {
    PointerEvent event = EventOf(touch);
    bool isClick = IsOverClicked(touch.Position);
    Release(event);
    if (isClick) *lastClicked = clicked_;
    if (isClick) Pointer::Tell<TakesClick>(clicked_.Get(), [&](TakesClick& taker) { taker.OnClick(event); });
    if (isDragging_) Pointer::Tell<TakesDrag>(dragged_.Get(), [&](TakesDrag& taker) { taker.OnDragEnded(event); });
    *this = {};
  }

 private:
  PointerEvent EventOf(const Touch& touch) const { return {touch.Finger, start_, touch.Position, touch.Delta}; }

  /// Whether the finger is over what it pressed. That may have shrunk from under it meanwhile, so for one that has kept
  /// still a little further in counts too.
  bool IsOverClicked(Vec2 point) const {
    constexpr float furtherIn = 0.1f;
    if (!clicked_) return false;
    auto isOver = [&](Vec2 at) { return Pointer::Nearest<TakesClick>(Pointer::ObjectAt(at)) == clicked_.Get(); };
    if (isOver(point)) return true;
    Vec2 center = View::ToScreen(clicked_->Place().WorldCenter());
    return (point - start_).Length() < Pointer::DragThreshold() && isOver(Lerp(point, center, furtherIn));
  }

  void Release(const PointerEvent& event) {
    Pointer::Tell<TakesPress>(pressed_.Get(), [&](TakesPress& taker) { taker.OnRelease(event); });
    pressed_ = nullptr;
  }

  Vec2 start_;
  Ref<Object> pressed_, clicked_, dragged_;
  bool isDragging_ = false;
};

ClassState<std::array<Grip, Input::MostTouches>> grips;  // by place in the list of touches

bool Hits(const DrawList::Entry& entry, Vec2 screenPoint, Vec2 worldPoint) {
  if (!entry.TakesTaps) return false;
  Vec2 pixel{screenPoint.x, View::ScreenSize().y - screenPoint.y};
  const PixelRect& clip = entry.Clip;
  if (pixel.x < float(clip.Left) || pixel.x >= float(clip.Right)) return false;
  if (pixel.y < float(clip.Top) || pixel.y >= float(clip.Bottom)) return false;
  const Affine& world = entry.What->Place().World();
  return world.Determinant() != 0 && entry.What->LocalBounds().Contains(world.Inverse() * worldPoint);
}

}  // namespace

void Pointer::Dispatch() {
  FirstSight::NextFrame();
  std::span<const Touch> touches = Input::Touches();
  for (std::size_t i = 0; i < touches.size(); ++i) {
    const Touch& touch = touches[i];
    Grip& grip = (*grips)[i];
    if (touch.Phase == TouchPhase::Began) grip.Begin(touch);
    if (touch.Phase == TouchPhase::Moved) grip.Move(touch);
    if (touch.Phase == TouchPhase::Ended) {
      // A fast finger moves and lifts in one frame. One that the window lost ends far away, and has not moved there.
      Rect screen{0, 0, View::ScreenSize().x, View::ScreenSize().y};
      if (touch.Delta != Vec2{} && screen.Contains(touch.Position)) grip.Move(touch);
      grip.End(touch);
    }
  }
  if (Input::Wheel() != Vec2{}) {
    Vec2 mouse = Input::MousePosition();
    PointerEvent event{Input::MouseFinger, mouse, mouse, Input::Wheel()};
    Object* receiver = Nearest<TakesWheel>(ObjectAt(mouse));
    Tell<TakesWheel>(receiver, [&](TakesWheel& taker) { taker.OnWheel(event); });
  }
}

Object* Pointer::ObjectAt(Vec2 screenPoint) {
  static DrawList list;
  list.Gather();
  Vec2 worldPoint = View::ToWorld(screenPoint);
  for (std::size_t i = list.Entries().size(); i-- > 0;) {
    const DrawList::Entry& entry = list.Entries()[i];
    if (Hits(entry, screenPoint, worldPoint)) return &entry.What->Owner();
  }
  return nullptr;
}

float Pointer::DragThreshold() { return Trembling * View::ScreenSize().y / View::CanvasSize().y; }

}  // namespace quillon
