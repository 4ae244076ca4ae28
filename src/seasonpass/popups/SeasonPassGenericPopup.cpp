/*
 * Runs the popup that frames one of the season's panels. Initialize stores the season and the
 * type, puts the template for that type under PopupHolder and lets the panel fill itself. The type
 * then steers the name, the closing and the cleanup. On closing, CloseClicked first raises
 * whatever has to follow, and only then is the popup dismissed.
 */
#include "seasonpass/popups/SeasonPassGenericPopup.h"

#include "config/models/events/VeskSeasonPassConfig.h"
#include "data/Game.h"
#include "data/persistence/SaveManager.h"
#include "engine/scene/Instantiate.h"
#include "engine/tween/Tweens.h"
#include "events/FirebaseEvents.h"
#include "events/ShopEvents.h"
#include "events/kinds/TriggerPrefix.h"
#include "framework/core/MorvelBase.h"
#include "framework/popups/PopupManager.h"
#include "rewards/RewardAnimationController.h"
#include "seasonpass/SeasonLook.h"
#include "seasonpass/popups/SeasonPassContents.h"

namespace quillon {

using GenericContent = SeasonPassGenericContent;

std::string SeasonPassGenericPopup::GetName() const { return NameWithPlace(GenericPopUpNames.At(type_)); }

Task<> SeasonPassGenericPopup::ShowSample() {
  const auto season = co_await MakeSampleSeason();
  Initialize({.ActiveSeason = season, .Type = SampleContent});
}

void SeasonPassGenericPopup::Initialize(const MetaEvents::OpenSeasonPassGenericPopup& wish) {
  ActiveSeason = wish.ActiveSeason;
  type_ = wish.Type;
  PopupHolder->SetActive(true);
  // The season must be stored by now, because the panel's Initialize reads it from this popup for
  // its style and its contents.
  Instantiate(*Contents.At(type_), PopupHolder.Get()).Get<SeasonPassContent>()->Initialize(*this);
  switch (type_) {
    case GenericContent::CLAIM_REWARDS:
    case GenericContent::BONUS_BANK_FINISH:
      // A tween still running on the holder would go on to overwrite the scale of 1 set next.
      Tweens::Kill(PopupHolder);
      PopupHolder->Place().SetLocalScale(1);
      break;
    case GenericContent::GOLD_PASS_PURCHASE:
      PreventAutoPopup = true;
      SetDetail(GoldPassProductId(*ActiveSeason));
      // A trigger that came with the wish goes first. The strips in SeasonPassSubOffers send one
      // together with IsPopup, so theirs is kept and "shop" isn't used.
      EventBus<FirebaseEvents::SetShopTrigger>::Raise({.Trigger = !wish.GoldPassTrigger.empty() ? wish.GoldPassTrigger
                                                                  : wish.IsPopup                ? "shop"
                                                                                                : TriggerPrefix::Meta});
      break;
    case GenericContent::SHOW_ELIGIBLE:
      // Marked and saved as soon as it is shown, not when it is closed. The rest is the same as
      // for START.
      ActiveSeason->SeasonPassItemEntity->IsOpenedBefore = true;
      SaveManager::SaveSeasonPassEntity();
      [[fallthrough]];
    case GenericContent::START:
      PreventAutoPopup = true;
      break;
    case GenericContent::FINISH:
      break;
  }
  EventBus<CommonEvents::SetPopupBackground>::Raise({.Active = true});
}

void SeasonPassGenericPopup::ProcessGoldPassPurchase() {
  // An offer that was left open until the season's end would sell nothing.
  const auto& saved = ActiveSeason->SeasonPassItemEntity;
  if (!ActiveSeason->Available || !saved->IsInsideInterval() || saved->IsFinished || saved->IsPaid)
    return ClosePopupClick(true);
  // This only asks for the purchase, and the popup stays open meanwhile. The gold pass panel
  // closes it when OpenSeasonPassPurchaseSuccessPopup arrives.
  EventBus<ShopEvents::PurchasePackageClick>::Raise({.RequestedPackageID = GoldPassProductId(*ActiveSeason),
                                                     .IsSeasonPass = true,
                                                     .IsPopup = true,
                                                     .ForcePopup = true});
}

void SeasonPassGenericPopup::ClosePopupClick(bool checkMute) {
  // A second close while the object is dying would raise the follow-up events twice.
  if (Owner().IsDying()) return;
  if (ActiveSeason) CloseClicked();
  EventBus<CommonEvents::DismissBasePopup>::Raise(
      {.Popup = this, .DoNotSetBackground = MorvelBase::IsGameplay(), .CheckMute = checkMute});
}

// Raises what follows for each type. FINISH leads to CLAIM_REWARDS in a new popup if something is
// left unclaimed, and the next season then waits until that one closes; with nothing left it
// starts from here.
void SeasonPassGenericPopup::CloseClicked() {
  const SeasonPassItemEntity& saved = *ActiveSeason->SeasonPassItemEntity;
  switch (type_) {
    case GenericContent::CLAIM_REWARDS:
      CloseAndStartNextSeason();
      return PlayedGame().RewardAnimationController->AnimateWaitingRewards();
    case GenericContent::FINISH:
      if (saved.GetUnclaimedRewardsFinish(ActiveSeason->ActiveSeasonJsonData.get(), SeasonTrack(saved.IsPaid)).empty())
        return CloseAndStartNextSeason();
      return EventBus<MetaEvents::OpenSeasonPassGenericPopup>::Raise(
          {.ActiveSeason = ActiveSeason, .Type = GenericContent::CLAIM_REWARDS});
    case GenericContent::GOLD_PASS_PURCHASE:
      // Closing counts as a refusal unless the pass was paid for in a season still available.
      // SeasonPassFailSubOffer stops waiting for a purchase when it hears this.
      if (!ActiveSeason->Available || !saved.IsPaid) EventBus<CommonEvents::SeasonGenericPurchaseDismissed>::Raise({});
      return EventBus<CommonEvents::SetPopupBackgroundOrderInLayer>::Raise({.Order = PopupManager::OrdinaryDimOrder});
    case GenericContent::START:
      return EventBus<MetaEvents::OpenSeasonPassPopup>::Raise({.ActiveSeason = ActiveSeason, .IsMain = true});
    case GenericContent::BONUS_BANK_FINISH:
    case GenericContent::SHOW_ELIGIBLE:
      return;
  }
}

void SeasonPassGenericPopup::CloseAndStartNextSeason() {
  PreventAutoPopup = true;
  // Without season data there is no ID to pass on, so no event is raised, though automatic popups
  // are still held back.
  if (const auto& item = ActiveSeason->ActiveSeasonData)
    EventBus<MetaEvents::GenericSeasonPassPopupDismissed>::Raise({.OldSeasonID = item->ID});
}

void SeasonPassGenericPopup::OnDestroyed() {
  BaseFeaturePopup::OnDestroyed();
  // Brings back the shop popup that a strip hid before it opened this offer. Done on destruction,
  // so it doesn't depend on how the popup was closed.
  if (type_ == GenericContent::GOLD_PASS_PURCHASE) EventBus<ShopEvents::ToggleShopPopup>::Raise({.Hide = false});
}

}  // namespace quillon
