#pragma once

namespace quillon {

/// What happens while the game starts.
struct SplashEvents {
  struct GdprOkClicked {};
};

}  // namespace quillon
