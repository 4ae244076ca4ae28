#pragma once
#include "engine/core/Task.h"
#include "events/MetaEvents.h"
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

/// Unfinished: stands where home will be, and takes the player from one level straight to the next.
class LevelBridge : public MorvelSubscriber,
                    public IEventReceiver<MetaEvents::SetMainSceneType>,
                    public IEventReceiver<MetaEvents::MetaPageEnabled>,
                    public IEventReceiver<MetaEvents::SetUIElementTransition> {
 public:
  void OnCreated() override;

 private:
  Task<> Begin();
  Task<> LoadFirstLevel();
  Task<> PlayLevel();
  Task<> Celebrate();

  void OnEvent(MetaEvents::SetMainSceneType e) override;
  void OnEvent(MetaEvents::MetaPageEnabled) override { PlayLevel(); }
  void OnEvent(MetaEvents::SetUIElementTransition e) override;

  Task<> celebration_;
};

}  // namespace quillon
