#pragma once
#include <cstdint>

#include "framework/popups/BasePopup.h"

namespace quillon {

/// What is missing, and who asks for it.
struct DownloadRequest {
  bool IsSplash = false;
  bool IsForce = false;
  bool Visit = false;
  std::int32_t LoadedLevel = 0;
  bool IsLevelBundle = false;
};

/// Brings content that is missing. It doesn't open yet.
class DownloadPopup : public BasePopup {
 public:
  std::string GetName() const override { return "download"; }
  void Initialize(const DownloadRequest& /*request*/) {}
};

}  // namespace quillon
