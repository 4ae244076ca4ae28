/*
 * Asks the compositor for a frame callback before a picture is shown, and takes a long silence as
 * a sign that nobody sees the window. question_ holds the open callback: BeforeShowing makes one
 * if there is none, and the answer destroys it through Forget.
 */
#include "engine/system/WaylandView.h"

#include <wayland-client.h>

#include <utility>

#include "engine/system/LateLibrary.h"

namespace quillon {
namespace {

struct Wayland : LateLibrary {
  Wayland() : LateLibrary("libwayland-client.so.0") {}
  decltype(&wl_display_get_fd) Socket = Find("wl_display_get_fd");
  decltype(&wl_proxy_marshal_constructor) Ask = Find("wl_proxy_marshal_constructor");
  decltype(&wl_proxy_add_listener) Listen = Find("wl_proxy_add_listener");
  decltype(&wl_proxy_destroy) Destroy = Find("wl_proxy_destroy");
  const wl_interface* Answer = static_cast<const wl_interface*>(Find("wl_callback_interface").Address);
};

const Wayland& Library() {
  static const Wayland library;
  return library;
}

}  // namespace

// Loads the library already here, so that a failure to load shows up in the constructor and not at
// the first picture.
WaylandView::WaylandView(wl_surface* surface) : surface_(reinterpret_cast<wl_proxy*>(surface)) { Library(); }

WaylandView::~WaylandView() { Forget(); }

int WaylandView::Socket(wl_display* desktop) { return Library().Socket(desktop); }

void WaylandView::Forget() {
  if (question_) Library().Destroy(std::exchange(question_, nullptr));
}

void WaylandView::BeforeShowing() {
  if (question_) return;
  static constexpr wl_callback_listener listener{
      [](void* view, wl_callback*, std::uint32_t) { static_cast<WaylandView*>(view)->Forget(); }};
  // The request belongs to the next commit of the surface, so it must be made before the picture
  // is presented.
  question_ = Library().Ask(surface_, WL_SURFACE_FRAME, Library().Answer, nullptr);
  using Listener = void (**)();
  Library().Listen(question_, reinterpret_cast<Listener>(const_cast<wl_callback_listener*>(&listener)), this);
  asked_ = Clock::now();
}

}  // namespace quillon
