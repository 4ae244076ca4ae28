#pragma once
#include "engine/core/Task.h"
#include "events/MetaEvents.h"
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

/// Takes the player from the start of the game straight to a level, and from there to the next. It stands where the
/// splash screen and home will be.
class LevelBridge : public MorvelSubscriber,
                    public IEventReceiver<MetaEvents::SetMainSceneType>,
                    public IEventReceiver<MetaEvents::MetaPageEnabled>,
                    public IEventReceiver<MetaEvents::SetUIElementTransition> {
 public:
  /// A level is laid out, and the player may begin.
  static bool IsPlayable();

  void OnCreated() override;

 private:
  Task<> Begin();
  Task<> OpenCombinedScene();
  Task<> LoadFirstLevel();
  Task<> PlayLevel();
  Task<> Celebrate();

  void OnEvent(MetaEvents::SetMainSceneType e) override;
  void OnEvent(MetaEvents::MetaPageEnabled) override { PlayLevel(); }
  void OnEvent(MetaEvents::SetUIElementTransition e) override;

  Task<> celebration_;
};

}  // namespace quillon
