#pragma once
#include "engine/core/Task.h"
#include "engine/scene/References.h"
#include "engine/ui/Image.h"
#include "framework/core/MorvelSubscriber.h"
#include "home/DefaultPlace.h"

namespace quillon {

/// The backgrounds of home and of the board. They don't change yet.
class BackgroundUI : public MorvelSubscriber {
 public:
  Ref<Image> MetaBackground;
  using Members = Fields<Field<&BackgroundUI::MetaBackground>>;

  void SetMetaBackground(SpriteRef sprite) {
    if (sprite) MetaBackground->Sprite = sprite;
  }
  static DefaultPlace GetDefaults() { return {}; }
  /// Fades from one to the other.
  virtual Task<> ChangeBackground(bool /*fromMeta*/, float /*duration*/) { co_return; }
};

}  // namespace quillon
