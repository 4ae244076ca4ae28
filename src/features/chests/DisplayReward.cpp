/*
 * Draws one reward of a chest as a picture with a count. The type of the reward picks the
 * overload: a currency sets the parts itself, while both booster overloads look up their sprite
 * and share ShowBooster.
 */
#include "features/chests/DisplayReward.h"

#include "data/Game.h"
#include "data/assets/CurrencyData.h"
#include "rewards/flights/Landing.h"

namespace quillon {

void DisplayReward::Initialize(const FeatureCurrencyModel& currency) {
  // Coins have their sprite on this component; only other currencies ask the played game.
  ChestRewardImage->Sprite =
      currency.Type == CurrencyType::Coin ? CoinSprite : PlayedGame().CurrencyData->GetCurrencySprite(currency.Type);
  ChestRewardImage->Place().SetLocalScale(1);
  BoosterPlate->SetActive(false);
  ChestQuantity->Owner().SetActive(true);
  ChestQuantity->SetContent(std::to_string(currency.Quantity));
  ChestQuantity->Place().SetAnchoredPosition({0, -107});
}

void DisplayReward::Initialize(const FeatureGameplayBoosterModel& booster) {
  ShowBooster(BoosterSpriteOf(booster.Type), booster.Quantity);
}

void DisplayReward::Initialize(const FeaturePreBoosterModel& booster) {
  ShowBooster(BoosterSpriteOf(booster.Type), booster.Quantity);
}

void DisplayReward::ShowBooster(SpriteRef sprite, std::int32_t quantity) {
  ChestRewardImage->Sprite = sprite;
  ChestRewardImage->Place().SetLocalScale(0.7f);
  BoosterPlate->SetActive(true);
  // One booster shows no number, three show "x3". A currency shows its number even at 1.
  ChestQuantity->Owner().SetActive(quantity != 1);
  ChestQuantity->SetContent(JoinText("x", quantity));
}

}  // namespace quillon
