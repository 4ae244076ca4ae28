#pragma once
#include <memory>

namespace quillon {

class Ads;
class AnalyticsPlatform;
class Attribution;
class Notifications;
class SocialNetwork;
class Store;
class StoreReview;

/// The services outside the game that this run speaks to. The game knows them by their interfaces only; a real one is
/// connected by putting it in the place of its stand-in, before the first scene is loaded.
///
///     OutsideServices::Current().Ads = std::make_shared<RealAds>();
struct OutsideServices {
  std::shared_ptr<quillon::Ads> Ads;
  std::shared_ptr<AnalyticsPlatform> Analytics;
  std::shared_ptr<quillon::Attribution> Attribution;
  std::shared_ptr<SocialNetwork> Social;
  std::shared_ptr<quillon::Notifications> Notifications;
  std::shared_ptr<quillon::Store> Store;
  std::shared_ptr<StoreReview> Review;

  /// Each run begins with local stand-ins of its own.
  static OutsideServices& Current();
};

}  // namespace quillon
