#pragma once
#include "engine/ui/Image.h"
#include "framework/core/MorvelSingletonSubscriber.h"

namespace quillon {

class PopupManager;

/// The room of a scene's popups, with the dim that lies behind the one on top.
class PopupUI : public MorvelSingletonSubscriber<PopupManager> {
 public:
  Ref<Image> PopupBg;
  using Members = Fields<MorvelSingletonSubscriber::Members, Field<&PopupUI::PopupBg>>;

  void OnStarted() override { PopupBg->Owner().SetSiblingIndex(0); }
};

}  // namespace quillon
