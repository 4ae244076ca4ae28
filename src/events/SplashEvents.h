#pragma once

namespace quillon {

/// What happens while the game starts.
struct SplashEvents {
  struct GdprOkClicked {};  ///< nothing in this game raises it
};

}  // namespace quillon
