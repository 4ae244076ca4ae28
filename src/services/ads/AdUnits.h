#pragma once
#include <string>
#include <vector>

#include "outside/Ads.h"

namespace quillon {

/// The places of ads as the network knows them, for this game on this platform. They are settings, each a list with
/// commas of which the first is in use: `ads_interstitial_android`, `ads_rewarded_ios`, `ads_banner_android`. Those of
/// the other game that is made of this code end in `_brastow`.
struct AdUnits {
  /// Empty for a game without any.
  static std::string GetCalculatedAdUnitId(AdKind kind);
  static std::vector<std::string> GetAllInterstitialIDs() { return All(AdKind::Interstitial); }
  static std::vector<std::string> GetAllRewardedIDs() { return All(AdKind::Rewarded); }
  /// "interstitial", "rewarded" or "banner".
  static std::string_view AdType(AdKind kind);

 private:
  static std::vector<std::string> All(AdKind kind);
};

}  // namespace quillon
