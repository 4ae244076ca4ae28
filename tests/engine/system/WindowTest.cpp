/*
 * Drives a real window on a virtual X server and checks what the input layer makes of it. The
 * suite shares one server and one window, so each test resets the input before and after itself.
 * Events arrive by three routes: SDL's queue, direct calls with SDL or raw X events, and button
 * presses that the X server itself is asked to fake. A frame first polls the window and then moves
 * the input on, after which touches, keys and typed text can be read.
 */
#include <SDL2/SDL.h>
#include <SDL2/SDL_syswm.h>
#include <X11/Xmd.h>
#include <X11/extensions/XInput2.h>
#include <X11/extensions/xtestproto.h>
#include <gtest/gtest.h>

#include <csignal>
#include <cstdio>
#include <cstdlib>

#include "engine/system/Input.h"
#include "engine/system/LateLibrary.h"
#include "engine/system/Window.h"

namespace quillon {
namespace {

/// A window on an invisible 4K desktop, which tells it what happens.
class WindowTest : public testing::Test {
 protected:
  // The shell prints its process number and is then replaced by Xvfb, which keeps that number, so
  // it can be killed later. Xvfb writes its display number only once it accepts connections, and
  // reading it therefore also waits until the server is ready.
  static void SetUpTestSuite() {
    // It tells its process, and once it is ready its number.
    server_ = popen("echo $$; exec Xvfb -displayfd 1 -screen 0 3840x2160x24 -nolisten tcp 2>/dev/null", "r");
    int number = -1;
    ASSERT_EQ(std::fscanf(server_, "%d %d", &process_, &number), 2);
    setenv("DBUS_SESSION_BUS_ADDRESS", "disabled:", 1);  // or a desktop's services start, and stay
    setenv("DISPLAY", (":" + std::to_string(number)).c_str(), 1);
    setenv("SDL_VIDEODRIVER", "x11", 1);
    window_ = new Window("Test");
    SDL_Event shown;
    // The event is only peeked at, so it stays in the queue for the window's own poll. It is used
    // to learn SDL's number for the window.
    ASSERT_EQ(SDL_PeepEvents(&shown, 1, SDL_PEEKEVENT, SDL_WINDOWEVENT, SDL_WINDOWEVENT), 1);
    number_ = shown.window.windowID;
  }
  static void TearDownTestSuite() {
    delete window_;
    // A number of 0 would send the signal to the whole process group, the test included. The
    // window goes before its server, and pclose then waits for the server to end.
    if (process_ > 0) kill(process_, SIGTERM);
    pclose(server_);
  }
  WindowTest() { Input::Reset(); }  // another test may have left a finger down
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

  struct X11 : LateLibrary {
    // The function pointers below are looked up before this body runs, because members are
    // initialised first.
    X11() : LateLibrary("libX11.so.6") {
      SDL_SysWMinfo desktop;
      SDL_VERSION(&desktop.version);
      EXPECT_TRUE(SDL_GetWindowWMInfo(SdlWindow(), &desktop));
      Server = desktop.info.x11.display;
      Window = desktop.info.x11.window;
    }
    /// With a hand on the only mouse.
    void UseButton(int type) const {
      int opcode = 0, none = 0;
      ASSERT_TRUE(Extension(Server, "XTEST", &opcode, &none, &none));
      // The pointer is put inside the window first, since a faked press goes to whatever lies
      // under it.
      Warp(Server, None, Window, 0, 0, 0, 0, 9, 9);
      // The XTEST request is written by hand into Xlib's buffer, so its own client library isn't
      // needed. Sync then sends it and waits until the server has dealt with it, so the next poll
      // can find the result.
      auto* use = static_cast<xXTestFakeInputReq*>(Request(Server, CARD8(opcode), sizeof(xXTestFakeInputReq)));
      use->xtReqType = X_XTestFakeInput;
      use->type = BYTE(type);
      use->detail = Button1;
      use->time = 0;
      Sync(Server, False);
    }
    decltype(&XDeleteProperty) Forget = Find("XDeleteProperty");
    decltype(&XSync) Sync = Find("XSync");
    decltype(&XQueryExtension) Extension = Find("XQueryExtension");
    decltype(&XWarpPointer) Warp = Find("XWarpPointer");
    void* (*Request)(Display*, CARD8, std::size_t) = Find("_XGetRequest");
    Display* Server;
    ::Window Window;
  };
  static SDL_Window* SdlWindow() { return SDL_GetWindowFromID(number_); }

