/*
 * Lets the player answer a lost level: play on for coins or an ad, start over, or go home.
 * Initialize keeps a copy of the result, OnStep then chooses which way to play on is shown, and
 * ClickActionPlay follows the button that is on. The ways that are paid for meet in Continue,
 * which closes the popup, takes the coins if those were the price, and raises the event that
 * resumes the level. buttonClicked_ is the shared latch: while it is set, OnStep and the play,
 * replay and home clicks do nothing. A visit to the shop comes back through the purchase events,
 * which may play on without another click.
 */
#include "gameplay/popups/LevelFailPopup.h"

#include "app/CombinedSceneController.h"
#include "app/CommonPopupManager.h"
#include "app/Feedback.h"
#include "app/Localizer.h"
#include "config/models/shop/VeskRewardedConfig.h"
#include "data/Game.h"
#include "data/levels/LevelCreateData.h"
#include "data/records/CurrencyEntity.h"
#include "engine/Run.h"
#include "engine/core/EnumNames.h"
#include "engine/tween/Tweens.h"
#include "events/FirebaseEvents.h"
#include "events/SoundEvents.h"
#include "features/FeatureHandler.h"
#include "framework/core/InputBlock.h"
#include "framework/core/LogManager.h"
#include "framework/core/MorvelBase.h"
#include "framework/widgets/CurvedText.h"
#include "gameplay/board/TileItem.h"
#include "gameplay/board/TilePicture.h"
#include "gameplay/scene/GameplayScene.h"
#include "popups/GameViewHelper.h"
#include "popups/RewardedAds.h"
#include "rewards/RewardMechanicController.h"
#include "rewards/flights/Landing.h"
#include "services/MediationSDKController.h"
#include "shop/ShopIcon.h"
#include "shop/ShopPopup.h"

