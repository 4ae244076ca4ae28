#pragma once
#include <cstdint>
#include <deque>
#include <string>
#include <vector>

#include "config/models/rewards/RewardOfferData.h"
#include "engine/core/Task.h"
#include "engine/draw/animation/SkeletonView.h"
#include "engine/scene/Object.h"
#include "engine/ui/Text.h"
#include "events/CommonEvents.h"
#include "events/ShopEvents.h"
#include "features/treasure/EndlessOffers.h"
#include "features/treasure/EndlessTreasureOfferView.h"
#include "framework/core/EventBus.h"
#include "framework/core/MorvelSubscriber.h"
#include "framework/popups/BasePopup.h"

namespace quillon {

class EndlessTreasureUIBase;

/// One offer of the chain. It is locked until it is the head; then it is taken for nothing, or bought in the store.
class EndlessTreasureOfferBase : public MorvelSubscriber,
                                 public IEventReceiver<ShopEvents::PurchaseResult>,
                                 public IEventReceiver<CommonEvents::PurchaseSuccessContinueClicked>,
                                 public IEventReceiver<CommonEvents::PurchaseFailDismissed> {
 public:
  Ref<EndlessTreasureOfferView> OfferView;
  Ref<SkeletonView> Lock;
  using Self = EndlessTreasureOfferBase;
  using Members = Fields<Field<&Self::OfferView>, Field<&Self::Lock>>;

  void Initialize(EndlessTreasureUIBase& popup, const RewardOfferData& offer, std::int32_t cellIndex);
  void Unlock();
  /// From the order in the store to the tick.
  bool IsBeingTaken() const { return stage_ != Stage::Locked && stage_ != Stage::Head; }
  /// It is one cell nearer to the head.
  void DecrementIndex();
  /// As it begins to slide there.
  virtual void SwitchBackground() {}

  void ClickActionPurchase();
  void ClickActionChest() { OfferView->ShowChestPopup(); }
  using Actions = Methods<Method<&Self::ClickActionPurchase>, Method<&Self::ClickActionChest>>;

 protected:
  std::int32_t cellIndex_ = 0;

 private:
  enum class Stage { Locked, Head, WaitingPurchase, WaitingContinue, Taken };

  void OnEvent(ShopEvents::PurchaseResult e) override;
  void OnEvent(CommonEvents::PurchaseSuccessContinueClicked) override;
  void OnEvent(CommonEvents::PurchaseFailDismissed) override;
  void Buy();
  void Earn();

  Ref<EndlessTreasureUIBase> uiController_;
  RewardOfferData offerData_;
  std::string productId_;  ///< as the store knows it; empty for a free one
  std::string trigger_;
  Stage stage_ = Stage::Locked;
};

/// In the straight chain each cell has a colour, which a card takes on as it moves up.
class EndlessTreasureOfferVertical : public EndlessTreasureOfferBase {
 public:
  void SwitchBackground() override { OfferView->SwitchBackground(cellIndex_); }
};

/// The chain of the endless treasure. When its head is taken the others move up, and the next offer joins at the tail.
/// What was earned flies home when it closes. The event sleeps.
class EndlessTreasureUIBase : public BasePopup {
 public:
  std::vector<Ref<Object>> OfferSlots;  ///< three in the straight chain, six in the snake
  Ref<Text> Countdown;
  Ref<EndlessTreasureOfferBase> OfferTemplate;
  Ref<Object> Particle;
  using Self = EndlessTreasureUIBase;
  using Members = Fields<BasePopup::Members, Field<&Self::OfferSlots>, Field<&Self::Countdown>,
                         Field<&Self::OfferTemplate>, Field<&Self::Particle>>;

  std::string GetName() const override { return vertical_ ? "endless_treasure_vertical" : "endless_treasure_vodor"; }
  void Initialize(std::int64_t endTimeMs, bool vertical, const EndlessOffers::List& offers);
  void SetUpSample() override;
  bool IsVertical() const { return vertical_; }

  // For its cards.
  const EndlessOffers::List& Offers() const { return offerDataList_; }
  void IncrementOfferIndex();
  /// The chain belongs to another round by now.
  bool IsOver() const;
  void AddEarnedOffer(const RewardOfferData& offer) { earnedOffers_.push_back(offer); }
  /// The head shows its tick and goes. Input is blocked until the new tail is there.
  Task<> OfferObtained();
  void SetParticle(bool active) { Particle->SetActive(active); }

  void ClosePopupClick(bool checkMute) override;
  void OnStep() override;
  void OnDestroyed() override;

 private:
  EndlessTreasureOfferBase& AddCard();

  std::deque<Ref<EndlessTreasureOfferBase>> offerObjects_;  ///< the head first
  std::int64_t startTimeStamp_ = 0;
  std::int64_t endTimeStamp_ = 0;
  bool vertical_ = true;
  EndlessOffers::List offerDataList_;
  EndlessOffers::List earnedOffers_;
};

}  // namespace quillon
