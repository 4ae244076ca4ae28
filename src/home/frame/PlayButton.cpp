/*
 * Drives the play button's label, scale and effects from events. After a win it grows back with
 * the old level number, then raises the check sequence, which it also receives itself; partway
 * through that motion the number changes with a hit effect and a sound. A tap ends the sequence
 * early and settles the label on the next level.
 */
#include "home/frame/PlayButton.h"

#include "app/Feedback.h"
#include "app/Localizer.h"
#include "data/Game.h"
#include "data/assets/AnimationData.h"
#include "data/records/UserEntity.h"
#include "engine/scene/Instantiate.h"
#include "engine/tween/Tweens.h"
#include "events/kinds/GameScreenType.h"
#include "framework/widgets/MorvelButton.h"
#include "rewards/Countdown.h"
#include "rewards/RewardMechanicController.h"
#include "rewards/flights/RewardStage.h"

namespace quillon {

/// Before it is ever hidden, which makes it as small as nothing.
void PlayButton::OnCreated() {
  MorvelSubscriber::OnCreated();
  defaultScale_ = Place().LocalScale();
}

void PlayButton::OnStarted() {
  SetLevelText(Shown::NextLevel);
  Button->Get<MorvelButton>()->ClickAction.Add([this] { ClickPlay(); }, this);
}

void PlayButton::OnEnabled() {
  MorvelSubscriber::OnEnabled();
  playClicked_ = false;
  initialCheckSequence_.Kill();
}

void PlayButton::OnDisabled() {
  SetEffect(nullptr);
  // Once enabled again, it stays at nothing until a transition shows it.
  Place().SetLocalScale(0);
  MorvelSubscriber::OnDisabled();
}

void PlayButton::ClickPlay() {
  playClicked_ = true;
  initialCheckSequence_.Kill();
  SetLevelText(Shown::NextLevel);
}

void PlayButton::SetLevelText(Shown shown) {
  // The comparison counts as 1 or 0: at level 12, a won level reads 11 and the next one 12.
  const std::int32_t level = PlayedGame().UserEntity->Level - (shown == Shown::WonLevel);
  PlayButtonText->SetContent(Localizer::GetLocalizedString("key_level_numbered", std::to_string(level)));
}

void PlayButton::SetEffect(const Ref<Object>& effect) {
  // One effect exists at a time, so the hit effect also removes the idle one.
  if (effect_) effect_->Destroy();
  effect_ = effect ? &Instantiate(*effect, Button.Get()) : nullptr;
  if (effect_) effect_->SetSiblingIndex(0);  // behind the words
}

void PlayButton::OnEvent(MetaEvents::SetPlayButton e) {
  isLevelWin_ = e.IsWin;
  SetLevelText(e.IsWin ? Shown::WonLevel : Shown::NextLevel);
}

void PlayButton::OnEvent(MetaEvents::MetaSetUIElementTransition e) {
  activeTween_.Kill();
  if (e.Hide) {
    const float duration = Animations().MetaUIElementTransitionDuration;
    // `Instant` drops the duration, but the delay still applies.
    activeTween_ = Tweens::Scale(Owner(), 0.f, e.Instant ? 0 : duration).Delay(e.Delay).Ease(Ease::InBack);
    return;
  }
  // Without an extra delay, it is full size after 0.4 + 0.2 = 0.6 seconds following a win, and
  // after 0.3 + 0.4 = 0.7 otherwise.
  activeTween_ = Tweens::Scale(Owner(), defaultScale_, isLevelWin_ ? 0.2f : 0.4f)
                     .Delay(e.Delay + (isLevelWin_ ? 0.4f : 0.3f))
                     .Ease(isLevelWin_ ? Ease::OutSine : Ease::OutBack)
                     .OnEnded([this] { OnShown(); }, this);
}

/// It has shrunk to nothing while the edit screen was there.
void PlayButton::OnEvent(MetaEvents::SetMainSceneType e) {
  if (e.Animate && e.ScreenType == GameScreenType::Main) OnEvent(MetaEvents::MetaSetUIElementTransition{.Hide = false});
}

void PlayButton::OnShown() {
  // Clearing the flag as it is read starts the sequence once per win and gives later returns the
  // ordinary timing.
  if (std::exchange(isLevelWin_, false)) EventBus<MetaEvents::InitialCheckSequence>::Raise({});
  if (!playClicked_) SetEffect(LevelIdleParticle);
}

void PlayButton::OnEvent(MetaEvents::InitialCheckSequence) {
  if (playClicked_) return SetLevelText(Shown::NextLevel);
  const AnimationLoop& loop = MotionOf(AnimationLoopLabel::PlayButtonScale);
  // If the first motion lasts 0.15 seconds, the number changes at 0.2.
  const float bumpAt = loop.AnimationItems.At("FirstScaleX")->Duration + 0.05f;
  initialCheckSequence_.Kill();
  initialCheckSequence_ = loop.StartAnim(Button);
  initialCheckSequence_.OnUpdate(
      [this, bumpAt, hasBumped = std::make_shared<bool>()](float elapsed) {
        // Updates keep coming after that moment; the shared flag lets just the first of them bump.
        if (elapsed >= bumpAt && !std::exchange(*hasBumped, true)) OnBump();
      },
      this);
  initialCheckSequence_.OnEnded([this] { Button->Place().SetLocalScale(1); }, this);
}

void PlayButton::OnBump() {
  SetLevelText(Shown::NextLevel);
  SetEffect(LevelHitParticle);
  PlaySound(Sounds::Collide);
}

void PlayButtonFeverParent::Initialize() {
  const bool isBalloon = PlayedGame().RewardMechanicController->ActiveFever == FeverType::Balloon;
  BalloonX2Badge->SetActive(isBalloon);
  // Whatever is not a balloon fever gets the bubble badge.
  BubbleX2Badge->SetActive(!isBalloon);
  FeverX2Sparkle->Restart();
}

void PlayButtonFeverParent::SetCountdown(std::int64_t seconds) { ShowWideCountdown(*FeverX2CountdownText, seconds); }

}  // namespace quillon
