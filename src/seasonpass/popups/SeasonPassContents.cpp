/*
 * Fills the panels that the season's generic popup can show: the gold pass offer, the notices, the
 * summed rewards and the bank's safe. Initialize keeps the popup and styles the texts before it
 * calls the concrete panel's Fill, so a Fill can read the season through popup_. Closing is handed
 * back to the popup, whose ClosePopupClick picks what follows by type. Longer animations run as
 * tasks under the panel's LifeToken and block input until they are through.
 */
#include "seasonpass/popups/SeasonPassContents.h"

#include <algorithm>

#include "app/Localizer.h"
#include "data/assets/SeasonPassSeasonContent.h"
#include "engine/Run.h"
#include "engine/scene/Instantiate.h"
#include "framework/core/InputBlock.h"
#include "framework/tweens/AnimationLoop.h"
#include "rewards/AnimationHelper.h"
#include "rewards/flights/Landing.h"
#include "rewards/flights/RewardStage.h"
#include "seasonpass/SeasonLook.h"
#include "seasonpass/popups/SeasonPassGenericPopup.h"
#include "shop/IAPController.h"
#include "shop/catalogue/ShopPackages.h"

namespace quillon {

void SeasonPassContent::Initialize(SeasonPassGenericPopup& popup) {
  popup_ = popup;
  SetSeasonTextStyle(WhiteTexts, popup.ActiveSeason->ActiveSeasonContent->DefaultMaterial);
  Fill();
}

void SeasonPassContent::ClosePopup() { popup_->ClosePopupClick(true); }

// The gold pass.

void SeasonPassGoldPassPurchaseContent::Fill() {
  const ActiveSeason& season = *popup_->ActiveSeason;
  const SeasonPassSeasonContent& art = *season.ActiveSeasonContent;
  ClockBackground->Sprite = art.PurchaseClockBackground;
  PopupBackground->Sprite = art.PopupBackground;
  HeaderInside->Tint = art.HeaderInsideColor;
  RewardBackgroundImage->Sprite = art.GoldPassRewardBackground;
  for (const Ref<Image>& divider : Dividers) divider->Sprite = art.GoldPassRewardDivider;
  if (season.ShopSeasonPassPackage) PriceText->SetContent(season.ShopSeasonPassPackage->GetPurchasePrice());
  HeaderText->SetContent(SeasonTitle());
  GoldPassText->SetContent(GoldPassTitle());
  int number = 0;
  // The number goes up before it is used, so the four texts take the keys that end in 1 to 4, in
  // the order of this list.
  for (const Ref<Text>& line : {RewardText1, RewardText2, RewardText3, RewardText4})
    line->SetContent(SeasonWords(JoinText("season_pass_gold_pass_reward_", ++number)));
  // Kept only while the pass is on sale. If it stays null, the tick below skips its check and
  // never closes the panel.
  if (IsGoldPassOnSale()) onSale_ = season.SeasonPassItemEntity;
  // Runs the tick once by hand, so that the countdown has its text at once and doesn't wait for
  // the next second.
  OnEvent(CommonEvents::UpdateTickSecond{});
  // The popup sets the order back to OrdinaryDimOrder when an offer of this type closes.
  EventBus<CommonEvents::SetPopupBackgroundOrderInLayer>::Raise({.Order = 1});
}

void SeasonPassGoldPassPurchaseContent::OnEvent(CommonEvents::UpdateTickSecond) {
  // Compares the entity itself, not just the sale: if the next season is already selling its pass,
  // IsGoldPassOnSale is true again, but this offer still belongs to the old season and has to go.
  if (onSale_ && (!IsGoldPassOnSale() || CurrentSeason().SeasonPassItemEntity != onSale_)) return ClosePopup();
  if (CurrentSeason().Available) CountDownText->SetContent(SeasonCountdownText());
}

void SeasonPassGoldPassPurchaseContent::PurchaseGoldPassClick() {
  const bool isStoreReady = Run::Current().Platform().IsNetworkReachable && IAPController::Instance()->IsInitialized();
  // The warning is only for a pass that could be bought. Once it is off sale the click goes on
  // even without a store, because ProcessGoldPassPurchase checks the season again and can close
  // the popup.
  if (!isStoreReady && IsGoldPassOnSale()) return WarningText->ThrowInternetWarning(PriceText->Place().Position());
  popup_->ProcessGoldPassPurchase();
}

// Notices.

void SeasonPassNoticeContent::Say(std::string_view key) {
  const SeasonPassSeasonContent& art = *popup_->ActiveSeason->ActiveSeasonContent;
  HeaderText->SetContent(SeasonTitle());
  NoticeText->SetContent(SeasonWords(key, SeasonTitle()));
  NoticeImage->Sprite = art.MainPopupHeader;
  BorderEffect->Tint = art.PopupBackgroundColor;
  HeaderInside->Tint = art.HeaderInsideColor;
}

// All that was earned.

void SeasonPassClaimItem::ArrangePhaseRewardImages(const RewardOfferData& reward) {
  // All three are switched off first, so at most one amount shows in the end, and a chest shows
  // none.
  for (const Ref<Text>& text : {CountText, UnlimitedText, UnlimitedLifeText}) text->Owner().SetActive(false);
  const SpriteRef chest = CurrentSeason().ActiveSeasonContent->ChestImage(reward.ChestSpriteIndex);
  const std::vector<SeasonPassItemUI> entries = GetRewardSprites(reward, CoinSprite, CosmeticCurrencySprite);
  // Has to return before back() is called, which needs at least one entry. With several entries,
  // only the last is pictured.
  if (chest || entries.empty()) return PhaseImage->ShowChest(chest);
  const SeasonPassItemUI& entry = entries.back();
  PhaseImage->Show(entry);
  // Unlimited life is asked first, so it wins when both flags are set. A Count of 0 leaves the
  // chosen text hidden.
  Text& amount = entry.IsUnlimitedLife ? *UnlimitedLifeText : entry.IsUnlimited ? *UnlimitedText : *CountText;
  amount.Owner().SetActive(entry.Count >= 1);
  amount.SetContent(entry.IsUnlimited ? GetUnlimitedText(entry.Duration) : entry.CountText());
}

void SeasonPassClaimRewardsContent::Fill() {
  const ActiveSeason& season = *popup_->ActiveSeason;
  // The dim leaves this panel and becomes the first child of the panel's parent, ahead of the
  // panel itself.
  BackgroundDim->SetParent(Owner().Parent());
  BackgroundDim->SetSiblingIndex(0);
  FinishTitleText->SetContent(SeasonWords("season_pass_season_claim_rewards_title"));
  FinishText->SetContent(SeasonWords("season_pass_season_claim_rewards", SeasonTitle()));
  TapToClaimText->SetContent(Localizer::GetLocalizedString("tap_to_claim"));
  for (const Ref<Text>& text : {FinishTitleText, FinishText, TapToClaimText}) text->Owner().SetActive(false);
  const auto rewards =
      season.SeasonPassItemEntity->GetUnclaimedRewards(season.ActiveSeasonJsonData.get(), WaitingPoints::Counted);
  // The rewards are summed up before any item is made, so there is one item for each sum, not for
  // each reward. Scale 0 keeps an item out of sight until Animate reaches it.
  for (const RewardOfferData& sum : SingularizeRewards(rewards)) {
    SeasonPassClaimItem& item = Instantiate(*ClaimItemTemplate, RewardParent.Get());
    item.ArrangePhaseRewardImages(sum);
    item.Place().SetLocalScale(0);
    animateRewards_.emplace_back(item.Owner());
  }
  Animate().Under(LifeToken());
}

// Brings in the two lines one after the other, then the items, then the invitation to tap. Input
// stays blocked until that last text is in, so no tap can close the panel halfway.
Task<> SeasonPassClaimRewardsContent::Animate() {
  InputBlock block(InputBlock::Prioritized);
  const std::vector<Ref<Text>> lines{FinishTitleText, FinishText};
  for (const Ref<Text>& line : lines) {
    line->Owner().SetActive(true);
    co_await AnimationHelper::ScaleIn(*line);
  }
  AnimationItem& scaleUp = MotionOf(AnimationItemLabel::DiscoveryInfoScaleUp);
  float delay = 0;
  for (const Ref<Object>& item : animateRewards_) {
    // The delay adds up, so all items can be started in one pass: they wait 0.2, 0.4 and 0.6 s.
    // After three of them the tap text follows at 1.1 s; with none it comes at 0.5 s.
    scaleUp.StartSingle(item).Delay(delay += 0.2f).OnStarted([] { PlaySound(Sounds::ChestRewardAppear); });
  }
  // Shrunk before it is switched on, or it would stand there at its old size during the delay.
  TapToClaimText->Place().SetLocalScale(0);
  TapToClaimText->Owner().SetActive(true);
  co_await scaleUp.StartSingle(TapToClaimText->Owner()).Delay(delay + 0.5f);
  block.Release();
}

// The bank.

void SeasonPassBonusBankFinishContent::Fill() {
  const ActiveSeason& season = *popup_->ActiveSeason;
  earnedPoints_ = season.ActiveSeasonJsonData->FindTotalBankPoints(season.SeasonPassItemEntity->EarnedPoints());
  TapText->SetKey("key_tap_open");
}

void SeasonPassBonusBankFinishContent::BonusBankClicked() {
  // The exchange returns the old value: false on the first tap, which opens the safe, and true
  // from then on, which closes the popup.
  if (std::exchange(safeOpened_, true)) return ClosePopup();
  OpenSafe().Under(LifeToken());
}

Task<> SeasonPassBonusBankFinishContent::OpenSafe() {
  InputBlock block(InputBlock::Prioritized);
  // The key changes only when the fade has ended, so the words are swapped while they can't be
  // seen. They fade in again once the safe is open.
  Tweens::Fade(TapText, 0, 0.2f).OnCompleted([this] { TapText->SetKey("key_tap_to_continue"); }, this);
  MotionOf(AnimationLoopLabel::LevelWinCoinScaleUpLoop).StartAnim(BonusBankAmount->Owner());
  SetCoinText(earnedPoints_).Under(LifeToken());
  PlaySound(Sounds::ChestOpen);
  // The callback and the wait each hold a share of the flag. If this task ends early, a late
  // callback still writes to living memory.
  const auto isOpen = std::make_shared<bool>(false);
  BonusBankSkeleton->Play("OPEN").OnCompleted([isOpen] { *isOpen = true; });
  co_await Until([isOpen] { return *isOpen; });
  BonusBankSkeleton->Loop("SHINE");
  Tweens::Fade(TapText, 1, 0.5f);
  block.Release();
}

Task<> SeasonPassBonusBankFinishContent::SetCoinText(std::int32_t value) {
  constexpr std::int32_t mostSteps = 25;  // none is shorter than 0.02 s
  // Rounded up, so that 25 steps are enough: 100 gives (100 + 24) / 25 = 4, which is 25 steps of
  // 0.02 s, and 10 gives 1, which is 10 steps of 0.05 s. For 0 the loop never runs, so nothing is
  // divided by it and "0" stays.
  const std::int32_t step = (value + mostSteps - 1) / mostSteps;
  BonusBankAmount->SetContent("0");
  for (std::int32_t shown = 0; shown < value;) {
    // The last step may overshoot: 27 counts by 2 up to 26, and min stops it at 27 instead of 28.
    shown = std::min(shown + step, value);
    BonusBankAmount->SetContent(std::to_string(shown));
    co_await Seconds(step * 0.5 / value);
  }
}

}  // namespace quillon
