#pragma once
#include "events/kinds/BoosterTypes.h"
#include "framework/utils/SerializableDictionary.h"
#include "gameplay/start/CoinSpendingPopup.h"

namespace quillon {

struct VeskBoosterItemModel;

/// Sells a booster of which the player has none left: one for use in a level, or one for its start.
/// Nothing in this game opens it, except for `LevelStartPopup`, which isn't opened either.
class BoosterPurchasePopup : public CoinSpendingPopup, public IEventReceiver<CommonEvents::BoosterUpdated> {
 public:
  Ref<Image> BoosterImage;
  Ref<Text> BoosterNameText, BoosterDescriptionText;
  Ref<Object> CoinParent;  ///< home has a counter of its own
  SerializableDictionary<GameplayBoosterType, SpriteRef> GameplayBoosterSprites;
  SerializableDictionary<PreBoosterType, SpriteRef> PreBoosterSprites;
  using Members =
      Fields<CoinSpendingPopup::Members, Field<&BoosterPurchasePopup::BoosterImage>,
             Field<&BoosterPurchasePopup::BoosterNameText>, Field<&BoosterPurchasePopup::BoosterDescriptionText>,
             Field<&BoosterPurchasePopup::CoinParent>, Field<&BoosterPurchasePopup::GameplayBoosterSprites>,
             Field<&BoosterPurchasePopup::PreBoosterSprites>>;

  std::string GetName() const override;
  void Initialize(GameplayBoosterType type);
  void Initialize(PreBoosterType type, bool restart);
  void SetUpSample() override { Initialize(GameplayBoosterType::Shuffle); }

  void ClickAction() { BuyOrOpenShop(); }
  using Actions = Methods<CoinSpendingPopup::Actions, Method<&BoosterPurchasePopup::ClickAction>>;

 private:
  void OnEvent(CommonEvents::BoosterUpdated) override { CheckStock(); }
  void SetUp(const VeskBoosterItemModel* model, const SpriteRef& picture);
  void CheckStock();
  void Buy() override;
  void OpenShop(std::int32_t coinsRequired) override;
  /// With the number of its type, counted from this.
  std::string CoinTrigger(std::int32_t firstNumber) const;

  GameplayBoosterType gameplayType_{};
  PreBoosterType preType_{};
  bool isPreBooster_ = false;
  bool restart_ = false;
  std::int32_t purchaseCount_ = 0;
};

}  // namespace quillon
