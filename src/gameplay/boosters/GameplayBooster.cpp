/*
 * Runs a booster's button, from the events of a level to a tap. The level events reset its look
 * and start a usability check one frame later, which asks the subclass and greys the button. A tap
 * passes the guards in ClickActionBooster and ends in a warning, a purchase or a use, and a
 * purchase that went through taps the button again. Use only raises an event and starts the
 * cooldown; the effect on the board isn't made here. Two static flags, one for the cooldown and
 * one for the ad report, are shared by all boosters.
 */
#include "gameplay/boosters/GameplayBooster.h"

#include "app/Feedback.h"
#include "app/Localizer.h"
#include "config/models/VeskGeneralEconomyConfig.h"
#include "data/Game.h"
#include "data/assets/AssetHolders.h"
#include "data/assets/MainAssetHolder.h"
#include "data/records/BoosterEntity.h"
#include "data/records/CurrencyEntity.h"
#include "data/records/UserEntity.h"
#include "engine/core/EnumNames.h"
#include "engine/tween/Tweens.h"
#include "engine/ui/Canvas.h"
#include "events/kinds/TriggerPrefix.h"
#include "framework/core/MorvelBase.h"
#include "gameplay/board/TileGenerator.h"
#include "gameplay/scene/GameplayScene.h"
#include "popups/RewardedAds.h"
#include "rewards/RewardMechanicController.h"
#include "services/MediationSDKController.h"

