#include <SDL2/SDL.h>
#include <SDL2/SDL_syswm.h>
#include <gtest/gtest.h>

#include <cstdio>
#include <cstdlib>

#include "engine/system/Input.h"
#include "engine/system/Window.h"

namespace quillon {
namespace {

/// A window on an invisible 4K desktop, which tells it what happens.
class WindowTest : public testing::Test {
 protected:
  static void SetUpTestSuite() {
    // The server tells its number once it is ready, and ends with its last window.
    server_ = popen("exec Xvfb -displayfd 1 -screen 0 3840x2160x24 -nolisten tcp -terminate 2>/dev/null", "r");
    int number = -1;
    ASSERT_EQ(std::fscanf(server_, "%d", &number), 1);
    setenv("DISPLAY", (":" + std::to_string(number)).c_str(), 1);
    setenv("SDL_VIDEODRIVER", "x11", 1);
    window_ = new Window("Test");
  }
  static void TearDownTestSuite() {
    delete window_;
    pclose(server_);
  }
  ~WindowTest() override { Input::Reset(); }

  static SDL_Event Event(SDL_EventType type) {
    SDL_Event event{};
    event.type = type;
    return event;
  }
  static void Happens(SDL_Event event) { SDL_PushEvent(&event); }
  static void HappensToWindow(SDL_WindowEventID what) {
    SDL_Event event = Event(SDL_WINDOWEVENT);
    event.window.event = Uint8(what);
    Happens(event);
  }
  static void Frame() {
    window_->Poll();
    Input::NextFrame();
  }

  static inline FILE* server_ = nullptr;
  static inline Window* window_ = nullptr;
};

TEST_F(WindowTest, TakesMostOfALargeDesktopAndLetsItSleep) {
  EXPECT_NEAR(window_->Size().y, 2160 * 0.9, 1);
  EXPECT_NEAR(window_->Size().x / window_->Size().y, 9 / 16.f, 0.01f);
  EXPECT_EQ(SDL_IsScreenSaverEnabled(), SDL_TRUE);
}

TEST_F(WindowTest, LetsGoWhenThePlayerTurnsToAnother) {
  SDL_Event press = Event(SDL_MOUSEBUTTONDOWN);
  press.button.button = SDL_BUTTON_LEFT;
  press.button.x = press.button.y = 100;
  Happens(press);
  Frame();
  ASSERT_EQ(Input::Touches().size(), 1u);
  HappensToWindow(SDL_WINDOWEVENT_FOCUS_LOST);
  Frame();
  ASSERT_EQ(Input::Touches().size(), 1u);
  EXPECT_EQ(Input::Touches()[0].Phase, TouchPhase::Ended);
  EXPECT_LT(Input::Touches()[0].Position.x, 0) << "so that nothing is tapped";
  Frame();
  Happens(press);
  Frame();
  ASSERT_EQ(Input::Touches().size(), 1u);
  EXPECT_EQ(Input::Touches()[0].Phase, TouchPhase::Began) << "and the next press counts";
}

TEST_F(WindowTest, KnowsCommandsFromLettersOnEveryKeyboard) {
  auto type = [](const char* text) {
    SDL_Event event = Event(SDL_TEXTINPUT);
    SDL_strlcpy(event.text.text, text, sizeof(event.text.text));
    Happens(event);
  };
  window_->SetTextInput(true);
  SDL_Event key = Event(SDL_KEYDOWN);
  key.key.keysym.sym = 0x3141;  // ㅁ, where others have an A
  key.key.keysym.scancode = SDL_SCANCODE_A;
  Happens(key);
  type("ㅁ");
  Frame();
  EXPECT_EQ(Input::Typed(), "ㅁ");
  EXPECT_FALSE(Input::WentDown(Key::SelectAll));

  key.key.keysym.mod = KMOD_LCTRL;
  SDL_SetModState(KMOD_LCTRL);
  Happens(key);
  type("ㅁ");
  Frame();
  EXPECT_EQ(Input::Typed(), "");
  EXPECT_TRUE(Input::WentDown(Key::SelectAll));

  // What was being composed is typed first.
  SDL_Event composition = Event(SDL_TEXTEDITING);
  SDL_strlcpy(composition.edit.text, "한", sizeof(composition.edit.text));
  Happens(composition);
  Frame();
  EXPECT_EQ(Input::Composed(), "한");
  Happens(key);
  Happens(Event(SDL_TEXTEDITING));
  type("한");
  Frame();
  EXPECT_EQ(Input::Typed(), "한");
  EXPECT_EQ(Input::Composed(), "");

  SDL_SetModState(KMOD_NONE);

  // A field that is left keeps what was being composed, and the input method types it all the same.
  Happens(composition);
  Frame();
  window_->SetTextInput(false);
  window_->SetTextInput(true);
  for (const char* expected : {"", "한"}) {
    type("한");
    Frame();
    EXPECT_EQ(Input::Typed(), expected);
  }

  // The input method has kept the control key to itself, or its release.
  SDL_SysWMmsg message{};
  message.subsystem = SDL_SYSWM_X11;
  message.msg.x11.event.type = KeyPress;
  SDL_Event raw = Event(SDL_SYSWMEVENT);
  raw.syswm.msg = &message;
  Happens(raw);
  EXPECT_FALSE(SDL_GetModState() & KMOD_CTRL);
  message.msg.x11.event.xkey.state = ControlMask;
  Happens(raw);
  EXPECT_TRUE(SDL_GetModState() & KMOD_CTRL);
  SDL_SetModState(KMOD_NONE);
  window_->SetTextInput(false);
}

}  // namespace
}  // namespace quillon
