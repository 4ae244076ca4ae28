/*
 * Sells one kind of booster for coins, either for use in a level or for its start. One of the two
 * `Initialize` methods must run first: it sets the type on which the name, the triggers and the
 * purchase depend, and `SetUp` then fills in price, amount, picture and texts from the economy
 * config. A click ends in `Buy` or `OpenShop`. While the popup is open, each booster update checks
 * again that the stock has an entry for the type.
 */
#include "gameplay/start/BoosterPurchasePopup.h"

#include "config/models/VeskGeneralEconomyConfig.h"
#include "data/Game.h"
#include "data/assets/Motions.h"
#include "data/records/BoosterEntity.h"
#include "data/records/CurrencyEntity.h"
#include "data/records/TimedBoosterEntity.h"
#include "engine/core/EnumNames.h"
#include "events/kinds/TriggerPrefix.h"
#include "framework/core/MorvelBase.h"
#include "popups/CombinedPopupManager.h"
#include "shop/ShopPopup.h"

namespace quillon {

// `restart` only changes the triggers that are reported with the stock. Without a popup manager
// nothing opens.
void CommonPopupManager::ShowPreBoosterPopupStatic(PreBoosterType type, bool restart) {
  if (PopupManager* manager = CombinedPopupManager::GetInstance())
    manager->Show<BoosterPurchasePopup>({}, type, restart);
}

void CombinedPopupManager::OpenGameplayBoosterPopup(GameplayBoosterType type) { Show<BoosterPurchasePopup>({}, type); }

std::string BoosterPurchasePopup::GetName() const {
  return isPreBooster_ ? JoinText("pre_booster_purchase_", EnumName(preType_))
                       : JoinText("gameplay_booster_purchase_", EnumName(gameplayType_));
}

void BoosterPurchasePopup::Initialize(GameplayBoosterType type) {
  gameplayType_ = type;
  const auto economy = VeskGeneralEconomyConfig::GetConfig();
  SetUp(economy ? economy->BoosterConfig.GetBoosterModel(type) : nullptr, GameplayBoosterSprites.At(type));
  CoinParent->Place().SetAnchoredPosition({-180, -130});
  // The counter starts at scale 0, before its arrival animation is started.
  CoinParent->Place().SetLocalScale(0);
  MotionOf(AnimationLoopLabel::CoinUIArrivalAnimation).StartAnim(CoinParent);
}

void BoosterPurchasePopup::Initialize(PreBoosterType type, bool restart) {
  preType_ = type;
  restart_ = restart;
  isPreBooster_ = true;
  const auto economy = VeskGeneralEconomyConfig::GetConfig();
  SetUp(economy ? economy->BoosterConfig.GetBoosterModel(type) : nullptr, PreBoosterSprites.At(type));
}

void BoosterPurchasePopup::SetUp(const VeskBoosterItemModel* model, const SpriteRef& picture) {
  // Without a config, without a model or when it isn't for sale, the popup closes before price and
  // amount are set.
  if (!model || !model->IsForSale()) return ClosePopupClick(true);
  purchaseCount_ = model->DefaultPurchaseCount;
  SetPrice(model->CoinPrice);
  BoosterImage->Sprite = picture;
  BoosterNameText->SetKey(model->BoosterNameKey);
  BoosterDescriptionText->SetKey(model->BoosterDescriptionKey);
  if (!MorvelBase::IsMeta()) CoinParent->SetActive(true);
  CheckStock();
}

void BoosterPurchasePopup::CheckStock() {
  const BoosterEntity& stock = *PlayedGame().BoosterEntity;
  // This looks for an entry of the type, not for an amount: an entry with 0 left keeps the popup
  // open.
  const bool isKnown = isPreBooster_ ? std::ranges::count(stock.PreBoosterEntities, preType_,
                                                          &BoosterEntity::PreBoosterEntity::PreBoosterType)
                                     : std::ranges::count(stock.GameplayBoosterEntities, gameplayType_,
                                                          &BoosterEntity::GameplayBoosterEntity::GameplayBoosterType);
  if (!isKnown) ClosePopupClick(true);
}

// Purchase and shop get different numbers for the same booster. For a type with the number 2,
// `Buy` passes 0 and gets the prefix with 2, while `OpenShop` passes 1 and gets it with 3.
std::string BoosterPurchasePopup::CoinTrigger(std::int32_t firstNumber) const {
  if (!isPreBooster_) return JoinText(TriggerPrefix::GameplayBooster, std::int32_t(gameplayType_) + firstNumber);
  return JoinText(MorvelBase::IsMeta() ? TriggerPrefix::PreBoosterMeta : TriggerPrefix::PreBoosterRestart,
                  std::int32_t(preType_) + firstNumber);
}

void BoosterPurchasePopup::OpenShop(std::int32_t coinsRequired) {
  // The amount also tells why the shop opens. With 50 it is a shortage of 50 coins; with 0 there
  // is no shortage, and `DuringLevel` is set if the booster is one for use in a level.
  CommonPopupManager::ShowShopPopupStatic({.IsMeta = MorvelBase::IsMeta(),
                                           .Trigger = CoinTrigger(1),
                                           .IsCoinInsufficient = coinsRequired > 0,
                                           .CoinAmountRequired = coinsRequired,
                                           .DuringLevel = coinsRequired == 0 && !isPreBooster_});
}

/// Whoever has got one meanwhile, with a bundle from the shop, pays nothing.
void BoosterPurchasePopup::Buy() {
  const Game& game = PlayedGame();
  BoosterEntity& stock = *game.BoosterEntity;
  // The price is taken as a negative change. Both branches call this right after adding the
  // boosters, so coins go only when something was added.
  const auto pay = [&] { game.MainCurrencyEntity->ChangeCoin(-Price(), {.Trigger = CoinTrigger(0)}); };
  if (isPreBooster_) {
    const auto* unlimited = game.TimedBoosterEntity->GetTimedBoosterEntity(preType_);
    // An active unlimited booster or one in stock skips both the delivery and the charge. With a
    // `purchaseCount_` of 3, a player with 0 gets 3 and pays; one with 1 keeps 1 and pays nothing.
    if (!(unlimited && unlimited->Active) && stock.GetPreBoosterCount(preType_) < 1) {
      stock.ChangePreBooster(preType_, purchaseCount_,
                             {.Trigger = restart_ ? TriggerPrefix::RestartLevelPopup : TriggerPrefix::MetaLevelPopup});
      pay();
    }
    // Raised even if nothing had to be bought, since the player has the booster either way.
    EventBus<CommonEvents::PreBoosterPurchaseSuccess>::Raise({.Type = preType_});
  } else if (stock.GetGameplayBoosterCount(gameplayType_) < 1) {
    stock.ChangeGameplayBooster(gameplayType_, purchaseCount_, {.Trigger = TriggerPrefix::Gameplay});
    pay();
  }
  ClosePopupClick(true);
}

}  // namespace quillon
