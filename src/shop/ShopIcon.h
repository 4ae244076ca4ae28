#pragma once
#include <cstdint>

#include "engine/core/Task.h"
#include "engine/scene/References.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "events/CommonEvents.h"
#include "events/GameplayEvents.h"
#include "events/MetaEvents.h"
#include "events/SDKEvents.h"
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

/// The player's coins, at home and on the board. A tap opens the shop, once the player's level allows it. After his
/// first ad the one on the board introduces itself.
class ShopIcon : public MorvelSubscriber,
                 public IEventReceiver<CommonEvents::EntitiesLoaded>,
                 public IEventReceiver<MetaEvents::MetaPageEnabled>,
                 public IEventReceiver<GameplayEvents::InitializeGameplay>,
                 public IEventReceiver<SDKEvents::InterstitialHidden>,
                 public IEventReceiver<CommonEvents::InitializeTutorial>,
                 public IEventReceiver<CommonEvents::TutorialCompleted> {
 public:
  Ref<Text> CoinCount;
  Ref<Image> Background;  ///< grows with the number
  Ref<Object> InnerParent;
  bool IsMeta = false;  ///< that of home
  using Members = Fields<Field<&ShopIcon::CoinCount>, Field<&ShopIcon::Background>, Field<&ShopIcon::InnerParent>,
                         Field<&ShopIcon::IsMeta>>;

  void CheckShopUnlock();
  /// The new balance, without the coins that are still on their way here; or what is added to the number shown.
  void UpdateCoin(std::int32_t coins, bool increment);
  /// For all who show coins: makes the pill behind a number as wide as it must be.
  static void FitPill(Transform& pill, const Text& coinCount);
  void OnClick();
  using Actions = Methods<Method<&ShopIcon::OnClick>>;

  void OnCreated() override;

 private:
  void OnEvent(CommonEvents::EntitiesLoaded) override { CheckShopUnlock(); }
  void OnEvent(MetaEvents::MetaPageEnabled) override { CheckShopUnlock(); }
  void OnEvent(GameplayEvents::InitializeGameplay) override { CheckTutorial().Under(LifeToken()); }
  void OnEvent(SDKEvents::InterstitialHidden) override { CheckTutorial().Under(LifeToken()); }
  void OnEvent(CommonEvents::InitializeTutorial e) override;
  void OnEvent(CommonEvents::TutorialCompleted e) override;

  Task<> CheckTutorial();

  bool tutorialActive_ = false;
};

}  // namespace quillon
