#pragma once

namespace quillon {

/// The advertising banner below the tray. It comes once the level is played, and goes when none may be shown.
class LevelBanner {
 public:
  /// Each frame.
  void BannerUpdate(bool isStarted);
  void HideBanner();

 private:
  bool isActive_ = false;  ///< shown by this level
};

}  // namespace quillon
