#pragma once
#include <cstdint>

#include "framework/popups/BasePopup.h"

namespace quillon {

/// Other faces for the tiles. It doesn't open yet.
class CosmeticSettingsPopup : public BasePopup {
 public:
  std::string GetName() const override { return "cosmetic_settings"; }
  void Initialize(bool /*tutorial*/, std::int32_t /*handlerId*/) {}
};

}  // namespace quillon
