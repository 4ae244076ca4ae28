#pragma once
#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <vector>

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

  /// Empty when the service told nothing.
  std::string ToString() const { return Code.empty() && Message.empty() ? "" : Code + " " + Message; }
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

/// The service that shows ads. Every notice comes in a later frame, on the main thread. A unit is the place of an ad as
/// the service knows it.
class Ads {
 public:
  using Texts = std::map<std::string, std::string>;
  struct Account {
    std::string Key;
    std::string UserId;
    std::vector<std::string> DataProcessingOptions;  ///< restrictions for the social network's ads
    bool IsVerbose = false;
    Texts Parameters;
  };

  virtual ~Ads() = default;

  /// None to hear nothing any more.
  virtual void SetListener(AdsListener* listener) = 0;
  virtual void Start(const Account& account) = 0;
  virtual bool IsInitialised() const = 0;

  /// An ad counts as loaded until it is asked to show.
  virtual bool IsLoaded(AdKind kind, const std::string& unit) const = 0;
  virtual void Load(AdKind kind, const std::string& unit, const Texts& parameters) = 0;
  /// Takes the whole screen and all input until the ad is hidden.
  virtual void Show(AdKind kind, const std::string& unit, const std::string& customData) = 0;

  /// In the middle of the lower edge. It changes only when it is asked to load.
  virtual void CreateBanner(const std::string& unit, Color background) = 0;
  virtual void LoadBanner(const std::string& customData) = 0;
  virtual void ShowBanner() = 0;
  virtual void HideBanner() = 0;
  virtual void DestroyBanner() = 0;
  /// In pixels of the screen.
  virtual Rect BannerRectangle() const = 0;

  virtual void Track(const std::string& event, const Texts& parameters) = 0;
  /// What advertisers know this device by.
  virtual void RequestAdvertisingId(std::function<void(const std::string& id)> received) = 0;
  /// For testers: the service logs all that it does from now on, and shows how it stands.
  virtual void ShowDebugger() = 0;
};

}  // namespace quillon
