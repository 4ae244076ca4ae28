#pragma once
#include <cstdint>
#include <optional>

#include "engine/core/Math.h"
#include "engine/core/Ref.h"

namespace quillon {

class Object;

/// Many people click everything twice, and a worn mouse does it by itself. What the first click has uncovered was never
/// meant by the second: the tile below the one that was taken, or, where a button has opened a popup or closed one, the
/// dim, a price, a tile. This keeps such a click out. Two quick clicks on one button both count, as on an arrow that
/// turns pages.
///
/// Times are those of the clicks themselves, in milliseconds. A slow frame hears of several at once.
class DoubleClickGuard {
 public:
  enum class Click { First, Repeated };

  /// On the board, a press is an echo if it comes so soon after the end of the last click at its place. By then nobody
  /// can have seen what that one has uncovered, so this slows nobody who digs down a pile.
  static constexpr std::uint32_t Echo = 200;

  /// Whether a press of the mouse is to reach the game.
  bool Admits(Vec2 screenPoint, Click click, std::uint32_t time);
  /// The mouse was let go.
  void Release(Vec2 screenPoint, std::uint32_t time);

 private:
  bool IsEcho(Vec2 screenPoint, std::uint32_t time) const;

  Ref<Object> last_;
  bool wasOnButton_ = false;  ///< which may be gone by now

  struct Ending {
    Vec2 Place;
    std::uint32_t Time;
  };
  std::optional<Ending> lastEnd_;  ///< of a click that counted
  bool isCounting_ = false;        ///< the one that is under way
};

}  // namespace quillon