  static inline FILE* server_ = nullptr;
  static inline int process_ = 0;
  static inline Uint32 number_ = 0;
  static inline Window* window_ = nullptr;
};

TEST_F(WindowTest, TakesMostOfALargeDesktopAndLetsItSleep) {
  // 0.9 of 2160 is 1944 high, and 9/16 of that is about 1094 wide.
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
  // One more frame clears the ended touch away, so that the next press is seen alone.
  Frame();
  Happens(press);
  Frame();
  ASSERT_EQ(Input::Touches().size(), 1u);
  EXPECT_EQ(Input::Touches()[0].Phase, TouchPhase::Began) << "and the next press counts";
}

TEST_F(WindowTest, APressCountsThoughTheDesktopNeverToldOfTheLastRelease) {
  const X11 desktop;
  for (const char* when : {"at first", "after the window was away"}) {
    SDL_EventState(SDL_SYSWMEVENT, SDL_DISABLE);  // as some do when the sound begins
    desktop.UseButton(ButtonPress);
    Frame();
    ASSERT_EQ(Input::Touches().size(), 1u) << when;
    EXPECT_EQ(Input::Touches()[0].Phase, TouchPhase::Began) << when;
    // While the window is hidden the button is released, so the window doesn't hear of it. The
    // second round then presses a button that may still be taken for held.
    SDL_HideWindow(SdlWindow());
    desktop.UseButton(ButtonRelease);
    SDL_ShowWindow(SdlWindow());
    Frame(), Frame();
    ASSERT_EQ(Input::Touches().size(), 0u);
  }

  // For this kind of event the X event holds just a pointer to the details, so the press must
  // outlive the call.
  XIDeviceEvent press{.detail = Button1, .event_x = 9, .event_y = 9};
  XEvent event{.xcookie = {.type = GenericEvent, .evtype = XI_ButtonPress, .data = &press}};
  window_->OnRawEvent(event);
  Frame();
  EXPECT_EQ(Input::Touches().size(), 1u) << "in the words of a newer SDL";
}

/// A frame may be slow, and hear of clicks together that were far apart.
TEST_F(WindowTest, OfADoubleClickOnTheBoardOneCounts) {
  struct Click {
    unsigned long Pressed, Released;
    int X = 500;
  };
  // Times are in milliseconds. Neither distance in time is enough alone: in the long press the
  // second press comes 710 after the first but 10 after the release, and is dropped. A gap of 150
  // after a release is still one click for the hand, while 200 counts for the pile. Place matters
  // too: 3 units aside is the same click, 60 aside is another tile.
  struct Case {
    const char* Name;
    std::vector<Click> Clicks;
    int Counting;
  };
  const X11 desktop;
  desktop.UseButton(ButtonPress), desktop.UseButton(ButtonRelease);  // SDL may believe that it is still held
  for (int frame = 0; frame < 3; frame++) Frame();
  unsigned long start = 10'000;
  for (const Case& c : {Case{"a worn mouse", {{0, 50}, {60, 70}}, 1},
                        Case{"one that is worse", {{0, 50}, {60, 70, 503}, {80, 90, 497}}, 1},
                        Case{"it trembles at the end of a long press", {{0, 700}, {710, 720}}, 1},
                        Case{"a hand", {{0, 80}, {230, 300, 495}}, 1},
                        Case{"somebody who digs down a pile", {{0, 60}, {260, 320}, {520, 580}, {780, 840}}, 4},
                        Case{"two tiles", {{0, 10}, {20, 30, 560}}, 2}}) {
    // Ten seconds lie between cases, so the last click of one can't be taken for the first half of
    // a double click in the next.
    start += 10'000;
    const auto use = [&](int type, unsigned long time, int x) {
      // The raw event brings the time of the click and the SDL event its place, so both are given,
      // the raw one first.
      const XEvent heard{.xbutton = {.type = type, .time = start + time, .button = Button1}};
      window_->OnRawEvent(heard);
      SDL_Event event = Event(type == ButtonPress ? SDL_MOUSEBUTTONDOWN : SDL_MOUSEBUTTONUP);
      event.button.button = SDL_BUTTON_LEFT;
      event.button.x = x;
      event.button.y = 500;
      Happens(event);
    };
    for (const Click& click : c.Clicks)
      use(ButtonPress, click.Pressed, click.X), use(ButtonRelease, click.Released, click.X);
    int counting = 0;
    // The clicks are all queued before the first frame, so they are counted over several frames,
    // in which one touch after another can begin.
    for (int frame = 0; frame < 10; frame++) {
      Frame();
      for (const Touch& touch : Input::Touches()) counting += touch.Phase == TouchPhase::Began;
    }
    EXPECT_EQ(counting, c.Counting) << c.Name;
  }
}

TEST_F(WindowTest, OutlivesAProgramThatItAnswers) {
  const X11 desktop;
  constexpr ::Window hasEnded = 9;
  // No such window exists, so the server answers with an error, which by default makes Xlib end
  // the process. Errors arrive late, and Sync makes this one arrive here.
  desktop.Forget(desktop.Server, hasEnded, 1);
  desktop.Sync(desktop.Server, False);
  EXPECT_FALSE(window_->WantsToClose());
}

/// Writing, with and without an input method.
class WritingTest : public WindowTest {
 protected:
  WritingTest() { window_->SetTextInput(true); }
  ~WritingTest() override {
    SDL_SetModState(KMOD_NONE);
    window_->SetTextInput(false);
  }

