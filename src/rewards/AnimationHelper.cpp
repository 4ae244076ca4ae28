/*
 * Builds the small motions that the screens share, and the texts for remaining times. Slides,
 * pulses and growing pictures are tweens on whole objects. The motions of letters work on the
 * CharAnimator beside a text: each sets or reads a letter's look at once, then inserts that
 * letter's tweens into one Sequence, a little later than those of the letter before. Most methods
 * return their tween or sequence, so that a caller can wait for it or stop it.
 */
#include "rewards/AnimationHelper.h"

#include <algorithm>
#include <cmath>

#include "app/Localizer.h"
#include "data/assets/Motions.h"
#include "engine/core/ClassState.h"
#include "engine/draw/View.h"
#include "engine/draw/animation/SkeletonView.h"
#include "engine/scene/Object.h"
#include "engine/tween/Tweens.h"
#include "engine/ui/Text.h"
#include "framework/tweens/AnimationLoop.h"
#include "framework/tweens/CharAnimator.h"

namespace quillon {

// Slides.

Tween AnimationHelper::SetUIElementTransitionOnX(Ref<Object> element, const ElementSlide& slide) {
  // Half of what the canvas has beyond the smallest one, but at least 480. A canvas wider by 1200
  // gives 600, one wider by 800 still 480.
  const float side = std::max(480.f, std::floor((View::CanvasSize().x - View::SmallestCanvas.x) / 2));
  // The multiplier's sign chooses the side. An element 200 wide, with 480 beside it and a
  // multiplier of -1, goes to -1.1 * 680 = -748.
  const float x = slide.Hide ? slide.Multiplier * 1.1f * (element->Place().Size().x + side) : slide.Default;
  Tween tween = Tweens::AnchoredMoveX(element, x, slide.Duration).Delay(slide.Delay).Ease(slide.Ease);
  // One that is stopped on its way out is wanted back.
  if (slide.Hide) tween.OnCompleted([element] { element->SetActive(false); }, element);
  if (slide.Callback) tween.OnEnded(slide.Callback);
  return tween;
}

Tween AnimationHelper::SetUIElementTransitionOnY(Ref<Object> element, const ElementSlide& slide) {
  // With a height of 200, a default of 50 and a multiplier of 1, hiding goes to 350. Showing first
  // goes 25 too far, to 25, and then settles at 50.
  const float y = slide.Hide ? (element->Place().Size().y + slide.Default + 100) * slide.Multiplier
                             : slide.Default - 25 * slide.Multiplier;
  Tween tween = Tweens::AnchoredMoveY(element, y, slide.Duration).Delay(slide.Delay).Ease(slide.Ease);
  // Unlike the slide on X, this leaves the element switched on when it is out of sight.
  if (slide.Hide) return slide.Callback ? tween.OnEnded(slide.Callback) : tween;
  // The callback waits for the settling too, so it comes 0.15 s after the returned tween has
  // ended.
  return tween.OnEnded([element, rest = slide.Default, callback = slide.Callback] {
    const Tween settling = element ? Tweens::AnchoredMoveY(element, rest, 0.15f) : Tween();
    if (!callback) return;
    if (settling.IsActive()) {
      settling.OnEnded(callback);
    } else {
      // The element is gone or nothing moves, so no tween could make the call; whoever waits is
      // told at once.
      callback();
    }
  });
}

void AnimationHelper::AnimateTarget(Ref<Object> counter) {
  static ClassState<std::vector<Ref<Object>>> busy;
  // A counter is busy only while it shrinks, for 0.05 s; calls in that time are dropped, so a
  // shower of rewards doesn't restart it each time. A call while it grows back gets through, and
  // the Kill below ends that growth first.
  if (std::ranges::count(*busy, counter)) return;
  Tweens::Kill(counter);
  busy->push_back(counter);
  Tweens::Scale(counter, {0.9f, 0.9f, 1}, 0.05f)
      .OnCompleted([counter] { Tweens::Scale(counter, {1, 1, 1}, 0.05f); }, counter)
      .OnEnded([counter] { std::erase(*busy, counter); });
}

// With three pictures, an interval of 0.1 and a pause of 0.5, they start after 0.2, 0.3 and 0.9 s.
// Those switched off are passed over and take up no interval. The result is the tween started
// last, or an empty one if there was nothing to show.
Tween AnimationHelper::ScaleInOneByOne(const std::vector<Ref<Object>>& pictures, float interval, float pause) {
  AnimationItem& growth = MotionOf(AnimationItemLabel::DiscoveryInfoScaleUp);
  Tween last;
  float delay = 0.2f;
  for (const Ref<Object>& picture : pictures) {
    if (picture == pictures.back()) delay += pause;
    if (!picture->IsSwitchedOn()) continue;
    // At once and not with the tween, or the picture would be seen at full size during its delay.
    picture->Place().SetLocalScale({0, 0, 1});
    last = growth.StartSingle(picture).Delay(delay);
    delay += interval;
  }
  return last;
}

// Times.

/// "2d4h", or "2d" when there is nothing of the smaller unit.
static std::string TwoUnits(std::int64_t large, const char* largeKey, std::int64_t small, const char* smallKey) {
  const std::string text = std::to_string(large) + Localizer::GetLocalizedString(largeKey);
  if (small < 1) return text;
  // The larger part goes through a localized text of its own, so a language can decide how the two
  // are joined.
  return Localizer::GetLocalizedString("key_larger_unit", text) + std::to_string(small) +
         Localizer::GetLocalizedString(smallKey);
}

// Shows the two largest units and cuts off the rest: 3725 s are "1h2m", without the 5 seconds.
// 187200 s are 52 hours, so "2d4h", or "52h" when days are not to be shown.
std::string AnimationHelper::GetDisplayStringFromSeconds(std::int64_t seconds, Days days) {
  const std::int64_t minutes = seconds / 60, hours = minutes / 60;
  if (hours >= 24 && days == Days::Shown) return TwoUnits(hours / 24, "key_days_d", hours % 24, "key_hours_h");
  if (hours >= 1) return TwoUnits(hours, "key_hours_h", minutes % 60, "key_minutes_m");
  if (minutes >= 1) return TwoUnits(minutes, "key_minutes_m", seconds % 60, "key_seconds_s");
  return std::to_string(seconds % 60) + Localizer::GetLocalizedString("key_seconds_s");
}

std::string AnimationHelper::GetDisplayStringFromSeconds(double seconds, Days days) {
  // A double beyond the range of int64 must not be cast, and clamp would let NaN through. This
  // bound fits easily, so infinity becomes a very long time, and 59.9 becomes 59.
  constexpr double forEver = 1e15;
  const double whole = std::isnan(seconds) ? 0 : std::floor(std::clamp(seconds, -forEver, forEver));
  return GetDisplayStringFromSeconds(std::int64_t(whole), days);
}

int AnimationHelper::GetCurrentFrame(SkeletonView& skeleton) { return skeleton.CurrentFrame(); }

// Letters.

static CharAnimator& AnimatorOf(Text& text) { return text.Owner().GetOrAdd<CharAnimator>(); }

static int CountLetters(Text& text, std::optional<int> ahead) {
  // A caller can give the number of letters before the text has them. With 0 the loops below don't
  // run, so nothing is divided by it.
  return ahead ? *ahead : int(text.Letters().Characters().size());
}

/// Changes one thing about one letter.
template <class Change>
static Tween TweenLetter(CharAnimator& animator, int index, float from, float to, float duration, Change change) {
  // Looks the letter up anew for each value, so no reference to a look is kept from frame to
  // frame.
  return Tweens::Number(animator, from, to, duration,
                        [letters = Ref(animator), index, change](float value) { change(letters->At(index), value); });
}
static void SetAlpha(CharAnimator::Look& look, float alpha) { look.Alpha = alpha; }
static void SetHeight(CharAnimator::Look& look, float height) { look.Offset.y = height; }
static void SetTurn(CharAnimator::Look& look, float turn) { look.Turn = turn; }

Sequence AnimationHelper::ScaleIn(Text& text, std::optional<int> charactersAhead) {
  const AnimationLoop& loop = MotionOf(AnimationLoopLabel::TextCharScaleInLoop);
  CharAnimator& animator = AnimatorOf(text);
  const Sequence sequence = Sequence::Make();
  const int count = CountLetters(text, charactersAhead);
  for (int i = 0; i < count; ++i) {
    animator.At(i).Scale = {0, 0};
    // The starts are spread over 0.3 s however long the text is: six letters start 0.05 s apart,
    // the last at 0.25.
    sequence.Insert(0.3f * float(i) / float(count), loop.StartAnim(animator, i));
  }
  return sequence;
}

Sequence AnimationHelper::BounceIn(Text& text, float distance, std::optional<int> charactersAhead) {
  CharAnimator& animator = AnimatorOf(text);
  const Sequence sequence = Sequence::Make();
  const int count = CountLetters(text, charactersAhead);
  for (int i = 0; i < count; ++i) {
    // Replaces the whole look, so whatever an earlier motion left in the fields not named here
    // goes back to its default.
    animator.At(i) = {.Turn = 45, .Alpha = 0};
    const float start = float(i) / float(count);
    // Each letter takes a second: it rises for 0.25 s, then falls and straightens for 0.75 s,
    // while it fades in all along. Four letters start at 0, 0.25, 0.5 and 0.75, so the whole lasts
    // 1.75 s.
    sequence.Insert(start, TweenLetter(animator, i, 0, 1, 1, SetAlpha))
        .Insert(start, TweenLetter(animator, i, 0, distance, 0.25f, SetHeight).Ease(Ease::OutCubic))
        .Insert(start + 0.25f, TweenLetter(animator, i, distance, 0, 0.75f, SetHeight).Ease(Ease::OutBounce))
        .Insert(start + 0.25f, TweenLetter(animator, i, 45, 0, 0.75f, SetTurn).Ease(Ease::OutBounce));
  }
  return sequence;
}

Sequence AnimationHelper::ScaleOut(Text& text, std::optional<int> charactersAhead) {
  CharAnimator& animator = AnimatorOf(text);
  const Sequence sequence = Sequence::Make();
  const int count = CountLetters(text, charactersAhead);
  for (int i = 0; i < count; ++i) {
    const float start = 0.5f * float(i) / float(count);
    // Fades from the alpha the letter has now, so one that is half faded doesn't light up first.
    // With four letters the last starts at 0.375 and is gone at 0.875 s.
    sequence.Insert(start, TweenLetter(animator, i, animator.At(i).Alpha, 0, 0.5f, SetAlpha).Ease(Ease::InCubic))
        .Insert(start, animator.Scale(i, {0, 0}, 0.5f).Ease(Ease::InBack));
  }
  return sequence;
}

}  // namespace quillon