namespace quillon {
namespace {

/// 0 while none runs.
std::int64_t StartOfStreakRound() {
  // The start time stands for the round itself: ShowStreak compares it with the one kept by
  // Initialize to notice that the round has ended or another has begun.
  const FeatureHandler* streak = FeatureHandler::GetFeatureHandlerWithId(FeatureID::Streak);
  return streak && streak->FeatureRuntimeData.IsActiveOrStarted() ? streak->FeatureRuntimeData.StartSeconds : 0;
}

}  // namespace

void LevelFailPopup::Initialize(const LevelResult& result, std::int32_t) {
  SetPreventCrush(true);
  result_ = result;
  streakRound_ = StartOfStreakRound();
  // While playing on is offered the level may still be saved, so the fail event is left to the
  // replay and home clicks. With no offer left it goes out at once.
  if (!IsPlayingOnOffered()) SendFailEvent();
  EventBus<SoundEvents::PlayOneShot>::Raise({.Sound = Sounds::LevelFailBannerArrival, .Delayed = true});
  ShowCoins(Wallet().Coins, /*increment=*/false);
  BlockInput();
  PriceText->SetContent(std::to_string(result_.Price));
  TitleText->SetContent(Localizer::GetLocalizedString("key_continue_question"));
  ContinueText->SetContent(Localizer::GetLocalizedString("key_play_on"));
  ShowTiles();
  if (result.Type == ResultType::CapacityExceed) DimLate();
  auto bend = [this] {
    if (auto* curve = BannerText->Owner().Get<CurvedText>()) curve->SetRefresh();
  };
  Tweens::Scale(&BannerText->Owner(), 1, 0.4f).Delay(0.1f).Ease(Ease::OutBack).OnStarted(bend, this);
}

/// The last ones of the tray, in their order.
void LevelFailPopup::ShowTiles() {
  const GameplayScene* scene = GameplayScene::Instance();
  if (!scene) return;
  const TileList& tray = scene->HeldTiles();
  // With 7 held tiles and 3 faces, count is 3 and the faces show tiles 4 to 6. With 2 held tiles,
  // faces 0 and 1 show tiles 0 and 1, and the third slot is hidden.
  const std::size_t count = std::min(tray.size(), TileFaces.size());
  for (std::size_t i = 0; i < TileFaces.size(); i++) {
    TileFaces[i]->Owner().Parent()->SetActive(i < count);
    if (i < count) TileFaces[i]->Sprite = tray[tray.size() - count + i]->TileImageNew->Face;
  }
}

/// The full tray tells by a beat why the level is lost, and is to be seen meanwhile.
Task<> LevelFailPopup::DimLate() {
  Dim->SetActive(false);
  // The wait is bound to the popup's life token, since the lines after it touch the popup's
  // members.
  co_await Seconds(0.5f).Under(LifeToken());
  Dim->SetActive(true);
  Run::Current().SoftenCut();
}

static VeskRewardedConfig::LevelFailOfferModel Offer() {
  // Without a config a default model stands in, so callers can read its fields without a check.
  const auto config = VeskRewardedConfig::GetRewardedConfig();
  return config ? config->LevelFailOffer : VeskRewardedConfig::LevelFailOfferModel{};
}

/// A few times a level.
bool LevelFailPopup::IsPlayingOnOffered() const {
  const GameplayScene* scene = GameplayScene::Instance();
  // The scene has the running count; the one in the result serves only when there is no scene.
  // With a limit of 3, counts 0 to 2 still get the offer and 3 doesn't.
  const std::int32_t used = scene ? scene->PlayOnCount() : result_.PlayOn1CountLevel;
  return used < Offer().ShowLimitPerLevel;
}

// The way to play on changes with the network.

void LevelFailPopup::OnStep() {
  if (buttonClicked_) return;
  // A slot that was bought ends the loss by itself, so this comes before any offer is shown.
  if (HasRoomAgain()) return PlayOnInExtraSlot();
  const bool isOffered = IsPlayingOnOffered();
  const bool isForAd =
      Offer().IsEnabled && MediationSDKController::AreAdsOn() && Run::Current().Platform().IsNetworkReachable;
  PlayOnOffer->SetActive(isOffered);
  // The two conditions exclude each other, so at most one button is on, and ClickActionPlay relies
  // on that. Without an offer both are off and its click does nothing.
  PlayOnButtonRV->SetActive(isOffered && isForAd);
  PlayOnButtonCoin->SetActive(isOffered && !isForAd);
  if (!isOffered) return;
  // The exchange runs only if the first condition holds, so the opportunity is reported once per
  // popup, at the first step that really offers an ad.
  if (isForAd && !std::exchange(trackedRewardedOpportunity_, true)) {
    ReportRewardedOpportunity("LevelFailPopup");
  }
  ShowStreak();
}

void LevelFailPopup::ShowStreak() {
  const std::int32_t wins = PlayedGame().RewardMechanicController->SavedStreakAmount;
  // A round that ended or was replaced since the loss has another start, so the warning goes away.
  // The test for 0 keeps two absent rounds from counting as the same one.
  const bool isSameRound = streakRound_ != 0 && streakRound_ == StartOfStreakRound();
  const bool isAtStake = isSameRound && wins > 0 && !result_.IsDailyChallenge;  // the day's level puts none at stake
  // This runs each step, but what follows may happen only on a change, because the swap at the end
  // would otherwise flip the spacing back and forth.
  if (std::exchange(streakActive_, isAtStake) == isAtStake) return;
  StreakFailText->SetContent(isAtStake ? Localizer::GetLocalizedString("key_streak_fail", std::to_string(wins)) : "");
  StreakSkeleton->Owner().SetActive(isAtStake);
  // If the layout starts with a spacing of 60, it gets 90 when the streak appears and 60 again
  // when it goes.
  std::swap(VerticalLayout->Spacing, otherSpacing_);
}

// Playing on.

void LevelFailPopup::ClickActionPlay() {
  if (buttonClicked_) return;
  // The button on show decides, not a new look at the network, so the player gets what was offered
  // when he clicked.
  if (PlayOnButtonRV->IsSwitchedOn()) return ShowRewardedOffer();
  if (!PlayOnButtonCoin->IsSwitchedOn()) return;
  if (Wallet().Coins < result_.Price) {
    LogManager::Log("Insufficient coin to keep playing.");
    // The latch stays open here, so that the purchase handler can play on by itself once the coins
    // suffice. Having exactly the price is enough and doesn't lead here.
    return OpenShop(true);
  }
  buttonClicked_ = true;
  Continue(Paid::Coins);
}

void LevelFailPopup::ShowRewardedOffer() {
  const auto* ads = MediationSDKController::Instance();
  if (!ads || !ads->IsRewardedAdReady()) {
    if (WarningText) WarningText->ThrowInternetWarning(PlayOnButtonRV->Place().Position());
    return;
  }
  // Set before the ad starts, so that OnStep leaves the popup as it is meanwhile. RewardedResult
  // clears it again if nothing was earned.
  buttonClicked_ = true;
  // The ad may end after the popup is gone, so the callback holds a Ref and checks it.
  auto end = [popup = Ref(*this)](bool isEarned) {
    if (popup) popup->RewardedResult(isEarned);
  };
  ShowRewardedAd(TriggerPrefix::LevelEndOffer1, end, WarningText, PlayOnButtonRV);
}

void LevelFailPopup::RewardedResult(bool isEarned) {
  if (!isEarned) {
    buttonClicked_ = false;
    return;
  }
  if (!streakActive_) return Continue(Paid::Ad);
  // The row of wins is saved, and that is seen first.
  StreakFailText->Owner().SetActive(false);
  StreakSkeleton->Play("play_on");
  // The level goes on only when the animation ends. The latch is still set, so neither a step nor
  // a click on the choices comes in between.
  StreakSkeleton->OnCompleted([this] { Continue(Paid::Ad); }, this);
}

void LevelFailPopup::PlayOnSeason() { Continue(Paid::Season); }

/// The player has bought time for the extra slot, and stands before the tray again.
bool LevelFailPopup::HasRoomAgain() const {
  const GameplayScene* scene = GameplayScene::Instance();
  // The popup must be the last active one, so the level doesn't resume under a shop that is still
  // open. Calling back() needs a list that isn't empty.
  return result_.Type == ResultType::CapacityExceed && scene && scene->IsExtraSlotDue() &&
         PopupManager::Instance()->ActivePopups().back().Get() == this;
}

// Takes the loss back instead of buying a way past it: no coins are taken, and neither PlayOn nor
// the offer event is raised. OnStep calls it right after HasRoomAgain has found the scene, so the
// scene isn't checked again.
void LevelFailPopup::PlayOnInExtraSlot() {
  buttonClicked_ = true;
  BasePopup::ClosePopupClick(true);
  GameplayScene::Instance()->TakeBackLoss();
}

void LevelFailPopup::Continue(Paid paid) {
  // The base version is named because the override would report a failure and go home, or do
  // nothing once the latch is set. The lines below still read the result, so they count on the
  // popup outliving this call.
  BasePopup::ClosePopupClick(true);
  // Both callers that pass Coins have compared the balance with the price before.
  if (paid == Paid::Coins)
    PlayedGame().MainCurrencyEntity->ChangeCoin(-result_.Price, {.Trigger = TriggerPrefix::LevelEndOffer1});
  if (result_.Type == ResultType::TimeOut) {
    EventBus<GameplayEvents::LevelTimeAdded>::Raise({.Rank = 1});
  } else {
    EventBus<GameplayEvents::PlayOn>::Raise({.Rewarded = paid == Paid::Ad});
  }
  SendOfferEvent(paid);
}

void LevelFailPopup::SendOfferEvent(Paid paid) const {
  const bool isTimeOut = result_.Type == ResultType::TimeOut;
  const bool isRewarded = paid == Paid::Ad || (isTimeOut && paid == Paid::Season);
  // The booster counts go out as a copy of their own, so a receiver can keep them longer than the
  // popup lives. A price of 900 paid in coins is sent as "coin_900".
  EventBus<FirebaseEvents::LevelEndOfferUsed>::Raise(
      {.BoosterUseCounts = std::make_shared<std::map<GameplayBoosterType, std::int32_t>>(result_.BoosterUseCounts),
       .Condition = isTimeOut ? 2 : 0,
       .Progression = result_.Progression,
       .CollectedTilesAfterMatch = result_.CollectedTileCountAfterMatch,
       .LevelScreen = std::string(EnumName(*CombinedSceneController::CurrentScreen)),
       .LeoType = isRewarded ? "rewarded" : JoinText("coin_", result_.Price),
       .DailyChallengeParams = result_.DailyChallengeParam,
       .FeatureCurrencyAmount = result_.FeatureCurrency});
}

// Giving up.

void LevelFailPopup::SendFailEvent() {
  if (GameplayScene* scene = GameplayScene::Instance()) scene->SendFailEvent();
}

void LevelFailPopup::ClickActionReplay() {
  if (buttonClicked_ || !*GameplayScene::CurrentLevelData) return;
  buttonClicked_ = true;
  MorvelBase::IsAnimating(true);
  BasePopup::ClosePopupClick(true);
  // Sent before RestartLevel, so that the lost attempt is reported before the scene starts over.
  SendFailEvent();
  EventBus<GameplayEvents::RestartLevel>::Raise({});
  PlaySound(Sounds::LevelStart);
  EventBus<SDKEvents::ShowInterstitial>::Raise({.TriggerType = InterstitialTriggerType::LevelRetry});
}

void LevelFailPopup::ClickActionHome() {
  if (buttonClicked_) return;
  SendFailEvent();
  BlockInput();
  ClosePopupClickNoTutorial(true);
  if (GameplayScene* scene = GameplayScene::Instance()) {
    scene->ProcessLevelFailAnimation(GameplayScene::ExtraSlot::Closes);
  }
}

// Closing the popup is an answer too and counts as giving up. Once the latch is set it does
// nothing, so it can't cut into an ad or a restart.
void LevelFailPopup::ClosePopupClick(bool) {
  if (buttonClicked_) return;
  // Beside the report that every way home sends.
  EventBus<FirebaseEvents::LevelFail>::Raise(
      {.LevelCount1 = result_.PlayOn1CountLevel,
       .BoosterUseCounts = std::make_shared<std::map<GameplayBoosterType, std::int32_t>>(result_.BoosterUseCounts),
       .Condition = result_.Type == ResultType::OutOfMoves ? 1
                    : result_.Type == ResultType::TimeOut  ? 2
                                                           : 0,
       .Progression = result_.Progression,
       .CollectedTilesAfterMatch = result_.CollectedTileCountAfterMatch});
  ClickActionHome();
}

// To the shop and back. The popup hides while the shop says what was bought.

void LevelFailPopup::CoinUIClickAction() {
  if (MorvelBase::CurrentScene()) OpenShop(false);
}

void LevelFailPopup::OpenShop(bool isCoinInsufficient) {
  // Written at each opening, so a visit for missing coins also clears what an earlier visit by
  // hand left behind.
  shopManuallyOpened_ = !isCoinInsufficient;
  // The required amount is the whole price, not the missing part: with 300 coins and a price of
  // 900 the shop is told 900.
  CommonPopupManager::ShowShopPopupStatic({.IsMeta = !isCoinInsufficient && MorvelBase::IsMeta(),
                                           .Trigger = TriggerPrefix::LevelEndOffer1,
                                           .IsCoinInsufficient = isCoinInsufficient,
                                           .CoinAmountRequired = isCoinInsufficient ? result_.Price : 0,
                                           .DuringLevel = true});
}

void LevelFailPopup::OnEvent(ShopEvents::PurchaseResult e) {
  if (!e.IsSuccess) return;
  // Kept for the handler of the continue click, which reads and clears it.
  if (e.SpecialOfferType != SpecialOfferType::Empty) specialOfferPurchased_ = true;
  // Only this message tells when it has gone.
  if (e.ShowResultPopup && !e.IsSeasonPass) SetVisible(false);
}

void LevelFailPopup::OnEvent(CommonEvents::PurchaseSuccessContinueClicked) {
  // Both flags are cleared before the test, so that no way out leaves them set for the next
  // purchase. With a price of 900 and 300 coins, buying 1000 plays on at once and leaves 400,
  // while buying 500 only brings the popup back. If a slot became free, the popup is just shown
  // again, and OnStep takes the slot without spending coins.
  const bool wasManual = std::exchange(shopManuallyOpened_, false);
  const bool wasOffer = std::exchange(specialOfferPurchased_, false);
  const bool canPay = Wallet().Coins >= result_.Price;
  if (wasManual || wasOffer || !canPay || buttonClicked_ || HasRoomAgain()) return SetVisible(true);
  buttonClicked_ = true;
  Continue(Paid::Coins);
}

/// In front of the counter of the level, which must not look out from behind.
void LevelFailPopup::ShowCoins(std::int32_t coins, bool increment) const {
  GameViewHelper::UpdateCoinText(*PlayerCoinText, coins, increment);
  // Fitted after the text is set, so that it goes by the new number.
  ShopIcon::FitPill(PlayerCoinText->Owner().Parent()->Place(), *PlayerCoinText);
}

void LevelFailPopup::SetUpSample() {
  auto level = std::make_shared<LevelCreateData>();
  level->LevelData.emplace();
  level->LevelData->Type = LevelData::LevelType::SuperHard;
  level->LevelData->EndType = LevelData::LevelEndType::Continue;
  Initialize({.Type = ResultType::CapacityExceed, .LevelData = level, .Price = 900}, 0);
  // The banner's tween reaches this scale only after its delay, and the sample has it from the
  // start.
  BannerText->Place().SetLocalScale(1);
}

}  // namespace quillon
