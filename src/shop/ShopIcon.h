#pragma once
#include <cstdint>

#include "engine/scene/References.h"
#include "engine/ui/Text.h"
#include "events/CommonEvents.h"
#include "events/MetaEvents.h"
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

/// The player's coins, at home and on the board. A tap opens the shop, once the player's level allows it.
class ShopIcon : public MorvelSubscriber,
                 public IEventReceiver<CommonEvents::EntitiesLoaded>,
                 public IEventReceiver<MetaEvents::MetaPageEnabled> {
 public:
  Ref<Text> CoinCount;
  Ref<Object> InnerParent;
  bool IsMeta = false;  ///< that of home
  using Members = Fields<Field<&ShopIcon::CoinCount>, Field<&ShopIcon::InnerParent>, Field<&ShopIcon::IsMeta>>;

  void CheckShopUnlock();
  /// The new balance, without the coins that are still on their way here; or what is added to the number shown.
  void UpdateCoin(std::int32_t coins, bool increment);
  void OnClick();
  using Actions = Methods<Method<&ShopIcon::OnClick>>;

  void OnCreated() override;

 private:
  void OnEvent(CommonEvents::EntitiesLoaded) override { CheckShopUnlock(); }
  void OnEvent(MetaEvents::MetaPageEnabled) override { CheckShopUnlock(); }
};

}  // namespace quillon
