#pragma once
#include <atomic>
#include <csignal>
#include <deque>
#include <memory>
#include <optional>
#include <span>
#include <string>

#include "engine/core/Math.h"
#include "engine/draw/pixels/Raster.h"
#include "engine/system/DesktopWatch.h"
#include "engine/system/InputMethod.h"
#include "engine/system/WaylandView.h"
#include "engine/ui/DoubleClickGuard.h"

struct SDL_MouseButtonEvent;
struct SDL_Rect;
struct SDL_Renderer;
struct SDL_Surface;
struct SDL_Texture;
struct SDL_Window;
struct _XDisplay;
union SDL_Event;
union _XEvent;

namespace quillon {

/// The window on the player's desktop. It tells `Input` what happens in it, and shows the pixels that the renderer left
/// in its target.
class Window {
 public:
  /// Without a size it takes a phone's shape and most of the desktop's height. Throws a runtime_error, in one plain
  /// sentence, when there is no display.
  explicit Window(const std::string& title, Vec2 size = {});
  ~Window();
  Window(const Window&) = delete;
  Window& operator=(const Window&) = delete;

  void SetIcon(const PixelView& picture);

  /// Takes in all that has happened.
  void Poll();
  /// One thing that SDL tells.
  void OnEvent(const SDL_Event& event);
  /// One thing that the desktop tells before SDL works on it.
  void OnRawEvent(const _XEvent& event);
  bool WantsToClose() const { return wantsToClose_ || isLost_; }
  /// Minimised, on another workspace, behind a locked screen, or without any screen: the game pauses.
  bool IsHidden() const;
  Vec2 Size() const { return size_; }
  /// Of the screen that the window is on.
  int FramesASecond() const { return framesASecond_; }

  /// Where to draw. It changes with the window's size.
  PixelTarget Target();
  /// Whether the pixels of the target may have been lost since the last call.
  bool TakeDamage() { return std::exchange(isDamaged_, false); }
  void Show(std::span<const PixelRect> changed);
  /// Showing waits for the screen, whose beat is then the game's.
  bool KeepsBeat() const { return keepsBeat_; }

  /// From now on nothing waits for the desktop, which may hang. A signal's handler can call it.
  static void LeaveDesktop();

  /// The keyboard of a phone opens and closes with this; on a desktop, letters arrive only while it is on.
  void SetTextInput(bool on) { inputMethod_.Switch(on); }

  /// The desktop's clipboard.
  static void Copy(const std::string& text);
  static std::string CopiedText();

  /// Tells the player why there is no game, where the desktop can, and waits until he has read it.
  static void ShowFailure(const char* title, std::string text);

 private:
  static int HearFirst(void* window, SDL_Event* event);
  static void OnRawPress(int x, int y);
  void OnWindowEvent(const SDL_Event& event);
  void OnMouseButton(const SDL_MouseButtonEvent& event);
  /// Events count in the desktop's points, the game in pixels from the bottom left.
  Vec2 MousePixel(int x, int y) const;
  void Resize();
  void ReadBeat();
  void ReadSurface();
  void MakeTexture();
  void FollowScale();
  void ShowTexture(std::span<const SDL_Rect> changed);
  void TellCaret();
  void MeetDesktop();
  /// Has the game end in order when the X server does, and go on after a lesser fault, like an answer to a program that
  /// has just ended. By itself the server's library would end the game at once.
  static void OutliveServer(_XDisplay* server);

  static inline volatile std::sig_atomic_t socket_ = -1;  ///< that leads to the desktop
  static inline std::atomic<bool> isLost_ = false;        ///< there is no desktop any more, or no window on it

  DesktopWatch watch_{isLost_, {}};
  SDL_Window* window_ = nullptr;
  unsigned long numberOnX11_ = 0;
  SDL_Surface* surface_ = nullptr;
  /// Our own pixels, where the desktop's have another form.
  std::unique_ptr<Bitmap> own_;
  /// They go there through the graphics card where there is no other way. It then keeps to the screen's beat.
  SDL_Renderer* renderer_ = nullptr;
  SDL_Texture* texture_ = nullptr;
  std::optional<WaylandView> wayland_;
  Vec2 size_;
  int framesASecond_ = 60;
  DoubleClickGuard doubleClicks_;
  /// SDL only knows when the game came to look. The desktop tells when the mouse did what SDL is about to tell.
  std::optional<std::uint32_t> heardClick_;
  std::deque<std::uint32_t> clickTimes_;  ///< of what SDL has yet to tell, in milliseconds
  bool keepsBeat_ = false;
  Rect caret_;  ///< as the desktop knows it
  InputMethod inputMethod_;
  bool wantsToClose_ = false;
  bool isHidden_ = false;
  bool isDamaged_ = true;
};

}  // namespace quillon
