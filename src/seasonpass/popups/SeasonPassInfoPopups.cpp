/*
 * Drives two popups, one that explains the season and offers the gold pass, and one that gives
 * thanks for it. Both write their texts and then bring in their objects one by one while
 * HoldInputDuring keeps input blocked. The first closes before it hands over to the offer. The
 * second, on closing, raises the events that open the track, tell listeners the thanks are over
 * and show the shop again.
 */
#include "seasonpass/popups/SeasonPassInfoPopups.h"

#include "app/Localizer.h"
#include "data/Game.h"
#include "data/assets/SeasonPassSeasonContent.h"
#include "data/records/shop/ActiveSeason.h"
#include "data/records/shop/SeasonPassEntity.h"
#include "events/ShopEvents.h"
#include "framework/core/InputBlock.h"
#include "framework/popups/PopupManager.h"
#include "rewards/AnimationHelper.h"
#include "seasonpass/SeasonLook.h"

namespace quillon {

// Takes the tween by value, so that the coroutine owns it across the wait. The info popup doesn't
// await this task, and a reference would outlive its temporary there.
static Task<> HoldInputDuring(Tween motion) {
  InputBlock block(InputBlock::Prioritized);
  co_await motion;
  block.Release();
}

std::string SeasonPassInfoPopup::GetName() const { return NameWithPlace("seasonpass_info_"); }

Task<> SeasonPassInfoPopup::ShowSample() {
  const auto season = co_await MakeSampleSeason();
  Initialize(season);
}

void SeasonPassInfoPopup::Initialize(const std::shared_ptr<ActiveSeason>& activeSeason) {
  const SeasonPassItemEntity& saved = *activeSeason->SeasonPassItemEntity;
  ProgressIcon1->Sprite = activeSeason->ActiveSeasonContent->PopupSeasonIcon;
  ProgressIcon2->Sprite = activeSeason->ActiveSeasonContent->ScoreUI;
  TitleText->SetContent(SeasonTitle());
  GoldPassTitle->SetContent(Localizer::GetLocalizedString("key_exclaimed", SeasonTitle()));
  // The qualifier is needed: inside this class GoldPassTitle alone names the text field, which
  // hides the function.
  GoldPassBottom->SetContent(Localizer::GetLocalizedString("key_exclaimed", quillon::GoldPassTitle()));
  GoldPassBottomDesc->SetContent(SeasonWords("season_pass_gold_desc", quillon::GoldPassTitle()));
  TutorialText1->SetContent(SeasonWords("season_pass_win_levels"));
  TutorialText2->SetContent(SeasonWords("season_pass_collect_points"));
  TutorialText3->SetContent(SeasonWords("season_pass_unlock_rewards"));
  ActivateText->SetContent(SeasonWords("season_pass_activate"));
  // Reads the saved record only: paid, or outside its interval, means not on sale. The button's
  // parent is then switched off too, and all that is said of the pass goes with it.
  const bool isOnSale = !saved.IsPaid && saved.IsInsideInterval();
  GoldPassButton->SetClickableStatus(isOnSale);
  GoldPassButton->Owner().Parent()->SetActive(isOnSale);
  EventBus<CommonEvents::SetPopupBackground>::Raise({.Active = true});
  HoldInputDuring(AnimationHelper::ScaleInOneByOne(AnimateObjects, 0.2f));
}

void SeasonPassInfoPopup::ClosePopupClick(bool checkMute) {
  PreventAutoPopup = true;  // the track is still open, and one that came now would lose its dim
  BasePopup::ClosePopupClick(checkMute);
  // Comes after the base class has closed the popup, and takes back the background that Initialize
  // switched on.
  EventBus<CommonEvents::SetPopupBackground>::Raise({.Active = false});
}

void SeasonPassInfoPopup::GoldPassActivateClicked() {
  // Closes first, because closing switches the background off. The other way round, that could
  // take the background from the offer just opened.
  ClosePopupClick(true);
  OfferGoldPass();
}

void SeasonPassPurchaseSuccessPopup::Open() {
  PlayedGame().SeasonPassEntity->TakeThanks();
  PopupManager::Instance()->Show<SeasonPassPurchaseSuccessPopup>({.DisableBackground = true});
}

std::string SeasonPassPurchaseSuccessPopup::GetName() const { return NameWithPlace("seasonpass_purchase_success_"); }

Task<> SeasonPassPurchaseSuccessPopup::Initialize() {
  EventBus<CommonEvents::SetPopupBackground>::Raise({.Active = true});
  GoldPassText->SetContent(GoldPassTitle());
  GoldPassDescText->SetContent(SeasonWords("season_pass_goldpass_success"));
  TitleText->SetContent(SeasonWords("season_pass_gold_pass_congrats"));
  int number = 0;
  // The keys run from season_pass_gold_pass_reward_1_success to the same with 3, in the order of
  // this list.
  for (const Ref<Text>& line : {Reward1Text, Reward2Text, Reward3Text})
    line->SetContent(SeasonWords(JoinText("season_pass_gold_pass_reward_", ++number, "_success")));
  // Not awaited, so the title grows while the objects are already coming in.
  AnimationHelper::ScaleIn(*TitleText);
  co_await HoldInputDuring(AnimationHelper::ScaleInOneByOne(AnimateObjects, 0.4f));
  // The popup may be destroyed during the wait, and SetUpSample starts this without a LifeToken.
  // Touching Fireworks would then read a dead object.
  if (IsObjectDestroyed()) co_return;
  for (const Ref<Object>& firework : Fireworks) firework->SetActive(true);
}

void SeasonPassPurchaseSuccessPopup::ClosePopupClick(bool checkMute) {
  PurchaseSuccessPopup::ClosePopupClick(checkMute);
  EventBus<MetaEvents::OpenSeasonPassPopup>::Raise({.ActiveSeason = PlayedGame().ActiveSeason, .IsMain = true});
  // SeasonPassFailSubOffer listens for this and lets the lost level go on, so it must be raised
  // even though the track has just been asked for.
  EventBus<CommonEvents::SeasonPurchaseSuccessDismissed>::Raise({});
  EventBus<ShopEvents::ToggleShopPopup>::Raise({.Hide = false});
}

}  // namespace quillon
