#pragma once
#include <memory>

#include "framework/popups/BasePopup.h"

namespace quillon {

struct MetaData;

/// Presents the character of the next episode. It doesn't open yet.
class NewCharacterPopup : public BasePopup {
 public:
  std::string GetName() const override { return "new_character"; }
  void Initialize(const std::shared_ptr<MetaData>& /*metaData*/, bool /*finished*/) {}
};

}  // namespace quillon
