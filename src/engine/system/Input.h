#pragma once
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Math.h"

namespace quillon {

enum class TouchPhase : std::uint8_t { Began, Moved, Resting, Ended, Cancelled };

/// A finger on the screen, or the mouse with its main button down.
struct Touch {
  static constexpr int Nobody = -1;

  int Finger = Nobody;
  Vec2 Position;  ///< pixels from the bottom left
  Vec2 Delta;     ///< since the last frame
  TouchPhase Phase = TouchPhase::Cancelled;
};

enum class Key : std::uint8_t {
  Escape,
  Enter,
  Tab,
  Backspace,
  Delete,
  Left,
  Right,
  Up,
  Down,
  Home,
  End,
  SelectAll,
  Copy,
  Cut,
  Paste,
  Undo,
  Redo,
  Shift,
  Restart,  ///< a new run with the files as they are now, in developer builds
  Count,
};

enum class MouseButton : std::uint8_t { Left, Middle, Right, Count };

/// What the player does with fingers, mouse and keys, frame by frame.
///
/// Each touch shows every phase for at least one frame, however fast it was: a press and a release that arrive together
/// become two frames. A finger keeps its place in the list while it is down. A place that was freed before a held one
/// is listed as cancelled, and the next finger takes the lowest free place.
class Input {
 public:
  static constexpr int MostTouches = 5;
  static constexpr int MouseFinger = 0;

  static std::span<const Touch> Touches();

  static bool WentDown(Key key) { return state_.WentDown >> int(key) & 1; }
  static bool IsHeld(Key key) { return state_.Held >> int(key) & 1; }
  /// What was typed in this frame, ready to be put into a text.
  static std::string_view Typed() { return state_.Typed; }
  /// What the player is still putting together behind that, like a Korean syllable or a word in Japanese. It gives way
  /// to the next, and at last to what is typed.
  static std::string_view Composed() { return state_.Composed; }
  /// Leaves it as it stands, for good.
  static void EndComposition() { state_.Composed = state_.ComposedComing = {}; }
  /// Where the letters appear, in pixels from the top left: a choice of words opens beside it.
  static const Rect& Caret() { return state_.Caret; }
  static void PlaceCaret(const Rect& pixels) { state_.Caret = pixels; }

  static Vec2 MousePosition() { return state_.Mouse; }
  static bool WentDown(MouseButton button) { return state_.ButtonsDown >> int(button) & 1; }
  /// Steps of the wheel in this frame: up and right are positive.
  static Vec2 Wheel() { return state_.Wheel; }

  // What happened: the window tells it, or a test.
  static void Press(Vec2 at, int finger = MouseFinger) { Add({finger, TouchPhase::Began, at}); }
  static void Move(Vec2 to, int finger = MouseFinger) { Add({finger, TouchPhase::Moved, to}); }
  static void Release(Vec2 at, int finger = MouseFinger) { Add({finger, TouchPhase::Ended, at}); }
  static void PressKey(Key key);
  static void ReleaseKey(Key key) { state_.Held &= ~(1u << int(key)); }
  static void Type(std::string_view text);
  static void Compose(std::string_view text);
  static void MoveMouse(Vec2 to);
  static void PressButton(MouseButton button);
  static void TurnWheel(Vec2 steps);
  /// The window lost its player: held fingers end off the screen, so that nothing is tapped, and keys are up.
  static void LetGo();

  // For the frame loop.
  static void NextFrame();
  static void Reset() { state_ = {}; }

 private:
  struct Event {
    int Finger;
    TouchPhase Phase;
    Vec2 At;
  };
  static void Add(const Event& event);
  static bool Apply(const Event& event);

  struct State {
    Touch Touches[MostTouches];
    std::vector<Event> Coming;
    std::uint32_t Held = 0, WentDown = 0, KeysComing = 0;
    std::string Typed, TypedComing, Composed, ComposedComing;
    Rect Caret;
    Vec2 Mouse, Wheel, WheelComing;
    std::uint32_t ButtonsDown = 0, ButtonsComing = 0;
  };
  static State state_;
};

}  // namespace quillon
