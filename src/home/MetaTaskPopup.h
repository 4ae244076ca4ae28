#pragma once
#include <memory>

#include "framework/popups/BasePopup.h"

namespace quillon {

struct MetaData;

/// The tasks of an episode. It doesn't open yet.
class MetaTaskPopup : public BasePopup {
 public:
  std::string GetName() const override { return "meta_task"; }
  void Initialize(const std::shared_ptr<MetaData>& /*metaData*/, bool /*reveal*/) {}
};

}  // namespace quillon
