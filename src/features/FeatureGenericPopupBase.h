#pragma once
#include "framework/popups/BaseFeaturePopup.h"

namespace quillon {

/// The base of all popups that a feature brings along.
class FeatureGenericPopupBase : public BaseFeaturePopup {
 public:
};

}  // namespace quillon
