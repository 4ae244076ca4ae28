#pragma once

#include <functional>

#include "engine/core/Task.h"
#include "engine/scene/References.h"
#include "engine/ui/Image.h"
#include "events/MetaEvents.h"
#include "events/ShopEvents.h"
#include "framework/core/MorvelSubscriber.h"
#include "home/icons/TutorialTrigger.h"
#include "popups/tutorial/FeatureTutorialHandler.h"

namespace quillon {

/// Leads to the sets of faces. It appears at its level, once all sets are on the device, and bears a mark while the
/// player has the gems for one. Its first child is what is seen.
class CosmeticSettingsButton : public MorvelSubscriber,
                               public FeatureButton,
                               public IEventReceiver<MetaEvents::MetaPageEnabled>,
                               public IEventReceiver<ShopEvents::TileSetChanged>,
                               public IEventReceiver<ShopEvents::TileSetPurchased> {
 public:
  Ref<Object> SetAvailableMark;
  Ref<Image> ButtonImage;

  using Members = Fields<Field<&CosmeticSettingsButton::SetAvailableMark>, Field<&CosmeticSettingsButton::ButtonImage>>;

  // For its tutorial.
  std::string GetName() const override { return "CosmeticSettings"; }
  Direction GetDirection() const override { return Direction::Right; }
  void AddTutorialTriggerEvent(std::function<void(TutorialTriggerAction)> action,
                               std::function<bool()> tooltipCheck) override;

  void OnClick();
  using Actions = Methods<Method<&CosmeticSettingsButton::OnClick>>;

  void OnCreated() override;
  void OnEnabled() override;

 private:
  void OnEvent(MetaEvents::MetaPageEnabled) override;
  void OnEvent(ShopEvents::TileSetChanged) override { RefreshMark(); }
  void OnEvent(ShopEvents::TileSetPurchased) override;

  Task<> CheckEnable();
  Task<> QueueTooltip();
  void RefreshMark();

  TutorialTrigger tutorial_;
  Task<> check_;
  TokenSource tooltipWait_;
  bool isReported_ = false;  ///< as seen, since home has come in
};

}  // namespace quillon
