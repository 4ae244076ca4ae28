/*
 * Runs the popup of the endless chain, whose cards sit in slots with the head in front. A free
 * head is granted at once, while a bought one waits for the store's result and then for the player
 * to continue. Both ways end in OfferObtained, which removes the head, moves the others up,
 * unlocks the next and adds a card at the end. The stored head index must have moved by then, as
 * the new card is counted from it. Earned prizes are queued and fly when the popup is destroyed.
 */
#include "features/treasure/EndlessTreasurePopup.h"

#include <algorithm>
#include <memory>

#include "config/models/events/VeskEndlessConfig.h"
#include "data/Game.h"
#include "data/assets/AnimationLabels.h"
#include "data/assets/Motions.h"
#include "data/records/shop/ShopEntity.h"
#include "engine/Run.h"
#include "engine/core/Text.h"
#include "engine/scene/Assets.h"
#include "engine/scene/Instantiate.h"
#include "engine/system/PlatformProfile.h"
#include "engine/tween/Tween.h"
#include "events/FirebaseEvents.h"
#include "events/kinds/Sounds.h"
#include "events/kinds/TriggerPrefix.h"
#include "features/checkpoints/Prize.h"
#include "features/treasure/EndlessTreasureIcon.h"
#include "framework/core/InputBlock.h"
#include "framework/popups/PopupManager.h"
#include "popups/CombinedPopupManager.h"
#include "rewards/RewardAnimationController.h"
#include "rewards/flights/Landing.h"
#include "shop/IAPController.h"
#include "shop/catalogue/ShopPackages.h"

