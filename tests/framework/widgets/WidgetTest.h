#pragma once
#include "engine/draw/View.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/Layouts.h"
#include "engine/system/Input.h"
#include "support/GameTest.h"

namespace quillon {

/// Widgets of the game on a canvas, in a run whose shell lets the player touch them.
class WidgetTest : public GameTest {
 protected:
  WidgetTest() {
    Object::Make("Shell").Add<MorvelBase>();
    BlockInput(false);
    WatchesInput = false;
  }
  ~WidgetTest() override { Input::Reset(); }

  /// Builds what a layout describes on a canvas of 1125 × 2000 units.
  Object& Build(std::string_view widget) {
    Object* sheet = Layouts::Read(
        JoinText(R"({"name": "Sheet", "Canvas": {}, "TapReceiver": {}, "children": [)", widget, "]}"), "test");
    Object& built = *Instantiate(*sheet).Children()[0];
    Object::FreeTemplate(*sheet);
    Frame();
    return built;
  }

  static void BlockInput(bool block) { EventBus<CoreEvents::InputStateChange>::Raise({.Block = block}); }

  // Fingers. Places are units of the canvas, seen from the middle of a widget.
  static Vec2 PointOn(const Object& widget, Vec2 place = {}) {
    return View::ToScreen(widget.Place().WorldCenter() + place * View::CanvasScale());
  }
  void Press(const Object& widget, Vec2 place = {}) {
    Input::Press(PointOn(widget, place));
    Frame();
  }
  void Release(const Object& widget, Vec2 place = {}) {
    Input::Release(PointOn(widget, place));
    Frame();
  }
  void Tap(const Object& widget, Vec2 place = {}) {
    Press(widget, place);
    Release(widget, place);
  }
};

}  // namespace quillon
