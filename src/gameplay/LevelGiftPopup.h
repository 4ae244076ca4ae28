#pragma once
#include <memory>

#include "framework/popups/BasePopup.h"

namespace quillon {

struct GiftModel;

/// A gift at the start of a level. It doesn't open yet.
class LevelGiftPopup : public BasePopup {
 public:
  std::string GetName() const override { return "level_gift"; }
  void Initialize(const std::shared_ptr<const GiftModel>& /*gift*/) {}
};

}  // namespace quillon
