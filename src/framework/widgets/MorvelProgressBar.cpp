/*
 * Turns a whole number into a share of a slider and moves the slider there, at once or by a tween,
 * with optional glow and dust. Each setter stores the new amount first, because both the slider's
 * target and the place of the effects are computed from it. Two animated paths follow: Fill starts
 * its tween without ending an earlier one, while FillWithEffects first kills what runs on the
 * slider and the effects. On completion both fade the effects out again.
 */
#include "framework/widgets/MorvelProgressBar.h"

#include <cmath>

#include "app/HapticSettings.h"
#include "data/Game.h"
#include "engine/tween/Tweens.h"
#include "events/SoundEvents.h"

namespace quillon {

// Reset comes before the slider is set, so that a fill still running can't write over the new
// value. A max of zero or less gives an empty bar.
void MorvelProgressBar::Initialize(std::int32_t max, std::int32_t current) {
  isInitialized_ = true;
  max_ = max;
  current_ = current;
  Reset();
  slider->SetValue(GetCurrentFill());
  MoveAlong(0);
}

void MorvelProgressBar::Reset() {
  Tweens::Kill(slider);
  // Killing has to come before hiding, since Hide starts fades of its own that must survive.
  Kill(AllEffects());
  Hide(AllEffects(), ParticleFadeOutDuration);
}

void MorvelProgressBar::OnDestroyed() {
  Tweens::Kill(slider);
  Kill(AllEffects());
}

// Effects.

MorvelProgressBar::Effects MorvelProgressBar::AllEffects() const {
  Effects all{ProgressGlow, ProgressDust, ProgressGlowParticleSystem};
  // Layouts may leave effects unbound. With the nulls gone, Show and FillAtOnce can use each entry
  // without a check.
  std::erase(all, nullptr);
  return all;
}

void MorvelProgressBar::Kill(const Effects& effects) {
  for (const Ref<Drawable>& effect : effects) Tweens::Kill(effect);
}

void MorvelProgressBar::Show(const Effects& effects) const {
  for (const Ref<Drawable>& effect : effects) {
    // FillAtOnce may have switched the owner off, and a fade alone wouldn't bring it back.
    effect->Owner().SetActive(true);
    Tweens::Fade(effect, 1, ParticleFadeInDuration);
    if (auto* particles = dynamic_cast<ParticleSystem*>(effect.Get())) particles->Play();
  }
}

void MorvelProgressBar::Hide(const Effects& effects, float seconds) {
  for (const Ref<Drawable>& effect : effects) {
    if (!effect) continue;
    Tweens::Fade(effect, 0, seconds);
    if (auto* particles = dynamic_cast<ParticleSystem*>(effect.Get())) particles->Stop();
  }
}

void MorvelProgressBar::MoveAlong(float seconds) const {
  if (!ParticleAnimate) return;
  // With a width of 200 and 3 of 12 reached, the fill is 0.25 and the effects go to x = 50.
  // Directions other than Right and Top move nothing.
  Vec2 end = Place().Size() * GetCurrentFill();
  for (const Ref<Drawable>& effect : Effects{ProgressGlow, ProgressDust}) {
    if (!effect) continue;
    if (slider->Direction == SlideTo::Right) Tweens::AnchoredMoveX(effect->Owner(), end.x, seconds);
    if (slider->Direction == SlideTo::Top) Tweens::AnchoredMoveY(effect->Owner(), end.y, seconds);
  }
}

// Filling up.

void MorvelProgressBar::FillAtOnce() {
  slider->SetValue(GetCurrentFill());
  for (const Ref<Drawable>& effect : AllEffects()) effect->Owner().SetActive(false);
}

Tween MorvelProgressBar::Fill(Callback completeCallback, Callback updateCallback) {
  Effects effects;
  // Glow and dust are shown as a pair: if either is unbound, the list stays empty and the bar
  // fills plainly.
  if (ProgressGlow && ProgressDust) effects = {ProgressGlow, ProgressDust};
  Show(effects);
  MoveAlong(Duration);
  float fadeOut = IsProgressiveSlider && GetCurrentFill() >= 1 ? 0 : ParticleFadeOutDuration;
  Tween fill = Tweens::Value(slider, GetCurrentFill(), Duration);
  // The list is captured by value and Hide is static, so this step needs nothing from the bar
  // itself.
  fill.OnCompleted([effects, fadeOut] { Hide(effects, fadeOut); });
  if (completeCallback) fill.OnCompleted(completeCallback);
  if (updateCallback) fill.OnUpdate([updateCallback](float) { updateCallback(); });
  return fill;
}

Tween MorvelProgressBar::FillWithEffects(Callback callback) {
  Effects effects = AllEffects();
  Kill(effects);
  Tweens::Kill(slider);
  if (PlaySound) {
    EventBus<SoundEvents::PlayOneShot>::Raise({Sounds::ProgressBarFill});
    Game* controller = Game::Instance();
    if (controller && controller->HapticSettings) {
      controller->HapticSettings->Play(HapticSettings::HapticUseFor::ProgressBar);
    }
  }
  Show(effects);
  MoveAlong(Duration);
  Tween fill = Tweens::Value(slider, GetCurrentFill(), Duration);
  fill.OnCompleted([effects, seconds = ParticleFadeOutDuration] { Hide(effects, seconds); });
  if (callback) fill.OnCompleted(callback);
  return fill;
}

void MorvelProgressBar::SetFillAmount(std::int32_t amount, Callback completeCallback, Callback updateCallback,
                                      FillMode mode) {
  current_ = amount;
  if (mode == FillMode::AtOnce) return FillAtOnce();
  Fill(std::move(completeCallback), std::move(updateCallback));
}

Task<bool> MorvelProgressBar::SetFillAmountAsync(std::int32_t amount, Callback updateCallback, FillMode mode,
                                                 Callback completeCallback) {
  current_ = amount;
  if (mode == FillMode::AtOnce) {
    FillAtOnce();
  } else {
    co_await Fill(std::move(completeCallback), std::move(updateCallback));
  }
  co_return true;
}

void MorvelProgressBar::SetFillAmount(std::int32_t amount, FillMode mode, Callback callback) {
  current_ = amount;
  if (mode == FillMode::Animated) {
    FillWithEffects(std::move(callback));
  } else {
    FillAtOnce();
    // Called before the setter returns, so callers must be ready for it in the midst of their own
    // call.
    if (callback) callback();
  }
}

void MorvelProgressBar::SetFillAmountWithProgressText(Ref<Text> progressText, std::int32_t amount,
                                                      std::int32_t actualCurrent, std::int32_t actualProgress,
                                                      std::int32_t actualMax, FillMode mode, Callback callback) {
  if (mode == FillMode::AtOnce) return SetFillAmount(amount, mode, std::move(callback));
  current_ = amount;
  Tween fill = FillWithEffects(std::move(callback));
  auto count = [=](float) {
    // Counting from 3 to 8, a share of 0.7 gives 3.5, rounded to 4, and the text reads "7/10" when
    // the max is 10.
    float done = std::nearbyint(fill.ElapsedShare() * float(actualProgress - actualCurrent));
    progressText->SetContent(JoinText(actualCurrent + std::int32_t(done), "/", actualMax));
  };
  fill.OnUpdate(count, progressText);
}

void MorvelProgressBar::IncreaseToMaxWithProgressText(Ref<Text> progressText, std::int32_t actualCurrent,
                                                      std::int32_t actualMax, Callback completeCallback) {
  // The bar runs to its own max_ and the text to actualMax, which may be different numbers.
  SetFillAmountWithProgressText(progressText, max_, actualCurrent, actualMax, actualMax, FillMode::Animated,
                                std::move(completeCallback));
}

}  // namespace quillon
