#pragma once
#include <memory>

#include "framework/popups/BasePopup.h"

namespace quillon {

struct VeskDailyGiftConfig;

/// The gift of the day. It doesn't open yet.
class DailyGiftPopup : public BasePopup {
 public:
  std::string GetName() const override { return "daily_gift"; }
  void Initialize(const std::shared_ptr<const VeskDailyGiftConfig>& /*config*/) {}
};

}  // namespace quillon
