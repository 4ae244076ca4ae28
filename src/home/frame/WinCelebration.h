#pragma once

#include "engine/scene/References.h"
#include "events/MetaEvents.h"
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

/// Welcomes the player who comes home from a win with a fanfare and confetti.
class WinCelebration : public MorvelSubscriber, public IEventReceiver<MetaEvents::SetMainSceneType> {
 public:
  Ref<Object> Effect;

  using Members = Fields<Field<&WinCelebration::Effect>>;

 private:
  void OnEvent(MetaEvents::SetMainSceneType e) override;
};

}  // namespace quillon
