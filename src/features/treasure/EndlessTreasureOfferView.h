#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "config/models/rewards/RewardOfferData.h"
#include "engine/core/Task.h"
#include "engine/scene/Object.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "features/checkpoints/Prize.h"
#include "features/checkpoints/PrizeView.h"
#include "popups/WarningText.h"
#include "shop/catalogue/ShopPackages.h"

namespace quillon {

/// The pictures and words of an offer's card: up to three things, of which one may be a chest with more, and a price.
/// The event sleeps.
class EndlessTreasureOfferView : public Component {
 public:
  std::vector<Ref<PrizeView>> RewardImages;  ///< each in a cell of its own
  Ref<Object> InfoIcon;                      ///< goes to the chest's cell, and takes its taps
  std::vector<SpriteRef> ChestSprites, BackgroundSprites;
  Ref<Image> BackgroundImage, BackgroundImage2;  ///< the second only where cards change their colour
  Ref<Object> TickImage, PurchaseButton;
  Ref<Object> PurchaseButtonParticle, TickImageParticle;  ///< templates
  Ref<PrizeBubble> ChestPopup;
  Ref<quillon::WarningText> WarningText;
  Ref<Text> PriceText;
  float SpacingOfTwo = 0;  ///< between the cells, when only two are used
  using Self = EndlessTreasureOfferView;
  using Members = Fields<Field<&Self::RewardImages>, Field<&Self::InfoIcon>, Field<&Self::ChestSprites>,
                         Field<&Self::BackgroundSprites>, Field<&Self::BackgroundImage>, Field<&Self::BackgroundImage2>,
                         Field<&Self::TickImage>, Field<&Self::PurchaseButton>, Field<&Self::PurchaseButtonParticle>,
                         Field<&Self::TickImageParticle>, Field<&Self::ChestPopup>, Field<&Self::WarningText>,
                         Field<&Self::PriceText>, Field<&Self::SpacingOfTwo>>;

  void Initialize(const RewardOfferData& offer, std::int32_t backgroundIndex, bool vertical, std::int32_t cellIndex);

  /// The bubble of a chest opens towards the middle of the popup.
  void SetDialogueRotation(std::int32_t cellIndex);
  void ShowChestPopup();
  void ThrowWarning() const;
  void ThrowInternetWarning() const;

  /// The button gives way to a tick, and the things rise from the card. Ends when the tick is there.
  Task<> ProcessPurchaseAnimations();
  void SwitchBackground(std::int32_t backgroundIndex);

  void OnStep() override;

 private:
  void PlaceItems(const RewardOfferData& offer);
  /// The cell that is asked for, or else any that is free; none when all are taken.
  PrizeView* TakeCell(std::int32_t sorting);
  void FitCells();
  Task<> Raise(Ref<PrizeView> cell, std::optional<Prize> fromChest, float delay);

  std::shared_ptr<ShopBasePackage> package_;
  std::vector<Ref<PrizeView>> usedCells_;
  Ref<PrizeView> chestCell_;
  Prizes inChest_;
  bool vertical_ = true;
  bool chestPopupRotated_ = false;
  bool gotLocalPrice_ = false;
};

}  // namespace quillon
