#pragma once
#include "framework/popups/BasePopup.h"

namespace quillon {

/// Shows a page of the web. It doesn't open yet.
class WebViewPopup : public BasePopup {
 public:
  std::string GetName() const override { return "web_view"; }
  void Initialize(const std::string& /*url*/, const std::string& /*title*/) {}
};

}  // namespace quillon
