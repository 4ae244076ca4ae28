#pragma once
#include "events/MetaEvents.h"
#include "framework/popups/BaseFeaturePopup.h"

namespace quillon {

/// Shows one of many things that a season has to say. It doesn't open yet.
class SeasonPassGenericPopup : public BaseFeaturePopup {
 public:
  std::string GetName() const override { return "seasonpass_generic"; }
  void Initialize(const MetaEvents::OpenSeasonPassGenericPopup& /*wish*/) {}
};

}  // namespace quillon
