/*
 * A click on the gold pass row asks for the season's popup by event, so the purchase itself begins
 * there and not here. Initialize stores the list, the season and the place that PurchaseClick
 * later passes on. The row also fills its texts once, then renews its countdown with each second's
 * tick until a finished claim destroys it.
 */
#include "shop/views/ShopSeasonPassController.h"

#include "app/Localizer.h"
#include "config/models/events/VeskSeasonPassConfig.h"
#include "data/records/shop/ActiveSeason.h"
#include "engine/scene/Object.h"
#include "engine/ui/Text.h"
#include "events/MetaEvents.h"
#include "events/kinds/SeasonPassGenericContent.h"
#include "framework/utils/UtilsDate.h"
#include "shop/list/ShopUIController.h"

namespace quillon {

void ShopSeasonPassControllerBase::Initialize(Ref<ShopUIController> list, std::shared_ptr<ActiveSeason> season,
                                              SalePlace place) {
  list_ = list;
  season_ = std::move(season);
  place_ = place;
}

void ShopSeasonPassControllerBase::PurchaseClick() {
  // Without a season a click does nothing, not even hide the shop.
  if (!season_) return;
  // The shop's popup is told to hide before the season's popup is asked for.
  if (place_.IsPopup) EventBus<ShopEvents::ToggleShopPopup>::Raise({.Hide = true});
  EventBus<MetaEvents::OpenSeasonPassGenericPopup>::Raise({.ActiveSeason = season_,
                                                           .Type = SeasonPassGenericContent::GOLD_PASS_PURCHASE,
                                                           .IsMeta = place_.IsMeta,
                                                           .IsPopup = place_.IsPopup,
                                                           .GoldPassTrigger = list_ ? list_->Trigger() : ""});
}

void ShopSeasonPassControllerBase::OnEvent(FirebaseEvents::SeasonPassClaimFinish) { Owner().Destroy(); }

void ShopSeasonPassController::Initialize(Ref<ShopUIController> list, std::shared_ptr<ActiveSeason> season,
                                          SalePlace place) {
  // The move leaves the parameter empty, so code after this line must read season_.
  ShopSeasonPassControllerBase::Initialize(list, std::move(season), place);
  const auto config = VeskSeasonPassConfig::GetSeasonConfig();
  const SeasonPassJsonData* data = config ? config->SeasonPassItem.JsonData.get() : nullptr;
  const auto* reward = data ? &data->FreePhase.PaidReward : nullptr;
  // The first currency alone is shown. Without a config, its data or a currency the text stays as
  // it was.
  if (reward && !reward->Currencies.empty())
    CoinAmountText->SetContent(std::to_string(reward->Currencies.front().Quantity));

  constexpr std::string_view table = "SeasonPassGenericStrings";
  ActivateText->SetContent(Localizer::GetLocalizedStringFromTable(table, "season_pass_activate"));
  TitleText->SetContent(Localizer::GetLocalizedStringFromTable(table, "season_pass_goldpass_title"));
  // Shows the time at once, without waiting for the next tick.
  SetCountdown();
}

void ShopSeasonPassController::SetCountdown() {
  if (!season_ || !season_->Available || !season_->SeasonPassItemEntity) return;
  // EndSeconds 100 at second 99 leaves 1, shown as 1000 milliseconds; at second 100 it leaves 0,
  // which reads as finished.
  const std::int64_t left = season_->SeasonPassItemEntity->EndSeconds - UtilsDate::CurrentSecondUtc();
  CountdownText->SetContent(left < 1 ? Localizer::GetLocalizedString("key_finished")
                                     : UtilsDate::GetCountdownText(left * 1000));
}

}  // namespace quillon
