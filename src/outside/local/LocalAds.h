#pragma once
#include <set>

#include "engine/scene/Object.h"
#include "outside/Ads.h"
#include "outside/StandIn.h"

namespace quillon {

class Run;

/// An ad service without advertisers. Its ads say that they are tests, earn nothing, and are there whenever the device
/// is online.
class LocalAds final : public Ads, public StandIn {
 public:
  explicit LocalAds(Run& run);

  /// What can go wrong with a real service, for tests.
  enum class Fault : std::uint8_t {
    None,
    NothingToLoad,
    FailsToShow,
    NeverShows,    ///< and says nothing either
    ForgetsReward  ///< though the ad was watched to its end
  };
  Fault Trouble = Fault::None;
  /// What each ad earns, in US dollars.
  double Revenue = 0;

  void SetListener(AdsListener* listener) override { listener_ = listener; }
  void Start(const Account& account) override;
  bool IsInitialised() const override { return isInitialised_; }

  bool IsLoaded(AdKind kind, const std::string&) const override { return loaded_.contains(kind); }
  void Load(AdKind kind, const std::string& unit, const Texts&) override;
  void Show(AdKind kind, const std::string& unit, const std::string& customData) override;

  void CreateBanner(const std::string& unit, Color background) override;
  void LoadBanner(const std::string& customData) override;
  void ShowBanner() override;
  void HideBanner() override;
  void DestroyBanner() override;
  Rect BannerRectangle() const override;

  void Track(const std::string& event, const Texts& parameters) override;
  void RequestAdvertisingId(std::function<void(const std::string&)> received) override;
  void ShowDebugger() override;

 private:
  /// In the next frame, if somebody still listens.
  void Tell(std::function<void(AdsListener&)> notice);
  AdInfo Describe(AdKind kind, const std::string& unit) const;
  void FinishLoad(AdKind kind, const std::string& unit);
  void Open(AdKind kind, const AdInfo& ad);
  void CountBannerIfSeen();

  Run& run_;
  AdsListener* listener_ = nullptr;
  bool isStarted_ = false;
  bool isInitialised_ = false;
  std::set<AdKind> loaded_;  ///< and not yet seen
  Ref<Object> banner_;
  std::string bannerUnit_;
};

}  // namespace quillon
