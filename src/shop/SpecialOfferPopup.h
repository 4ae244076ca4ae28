#pragma once
#include <memory>

#include "framework/popups/BaseFeaturePopup.h"

namespace quillon {

struct SpecialOfferData;

/// Sells several things for less. It doesn't open yet.
class SpecialOfferPopup : public BaseFeaturePopup {
 public:
  std::string GetName() const override { return "special_offer"; }
  void Initialize(const std::shared_ptr<SpecialOfferData>& /*offerData*/, bool /*isUserClick*/) {}
};

}  // namespace quillon
