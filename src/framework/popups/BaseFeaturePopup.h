#pragma once
#include "events/kinds/FeatureID.h"
#include "framework/popups/BasePopup.h"

namespace quillon {

/// The popup of a feature. It can wait its turn to open by itself.
class BaseFeaturePopup : public BasePopup {
 public:
  quillon::FeatureID FeatureID = quillon::FeatureID::None;
  using Members = Fields<BasePopup::Members, Field<&BaseFeaturePopup::FeatureID>>;
};

}  // namespace quillon
