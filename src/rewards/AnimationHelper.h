#pragma once
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Ref.h"
#include "engine/tween/Ease.h"
#include "engine/tween/Sequence.h"

namespace quillon {

class Object;
class SkeletonView;
class Text;

/// How a part of the screen slides out of sight, or back to its place.
struct ElementSlide {
  bool Hide = false;
  float Duration = 0;
  float Delay = 0;
  float Default = 0;               ///< its anchored x or y while it shows
  float Multiplier = 1;            ///< 1 leaves to the right or upwards, −1 to the left or downwards
  std::function<void()> Callback;  ///< once, when it has arrived or was stopped
  quillon::Ease Ease = quillon::Ease::OutQuad;
};

/// Small motions and texts that the whole game shares: panels that slide in and out, the flinch of a counter that is
/// hit, letters that arrive one by one, and times like "2d4h".
class AnimationHelper {
 public:
  // Slides.

  /// What has slid all the way out is switched off before the callback runs.
  static Tween SetUIElementTransitionOnX(Ref<Object> element, const ElementSlide& slide);
  /// What comes in swings a little too far, and calls back when it has settled.
  static Tween SetUIElementTransitionOnY(Ref<Object> element, const ElementSlide& slide);

  /// A counter flinches, unless it just does. It ends at the scale 1.
  static void AnimateTarget(Ref<Object> counter);

  /// Pictures that explain something grow one after the other, the last of them after a pause. Hidden ones are passed
  /// over. Gives back the last one's growth.
  static Tween ScaleInOneByOne(const std::vector<Ref<Object>>& pictures, float interval, float pause = 0.5f);

  // Times, in their two largest units.

  enum class Days : bool { AsHours, Shown };
  static std::string GetDisplayStringFromSeconds(std::int64_t seconds, Days days);
  static std::string GetDisplayStringFromSeconds(double seconds, Days days);

  /// −1 when nothing plays. Nothing in this game calls it.
  static int GetCurrentFrame(SkeletonView& skeleton);

  // Letters, one after the other: all of the text's, or so many for a text that is yet to be written.

  /// No sequence without a game.
  static Sequence ScaleIn(Text& text, std::optional<int> charactersAhead = std::nullopt);
  // Nothing in this game calls these two.
  static Sequence BounceIn(Text& text, float distance, std::optional<int> charactersAhead = std::nullopt);
  static Sequence ScaleOut(Text& text, std::optional<int> charactersAhead = std::nullopt);
};

}  // namespace quillon
