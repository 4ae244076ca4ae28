#pragma once

namespace quillon {

/// The framework's own events.
struct CoreEvents {
  /// Asks for input to be blocked or given back. `MorvelBase` decides: a prioritized block holds against plain changes,
  /// a tutorial's against all but those of tutorials.
  struct InputStateChange {
    bool Block = false;
    bool Prioritized = false;
    bool Tutorial = false;
    bool IgnoreScroll = false;  ///< scrolling stays as it is
  };
  struct LockScroll {
    bool Lock = false;
  };
  /// Scroll again, unless scrolling is locked.
  struct AllowScrollIfNotLocked {};
  struct MorvelButtonPressed {
    bool PlaySound = false;
  };
  struct RetryContentDownload {};
  struct OpenFirstScene {};
};

}  // namespace quillon
