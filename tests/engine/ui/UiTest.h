#pragma once
#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/draw/Camera.h"
#include "engine/draw/View.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/Layouts.h"
#include "engine/scene/World.h"
#include "engine/ui/UiComponents.h"

namespace quillon {

/// Widgets built from layouts, on a screen that shows one unit of a canvas in each pixel. Texts have no font: each
/// character is a box, 0.6 of the size wide and 1.2 high. Whatever is logged fails the test.
class UiTest : public testing::Test {
 protected:
  void SetUp() override {
    Time::Begin(std::make_shared<HandClock>());
    RegisterUiComponents();
    ComponentType::Register<Camera>();
    View::Reset();
    View::SetScreen({1125, 2000});
  }
  void TearDown() override {
    World::Clear();
    View::Reset();
    EXPECT_EQ(log_.Errors(), std::vector<std::string>());
    EXPECT_EQ(log_.Warnings(), std::vector<std::string>());
  }

  static Object& Build(std::string_view layout, Object* parent = nullptr) {
    Object* read = Layouts::Read(layout, "test");
    Object& built = Instantiate(*read, parent);
    Object::FreeTemplate(*read);
    return built;
  }

 private:
  LogCapture log_;
};

}  // namespace quillon
