/*
 * Fills the strips that lead to the gold pass offer, and follows a purchase from a lost level
 * until play goes on. Fill stores the season that ActivateClicked later passes to the generic
 * popup. The fail strip then works by events: a click sets waitingPurchase_, a dismissed offer
 * clears it, a success sets purchaseSuccess_, and the end of the thanks uses that up and resumes
 * the level.
 */
#include "seasonpass/popups/SeasonPassSubOffers.h"

#include "data/records/shop/ActiveSeason.h"
#include "events/FirebaseEvents.h"
#include "events/MetaEvents.h"
#include "events/kinds/SeasonPassGenericContent.h"
#include "events/kinds/TriggerPrefix.h"
#include "framework/core/MorvelBase.h"
#include "gameplay/popups/LevelFailPopup.h"
#include "seasonpass/SeasonLook.h"
#include "seasonpass/track/SeasonPassRows.h"

namespace quillon {

void SeasonPassSubOffer::Fill(std::shared_ptr<ActiveSeason> activeSeason, std::string_view descriptionKey) {
  activeSeason_ = std::move(activeSeason);
  HeaderText->SetContent(GoldPassTitle());
  DescriptionText->SetContent(SeasonWords(descriptionKey));
  ButtonText->SetContent(SeasonWords("season_pass_activate"));
}

void SeasonPassSubOffer::ActivateClicked() {
  // Leaves before the shop is hidden. It is the offer's destruction that shows the shop again, and
  // without a package no offer opens.
  if (!activeSeason_->ShopSeasonPassPackage) return;
  const bool isGameplay = MorvelBase::IsGameplay();
  EventBus<ShopEvents::ToggleShopPopup>::Raise({.Hide = true});
  EventBus<MetaEvents::OpenSeasonPassGenericPopup>::Raise(
      {.ActiveSeason = activeSeason_,
       .Type = SeasonPassGenericContent::GOLD_PASS_PURCHASE,
       .IsMeta = !isGameplay,
       .IsPopup = true,
       .GoldPassTrigger = isGameplay ? TriggerPrefix::RefillLivesRestart : TriggerPrefix::RefillLivesMeta});
}

void SeasonPassFailSubOffer::Initialize(Ref<LevelFailPopup> levelFailPopup, std::shared_ptr<ActiveSeason> activeSeason,
                                        ResultType) {
  levelFailPopup_ = levelFailPopup;
  Fill(std::move(activeSeason), "key_season_fail_suboffer_desc");
  // The first entry is switched on whatever the result was. at() throws if the list is empty.
  FailTypes.at(0)->SetActive(true);
}

void SeasonPassFailSubOffer::ActivateClicked() {
  // Set before the offer opens, so that an event raised while it opens already finds the flag.
  waitingPurchase_ = true;
  SeasonPassSubOffer::ActivateClicked();
}

void SeasonPassFailSubOffer::OnEvent(ShopEvents::OpenSeasonPassPurchaseSuccessPopup e) {
  // Purchases also happen elsewhere; only one that follows a click on this strip may count here.
  if (!waitingPurchase_) return;
  purchaseSuccess_ = true;
  if (!MorvelBase::IsGameplay()) return;
  // Reported only for a purchase during play. The amount list is ten zeros.
  EventBus<FirebaseEvents::PurchaseSuccess>::Raise({.PackageID = GoldPassProductId(*activeSeason_),
                                                    .AmountList = std::make_shared<std::vector<std::int32_t>>(10),
                                                    .Trigger = TriggerPrefix::Gameplay,
                                                    .TransactionId = e.TransactionID});
}

void SeasonPassFailSubOffer::OnEvent(CommonEvents::SeasonPurchaseSuccessDismissed) {
  // The exchange spends the flag even when there is no level popup, as in the gallery, so one
  // purchase resumes a level once at most.
  if (std::exchange(purchaseSuccess_, false) && levelFailPopup_) levelFailPopup_->PlayOnSeason();
}

Task<> SeasonSamplesPopup::ShowSample() {
  const auto season = co_await MakeSampleSeason();
  Owner().GetInChildren<SeasonPassLifeSubOffer>()->Initialize(season);
  Owner().GetInChildren<SeasonPassFailSubOffer>()->Initialize({}, season, ResultType::CapacityExceed);
  Owner().GetInChildren<SeasonPassBank>()->OnScrollRecycle(0, SeasonPassModelFactory::GetSeasonPassModel(0));
}

}  // namespace quillon
