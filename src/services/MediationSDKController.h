#pragma once

namespace quillon {

/// Shows ads. There are none yet.
class MediationSDKController {
 public:
  static bool IsBannerAvailable() { return false; }
  /// The height of the world to keep free for a banner.
  static float GetBannerOffset(bool /*includeSafeArea*/) { return 0; }
};

}  // namespace quillon
