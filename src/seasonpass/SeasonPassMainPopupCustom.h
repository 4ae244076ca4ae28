#pragma once
#include <memory>

#include "framework/popups/BasePopup.h"

namespace quillon {

struct ActiveSeason;

/// The season with its rewards. It doesn't open yet.
class SeasonPassMainPopupCustom : public BasePopup {
 public:
  std::string GetName() const override { return "seasonpass_main"; }
  void Initialize(const std::shared_ptr<ActiveSeason>& /*season*/) {}
};

}  // namespace quillon
