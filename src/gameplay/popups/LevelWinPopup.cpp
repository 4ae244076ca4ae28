/*
 * Plays the win in stages and then leads to the next level or home. Initialize starts the logo,
 * its end starts the stars, and their end shows the streak and calls ActivateContinue. On the way
 * home the button also waits for LevelWinSceneSet; isShown_ and isHomeThere_ let the two arrive in
 * either order. continueToNextLevel_, taken from the level's end type, decides about that wait and
 * about what ContinueClick raises. The events of a rewarded ad run beside all this on two flags of
 * their own.
 */
#include "gameplay/popups/LevelWinPopup.h"

#include "app/CombinedSceneController.h"
#include "app/Feedback.h"
#include "data/Game.h"
#include "data/levels/LevelCreateData.h"
#include "data/levels/LevelKinds.h"
#include "data/records/UserEntity.h"
#include "engine/tween/Tweens.h"
#include "events/FirebaseEvents.h"
#include "events/SoundEvents.h"
#include "features/FeatureHandler.h"
#include "framework/core/InputBlock.h"
#include "framework/core/LogManager.h"
#include "framework/core/MorvelBase.h"
#include "framework/popups/PopupManager.h"
#include "framework/utils/UtilsSkeleton.h"

namespace quillon {
namespace {

// Frames of the animations.
constexpr int LogoArrives = 40;
constexpr int FirstStarArrives = 6;
constexpr int FramesBetweenStars = 9;
constexpr int TitleArrives = 12;

}  // namespace

void LevelWinPopup::OnCreated() {
  BasePopup::OnCreated();
  const FeatureHandler* streak = FeatureHandler::GetFeatureHandlerWithId(FeatureID::Streak);
  // Kept from creation on, so a round that ends during the animations is still shown.
  winStreakActive_ = streak && streak->FeatureRuntimeData.IsActiveOrStarted();
}

void LevelWinPopup::OnDestroyed() {
  BasePopup::OnDestroyed();
  // Lifts the hold that ActivateContinue sets, even if the popup goes without a click on the
  // button.
  MorvelBase::SetPreventInputChanges(false);
}

// First the logo, then the stars.

void LevelWinPopup::Initialize(const std::shared_ptr<LevelCreateData>& level) {
  SetPreventCrush(true);
  level_ = level;
  earnedStarCount_ = level->GetStarCount();
  continueToNextLevel_ = level->LevelData->EndType == LevelData::LevelEndType::Continue;
  Stars->Owner().SetActive(false);
  PopupManager::Instance()->PopupBg->Tint.a = 0.4f;  // the board is still seen behind the logo
  Transform& glitter = IdleStarParticle->Place();
  glitter.SetLocalScale(glitter.LocalScale() * IdleParticleGrowth());
  PlayHaptic(Haptic::LevelWin);
  EventBus<SoundEvents::PlayOneShot>::Raise({.Sound = Sounds::Logo, .Delayed = true});
  EventBus<SoundEvents::PlayOneShot>::Raise({.Sound = Sounds::LevelWin, .Delayed = true});
  CountOffers();

  Logo->Play("Animation");
  Logo->OnCompleted([this] { ShowStars(); }, this);
  // The frame may come after the popup is gone, so a Ref is captured and checked; the haptic plays
  // either way.
  auto sparkle = [popup = Ref(*this)] {
    PlayHaptic(Haptic::LogoStar);
    if (popup) popup->LogoParticle->Restart();
  };
  UtilsSkeleton::CallFunctionOnTargetFrame(Logo, sparkle, LogoArrives);
}

void LevelWinPopup::ShowStars() {
  Stars->Owner().SetActive(true);
  Stars->Play(StarAnimation());
  Stars->OnCompleted([this] { OnStarsShown(); }, this);
  GetReady();
  PlayStarsSound();
  // Bounded by the particles too, so more stars than there are particles can't read past the end.
  for (int i = 0; i < earnedStarCount_ && i < std::ssize(StarParticles); i++) {
    auto sparkle = [particle = StarParticles[std::size_t(i)]] {
      PlayHaptic(Haptic::LevelWinStar);
      if (particle) particle->Restart();
    };
    // Three stars sparkle at frames 6, 15 and 24.
    UtilsSkeleton::CallFunctionOnTargetFrame(Stars, sparkle, FirstStarArrives + i * FramesBetweenStars);
  }
  auto show = [title = Title] {
    if (title) title->SetActive(true);
  };
  UtilsSkeleton::CallFunctionOnTargetFrame(Stars, show, TitleArrives);
  StopStarParticles();
}

Task<> LevelWinPopup::StopStarParticles() {
  co_await Seconds(StarParticleSeconds());
  for (const Ref<ParticleSystem>& particle : StarParticles) {
    if (particle) particle->Stop();
  }
}

/// What comes next is prepared behind the stars.
void LevelWinPopup::GetReady() {
  // Shared by both fades, so the backdrop and the stage finish together.
  constexpr float dimming = 0.5f;
  EventBus<CommonEvents::SetPopupBackground>::Raise({.Active = true});
  Tweens::Fade(PopupManager::Instance()->PopupBg, PopupOpening().Alpha, dimming);
  Tweens::Fade(Stage, 1, dimming);
  if (continueToNextLevel_) {
    EventBus<GameplayEvents::SetTopUIForwardOnly>::Raise({});
  } else if (Game* game = Game::Instance()) {
    game->DoNotTransitionHomeUIElements = true;
  }
  EventBus<GameplayEvents::BringGameplayBackgroundForward>::Raise({.BringBackground = !continueToNextLevel_});
}

// The name has to match an animation in the skeleton: 3 stars ask for "LEVEL_WIN_3".
std::string LevelWinPopup::StarAnimation() const { return JoinText("LEVEL_WIN_", earnedStarCount_); }

void LevelWinPopup::PlayStarsSound() const {
  // Whatever isn't 3 or 2, 0 included, gets the sound of one star.
  const Sounds sound = earnedStarCount_ == 3   ? Sounds::LevelWinStars3
                       : earnedStarCount_ == 2 ? Sounds::LevelWinStars2
                                               : Sounds::LevelWinStars1;
  PlaySound(sound);
}

void LevelWinPopup::OnStarsShown() {
  IdleStarParticle->Restart();
  EventBus<GameplayEvents::LevelWinStarAnimationFinished>::Raise({});
  ShowStreak();
  ActivateContinue();
}

void LevelWinPopup::ShowStreak() const {
  const FeatureHandler* streak = FeatureHandler::GetFeatureHandlerWithId(FeatureID::Streak);
  StreakRoot->SetActive(winStreakActive_);
  // The handler is looked up again and may be missing by now, even though the streak was active at
  // creation.
  if (winStreakActive_ && streak)
    StreakPoints->SetContent(std::to_string(streak->FeatureRuntimeData.FeatureEntity->Points));
}

void LevelWinPopup::CountOffers() {
  Game& game = PlayedGame();
  // Below the start level the counter stays untouched.
  if (game.UserEntity->Level < game.GameData->LuckyChartStartLevel) return;
  const LevelType type = level_->GetLevelType();
  // On ordinary levels the counter alternates: 1 is odd and becomes 2, then 2 is even, is reset
  // and ends as 1. A hard or super hard level leaves it at 1 whatever it was.
  if (IsHard(type) || IsSuperHard(type) || game.X3Counter % 2 == 0) game.X3Counter = 0;
  game.X3Counter++;
}

// The way on.

void LevelWinPopup::OnEvent(GameplayEvents::LevelWinSceneSet) {
  isHomeThere_ = true;
  // If the stars are still playing, only the flag is kept, and OnStarsShown brings the button
  // later.
  if (isShown_) ActivateContinue();
}

void LevelWinPopup::ActivateContinue() {
  isShown_ = true;
  // Only the way home has to wait for its scene. isShown_ is already set, so LevelWinSceneSet can
  // call this again.
  if (!continueToNextLevel_ && !isHomeThere_) return;
  // The button appears at once but takes no clicks until its text has faded in; ContinueClick
  // checks the tween as well.
  ContinueButton->SetClickableStatus(false);
  ContinueButton->Owner().SetActive(true);
  continueTween_ = ShowContinueButton();
  continueTween_.OnCompleted(
      [this] {
        ContinueButton->SetClickableStatus(true);
        GiveInputBack(InputBlock::Tutorial);
        // From here on input changes are held, until ContinueClick or OnDestroyed lifts that.
        MorvelBase::SetPreventInputChanges(true);
      },
      this);
}

Tween LevelWinPopup::ShowContinueButton() {
  ContinueText->SetColor(ContinueText->GetColor().WithAlpha(0));
  return Tweens::Fade(ContinueText, 1, 0.5f);
}

void LevelWinPopup::ContinueClick() {
  if (continueTween_.IsPlaying()) return;
  // Lifted before BlockInput and the closing below, which change the input themselves.
  MorvelBase::SetPreventInputChanges(false);
  if (continueToNextLevel_) {
    ClosePopupClick(true);
    EventBus<GameplayEvents::NextLevel>::Raise({});
    return;
  }
  BlockInput();
  ClosePopupClickNoTutorial(true);
  EventBus<GameplayEvents::ResetGameplay>::Raise({});
  if (auto* scenes = CombinedSceneController::Instance()) scenes->SwitchToMeta(GameScreenType::LevelWin);
}

// An ad that was watched here.

void LevelWinPopup::OnEvent(SDKEvents::RewardedAdEarned) {
  if (waitingReward_) {
    earnedReward_ = true;
  } else {
    LogManager::LogWarning("LevelWinPopup RewardedAdEarned failed.");
  }
}

void LevelWinPopup::OnEvent(SDKEvents::RewardedAdDismissed e) {
  LogManager::Log("LevelWinPopup RewardedAdDismissed: isWaitingReward: ", waitingReward_,
                  " ,isRewardEarned: ", earnedReward_);
  const bool wasWaiting = std::exchange(waitingReward_, false);
  // The reward counts only if this popup was waiting and the earned event came before the
  // dismissal. The exchange stands first in the condition, so the flag is cleared even when nobody
  // was waiting.
  const bool isPaid = std::exchange(earnedReward_, false) && wasWaiting;
  OnRewardedAdEnd(isPaid);
  // A dismissal that wasn't awaited here is passed on as unpaid but not reported.
  if (!wasWaiting) return;
  EventBus<FirebaseEvents::RewardedDismiss>::Raise(
      {.Trigger = e.Trigger, .AdNetwork = e.AdNetwork, .Revenue = e.Revenue, .IsRewardGained = isPaid});
}

void LevelWinPopup::OnEvent(SDKEvents::RewardedAdFailedToShown) {
  LogManager::Log("LevelWinPopup RewardedAdFailedToShown ");
  waitingReward_ = earnedReward_ = false;
}

void LevelWinPopup::SetUpSample() {
  auto level = std::make_shared<LevelCreateData>();
  level->LevelData.emplace();
  level->LevelData->Type = LevelData::LevelType::SuperHard;
  level->LevelData->EndType = LevelData::LevelEndType::Continue;
  Initialize(level);
  // Setting it after Initialize is early enough, since ShowStreak reads it only when the stars are
  // done.
  winStreakActive_ = true;
}

}  // namespace quillon
