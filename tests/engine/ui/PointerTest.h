#pragma once
#include "engine/core/ClassState.h"
#include "engine/system/Input.h"
#include "engine/tween/Tweens.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/UiTest.h"
#include "engine/ui/arranging/LayoutPass.h"

namespace quillon {

/// Widgets under fingers: each step is a frame, and a pixel is a unit of the canvas.
class PointerTest : public UiTest {
 protected:
  void SetUp() override {
    UiTest::SetUp();
    Input::Reset();
  }
  void TearDown() override {
    UiTest::TearDown();
    Input::Reset();
    RunNumber::Next();
  }

  static void Step(int frames = 1, double seconds = 1.0 / 60) {
    for (int i = 0; i < frames; ++i) {
      Input::NextFrame();
      Time::NextFrame(seconds);
      World::StartDue();
      Pointer::Dispatch();
      World::Step();
      Tweens::Update();
      LayoutPass::Run();
      World::EndFrame();
      Tweens::EndFrame();
    }
  }
  /// Until the player has seen what is new, and can tap it.
  static void Look() { Step(20); }
  static void Press(Vec2 at, int finger = 0) {
    Input::Press(at, finger);
    Step();
  }
  static void Move(Vec2 to, int finger = 0) {
    Input::Move(to, finger);
    Step();
  }
  static void Release(Vec2 at, int finger = 0) {
    Input::Release(at, finger);
    Step();
  }
  static void Tap(Vec2 at) {
    Press(at);
    Release(at);
  }
  /// A finger that goes from one place to another in so many frames, and is lifted there.
  static void Drag(Vec2 from, Vec2 to, int frames = 10) {
    Press(from);
    for (int i = 1; i <= frames; ++i) Move(Lerp(from, to, float(i) / float(frames)));
    Release(to);
  }
  static Vec2 MiddleOf(const Object& object) { return View::ToScreen(object.Place().WorldCenter()); }
};

}  // namespace quillon
