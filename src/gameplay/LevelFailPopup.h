#pragma once
#include <cstdint>

#include "framework/popups/BasePopup.h"

namespace quillon {

struct LevelResult;

/// Offers to play on, or to try again. It doesn't open yet.
class LevelFailPopup : public BasePopup {
 public:
  std::string GetName() const override { return "level_fail"; }
  void Initialize(const LevelResult& /*result*/, std::int32_t /*starCount*/) {}
};

}  // namespace quillon
