/*
 * Counts a won level's coins up from zero and may offer to double them for a rewarded ad.
 * OnStarsShown starts ShowCoins, which reveals the panel and the offer, waits for the count and
 * only then brings the streak and the way on. CountOffers decides on the offer and has to run
 * before that; ClaimLuckyChart uses it up, and OnRewardedAdEnd renews it if the ad ended unpaid.
 */
#include "gameplay/popups/LevelWinPopupV2.h"

#include <algorithm>
#include <cmath>

#include "app/Feedback.h"
#include "app/Localizer.h"
#include "config/models/VeskGeneralEconomyConfig.h"
#include "data/Game.h"
#include "data/levels/LevelCreateData.h"
#include "data/levels/LevelKinds.h"
#include "data/records/CurrencyEntity.h"
#include "data/records/UserEntity.h"
#include "engine/tween/Tweens.h"
#include "events/kinds/TriggerPrefix.h"
#include "framework/utils/UtilsSkeleton.h"
#include "framework/widgets/CurvedText.h"
#include "popups/RewardedAds.h"
#include "rewards/RewardAnimationController.h"
#include "services/MediationSDKController.h"

namespace quillon {

/// The steps of a count: no quicker than the eye, and together half a second.
static constexpr float CountSeconds = 0.5f, ShortestStep = 0.02f;

// The base call comes first because StarAnimation() reads level_, which this class never sets
// itself. Without a config the coin count is 0 and the text stays at "0".
void LevelWinPopupV2::Initialize(const std::shared_ptr<LevelCreateData>& level) {
  LevelWinPopup::Initialize(level);
  const auto economy = VeskGeneralEconomyConfig::GetConfig();
  earnedCoinCount_ = economy ? economy->GetLevelCoin(level->GetLevelType()) : 0;
  UtilsSkeleton::ChangeSkins(*Stars, {"STAND", StarAnimation()});
  UtilsSkeleton::ChangeSkins(*Ribbon, {StarAnimation()});
  Ribbon->Play("Animation");
  const std::string title = Localizer::GetLocalizedString("key_well_done");
  TitleText->SetContent(title);
  if (auto* curved = TitleText->Owner().Get<CurvedText>()) {
    // The curve grows with the title up to 12 characters: 6 give 9 * 0.5 = 4.5, 12 or more give 9.
    curved->CurveScale = 9 * std::min(float(ToCharacters(title).size()) / 12, 1.f);
  }
  CoinText->SetContent("0");
}

std::string LevelWinPopupV2::StarAnimation() const {
  const LevelType type = level_->GetLevelType();
  return IsHard(type) ? "HARD" : IsSuperHard(type) ? "SUPERHARD" : "NORMAL";
}

void LevelWinPopupV2::PlayStarsSound() const { PlaySound(Sounds::LevelWinStars1); }

// An early return leaves X3Counter as it was. From 0, a normal win offers and leaves 1, the next
// doesn't and leaves 2, the third offers again. A hard win at 1 offers too and restarts the count,
// so a normal win right after it gets none.
void LevelWinPopupV2::CountOffers() {
  Game& game = PlayedGame();
  if (game.UserEntity->Level < game.GameData->LuckyChartStartLevel) return;
  if (!MediationSDKController::AreAdsOn()) return;
  const LevelType type = level_->GetLevelType();
  animateLuckyChart_ = game.X3Counter % 2 == 0 || type == LevelType::Hard || type == LevelType::SuperHard;
  if (animateLuckyChart_) game.X3Counter = 0;
  game.X3Counter++;
}

// The coins.

void LevelWinPopupV2::OnStarsShown() {
  IdleStarParticle->Restart();
  ShowCoins();
}

Task<> LevelWinPopupV2::ShowCoins() {
  CoinPanel->SetActive(true);
  CoinPanel->Place().SetLocalScale(0);
  Tweens::Scale(CoinPanel, 1, 0.3f).Ease(Ease::OutBack);
  PlayHaptic(Haptic::LevelWinCoin);
  PlaySound(Sounds::LevelWinCoin);
  if (animateLuckyChart_) OfferLuckyChart();
  co_await CountCoins(0, earnedCoinCount_);
  // The popup may be destroyed during a wait, so each one is followed by this check before members
  // are used again.
  if (IsObjectDestroyed()) co_return;
  EventBus<GameplayEvents::LevelWinStarAnimationFinished>::Raise({});
  co_await Seconds(0.2f);
  if (IsObjectDestroyed()) co_return;
  ShowStreak();
  ActivateContinue();
}

// 100 coins give an interval of 0.005 s and a step of 4, so 25 updates of 0.02 s; 10 coins go one
// by one, every 0.05 s. The max avoids a division by zero for an empty range, and the min makes
// the last step land on `to`.
Task<> LevelWinPopupV2::CountCoins(std::int32_t from, std::int32_t to) {
  const float interval = CountSeconds / float(std::max(to - from, 1));
  const std::int32_t step = std::max(1, std::int32_t(std::ceil(ShortestStep / interval)));
  while (from < to) {
    from = std::min(from + step, to);
    CoinText->SetContent(std::to_string(from));
    co_await Seconds(interval * float(step));
    if (IsObjectDestroyed()) co_return;
  }
}

// Twice as many for an ad.

void LevelWinPopupV2::OfferLuckyChart() {
  ReportRewardedOpportunity("LevelWinPopupV2 - LuckyChart");
  Object& button = RewardedButton->Owner();
  button.SetActive(true);
  button.Place().SetLocalScale(0);
  Tweens::Scale(&button, 1, 1).Ease(Curve{curve});
  PlaySound(Sounds::LevelWinRewardButton);
}

void LevelWinPopupV2::ClaimLuckyChart() {
  const auto* ads = MediationSDKController::Instance();
  if (!ads || !animateLuckyChart_) return;
  if (!ads->IsRewardedAdReady()) return WarningText->ThrowInternetWarning(RewardedButton->Place().Position());
  // Cleared before the ad is requested, so a second click finds no offer. Without a ready ad the
  // return above keeps it.
  animateLuckyChart_ = false;
  waitingReward_ = true;
  EventBus<SDKEvents::ShowRewarded>::Raise({.Trigger = Trigger});
}

void LevelWinPopupV2::OnRewardedAdEnd(bool isPaid) {
  const Game& game = PlayedGame();
  animateLuckyChart_ = !isPaid;
  if (!isPaid) return;
  RewardedButton->Owner().SetActive(false);
  // Only the second share is credited here: with 50 earned, 50 more are added and the text runs on
  // from 50 to 100.
  game.MainCurrencyEntity->ChangeCoin(earnedCoinCount_,
                                      {.Trigger = TriggerPrefix::LevelRewarded, .UpdateDisplay = false});
  if (auto* rewards = game.RewardAnimationController.Get()) {
    rewards->AddCollectableToWaitingAnimationList(CurrencyType::Coin, earnedCoinCount_,
                                                  {.LevelWin = true, .SetDisplay = true});
  }
  CountCoins(earnedCoinCount_, 2 * earnedCoinCount_);
}

Tween LevelWinPopupV2::ShowContinueButton() {
  Object& button = ContinueButton->Owner();
  button.Place().SetLocalScale(0);
  return Tweens::Scale(&button, 1, 1).Ease(Curve{curve}).Delay(animateLuckyChart_ ? 0.6f : 0);
}

}  // namespace quillon
