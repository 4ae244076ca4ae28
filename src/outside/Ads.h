#pragma once
#include <cstdint>
#include <map>
#include <string>

#include "engine/core/Math.h"

namespace quillon {

enum class AdKind : std::uint8_t { Interstitial, Rewarded, Banner };

/// What is known of an ad; texts are empty when the service does not tell.
struct AdInfo {
  std::string AdUnitId;
  std::string Format;
  std::string Network;
  std::string CreativeId;
  double Revenue = 0;  ///< in US dollars
  std::string RevenuePrecision;
  std::string WaterfallName;
  std::string WaterfallTestName;
};

struct AdError {
  std::string Code;
  std::string Message;
};

/// What the ad service tells the game.
class AdsListener {
 public:
  virtual void OnAdsInitialised() = 0;
  virtual void OnAdLoaded(AdKind kind, const AdInfo& ad) = 0;
  virtual void OnAdLoadFailed(AdKind kind, const AdError& error) = 0;
  virtual void OnAdDisplayed(AdKind kind, const AdInfo& ad) = 0;
  virtual void OnAdDisplayFailed(AdKind kind, const AdInfo& ad, const AdError& error) = 0;
  virtual void OnAdClicked(AdKind kind, const AdInfo& ad) = 0;
  /// Once for each ad that was shown, also when it earned nothing.
  virtual void OnAdRevenuePaid(AdKind kind, const AdInfo& ad) = 0;
  /// The player has watched a rewarded ad to its end.
  virtual void OnAdReward(const std::string& label, int amount) = 0;
  virtual void OnAdHidden(AdKind kind, const AdInfo& ad) = 0;

 protected:
  ~AdsListener() = default;
};

/// The service that shows ads. Every notice comes in a later frame, on the main thread.
class Ads {
 public:
  using Texts = std::map<std::string, std::string>;

  virtual ~Ads() = default;

  virtual void Start(const std::string& userId, const Texts& parameters, AdsListener& listener) = 0;
  virtual bool IsInitialised() const = 0;

  /// An ad counts as loaded until it is asked to show.
  virtual bool IsLoaded(AdKind kind) const = 0;
  virtual void Load(AdKind kind) = 0;
  /// Takes the whole screen and all input until the ad is hidden.
  virtual void Show(AdKind kind, const std::string& customData) = 0;

  virtual void CreateBanner() = 0;
  virtual void LoadBanner(const std::string& customData) = 0;
  virtual void ShowBanner() = 0;
  virtual void HideBanner() = 0;
  virtual void DestroyBanner() = 0;
  /// In pixels of the screen.
  virtual Rect BannerRectangle() const = 0;

  virtual void Track(const std::string& event, const Texts& parameters) = 0;
};

}  // namespace quillon
