#pragma once
#include <chrono>

struct wl_display;
struct wl_proxy;
struct wl_surface;

namespace quillon {

/// Whether anybody sees a window on Wayland. The desktop never says so: for a window that lies on another workspace, or
/// behind a locked screen, it just asks for no further picture. SDL keeps that to itself.
class WaylandView {
 public:
  explicit WaylandView(wl_surface* surface);
  ~WaylandView();
  WaylandView(const WaylandView&) = delete;
  WaylandView& operator=(const WaylandView&) = delete;

  static int Socket(wl_display* desktop);

  /// Right before a picture is shown.
  void BeforeShowing();
  /// Only who gets a picture now and then can ask for the next one.
  bool WantsPicture() const { return !question_ && Clock::now() - asked_ > patience; }
  bool IsUnseen() const { return question_ && Clock::now() - asked_ > patience; }

 private:
  using Clock = std::chrono::steady_clock;
  static constexpr std::chrono::seconds patience{2};

  void Forget();

  wl_proxy* surface_;
  wl_proxy* question_ = nullptr;  ///< as long as there is no answer
  Clock::time_point asked_;
};

}  // namespace quillon
