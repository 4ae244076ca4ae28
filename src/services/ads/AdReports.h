#pragma once
#include <string>

#include "engine/core/Task.h"
#include "outside/Ads.h"

namespace quillon {

/// What the ad network is told of the player with each ad: a JSON object of texts. An ad doesn't wait long for it: it
/// is empty when it can't be had within a second.
Task<std::string> GetAdCustomData(std::string trigger, AdKind kind);

/// Tells the analytics platform and the collector that an ad has paid.
void SendFirebaseAdImpressionEvent(const AdInfo& ad);

}  // namespace quillon
