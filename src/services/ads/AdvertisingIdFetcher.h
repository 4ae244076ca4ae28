#pragma once
#include "outside/Ads.h"
#include "outside/OutsideServices.h"

namespace quillon {

/// Asks the device what advertisers know it by. The answer comes in a later frame.
struct AdvertisingIdFetcher {
  static void RequestAdvertisingId(std::function<void(const std::string& id)> callback) {
    OutsideServices::Current().Ads->RequestAdvertisingId(std::move(callback));
  }
};

}  // namespace quillon
