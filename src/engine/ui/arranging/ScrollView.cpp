/*
 * Moves a content inside its window by finger, wheel, bar and its own momentum. While a finger
 * drags, OnDrag sets the place and OnStep measures the speed from it; once it is let go, OnStep
 * has Glide use up that speed or bring the content back from beyond an end. Overshoot tells how
 * far the content is off its allowed place. Movement goes through Move, whose OnMoved lets a
 * subclass react, while Recount shifts the content without counting as movement.
 */
#include "engine/ui/arranging/ScrollView.h"

#include "engine/core/Time.h"
#include "engine/scene/Object.h"
#include "engine/ui/Pointer.h"

namespace quillon {
namespace {

constexpr float SpeedAfterASecond = 0.135f;  // the share that is left
constexpr float LeastSpeed = 10;
constexpr float Stiffness = 20;    // of the spring that brings it back from beyond its ends
constexpr float Yielding = 0.55f;  // how readily it goes there

/// How far it shows beyond its end when a finger has pulled it so far; never more than the length of the view.
float Stretched(float pull, float view) {
  // A view of 550 pulled by 1000 shows 550 - 550 / 2 = 275; PullOf turns 275 back into 1000.
  float shown = view - view / (std::abs(pull) * Yielding / view + 1);
  return std::copysign(shown, pull);
}

/// How far a finger must have pulled for that.
float PullOf(float shown, float view) {
  // At a share of 1 the division below would be by 0.
  float share = std::min(std::abs(shown) / view, 0.9f);
  return std::copysign(view / Yielding * (1 / (1 - share) - 1), shown);
}

/// How far a spring moves something that is `off` its place.
float Spring(float off, float& speed, float seconds) {
  // The exact course of a critically damped spring, so its path hardly depends on the length of a
  // frame.
  float fading = std::exp(-Stiffness * seconds);
  float push = (speed + Stiffness * off) * seconds;
  speed = (speed - Stiffness * push) * fading;
  float rest = (off + push) * fading;
  if (std::abs(rest) < 0.5f && std::abs(speed) < LeastSpeed) speed = rest = 0;
  return rest - off;
}

constexpr Axis axes[] = {Axis::Across, Axis::Down};

}  // namespace

// Places.

Rect ScrollView::ViewRect() const { return Window()->Place().LocalRect(); }

Rect ScrollView::ContentRect() const {
  const Transform& content = Content->Place();
  Vec2 scale = content.LocalScale().Flat();
  Rect local = content.LocalRect();
  return Affine{scale.x, 0, 0, scale.y, content.LocalPosition().x, content.LocalPosition().y}.BoundsOf(local);
}

Vec2 ScrollView::Overshoot() const {
  Rect view = ViewRect(), content = ContentRect();
  Vec2 pivot = Content->Place().Pivot(), over;
  for (Axis axis : axes) {
    if (!(axis == Axis::Across ? IsHorizontal : IsVertical)) continue;
    float before = Along(axis, content.Low() - view.Low()), behind = Along(axis, content.High() - view.High());
    float room = before - behind;  // how much longer the view is
    // A content shorter than the view rests where its pivot says: with 300 in 500 and a pivot of
    // 1, its high edge meets the view's.
    if (room >= 0) {
      Along(axis, over) = before - room * Along(axis, pivot);
    } else {
      Along(axis, over) = std::max(before, 0.f) + std::min(behind, 0.f);
    }
  }
  return over;
}

void ScrollView::Move(Vec2 by) {
  if (by == Vec2{}) return;
  Transform& content = Content->Place();
  content.SetAnchoredPosition(content.AnchoredPosition() + by);
  OnMoved();
}

// The start of the drag and the last measured place move along, or OnDrag would undo the shift and
// MeasureVelocity would take it for speed.
void ScrollView::Recount(Vec2 by) {
  Transform& content = Content->Place();
  content.SetAnchoredPosition(content.AnchoredPosition() + by);
  contentStart_ += by;
  last_ += by;
}

Vec2 ScrollView::NormalizedPosition() const {
  if (!Window()) return {0, 1};
  Rect view = ViewRect(), content = ContentRect();
  Vec2 hidden = content.Size() - view.Size(), before = view.Low() - content.Low();
  return {hidden.x > 0 ? before.x / hidden.x : 0, hidden.y > 0 ? before.y / hidden.y : 1};
}

void ScrollView::SetNormalizedPosition(Vec2 position) {
  if (!Window()) return;
  Vec2 hidden = ContentRect().Size() - ViewRect().Size();
  // The content moves against the position: from 0.25 to 0.75 with 1000 hidden gives -500.
  Vec2 way = NormalizedPosition() - position;
  Move({hidden.x > 0 ? way.x * hidden.x : 0, hidden.y > 0 ? way.y * hidden.y : 0});
  Velocity = {};
}

float ScrollView::GetValue() const { return Along(IsVertical ? Axis::Down : Axis::Across, NormalizedPosition()); }

void ScrollView::SetValue(float value) {
  Vec2 position = NormalizedPosition();
  Along(IsVertical ? Axis::Down : Axis::Across, position) = value;
  SetNormalizedPosition(position);
}

// Fingers.

Vec2 ScrollView::PointOf(const PointerEvent& event) const {
  return Window()->Place().World().Inverse() * event.WorldPosition();
}

void ScrollView::OnDragPossible(const PointerEvent&) {
  if (!IsLocked) Velocity = {};
}

void ScrollView::OnDragBegan(const PointerEvent& event) {
  if (IsLocked || finger_ || !Window() || !IsActive()) return;
  finger_ = event.Finger;
  Vec2 way = event.Position - event.Start;
  // True when the drag goes mainly in a direction that this view doesn't scroll, like (30, 10) in
  // a vertical list; an outer taker of drags then gets it, if there is one.
  bool isAcross = std::abs(way.x) > std::abs(way.y) ? !IsHorizontal : !IsVertical;
  outer_ = isAcross ? Pointer::Nearest<TakesDrag>(Owner().Parent()) : nullptr;
  Pointer::Tell<TakesDrag>(outer_.Get(), [&](TakesDrag& taker) { taker.OnDragBegan(event); });

  fingerStart_ = PointOf(event);
  last_ = contentStart_ = Content->Place().AnchoredPosition();
  Vec2 over = Overshoot(), view = ViewRect().Size();
  for (Axis axis : axes) {
    float off = Along(axis, over);
    // A content caught beyond its end shows less than its pull: 275 in a view of 550 stands for
    // 1000, so the start moves by 725 and the first OnDrag doesn't make an elastic view jump.
    if (off != 0) Along(axis, contentStart_) += PullOf(off, Along(axis, view)) - off;
  }
}

void ScrollView::OnDrag(const PointerEvent& event) {
  if (finger_ != event.Finger || !Window()) return;
  if (IsLocked) return OnDragEnded(event);
  if (outer_) return Pointer::Tell<TakesDrag>(outer_.Get(), [&](TakesDrag& taker) { taker.OnDrag(event); });

  Vec2 way = contentStart_ + PointOf(event) - fingerStart_ - Content->Place().AnchoredPosition();
  Move({IsHorizontal ? way.x : 0, IsVertical ? way.y : 0});
  // Measured only after the full move, since OnMoved may have changed the length of the content.
  Vec2 over = Overshoot(), view = ViewRect().Size(), back = -over;
  for (Axis axis : axes) {
    float off = Along(axis, over);
    if (off != 0 && IsElastic) Along(axis, back) += Stretched(off, Along(axis, view));
  }
  Move(back);
}

void ScrollView::OnDragEnded(const PointerEvent& event) {
  if (finger_ != event.Finger) return;
  finger_.reset();
  if (outer_) {
    Pointer::Tell<TakesDrag>(outer_.Get(), [&](TakesDrag& taker) { taker.OnDragEnded(event); });
    outer_ = nullptr;
  } else if (Window() && Content->Place().AnchoredPosition() != last_) {
    // Counts the movement since the last OnStep, which would otherwise be lost.
    MeasureVelocity(Time::RealDelta());
  }
}

void ScrollView::OnWheel(const PointerEvent& event) {
  if (WheelStep == 0) {
    Object* outer = Pointer::Nearest<TakesWheel>(Owner().Parent());
    return Pointer::Tell<TakesWheel>(outer, [&](TakesWheel& taker) { taker.OnWheel(event); });
  }
  if (IsLocked || !Window()) return;
  Vec2 steps = event.Delta;
  if (!IsVertical && steps.x == 0) steps.x = -steps.y;
  Velocity = {};
  Move({IsHorizontal ? -steps.x * WheelStep : 0, IsVertical ? -steps.y * WheelStep : 0});
  Move(-Overshoot());
}

// By itself.

void ScrollView::OnCreated() {
  if (Bar) Bar->Changed.Add([this](float value) { SetValue(value); }, this);
}

void ScrollView::OnDisabled() {
  finger_.reset();
  outer_ = nullptr;
  Velocity = {};
}

void ScrollView::OnStep() {
  float seconds = Time::RealDelta();
  if (!Window() || seconds <= 0) return;
  if (!finger_ || outer_) {
    Glide(seconds);
  } else {
    MeasureVelocity(seconds);
  }
  // With notice, the bar would call SetValue, which sets the speed to 0 and would stop the glide.
  if (Bar) Bar->SetWithoutNotice(GetValue());
}

void ScrollView::MeasureVelocity(float seconds) {
  Vec2 place = Content->Place().AnchoredPosition();
  // Smooths uneven frames: 0.01 seconds count a fifth, 0.05 or more replace the old speed.
  if (seconds > 0) Velocity = Lerp(Velocity, (place - last_) / seconds, std::min(1.f, seconds * 20));
  last_ = place;
}

void ScrollView::Glide(float seconds) {
  Vec2 over = Overshoot(), way;
  if (over == Vec2{} && Velocity == Vec2{}) return;
  for (Axis axis : axes) {
    float off = Along(axis, over);
    float& speed = Along(axis, Velocity);
    if (off == 0) {
      // A power of the time makes the slowing the same at any frame rate: 0.5 seconds leave about
      // 0.37.
      speed *= HasInertia ? std::pow(SpeedAfterASecond, seconds) : 0;
      if (std::abs(speed) < LeastSpeed) speed = 0;
      Along(axis, way) = speed * seconds;
    } else if (IsElastic) {
      Along(axis, way) = Spring(off, speed, seconds);
    } else {
      Along(axis, way) = -off;
      speed = 0;
    }
  }
  Move(way);
  // The glide may have gone past an end within this step.
  if (!IsElastic) Move(-Overshoot());
}

}  // namespace quillon