namespace quillon {

void CombinedPopupManager::ShowEndlessOfferPopup(std::int64_t endTimeMs, bool vertical,
                                                 const std::vector<RewardOfferData>& offers, bool isUserClick) {
  // The layout's name and the flag must agree: the flag picks trigger, backgrounds and bubble
  // sides, and the layout brings the slots.
  PopupManager::Instance()->ShowLayout<EndlessTreasureUIBase>(
      vertical ? "EndlessTreasureVertical" : "EndlessTreasureSnake",
      {.DisableBackground = true, .IsUserClick = isUserClick}, endTimeMs, vertical, offers);
}

// A card.

void EndlessTreasureOfferBase::Initialize(EndlessTreasureUIBase& popup, const RewardOfferData& offer,
                                          std::int32_t cellIndex) {
  uiController_ = popup;
  offerData_ = offer;
  cellIndex_ = cellIndex;
  // Cards added later never start in cell 0 while others are there, so they begin locked and
  // become the head through Unlock.
  stage_ = cellIndex == 0 ? Stage::Head : Stage::Locked;
  trigger_ = JoinText(popup.IsVertical() ? TriggerPrefix::EndlessVertical : TriggerPrefix::EndlessVodor, "_", offer.ID);
  if (const std::shared_ptr<ShopBasePackage> package = EndlessOffers::PackageOf(offer))
    productId_ = package->GetPlatformBasedPackageID();
  Lock->Owner().SetActive(stage_ == Stage::Locked);
  OfferView->Initialize(offer, cellIndex, popup.IsVertical(), cellIndex);
}

void EndlessTreasureOfferBase::Unlock() {
  stage_ = Stage::Head;
  // The stage changes at once, but the lock stays until its opening has played.
  Lock->Play("OPEN").OnCompleted([this] { Lock->Owner().SetActive(false); }, this);
  PlaySound(Sounds::CharacterUnlock);
  PlayHaptic(Haptic::EndlessUnlock);
}

// Lowered before it is passed on: a snake card going from cell 3 to 2 turns its bubble back.
void EndlessTreasureOfferBase::DecrementIndex() { OfferView->SetDialogueRotation(--cellIndex_); }

void EndlessTreasureOfferBase::ClickActionPurchase() {
  if (stage_ == Stage::Locked) return OfferView->ThrowWarning();
  if (stage_ == Stage::WaitingContinue || stage_ == Stage::Taken || uiController_->IsOver()) return;
  if (!EndlessOffers::IsFree(offerData_)) return Buy();
  // Free offers don't pass through the store, so the head is moved here. The card has its own copy
  // of the offer, which the move doesn't change.
  uiController_->IncrementOfferIndex();
  GrantPrizes(EndlessOffers::PrizesIn(offerData_), trigger_, Arrival::Later);
  Earn();
  // Set before the animations start, so that another tap on this card is ignored and OnStep keeps
  // the popup open.
  stage_ = Stage::Taken;
  uiController_->OfferObtained().Under(uiController_->LifeToken());
}

// Handles only the showing of prizes. Granting is separate: ClickActionPurchase does it for a free
// offer, and the store's flow for a bought one.
void EndlessTreasureOfferBase::Earn() {
  uiController_->AddEarnedOffer(offerData_);
  QueuePrizes(EndlessOffers::PrizesIn(offerData_));
}

void EndlessTreasureOfferBase::Buy() {
  if (!Run::Current().Platform().IsNetworkReachable || !IAPController::Instance()->IsInitialized())
    return OfferView->ThrowInternetWarning();
  // Must come before the purchase event, because a result is ignored in any other stage.
  stage_ = Stage::WaitingPurchase;
  // Noted before the store is asked, since GrantPurchase finds the prizes by this note.
  EndlessOffers::NotePurchase(productId_, uiController_->Offers(), trigger_);
  EventBus<FirebaseEvents::SetShopTrigger>::Raise({.Trigger = trigger_});
  // Stays off until the success is continued or the failure is dismissed.
  uiController_->SetParticle(false);
  EventBus<ShopEvents::PurchasePackageClick>::Raise(
      {.RequestedPackageID = productId_,
       .IsPopup = true,
       .ForcePopup = true,
       .IsMeta = true,
       .EndlessTreasureOfferData = std::make_shared<EndlessTreasureOfferData>(EndlessTreasureOfferData{offerData_})});
}

void EndlessTreasureOfferBase::OnEvent(ShopEvents::PurchaseResult e) {
  // Other cards may be sold as the same package, and a failure doesn't say which package it was.
  if (stage_ != Stage::WaitingPurchase) return;
  if (!e.IsSuccess) {
    // Back to the head stage, so the offer can be tried again. A success for another package
    // changes nothing, and the card goes on waiting.
    stage_ = Stage::Head;
    GiveInputBack();
  } else if (e.PackageID == productId_) {
    // The prizes are queued now, but the chain doesn't move until the player continues.
    stage_ = Stage::WaitingContinue;
    Earn();
  }
}

void EndlessTreasureOfferBase::OnEvent(CommonEvents::PurchaseSuccessContinueClicked) {
  // All cards may hear this event, but just the one whose purchase succeeded is in this stage.
  if (stage_ != Stage::WaitingContinue) return;
  stage_ = Stage::Taken;
  uiController_->SetParticle(true);
  uiController_->OfferObtained().Under(uiController_->LifeToken());
}

void EndlessTreasureOfferBase::OnEvent(CommonEvents::PurchaseFailDismissed) { uiController_->SetParticle(true); }

// The chain.

void EndlessTreasureUIBase::Initialize(std::int64_t endTimeMs, bool vertical, const EndlessOffers::List& offers) {
  // Remembers the round that the popup was opened in, so that IsOver notices when another one has
  // begun.
  startTimeStamp_ = PlayedGame().ShopEntity->EndlessTreasureStartMs;
  endTimeStamp_ = endTimeMs;
  vertical_ = vertical;
  // Filtered here as well, because SetUpSample passes the lists straight from the config.
  offerDataList_ = EndlessOffers::Obtainable(offers);
  SetPreventCrush(true);
  // Must leave before any card is made, as finding a card's offer in an empty list would divide by
  // zero. A short list is fine: 3 slots and 2 offers from head 0 show offers 0, 1 and 0.
  if (offerDataList_.empty()) return ClosePopupClick(/*checkMute=*/true);
  ShowTreasureCountdown(*Countdown, endTimeStamp_);
  while (offerObjects_.size() < OfferSlots.size()) AddCard();
}

void EndlessTreasureUIBase::SetUpSample() {
  const auto config = Assets::Find<VeskEndlessConfig>("EndlessTreasureData");
  // Tells the form from the layout: three slots are the vertical chain, any other number the
  // snake.
  const bool vertical = OfferSlots.size() == 3;
  Initialize(std::int64_t(Game::CurrentTime()) + config->DurationSeconds * 1000, vertical,
             vertical ? config->VerticalEndlessOfferDataList : config->VodorEndlessOfferDataList);
}

EndlessTreasureOfferBase& EndlessTreasureUIBase::AddCard() {
  // The number of cards is also the next free slot, so a full chain must lose its head before a
  // card is added.
  const std::size_t cell = offerObjects_.size();
  EndlessTreasureOfferBase& card = Instantiate(*OfferTemplate, OfferSlots.at(cell).Get());
  card.Initialize(*this, EndlessOffers::At(offerDataList_, cell), std::int32_t(cell));
  offerObjects_.push_back(card);
  return card;
}

void EndlessTreasureUIBase::IncrementOfferIndex() {
  PlayedGame().ShopEntity->SetEndlessIndex(EndlessOffers::NextHead(offerDataList_));
}

Task<> EndlessTreasureUIBase::OfferObtained() {
  InputBlock block;
  // Kept beyond its removal from the list, because the leaving animation still needs the card.
  const Ref<EndlessTreasureOfferBase> head = offerObjects_.front();
  co_await head->OfferView->ProcessPurchaseAnimations();
  // The last things of a full chest are still to rise.
  co_await Seconds(0.35);

  offerObjects_.pop_front();
  for (std::size_t cell = 0; cell < offerObjects_.size(); cell++) {
    offerObjects_[cell]->DecrementIndex();
    // The card that was second is now at index 0 and goes to slot 0. It keeps its place on the
    // screen, so that the slide below can bring it to its new slot visibly.
    offerObjects_[cell]->Owner().SetParent(OfferSlots[cell].Get(), Keep::WorldPlace);
  }
  const Tween leaving = MotionOf(AnimationLoopLabel::EndlessOfferDisappear).StartAnim(head->Owner());
  leaving.OnCompleted([head] { head->Owner().Destroy(); }, head);
  // Goes on at 85% of the leaving animation, so the slide overlaps its end. HasEnded covers a
  // tween that is over before a share above that is seen.
  co_await Until([leaving] { return leaving.HasEnded() || leaving.ElapsedShare() > 0.85f; });

  Tween slide;
  for (const Ref<EndlessTreasureOfferBase>& card : offerObjects_) {
    card->SwitchBackground();
    slide = MotionOf(AnimationItemLabel::EndlessOfferSlide).StartSingle(card->Owner(), Vec3());
  }
  // Waits for the last card's slide alone, as all of them start together with the same motion.
  co_await slide;
  offerObjects_.front()->Unlock();

  // With 3 slots, 5 offers and the head moved from 1 to 2, the new card sits in cell 2 and shows
  // offer (2 + 2) % 5 = 4.
  Object& tail = AddCard().Owner();
  tail.Place().SetLocalScale(0);
  co_await MotionOf(AnimationLoopLabel::EndlessOfferAppear).StartAnim(tail);
  // Input is held until here, so no card can be tapped while the cards are changing slots.
  block.Release();
}

bool EndlessTreasureUIBase::IsOver() const {
  // The second test catches a round that was replaced before the popup's own end time.
  return Game::CurrentTime() >= double(endTimeStamp_) ||
         PlayedGame().ShopEntity->EndlessTreasureStartMs != startTimeStamp_;
}

void EndlessTreasureUIBase::OnStep() {
  // What is taken at the last moment still flies home from here, however slow the store is.
  if (endTimeStamp_ == 0 || (!offerObjects_.empty() && offerObjects_.front()->IsBeingTaken())) return;
  IsOver() ? ClosePopupClick(/*checkMute=*/true) : ShowTreasureCountdown(*Countdown, endTimeStamp_);
}

void EndlessTreasureUIBase::ClosePopupClick(bool checkMute) {
  const RewardAnimationController& rewards = *PlayedGame().RewardAnimationController;
  rewards.IsWaitingAnimation() ? ClosePopupClickNoTutorial(checkMute) : BasePopup::ClosePopupClick(checkMute);
}

void EndlessTreasureUIBase::OnDestroyed() {
  BasePopup::OnDestroyed();
  // Done at the very end, so the prizes fly once the popup is gone. If nothing was taken, nothing
  // is started.
  if (!earnedOffers_.empty()) AnimateRewardsAndGoOn();
}

}  // namespace quillon
