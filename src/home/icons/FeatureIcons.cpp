/*
 * Runs the ad icon and the profile icon, and holds what offer icons share. The ad icon tests its
 * conditions when home's data or page is ready; a tap shows the ad, whose result comes back to
 * RewardResultAction to pay the coins and hide the icon. The profile icon takes its picture and
 * frame from the player's leaderboard record, again whenever a season or name event arrives.
 */
#include "home/icons/FeatureIcons.h"

#include "config/UtilsVesk.h"
#include "config/models/shop/VeskRewardedConfig.h"
#include "data/Game.h"
#include "data/assets/CurrencyData.h"
#include "data/assets/MainAssetHolder.h"
#include "data/records/LeaderboardEntity.h"
#include "data/records/MetaEntity.h"
#include "data/records/UserEntity.h"
#include "data/records/shop/ShopEntity.h"
#include "events/kinds/TriggerPrefix.h"
#include "popups/CombinedPopupManager.h"
#include "popups/RewardedAds.h"
#include "rewards/Giving.h"
#include "rewards/RewardAnimationController.h"
#include "rewards/RewardMechanicController.h"
#include "services/MediationSDKController.h"

namespace quillon {

// Coins for an ad.

static VeskRewardedConfig::LevelWinOfferModel LevelWinOffer() {
  const auto config = VeskRewardedConfig::GetRewardedConfig();
  // Without a config the default model stands in, so callers need no null check.
  return config ? config->LevelWinOffer : VeskRewardedConfig::LevelWinOfferModel{};
}

static bool IsWinOfferDue(const Game& game) {
  const VeskRewardedConfig::LevelWinOfferModel offer = LevelWinOffer();
  const std::int32_t level = game.UserEntity->Level;
  const RewardMechanicController& carried = *game.RewardMechanicController;
  // A win that brings a chest at this level doesn't get the offer as well.
  const bool isChestDue = carried.CurrentChestGoal.first == level || carried.LastChestLevel == level;
  // With an interval of 5 and the offer last seen at level 20, level 24 fails, as 20 is more than
  // 19, and level 25 passes.
  return MediationSDKController::AreAdsOn() && offer.IsEnabled && level >= offer.UnlockLevel &&
         game.ShopEntity->LastSeenLevelWinOfferLevel <= std::int64_t(level) - offer.ShowLevelInterval &&
         carried.LevelWon() && !isChestDue;
}

bool RewardedVideoIcon::CheckUnlock() {
  const Game& game = PlayedGame();
  if (!IsWinOfferDue(game)) {
    Disable();
    return false;
  }
  // Notes the level from which IsWinOfferDue counts the next interval.
  game.ShopEntity->SetLevelWinOfferLevel(game.UserEntity->Level);
  Enable();
  ReportRewardedOpportunity("RewardedVideoIcon - home icon");
  return true;
}

void RewardedVideoInner::OnEvent(MetaEvents::MetaDataInitialized) {
  // An amount of 50 reads "+50"; without a positive amount the text stays as it was.
  if (const std::int32_t coins = LevelWinOffer().RewardCoinAmount; coins > 0)
    CoinCount->SetContent(JoinText("+", coins));
}

void RewardedVideoInner::ClickActionIcon() {
  BaseHomeIconInner::ClickActionIcon();
  ClickActionWatch();
}

void RewardedVideoInner::ClickActionWatch() {
  if (!IsRewardedAdAtHand(TriggerPrefix::RewardedIcon, Warning)) return;
  // The ad's result may arrive after the icon has gone, so the callback tests its reference first.
  auto pay = [self = Ref(this)](bool earned) {
    if (self) self->RewardResultAction(earned);
  };
  ShowRewardedAd(TriggerPrefix::RewardedIcon, pay, Warning);
}

void RewardedVideoInner::RewardResultAction(bool earned) {
  const std::int32_t coins = LevelWinOffer().RewardCoinAmount;
  // An ad that earned nothing leaves the icon in place, so that the player can try again.
  if (!earned || coins <= 0) return;
  GiveToPlayer(CurrencyType::Coin, coins, TriggerPrefix::RewardedIcon);
  // The coins are given first, so that they are among the rewards waiting to be animated.
  PlayedGame().RewardAnimationController->AnimateWaitingRewards();
  DisableIcon();
}

// The player's picture.

void ProfileIconOuter::OnEnabled() {
  MorvelSubscriber::OnEnabled();
  CheckForEligibility();
  SetProfileImage();
}

void ProfileIconOuter::CheckForEligibility() {
  const bool isEligible = PlayedGame().UserEntity->Level >= UtilsVesk::LeaderboardEligibilityLevel();
  InnerParent->SetActive(isEligible);
  // Reported only when eligible, since below that level the player sees no picture.
  if (isEligible) ReportIconShown("Avatar");
}

void ProfileIconOuter::SetProfileImage() {
  const Game& game = PlayedGame();
  ProfileImage->Sprite = game.AvatarData->PictureOf(game.LeaderboardEntity->picture);
  const bool hasGoldPass = game.LeaderboardEntity->IsGoldPass();
  const auto common = MainAssetHolder::GetCommonAssetHolder();
  FrameImage->Sprite = hasGoldPass ? common->SeasonPassAvatarBorder : common->DefaultAvatarBorder;
  FrameShine->SetActive(hasGoldPass);
}

void ProfileIconOuter::ProfileClick() {
  CombinedPopupManager* popups = CombinedPopupManager::GetInstance();
  if (!popups) return;
  // Until the display name has been changed once, the tap asks for a name instead of opening the
  // profile.
  PlayedGame().LeaderboardEntity->is_display_name_changed ? popups->ShowProfilePopup() : popups->ShowNamePopup();
}

// Offers.

bool BaseOfferIconOuter::CheckVeskOfferPopupConfigValidity(TriggerPoint, SpecialOfferPopupLabel, bool& checkPrevious) {
  // The caller's flag is written even though the answer is fixed, so it never keeps an old value.
  checkPrevious = false;
  return false;
}

void BaseOfferIconOuter::ResetPopupCheckCounts(SpecialOfferPopupLabel offerType) {
  PlayedGame().MetaEntity->ResetOfferPopupCounts(offerType);
}

}  // namespace quillon
