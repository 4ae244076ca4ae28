#pragma once
#include <cstdint>
#include <functional>

#include "engine/core/Task.h"
#include "engine/draw/animation/ParticleSystem.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Text.h"
#include "engine/ui/controls/Slider.h"

namespace quillon {

/// Whether a bar fills up before the player's eyes.
enum class FillMode : bool { Animated, AtOnce };

/// A bar that shows how much of a whole number is reached. It can glow and throw dust while it fills up. What it is
/// told counts from then on, though the player may see it arrive later.
class MorvelProgressBar : public Component {
 public:
  using Callback = std::function<void()>;

  Ref<Slider> slider;
  float Duration = 0.5f;
  float ParticleFadeInDuration = 0.1f;
  float ParticleFadeOutDuration = 0.3f;
  Ref<Image> ProgressGlow;
  Ref<ParticleSystem> ProgressGlowParticleSystem;  ///< no layout binds it
  Ref<ParticleSystem> ProgressDust;
  bool ParticleAnimate = false;      ///< glow and dust move along with the end of the bar
  bool PlaySound = false;            ///< can be heard and felt
  bool IsProgressiveSlider = false;  ///< glow and dust vanish at once when it is full
  using Members =
      Fields<Field<&MorvelProgressBar::slider>, Field<&MorvelProgressBar::Duration>,
             Field<&MorvelProgressBar::ParticleFadeInDuration>, Field<&MorvelProgressBar::ParticleFadeOutDuration>,
             Field<&MorvelProgressBar::ProgressGlow>, Field<&MorvelProgressBar::ProgressDust>,
             Field<&MorvelProgressBar::ProgressGlowParticleSystem>, Field<&MorvelProgressBar::ParticleAnimate>,
             Field<&MorvelProgressBar::PlaySound>, Field<&MorvelProgressBar::IsProgressiveSlider>>;

  void Initialize(std::int32_t max, std::int32_t current);
  bool IsInitialized() const { return isInitialized_; }
  /// Ends whatever moves.
  void Reset();

  // Reached values. `GetSliderValue` is what the player sees.
  float GetCurrentFill() const { return max_ > 0 ? float(current_) / float(max_) : 0; }
  float GetSliderValue() const { return slider->GetValue(); }
  std::int32_t GetCurrentInt() const { return current_; }
  bool IsMax() const { return current_ == max_; }

  // Filling up in silence, beside whatever fills it already. At once, it calls nothing.
  void SetFillAmount(std::int32_t amount, Callback completeCallback, Callback updateCallback,
                     FillMode mode = FillMode::Animated);
  /// Answers true when it has ended.
  Task<bool> SetFillAmountAsync(std::int32_t amount, Callback updateCallback = {}, FillMode mode = FillMode::Animated,
                                Callback completeCallback = {});

  // Filling up in place of what went on before, with all effects.
  void SetFillAmount(std::int32_t amount, FillMode mode = FillMode::Animated, Callback callback = {});
  void IncreaseToMax(Callback completeCallback = {}) { SetFillAmount(max_, FillMode::Animated, completeCallback); }

  // The same with a text that counts: "3/10" to "8/10". Steps of the bar and of the text may differ.
  void SetFillAmountWithProgressText(Ref<Text> progressText, std::int32_t amount, std::int32_t actualCurrent,
                                     std::int32_t actualProgress, std::int32_t actualMax,
                                     FillMode mode = FillMode::Animated, Callback callback = {});
  void IncreaseToMaxWithProgressText(Ref<Text> progressText, std::int32_t actualCurrent, std::int32_t actualMax,
                                     Callback completeCallback = {});

  void OnDestroyed() override;

 private:
  using Effects = std::vector<Ref<Drawable>>;

  Effects AllEffects() const;
  static void Kill(const Effects& effects);
  void Show(const Effects& effects) const;
  static void Hide(const Effects& effects, float seconds);
  void MoveAlong(float seconds) const;

  void FillAtOnce();
  Tween Fill(Callback completeCallback, Callback updateCallback);
  Tween FillWithEffects(Callback callback);

  std::int32_t max_ = 0;
  std::int32_t current_ = 0;
  bool isInitialized_ = false;
};

}  // namespace quillon