  // SDL 3 can't be given texts to tell.
  static void Type(const char* text) {
    SDL_Event event = Event(SDL_TEXTINPUT);
    SDL_strlcpy(event.text.text, text, sizeof(event.text.text));
    // The text goes straight to the window, past the queue. Polling first lets keys that are still
    // queued be handled before it, in the order in which they were pressed.
    window_->Poll();
    window_->OnEvent(event);
  }
  static void Compose(const char* text) {
    SDL_Event event = Event(SDL_TEXTEDITING);
    SDL_strlcpy(event.edit.text, text, sizeof(event.edit.text));
    window_->Poll();
    window_->OnEvent(event);
  }
  static void Press(SDL_Scancode place, SDL_Keycode letter) {
    SDL_Event event = Event(SDL_KEYDOWN);
    event.key.keysym.scancode = place;
    event.key.keysym.sym = letter;
    event.key.keysym.mod = Uint16(SDL_GetModState());
    Happens(event);
  }
  /// What the desktop says of a key before SDL works on it.
  static void PressRaw(unsigned number, unsigned state = 0) {
    window_->OnRawEvent({.xkey = {.type = KeyPress, .state = state, .keycode = number}});
  }
};

TEST_F(WritingTest, CommandsAreNoLettersOnAnyKeyboard) {
  constexpr SDL_Keycode whereOthersHaveAnA = 0x3141;  // ㅁ
  Press(SDL_SCANCODE_A, whereOthersHaveAnA);
  Type("ㅁ");
  Frame();
  EXPECT_EQ(Input::Typed(), "ㅁ");
  EXPECT_FALSE(Input::WentDown(Key::SelectAll));

  SDL_SetModState(KMOD_LCTRL);
  Press(SDL_SCANCODE_A, whereOthersHaveAnA);
  Type("ㅁ");
  Frame();
  EXPECT_EQ(Input::Typed(), "");
  EXPECT_TRUE(Input::WentDown(Key::SelectAll));

  Compose("한");
  Frame();
  EXPECT_EQ(Input::Composed(), "한");
  // Control is still held from above, so this is a command. The text that follows is the finished
  // syllable and must not be swallowed with the command's own letter.
  Press(SDL_SCANCODE_A, SDLK_a);
  Compose("");
  Type("한");
  Frame();
  EXPECT_EQ(Input::Typed(), "한") << "a command ends what was being composed";
  EXPECT_EQ(Input::Composed(), "");
}

TEST_F(WritingTest, WhatWasLeftWhereItStoodIsNotTypedAgain) {
  Compose("한");
  Frame();
  window_->SetTextInput(false);
  window_->SetTextInput(true);
  // The first report after writing was turned off and on is the syllable that was left behind, and
  // is dropped. The second is the same text but newly typed, and counts.
  for (const char* expected : {"", "한"}) {
    Type("한");
    Frame();
    EXPECT_EQ(Input::Typed(), expected);
  }
}

TEST_F(WritingTest, KeysThatAnInputMethodHasNoUseForStillCount) {
  // X numbers its keys 8 above the Linux kernel, where these are 14 and 30.
  constexpr unsigned backspace = 22, a = 38;
  PressRaw(a, ControlMask);
  EXPECT_TRUE(SDL_GetModState() & KMOD_CTRL);
  PressRaw(a);
  EXPECT_FALSE(SDL_GetModState() & KMOD_CTRL);

  auto wentDown = [] { return Frame(), Input::WentDown(Key::Backspace); };
  PressRaw(backspace);
  EXPECT_TRUE(wentDown());
  Compose("한");
  Frame();
  PressRaw(backspace);
  EXPECT_FALSE(wentDown()) << "it takes back a letter of the syllable";
  Compose("");
  Frame();
  // SDL reports the key first and the raw event follows in the next frame. It is one press, so the
  // raw one must not count again.
  Press(SDL_SCANCODE_BACKSPACE, SDLK_BACKSPACE);
  EXPECT_TRUE(wentDown());
  PressRaw(backspace);
  EXPECT_FALSE(wentDown()) << "some tell of a key before they give it back";
}

}  // namespace
}  // namespace quillon
