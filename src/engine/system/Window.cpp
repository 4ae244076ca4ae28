#include "engine/system/Window.h"

#include <SDL.h>
#include <SDL_syswm.h>
#include <X11/Xutil.h>
#include <X11/extensions/XInput2.h>
#include <sys/socket.h>

#include <cstdlib>
#include <stdexcept>

#include "engine/core/Log.h"
#include "engine/system/Input.h"
#include "engine/system/LateLibrary.h"

#if __has_feature(address_sanitizer)
#include <sanitizer/lsan_interface.h>
#endif

namespace quillon {
namespace {

struct KeyName {
  SDL_Keycode Code;
  Key Meaning;
  bool WithControl = false;
};
constexpr KeyName keyNames[] = {
    {SDLK_ESCAPE, Key::Escape},  {SDLK_AC_BACK, Key::Escape}, {SDLK_RETURN, Key::Enter},
    {SDLK_KP_ENTER, Key::Enter}, {SDLK_TAB, Key::Tab},        {SDLK_BACKSPACE, Key::Backspace},
    {SDLK_DELETE, Key::Delete},  {SDLK_LEFT, Key::Left},      {SDLK_RIGHT, Key::Right},
    {SDLK_UP, Key::Up},          {SDLK_DOWN, Key::Down},      {SDLK_HOME, Key::Home},
    {SDLK_END, Key::End},        {SDLK_F5, Key::Restart},     {SDLK_a, Key::SelectAll, true},
    {SDLK_c, Key::Copy, true},   {SDLK_x, Key::Cut, true},    {SDLK_v, Key::Paste, true},
    {SDLK_z, Key::Undo, true},   {SDLK_y, Key::Redo, true},   {SDLK_LSHIFT, Key::Shift},
    {SDLK_RSHIFT, Key::Shift},
};

/// Most of the desktop's height, in the shape of a phone.
Vec2 ComfortableSize() {
  SDL_Rect desktop{0, 0, 1280, 1420};
  SDL_GetDisplayUsableBounds(0, &desktop);
  const float height = std::min(float(desktop.h) * 0.9f, float(desktop.w) * 16 / 9);
  return {std::round(height * 9 / 16), std::round(height)};
}

/// SDL doesn't know the pixels of a screen with more than 8 bits a colour. Such a screen also shows windows with 8.
void AskForOurColours() {
  SDL_DisplayMode mode{.format = SDL_PIXELFORMAT_RGB888};
  SDL_GetDesktopDisplayMode(0, &mode);
  if (mode.format != SDL_PIXELFORMAT_UNKNOWN || SDL_GetCurrentVideoDriver() != std::string_view("x11")) return;
  struct X11 : LateLibrary {
    X11() : LateLibrary("libX11.so.6") {}
    decltype(&XOpenDisplay) Open = Find("XOpenDisplay");
    decltype(&XMatchVisualInfo) Match = Find("XMatchVisualInfo");
    decltype(&XCloseDisplay) Close = Find("XCloseDisplay");
  };
  const X11 library;
  Display* server = library.Open(nullptr);
  if (!server) return;
  constexpr int depth = 32;  // with opacity
  XVisualInfo form;
  if (library.Match(server, DefaultScreen(server), depth, TrueColor, &form)) {
    SDL_SetHint(SDL_HINT_VIDEO_X11_WINDOW_VISUALID, std::to_string(form.visualid).c_str());
  }
  library.Close(server);
}

bool IsOurs(const SDL_Surface& surface) {
  const SDL_PixelFormat& format = *surface.format;
  return format.BytesPerPixel == 4 && format.Rmask == 0xFF0000 && format.Gmask == 0xFF00 && format.Bmask == 0xFF &&
         surface.pitch % 4 == 0;
}

}  // namespace

Window::Window(const std::string& title, Vec2 size) {
#if __has_feature(address_sanitizer)
  // The desktop's libraries keep some memory for good, and are unloaded before anybody can tell whose it was.
  const __lsan::ScopedDisabler theirOwn;
#endif
  SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");  // they would wait for a frame, and a desktop that hangs gives none
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
  SDL_SetHint(SDL_HINT_MOUSE_DOUBLE_CLICK_TIME, "400");  // milliseconds
  SDL_SetHint(SDL_HINT_MOUSE_DOUBLE_CLICK_RADIUS, "8");  // points
  SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");   // the click that comes back to the game counts
  SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");
  SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");    // a player who has left wants the screen dark and locked
  SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");  // long compositions arrive in one piece
  // Our pixels go to the desktop as they are; through OpenGL each frame would take milliseconds more without a GPU.
  SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
  // SDL can also open windows that nobody sees; those are no help to a player.
  constexpr std::string_view unseen[] = {"offscreen", "dummy", "evdev"};
  bool isOpen = SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
  if (!isOpen || std::count(std::begin(unseen), std::end(unseen), std::string_view(SDL_GetCurrentVideoDriver()))) {
    throw std::runtime_error("There is no display to open a window on. With --headless the game runs without one.");
  }
  SDL_SetEventFilter(&HearFirst, this);
  AskForOurColours();
  if (size == Vec2{}) size = ComfortableSize();
  window_ = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, int(size.x), int(size.y),
                             SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
  if (!window_) throw std::runtime_error(std::string("The window can't be opened: ") + SDL_GetError());
  SDL_SetWindowMinimumSize(window_, 270, 480);
  SDL_StopTextInput();
  Resize();
  ReadBeat();
  MeetDesktop();
}

Window::~Window() {
  SDL_SetEventFilter(nullptr, nullptr);
  if (isLost_) return;  // it would wait for answers that never come
  socket_ = -1;
  wayland_.reset();
  SDL_DestroyTexture(texture_);
  if (renderer_) SDL_DestroyRenderer(renderer_);
  SDL_DestroyWindow(window_);
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

bool Window::IsHidden() const {
  // When the last screen is unplugged, SDL would fall over the next picture.
  const bool isUnseen = wayland_ && (wayland_->IsUnseen() || SDL_GetNumVideoDisplays() < 1);
  return isHidden_ || isUnseen;
}

void Window::SetIcon(const PixelView& picture) {
  SDL_Surface* icon =
      SDL_CreateRGBSurfaceWithFormatFrom(const_cast<std::uint32_t*>(picture.Pixels), picture.Width, picture.Height, 32,
                                         picture.Stride * 4, SDL_PIXELFORMAT_ARGB8888);
  if (icon) SDL_SetWindowIcon(window_, icon);
  SDL_FreeSurface(icon);
}

void Window::ReadBeat() {
  SDL_DisplayMode mode{};
  bool isKnown = SDL_GetCurrentDisplayMode(std::max(0, SDL_GetWindowDisplayIndex(window_)), &mode) == 0;
  framesASecond_ = isKnown && mode.refresh_rate >= 30 ? mode.refresh_rate : 60;
}

void Window::Poll() {
  if (isLost_) return;
  SDL_EventState(SDL_SYSWMEVENT, SDL_ENABLE);  // on top of SDL 3 that is forgotten when the sound begins
  SDL_Event event;
  while (SDL_PollEvent(&event)) OnEvent(event);
  clickTimes_.clear();
  inputMethod_.TakeKeptKey();
  FollowScale();
  if (caret_ != Input::Caret()) TellCaret();
}

void Window::TellCaret() {
  caret_ = Input::Caret();
  int across = 1, down = 1;
  SDL_GetWindowSize(window_, &across, &down);
  const Vec2 points{float(across) / size_.x, float(down) / size_.y};
  const SDL_Rect place{int(caret_.x * points.x), int(caret_.y * points.y), int(caret_.width * points.x) + 1,
                       int(caret_.height * points.y) + 1};
  SDL_SetTextInputRect(&place);
}

void Window::OnMouseButton(const SDL_MouseButtonEvent& event) {
  const Vec2 at = MousePixel(event.x, event.y);
  const bool isDown = event.type == SDL_MOUSEBUTTONDOWN;
  std::uint32_t time = event.timestamp;
  if (!clickTimes_.empty()) time = clickTimes_.front(), clickTimes_.pop_front();
  Input::MoveMouse(at);
  if (event.button == SDL_BUTTON_LEFT) {
    // Outside of the window too: a drag that leaves it still ends.
    SDL_CaptureMouse(isDown ? SDL_TRUE : SDL_FALSE);
    using enum DoubleClickGuard::Click;
    if (!isDown) doubleClicks_.Release(at, time), Input::Release(at);
    if (isDown && doubleClicks_.Admits(at, event.clicks > 1 ? Repeated : First, time)) Input::Press(at);
  }
  if (isDown && event.button <= SDL_BUTTON_RIGHT) Input::PressButton(MouseButton(event.button - SDL_BUTTON_LEFT));
}

static void OnKey(const SDL_KeyboardEvent& event) {
  // Held down, it would open and close the same popup over and over.
  if (event.repeat && event.keysym.sym == SDLK_ESCAPE) return;
  const bool hasControl = event.keysym.mod & (KMOD_CTRL | KMOD_GUI);
  SDL_Keycode code = event.keysym.sym;
  const SDL_Scancode place = event.keysym.scancode;
  // Where the keys bear other letters than Latin ones, commands are known by their place.
  const bool isForeign = code > 0x7F && !(code & SDLK_SCANCODE_MASK);
  if (isForeign && place >= SDL_SCANCODE_A && place <= SDL_SCANCODE_Z) code = SDLK_a + (place - SDL_SCANCODE_A);
  for (const KeyName& key : keyNames) {
    if (key.Code != code || (key.WithControl && !hasControl)) continue;
    event.type == SDL_KEYDOWN ? Input::PressKey(key.Meaning) : Input::ReleaseKey(key.Meaning);
  }
}

/// Events come here while SDL still works on them, on any thread.
int Window::HearFirst(void* window, SDL_Event* event) {
  Window& self = *static_cast<Window*>(window);
  if (event->type == SDL_KEYDOWN) self.inputMethod_.OnHeardKey();
  if (event->type == SDL_MOUSEBUTTONDOWN || event->type == SDL_MOUSEBUTTONUP) {
    self.clickTimes_.push_back(std::exchange(self.heardClick_, {}).value_or(event->button.timestamp));
  }
  if (event->type != SDL_SYSWMEVENT) return 1;
  const SDL_SysWMmsg& message = *event->syswm.msg;
  if (message.subsystem == SDL_SYSWM_X11) self.OnRawEvent(message.msg.x11.event);
  return 0;
}

/// When a button is let go while the window is away, nobody tells SDL. It then drops the next press, as that button is
/// down already.
void Window::OnRawPress(int x, int y) {
  if (!(SDL_GetMouseState(nullptr, nullptr) & SDL_BUTTON_LMASK)) return;
  SDL_Event press{.button = {.type = SDL_MOUSEBUTTONDOWN, .button = SDL_BUTTON_LEFT, .clicks = 1, .x = x, .y = y}};
  SDL_PushEvent(&press);
}

void Window::OnRawEvent(const XEvent& event) {
  if (event.type == ButtonPress || event.type == ButtonRelease) heardClick_ = std::uint32_t(event.xbutton.time);
  if (event.type == ButtonPress && event.xbutton.button == Button1) return OnRawPress(event.xbutton.x, event.xbutton.y);
  // As SDL 3 asks for them.
  const int kind = event.type == GenericEvent && event.xcookie.data ? event.xcookie.evtype : 0;
  if (kind == XI_ButtonPress || kind == XI_ButtonRelease) {
    const auto& click = *static_cast<const XIDeviceEvent*>(event.xcookie.data);
    const bool isRepeated = click.deviceid != click.sourceid;  // by the pointer that all mice move
    heardClick_ = std::uint32_t(click.time);
    if (kind == XI_ButtonPress && click.detail == Button1 && !isRepeated)
      OnRawPress(int(click.event_x), int(click.event_y));
  }
  if (event.type == DestroyNotify && event.xdestroywindow.window == numberOnX11_) isLost_ = true;
  if (event.type != KeyPress && event.type != KeyRelease) return;
  // SDL doesn't hear of a control key that an input method keeps, and commands would be letters.
  const int others = SDL_GetModState() & ~KMOD_CTRL;
  SDL_SetModState(SDL_Keymod(others | (event.xkey.state & ControlMask ? KMOD_LCTRL : KMOD_NONE)));
  constexpr unsigned offset = 8;  // of the desktop's numbers to the system's
  if (event.type == KeyPress) inputMethod_.OnRawKey(event.xkey.keycode - offset);
}

void Window::OnEvent(const SDL_Event& event) {
  auto finger = [&] { return Vec2{event.tfinger.x * size_.x, (1 - event.tfinger.y) * size_.y}; };
  // The mouse is finger 0; the others get numbers of their own.
  auto fingerId = [&] { return 1 + int(event.tfinger.fingerId & 0xFFFFFF); };

  switch (event.type) {
    case SDL_QUIT:
      wantsToClose_ = true;
      return;
    case SDL_WINDOWEVENT:
      return OnWindowEvent(event);
    case SDL_MOUSEMOTION:
      Input::MoveMouse(MousePixel(event.motion.x, event.motion.y));
      if (event.motion.state & SDL_BUTTON_LMASK) Input::Move(MousePixel(event.motion.x, event.motion.y));
      return;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
      return OnMouseButton(event.button);
    case SDL_MOUSEWHEEL:
      return Input::TurnWheel({event.wheel.preciseX, event.wheel.preciseY});
    case SDL_FINGERDOWN:
      return Input::Press(finger(), fingerId());
    case SDL_FINGERMOTION:
      return Input::Move(finger(), fingerId());
    case SDL_FINGERUP:
      return Input::Release(finger(), fingerId());
    case SDL_TEXTINPUT:
      return inputMethod_.OnText(event.text.text);
    case SDL_TEXTEDITING:
      return inputMethod_.OnComposition(event.edit.text);
    case SDL_TEXTEDITING_EXT:
      inputMethod_.OnComposition(event.editExt.text);
      return SDL_free(event.editExt.text);
    case SDL_KEYDOWN:
      inputMethod_.OnKey();
      return OnKey(event.key);
    case SDL_KEYUP:
      return OnKey(event.key);
  }
}

void Window::OnWindowEvent(const SDL_Event& event) {
  switch (event.window.event) {
    case SDL_WINDOWEVENT_SIZE_CHANGED:
      Resize();
      break;
    case SDL_WINDOWEVENT_DISPLAY_CHANGED:
      ReadBeat();
      break;
    case SDL_WINDOWEVENT_EXPOSED:
      isDamaged_ = true;
      break;
    case SDL_WINDOWEVENT_MINIMIZED:
    case SDL_WINDOWEVENT_HIDDEN:
      isHidden_ = true;
      Input::LetGo();
      break;
    case SDL_WINDOWEVENT_FOCUS_LOST:  // nobody tells any more what the player lets go
      Input::LetGo();
      break;
    case SDL_WINDOWEVENT_RESTORED:
    case SDL_WINDOWEVENT_SHOWN:
      isHidden_ = false;
      break;
  }
}

Vec2 Window::MousePixel(int x, int y) const {
  int across = 1, up = 1;
  SDL_GetWindowSize(window_, &across, &up);
  const Vec2 pixels{size_.x / float(std::max(1, across)), size_.y / float(std::max(1, up))};
  return {(float(x) + 0.5f) * pixels.x, size_.y - (float(y) + 0.5f) * pixels.y};
}

void Window::Resize() {
  surface_ = renderer_ ? nullptr : SDL_GetWindowSurface(window_);
  surface_ ? ReadSurface() : MakeTexture();
  isDamaged_ = true;
}

void Window::ReadSurface() {
  size_ = {float(surface_->w), float(surface_->h)};
  own_ = IsOurs(*surface_) ? nullptr : std::make_unique<Bitmap>(surface_->w, surface_->h);
}

/// For Wayland.
void Window::MakeTexture() {
  if (!renderer_) renderer_ = SDL_CreateRenderer(window_, -1, SDL_RENDERER_PRESENTVSYNC);
  int width = 0, height = 0;
  SDL_GetRendererOutputSize(renderer_, &width, &height);
  SDL_RendererInfo facts{};
  SDL_GetRendererInfo(renderer_, &facts);
  keepsBeat_ = facts.flags & SDL_RENDERER_PRESENTVSYNC;
  SDL_DestroyTexture(texture_);
  texture_ = SDL_CreateTexture(renderer_, SDL_PIXELFORMAT_RGB888, SDL_TEXTUREACCESS_STREAMING, width, height);
  if (!texture_) throw std::runtime_error(std::string("The window can't be drawn in: ") + SDL_GetError());
  size_ = {float(width), float(height)};
  own_ = std::make_unique<Bitmap>(width, height);
}

/// Another scale gives a window on Wayland more pixels or fewer, without a word if it is as large as before.
void Window::FollowScale() {
  int width = 0, height = 0;
  if (renderer_) SDL_GetRendererOutputSize(renderer_, &width, &height);
  if (width > 0 && size_ != Vec2{float(width), float(height)}) Resize();
}

void Window::MeetDesktop() {
  isLost_ = false;
  SDL_SysWMinfo desktop{};
  SDL_VERSION(&desktop.version);
  SDL_GetWindowWMInfo(window_, &desktop);
  try {
    if (desktop.subsystem == SDL_SYSWM_X11) {
      numberOnX11_ = desktop.info.x11.window;
      OutliveServer(desktop.info.x11.display);
    }
    if (desktop.subsystem == SDL_SYSWM_WAYLAND) {
      wayland_.emplace(desktop.info.wl.surface);
      socket_ = WaylandView::Socket(desktop.info.wl.display);
    }
  } catch (const std::exception& missing) {
    Log::Info("The game won't notice all that its desktop does: ", missing.what());  // libraries from before 2021
  }
  watch_.Follow(socket_);
}

void Window::OutliveServer(Display* server) {
  socket_ = ConnectionNumber(server);
  struct X11 : LateLibrary {
    X11() : LateLibrary("libX11.so.6") {}
    decltype(&XSetErrorHandler) SetFault = Find("XSetErrorHandler");
    decltype(&XSetIOErrorHandler) SetComplaint = Find("XSetIOErrorHandler");
    decltype(&XSetIOErrorExitHandler) SetEnd = Find("XSetIOErrorExitHandler");
  };
  const X11 library;
  library.SetFault([](Display*, XErrorEvent*) { return 0; });
  library.SetComplaint([](Display*) { return 0; });  // the usual one ends the program too
  library.SetEnd(server, [](Display*, void*) { isLost_ = true; }, nullptr);
}

void Window::LeaveDesktop() {
  isLost_ = true;
  if (socket_ >= 0) shutdown(socket_, SHUT_RDWR);  // whoever waits for an answer learns that none will come
}

PixelTarget Window::Target() {
  if (own_) return TargetOf(*own_);
  return {static_cast<std::uint32_t*>(surface_->pixels), surface_->w, surface_->h, surface_->pitch / 4};
}

void Window::Show(std::span<const PixelRect> changed) {
  if (isLost_) return;
  if (changed.empty() && !(wayland_ && wayland_->WantsPicture())) return;
  std::vector<SDL_Rect> areas;
  for (const PixelRect& area : changed) areas.push_back({area.Left, area.Top, area.Width(), area.Height()});
  if (texture_) return ShowTexture(areas);
  if (own_) {
    SDL_Surface* pixels = SDL_CreateRGBSurfaceWithFormatFrom(own_->Row(0), own_->Width(), own_->Height(), 32,
                                                             own_->Width() * 4, SDL_PIXELFORMAT_RGB888);
    for (SDL_Rect area : areas) SDL_BlitSurface(pixels, &area, surface_, &area);
    SDL_FreeSurface(pixels);
  }
  SDL_UpdateWindowSurfaceRects(window_, areas.data(), int(areas.size()));
}

void Window::ShowTexture(std::span<const SDL_Rect> changed) {
  for (const SDL_Rect& area : changed) {
    SDL_UpdateTexture(texture_, &area, own_->Row(area.y) + area.x, own_->Width() * 4);
  }
  if (wayland_) wayland_->BeforeShowing();
  SDL_RenderCopy(renderer_, texture_, nullptr, nullptr);
  SDL_RenderPresent(renderer_);
}

void Window::Copy(const std::string& text) { SDL_SetClipboardText(text.c_str()); }

void Window::ShowFailure(const char* title, std::string text) {
  // Without a desktop SDL starts another program for it, which only complains in the terminal.
  if (!std::getenv("DISPLAY") && !std::getenv("WAYLAND_DISPLAY")) return;
  // A line for each sentence, since not every desktop breaks long ones.
  for (std::size_t end; (end = text.find(". ")) != text.npos;) text[end + 1] = '\n';
  SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, title, text.c_str(), nullptr);
}

std::string Window::CopiedText() {
  std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), &SDL_free);
  return text ? text.get() : "";
}

}  // namespace quillon
