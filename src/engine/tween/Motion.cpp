/*
 * Moves one value of an object, whatever its type, as a vector of four numbers. Show turns the
 * time into an eased share, computes the new value by the motion's kind and passes it to Write;
 * Read and Write are where the kinds of values differ. The first Show calls Begin, which reads the
 * starting value and settles what depends on it, so a motion starts from where things are then.
 * Undo leads back from there.
 */
#include "engine/tween/Motion.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

namespace quillon {
namespace {

Vec3 Unpack(Four v) { return {v[0], v[1], v[2]}; }

float Length(Four v) { return std::sqrt(v[0] * v[0] + v[1] * v[1] + v[2] * v[2] + v[3] * v[3]); }

/// Lands exactly on its end.
Four Mix(Four from, Four to, float share) { return share == 1 ? to : from + (to - from) * share; }

/// An even number from 0 to 1 that depends on nothing but its seed.
float Noise(std::uint32_t seed) {
  seed = (seed ^ seed >> 16) * 0x7feb352du;
  seed = (seed ^ seed >> 15) * 0x846ca68bu;
  // The upper 24 bits fit a float exactly, so the result stays below 1.
  return float((seed ^ seed >> 16) >> 8) / float(1 << 24);
}

}  // namespace

void Motion::Show(float share, int rounds) {
  if (Moved == Value::None) return;
  if (!hasStart_) Begin();
  // Rounds are added after easing, so each goes on where the last one ended: halfway through a
  // linear third round this is 2.5, and Mix runs on past End.
  float eased = (Drawn.Samples.empty() ? EaseAt(Ease, share) : Drawn.At(share)) + float(rounds);
  switch (Kind) {
    case Way::Straight:
      return Write(Mix(Start, End, eased));
    case Way::Blended: {
      // Writes only the change since the last call, so several motions, or the game itself, can
      // move the same value and their effects add up.
      Four before = std::exchange(blended_, End * eased);
      return Write(Read() + (blended_ - before));
    }
    case Way::Jump: {
      float arc = eased * float(Count);
      // The fraction within the current jump. With a Count of 2 and eased at 0.25, arc is 0.5 and
      // 4 * 0.5 * 0.5 gives the full height, Strength.
      arc -= std::floor(arc);
      return Write(Mix(Start, End, eased) + Four{0, Strength * 4 * arc * (1 - arc)});
    }
    case Way::Path:
      return Write(OnPath(eased));
    case Way::Punch:
      return Write(Start + OfPunch(eased));
    case Way::Shake:
      return Write(Start + OfShake(eased));
  }
}

void Motion::Begin() {
  hasStart_ = true;
  Four now = Read();
  Start = now;
  switch (Kind) {
    case Way::Straight:
    case Way::Jump:
      if (IsRelative) {
        // From here on End is the place itself and no longer the way to it.
        End += now;
      } else if (TakesShortestTurn) {
        // The same turn, but told so that the way to the end is short.
        Start = End - WayFrom(now);
      }
      break;
    case Way::Path:
      // OnPath needs the whole length. It is measured before the points are shifted, because
      // Distance counts relative points from zero.
      Strength = Distance();
      if (IsRelative) {
        for (Four& point : Points) point += now;
      }
      break;
    case Way::Shake:
      // The game's own random numbers don't depend on what shakes.
      static std::uint32_t shakes = 0;
      // Leaves 256 seeds to each shake, so that two at the same time differ.
      seed_ = ++shakes << 8;
      break;
    case Way::Blended:
    case Way::Punch:
      break;
  }
}

void Motion::Undo() {
  if (!hasStart_) return;
  if (Kind == Way::Blended) {
    // Takes back only this motion's own part and keeps what others have added.
    Write(Read() - std::exchange(blended_, {}));
  } else {
    Write(Start);
  }
}

float Motion::Distance() const {
  if (Moved == Value::None) return 0;
  Four from = Read();
  if (Kind != Way::Path) {
    Four way = WayFrom(from);
    // Axes that Write leaves alone don't count towards the length.
    for (int axis = 0; axis < 4; ++axis) way[axis] *= float(Axes >> axis & 1);
    return Length(way);
  }
  if (IsRelative) from = {};
  float length = 0;
  // exchange hands out the previous point and remembers this one for the next leg.
  for (Four point : Points) length += Length(point - std::exchange(from, point));
  return length;
}

Four Motion::WayFrom(Four start) const {
  if (IsRelative || Kind == Way::Blended) return End;
  Four way = End - start;
  if (TakesShortestTurn) {
    // From 350 to 10 the way is 20 instead of -340. Begin then starts at -10, the same rotation as
    // 350.
    for (int axis = 0; axis < 3; ++axis) way[axis] = std::remainder(way[axis], 360.f);
  }
  return way;
}

Four Motion::OnPath(float share) const {
  // Exactly the last point, without the rounding errors of the sums below.
  if (share == 1 && !Points.empty()) return Points.back();
  float left = share * Strength;
  Four from = Start;
  for (Four point : Points) {
    float length = Length(point - from);
    // With legs of 30 and 10, a share of 0.9 leaves 36: the first leg takes 30, and the 6 left are
    // 0.6 of the second.
    if (left < length) return Mix(from, point, left / length);
    left -= length;
    from = point;
  }
  // Beyond the last leg the value stays at the last point; without points it stays at Start.
  return from;
}

// The first swing goes all the way; each later one is shorter.
Four Motion::OfPunch(float share) const {
  float place = share * float(Count);
  int swing = int(place);
  if (swing >= Count) return {};
  // Odd swings go the other way, scaled by Strength. With a Count of 4 the factors are 1, -0.75 *
  // Strength, 0.5 and -0.25 * Strength.
  float strength = (swing % 2 ? -Strength : 1) * (1 - float(swing) / float(Count));
  return End * (strength * std::sin(std::numbers::pi_v<float> * (place - float(swing))));
}

// From one side to the other, along a way that differs at random.
Four Motion::OfShake(float share) const {
  auto side = [&](int swing) -> Four {
    // Nothing at either end, so a shake leaves from Start and returns to it.
    if (swing <= 0 || swing >= Count) return {};
    float strength = (swing % 2 ? 1.f : -1.f) * (IsCalming ? 1 - float(swing) / float(Count) : 1);
    Four to = End * strength;
    for (int axis = 0; axis < 3; ++axis) {
      // With a Strength of 90, each axis loses up to half of its swing. Noise repeats for the same
      // seed, so a swing keeps its target from frame to frame.
      to[axis] *= 1 - Strength / 180 * Noise(seed_ + std::uint32_t(swing * 3 + axis));
    }
    return to;
  };
  float place = share * float(Count);
  int swing = int(place);
  return Mix(side(swing), side(swing + 1), place - float(swing));
}

Four Motion::Read() const {
  switch (Moved) {
    case Value::Position:
      return Pack(Place->Position());
    case Value::LocalPosition:
      return Pack(Place->LocalPosition());
    case Value::AnchoredPosition:
      return Pack(Place->AnchoredPosition());
    case Value::Scale:
      return Pack(Place->LocalScale());
    case Value::Rotation:
      return Pack(Place->LocalRotation());
    case Value::Color:
      return Pack(Colored->GetColor());
    case Value::Number:
      return Pack(Valued->GetValue());
    case Value::Told:
    case Value::None:
      break;
  }
  // A value that is only told can't be asked for, so the Start already set serves as the current
  // one.
  return Start;
}

void Motion::Write(Four value) const {
  if (Axes != 0b1111) {
    // Read afresh at each write, so that others can move the axes left out here, and Undo doesn't
    // touch them either.
    Four now = Read();
    for (int axis = 0; axis < 4; ++axis) {
      if (!(Axes >> axis & 1)) value[axis] = now[axis];
    }
  }
  switch (Moved) {
    case Value::Position:
      return Place->SetPosition(Unpack(value));
    case Value::LocalPosition:
      return Place->SetLocalPosition(Unpack(value));
    case Value::AnchoredPosition:
      return Place->SetAnchoredPosition({value[0], value[1]});
    case Value::Scale:
      return Place->SetLocalScale(Unpack(value));
    case Value::Rotation:
      return Place->SetLocalRotation(Unpack(value));
    case Value::Color:
      return Colored->SetColor({value[0], value[1], value[2], value[3]});
    case Value::Number:
      return Valued->SetValue(value[0]);
    case Value::Told:
      return Tell(value[0]);
    case Value::None:
      return;
  }
}

}  // namespace quillon
