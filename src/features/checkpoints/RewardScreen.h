#pragma once
#include "engine/core/ClassState.h"
#include "engine/core/Task.h"
#include "engine/draw/animation/SkeletonTrack.h"
#include "engine/draw/animation/SkeletonView.h"
#include "engine/scene/Object.h"
#include "engine/tween/Tween.h"
#include "engine/tween/Tweens.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace quillon {

/// What the screens that present a checkpoint's reward have in common: they darken all else, have a title and a hint to
/// go on, play the music of chests for as long as they are shown, and take the back key. Only the sleeping events open
/// one.
class RewardScreen : public Component {
 public:
  /// The one that is open; none if there is none.
  static RewardScreen* InFront();
  /// What a tap on it does.
  virtual void GoOn() = 0;

  Ref<Text> TitleText;
  Ref<Object> ContinueText;
  Ref<Image> Background;
  using Members =
      Fields<Field<&RewardScreen::TitleText>, Field<&RewardScreen::ContinueText>, Field<&RewardScreen::Background>>;

 protected:
  /// Answers the darkening.
  Tween Open(std::string_view titleKey);
  void Close();
  static void PlayHomeMusic();
  Tween OfferToGoOn() const { return Tweens::Scale(ContinueText, 1, 0.5f); }

 private:
  static inline ClassState<Ref<RewardScreen>> latest_;
};

/// One with a chest, which hops until it is tapped open.
class ChestScreen : public RewardScreen {
 public:
  Ref<Object> TapText;
  using Members = Fields<RewardScreen::Members, Field<&ChestScreen::TapText>>;

  void OnStep() override;

 protected:
  static constexpr Vec2 Mouth{0, -400};

  /// None: no chest waits any more.
  void WaitForTap(Ref<SkeletonView> chest);
  bool IsChestActive() const { return bool(waiting_); }
  /// It appears from nothing, and waits for its tap.
  Tween GrowChest(SkeletonView& chest, std::string_view skin);
  /// Answers the coming of the hint to go on.
  Tween OpenChest();

 private:
  void ChestIdleJump();

  Ref<SkeletonView> waiting_;
  SkeletonTrack currentTrack_;
};

}  // namespace quillon