namespace quillon {
namespace {

constexpr Vec3 PurchaseIconScale{0.85f, 0.85f, 1};
constexpr Vec2 PurchaseIconLift{0, 8};  ///< makes room for the price

/// It already counts as the next one, while its buttons leave.
bool IsLevelWon() { return PlayedGame().RewardMechanicController->LevelWon(); }

void Show(Ref<Object> object, bool isShown) {
  if (object) object->SetActive(isShown);
}
template <class T>
void Show(Ref<T> component, bool isShown) {
  // Switches the whole object that holds the component, not just the component.
  if (component) component->Owner().SetActive(isShown);
}
void SetSprite(Ref<Image> image, const SpriteRef& sprite) {
  if (image) image->Sprite = sprite;
}

Sounds SoundOf(GameplayBoosterType type) {
  switch (type) {
    case GameplayBoosterType::Undo:
      return Sounds::BoosterUndo;
    case GameplayBoosterType::Revert:
      return Sounds::BoosterRevert;
    case GameplayBoosterType::Hint:
      return Sounds::BoosterHint;
    case GameplayBoosterType::PlusOne:
      return Sounds::PlusOne;
    case GameplayBoosterType::Shuffle:
      break;
  }
  return Sounds::BoosterShuffle;
}

/// The step of the first lessons that ends with the first use of a booster.
std::int32_t LessonOf(GameplayBoosterType type) {
  switch (type) {
    case GameplayBoosterType::Undo:
      return 15;
    case GameplayBoosterType::Revert:
      return 16;
    case GameplayBoosterType::Hint:
      return 19;
    case GameplayBoosterType::Shuffle:
      return 20;
    // No lesson belongs to this one, so it ends at -1 below.
    case GameplayBoosterType::PlusOne:
      break;
  }
  return -1;
}

}  // namespace

void GameplayBooster::OnCreated() {
  MorvelSubscriber::OnCreated();
  // UpdateBadges adds the lift to this stored place and not to the current one, so repeated
  // updates don't push the icon higher and higher.
  if (BoosterImage) initialBoosterSpritePosition_ = BoosterImage->Place().AnchoredPosition();
  // Has to be read before OnEnabled sets the scale to 0, since AnimateBooster grows the button
  // back to it.
  defaultScale_ = Place().LocalScale();
  boosterData_ = PlayedGame().BoosterController->GetBoosterData(type);
  const auto economy = VeskGeneralEconomyConfig::GetConfig();
  const auto* model = economy ? economy->BoosterConfig.GetBoosterModel(type) : nullptr;
  // The pointer leads to the model but shares ownership of the whole config, which keeps the model
  // alive. For a booster that isn't for sale it stays null, and IsOutOfReach and Purchase go by
  // that.
  if (model && model->IsForSale()) boosterModel_ = {economy, model};
  if (const auto assets = MainAssetHolder::GetGameplayAssetHolder()) {
    SetSprite(BoosterBackground, assets->BoosterBackground);
    SetSprite(BoosterInner, assets->BoosterInner);
    SetSprite(BoosterBorder, assets->BoosterBorder);
    SetSprite(AdImage, assets->BoosterAdIcon);
    SetSprite(CoinImage, assets->BoosterCoinIcon);
  }
}

void GameplayBooster::OnEnabled() {
  MorvelSubscriber::OnEnabled();
  Place().SetLocalScale(0);
  SetInitialUI();
}

bool GameplayBooster::IsUnlocked() const {
  return boosterData_ && PlayedGame().UserEntity->Level >= boosterData_->GetUnlockLevel();
}

std::int32_t GameplayBooster::Count() const { return PlayedGame().BoosterEntity->GetGameplayBoosterCount(type); }

// What it shows.

void GameplayBooster::SetInitialUI() {
  Show(LockImage, !IsUnlocked());
  Show(BoosterImage, IsUnlocked());
  Show(FreeBadge, false);
  UpdateBadges();
}

void GameplayBooster::UpdateBadges() {
  // While the free badge is on, nothing else may change. Whoever wants the badges updated has to
  // hide it first, as the end of a lesson does.
  if (FreeBadge && FreeBadge->IsSwitchedOn()) return;
  if (QuantityText) QuantityText->SetContent(std::to_string(Count()));
  // With 2 left the quantity badge shows "2". With 0 left and a model that badge goes, and the
  // price comes if the booster is on offer. This also guarantees the model that SetPurchaseState
  // reads unchecked.
  const bool isForSale = IsUnlocked() && Count() == 0 && boosterModel_;
  Show(QuantityBadge, IsUnlocked() && !isForSale);
  if (isForSale && IsOnOffer()) SetPurchaseState();
  SetPurchaseBadge(isForSale && IsOnOffer());
  if (!BoosterImage) return;
  Transform& icon = BoosterImage->Place();
  icon.SetLocalScale(isForSale ? PurchaseIconScale : Vec3{1, 1, 1});
  icon.SetAnchoredPosition(initialBoosterSpritePosition_ + (isForSale ? PurchaseIconLift : Vec2{}));
}

void GameplayBooster::SetPurchaseBadge(bool active) { Show(PurchaseBadge, active); }

bool GameplayBooster::IsForAd() const {
  // The caller has to make sure that there is a model. At a price of 100, a player with 60 coins
  // is offered an ad and one with 100 pays, unless the booster is for ads only. With ads off the
  // answer is false in any case.
  const bool isForAdOnly = boosterModel_->BoosterUseType == std::int32_t(BoosterUseTypeEnum::RV);
  return MediationSDKController::AreAdsOn() &&
         (isForAdOnly || PlayedGame().MainCurrencyEntity->Coins < boosterModel_->CoinPrice);
}

void GameplayBooster::SetPurchaseState() {
  const std::int32_t price = boosterModel_->CoinPrice;
  const bool isForAd = IsForAd();
  Show(AdImage, isForAd);
  Show(CoinImage, !isForAd);
  if (isForAd) ReportRewardedOpportunity();
  if (PurchaseText) {
    PurchaseText->SetContent(isForAd ? Localizer::GetLocalizedString("key_ad") : std::to_string(price));
  }
  const auto assets = MainAssetHolder::GetGameplayAssetHolder();
  if (!assets) return;
  if (PurchaseText) PurchaseText->Style = isForAd ? assets->BoosterAdMaterial : assets->BoosterCoinMaterial;
  const bool isExtraSlot = type == GameplayBoosterType::PlusOne;
  const SpriteRef& adTag = isExtraSlot ? assets->BoosterAdTagPlusOne : assets->BoosterAdTag;
  const SpriteRef& coinTag = isExtraSlot ? assets->BoosterCoinTagPlusOne : assets->BoosterCoinTag;
  SetSprite(PurchaseBadge, isForAd ? adTag : coinTag);
}

/// Once a level, whichever booster it is.
void GameplayBooster::ReportRewardedOpportunity() const {
  // The flag starts as true, so nothing is reported before ResetRewardedOpportunityTracking has
  // run or an ad has been started from Purchase.
  if (*trackedRewardedOpportunity_ || unusable_) return;
  *trackedRewardedOpportunity_ = true;
  // The namespace is needed: the method of the same name hides the free function.
  quillon::ReportRewardedOpportunity(JoinText("GameplayBooster - ", EnumName(type)));
}

Task<> GameplayBooster::CheckUsabilityRoutine(std::shared_ptr<TileList> heldTiles) {
  co_await NextFrame();
  // The button may be gone after the wait, so this comes before any member is used.
  if (IsObjectDestroyed()) co_return;
  Show(FreeBadge, false);
  if (!IsUnlocked() || !tileGenerator_ || IsLevelWon()) co_return;
  // No list means an empty tray, as at the start of a level.
  SetUnusable(!CheckUsability(tileGenerator_->GetTileItemsOfCurrentPhase(), heldTiles ? *heldTiles : TileList()));
}

void GameplayBooster::SetUnusable(bool unusable) {
  // A booster that can be neither used nor bought is grey even if the subclass finds a use for it.
  unusable_ = unusable || IsOutOfReach();
  const auto assets = MainAssetHolder::GetGameplayAssetHolder();
  if (unusable_ && assets) SetSprite(ButtonTop, assets->BoosterInner);
  for (const Ref<ColorShift>& effect : GreyscaleEffectList) effect->SetEnabled(unusable_);
}

void GameplayBooster::AnimateBooster(float duration, bool isQuit) {
  // Entering and leaving may overlap; without this both tweens would pull at the same scale.
  Tweens::Kill(&Owner());
  const Tween tween = Tweens::Scale(&Owner(), isQuit ? Vec3{} : defaultScale_, duration);
  // An ad that follows the level stops the game's time, and would stop a button on its way out.
  isQuit ? tween.Ease(Ease::InQuad).RealTime() : tween.Ease(Ease::OutBack);
  // OnEvent(InitializeGameplay) switched it on.
  if (Mask) Mask->SetEnabled(false);
  if (!isQuit) UpdateBadges();
}

// A tap.

void GameplayBooster::Warn(const std::string& text) const {
  if (WarningText) WarningText->ThrowCustomWarning(Place().Position() + Vec3(0, 0.5f), text);
}

void GameplayBooster::ClickActionBooster() {
  const Game& game = PlayedGame();
  const GameplayScene* scene = GameplayScene::Instance();
  if (!boosterData_ || !*boosterCanBeUsed_ || (scene && scene->LevelPreFail())) return;
  boosterData_ = game.BoosterController->GetBoosterData(type);
  if (!IsUnlocked()) return Warn(WarningText::WithLineBreaks(boosterData_->UnlockText()));
  // Has to come before the check of unusable_, which SetUnusable also sets for a booster out of
  // reach. Such a tap is dropped silently, without the warning below.
  if (IsOutOfReach()) return;
  if (unusable_) {
    return Warn(WarningText::WithLineBreaks(Localizer::GetLocalizedString(JoinText("key_booster_unusable_", type))));
  }
  if (Count() < 1) return Purchase();
  Use();
}

void GameplayBooster::Use() {
  PlaySound(SoundOf(type));
  EventBus<GameplayEvents::GameplayBoosterUsed>::Raise({.GameplayBoosterType = type});
  CoolDown().Under(MorvelBase::CancellationToken());
}

Task<> GameplayBooster::CoolDown() {
  *boosterCanBeUsed_ = false;
  co_await Seconds(1);
  *boosterCanBeUsed_ = true;
}

// Buying one more.

void GameplayBooster::Purchase() {
  if (!MorvelBase::CurrentScene() || !boosterModel_) return;
  if (!IsForAd()) {
    // IsForAd is also false when ads are off, so the coins may still fall short here.
    const bool canPay = PlayedGame().MainCurrencyEntity->Coins >= boosterModel_->CoinPrice;
    if (!canPay) return Warn(WarningText::WithLineBreaks(Localizer::GetLocalizedString("key_booster_needs_coins")));
    PurchaseSuccess(true);
    return;
  }
  // The number here is one above the type's value; the trigger for coins in PurchaseSuccess uses
  // the value as it is.
  const std::string trigger = JoinText(TriggerPrefix::GameplayBooster, std::int32_t(type) + 1);
  if (!IsRewardedAdAtHand(trigger, WarningText, Owner())) return;
  *trackedRewardedOpportunity_ = false;
  // An ad may outlast the button, so the callback holds a Ref and checks it before the call.
  auto end = [button = Ref(*this)](bool isEarned) {
    if (isEarned && button) button->PurchaseSuccess(false);
  };
  ShowRewardedAd(trigger, end, WarningText, Owner());
}

Task<> GameplayBooster::PurchaseSuccess(bool forCoins) {
  const Game& game = PlayedGame();
  // If the player has one by now, nothing is added and no coins are taken, but the event and the
  // tap below still follow.
  if (Count() < 1) {
    const char* trigger = forCoins ? TriggerPrefix::GameplayCoin : TriggerPrefix::GameplayRewarded;
    game.BoosterEntity->ChangeGameplayBooster(type, boosterModel_->DefaultPurchaseCount,
                                              {.Trigger = trigger, .Update = false});
    if (forCoins) {
      game.MainCurrencyEntity->ChangeCoin(
          -boosterModel_->CoinPrice,
          {.Trigger = JoinText(TriggerPrefix::GameplayBooster, std::int32_t(type)), .DuringLevel = true});
    } else {
      co_await Seconds(0.1f).Under(MorvelBase::CancellationToken());
      if (IsObjectDestroyed()) co_return;
    }
  }
  EventBus<CommonEvents::GameplayBoosterPurchaseSuccess>::Raise({type});
  // The tap goes through the same guards again, so during a cooldown the new booster just stays in
  // stock. As the count is above 0, it can't lead back into Purchase.
  if (Count() > 0) ClickActionBooster();
}

// What happens around it.

void GameplayBooster::OnEvent(GameplayEvents::InitializeGameplay e) {
  // On a restart the button stays as it is, with its size and badges.
  if (e.Restart) return;
  if (Mask) Mask->SetEnabled(true);
  SetInitialUI();
  Place().SetLocalScale(0);
}

void GameplayBooster::OnEvent(GameplayEvents::LevelInitialized e) {
  tileGenerator_ = e.TileGenerator;
  // Cleared before the check starts, so that CheckUsability doesn't see the last level's value.
  lastMoveAvailable = false;
  CheckUsabilityRoutine(nullptr).Under(MorvelBase::CancellationToken());
}

void GameplayBooster::OnEvent(GameplayEvents::CheckBoosterUsability e) {
  lastMoveAvailable = e.LastMoveAvailable;
  CheckUsabilityRoutine(e.HeldTiles).Under(MorvelBase::CancellationToken());
}

void GameplayBooster::OnEvent(CommonEvents::BoosterUpdated) {
  if (boosterData_ && !IsLevelWon()) UpdateBadges();
}

void GameplayBooster::OnEvent(CommonEvents::TutorialCompleted e) {
  // Done after every lesson; the badges below change only after the booster's own.
  if (auto* canvas = Owner().Get<Canvas>()) canvas->OverridesSorting = false;
  if (e.Index != LessonOf(type)) return;
  // UpdateBadges returns early while this badge is on, so it has to go first.
  Show(FreeBadge, false);
  UpdateBadges();
}

}  // namespace quillon
