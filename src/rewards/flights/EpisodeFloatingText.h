#pragma once
#include "engine/scene/Assets.h"
#include "events/AnimationEvents.h"
#include "events/MetaEvents.h"
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

struct DoFade;
struct DoMoveYOffset;

/// The amount under a currency in the fan of a chest. It floats away when the icons leave.
class EpisodeFloatingText : public MorvelSubscriber,
                            public IEventReceiver<AnimationEvents::MoveDispersedCurrency>,
                            public IEventReceiver<MetaEvents::LadderOfFameChestScreenDismissed> {
 public:
  /// It is left at the scale 0, for its caller to bring it in.
  void Initialize(Asset<DoMoveYOffset> floatUp, Asset<DoFade> fadeOut, float delay);

 private:
  void OnEvent(AnimationEvents::MoveDispersedCurrency) override;
  void OnEvent(MetaEvents::LadderOfFameChestScreenDismissed) override;

  Asset<DoMoveYOffset> floatUp_;
  Asset<DoFade> fadeOut_;
  float delay_ = 0;
  bool isLeaving_ = false;
};

}  // namespace quillon
