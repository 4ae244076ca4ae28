#include "engine/system/Input.h"

#include <algorithm>

#include "engine/core/Presence.h"

namespace quillon {

Input::State Input::state_;

std::span<const Touch> Input::Touches() {
  int count = MostTouches;
  while (count > 0 && state_.Touches[count - 1].Finger == Touch::Nobody) --count;
  return {state_.Touches, std::size_t(count)};
}

void Input::PressKey(Key key) {
  Presence::Notice();
  state_.KeysComing |= 1u << int(key);
  state_.Held |= 1u << int(key);
}

void Input::MoveMouse(Vec2 to) {
  // Of a mouse that lies still the desktop tells too, when a window over the game opens or closes.
  if (to != state_.Mouse) Presence::Notice();
  state_.Mouse = to;
}

void Input::PressButton(MouseButton button) {
  Presence::Notice();
  state_.ButtonsComing |= 1u << int(button);
}

void Input::TurnWheel(Vec2 steps) {
  Presence::Notice();
  state_.WheelComing += steps;
}

void Input::Type(std::string_view text) {
  Presence::Notice();
  constexpr std::size_t most = 10'000;
  if (state_.TypedComing.size() + text.size() <= most) state_.TypedComing += text;
}

void Input::Compose(std::string_view text) {
  Presence::Notice();
  state_.ComposedComing = text;
}

void Input::LetGo() {
  std::vector<int> fingers;
  for (const Touch& touch : Touches()) {
    if (touch.Finger != Touch::Nobody) fingers.push_back(touch.Finger);
  }
  for (const Event& event : state_.Coming) fingers.push_back(event.Finger);  // pressed since the last frame
  for (int finger : fingers) Release({-10'000, -10'000}, finger);            // means nothing for one that is up
  state_.Held = 0;
}

void Input::Add(const Event& event) {
  Presence::Notice();
  // Moves of one finger add up; only their end counts.
  std::vector<Event>& coming = state_.Coming;
  if (event.Phase == TouchPhase::Moved && !coming.empty() && coming.back().Finger == event.Finger &&
      coming.back().Phase == TouchPhase::Moved) {
    coming.back() = event;
  } else {
    coming.push_back(event);
  }
}

void Input::NextFrame() {
  for (Touch& touch : state_.Touches) {
    bool isOver = touch.Phase == TouchPhase::Ended || touch.Phase == TouchPhase::Cancelled;
    touch = isOver ? Touch() : Touch{touch.Finger, touch.Position, {}, TouchPhase::Resting};
  }

  // After a press or a release the rest of that finger's story waits for the next frame.
  std::vector<int> busy;
  std::erase_if(state_.Coming, [&](const Event& event) {
    if (std::find(busy.begin(), busy.end(), event.Finger) != busy.end()) return false;
    if (!Apply(event)) return true;
    if (event.Phase != TouchPhase::Moved) busy.push_back(event.Finger);
    return true;
  });

  state_.WentDown = std::exchange(state_.KeysComing, 0);
  state_.ButtonsDown = std::exchange(state_.ButtonsComing, 0);
  state_.Typed = std::exchange(state_.TypedComing, {});
  state_.Composed = state_.ComposedComing;
  state_.Wheel = std::exchange(state_.WheelComing, {});
}

/// False for what means nothing: the sixth finger, and moves and releases of one that isn't down.
bool Input::Apply(const Event& event) {
  auto withFinger = [](int finger) {
    return std::find_if(std::begin(state_.Touches), std::end(state_.Touches),
                        [finger](const Touch& touch) { return touch.Finger == finger; });
  };
  bool begins = event.Phase == TouchPhase::Began;
  Touch* touch = withFinger(event.Finger);
  if (begins == (touch != std::end(state_.Touches))) return false;
  if (begins) {
    touch = withFinger(Touch::Nobody);
    if (touch == std::end(state_.Touches)) return false;
    *touch = {event.Finger, event.At, {}, TouchPhase::Began};
    return true;
  }
  touch->Delta += event.At - touch->Position;
  touch->Position = event.At;
  touch->Phase = event.Phase;
  return true;
}

}  // namespace quillon
