#pragma once

#include "events/MetaEvents.h"
#include "events/ShopEvents.h"
#include "home/icons/BaseHomeIcon.h"

namespace quillon {

class SeasonPassButtonInner;

/// The part of the season's icon that is always there. It passes on what happens in the game, and has the tokens of won
/// levels flown in when its turn comes.
class SeasonPassButtonOuter : public BaseHomeIconOuter,
                              public IEventReceiver<MetaEvents::UpdateSeasonPassIcon>,
                              public IEventReceiver<ShopEvents::PurchasePackageClick>,
                              public IEventReceiver<MetaEvents::SeasonPassRewardUpdate> {
 public:
  Task<IconInitResponse> InitAction(IconTurn turn) override;
  void OnDisabled() override;

 private:
  void OnEvent(MetaEvents::MetaPageEnabled) override {}
  void OnEvent(MetaEvents::UpdateSeasonPassIcon) override;
  void OnEvent(ShopEvents::PurchasePackageClick e) override;
  void OnEvent(MetaEvents::SeasonPassRewardUpdate e) override;

  SeasonPassButtonInner& Inner() const;
};

}  // namespace quillon
