#pragma once
#include "framework/core/MorvelBase.h"
#include "popups/CombinedPopupManager.h"

namespace quillon {

/// The popups of a scene that is nothing but home. There is no such scene.
class MetaPopupManager : public CommonPopupManager {
 public:
  static CombinedPopupManager* GetInstance() { return CombinedPopupManager::GetInstance(); }

 protected:
  bool IsHomeDuringLevel() const override { return MorvelBase::IsGameplay(); }
};

}  // namespace quillon
