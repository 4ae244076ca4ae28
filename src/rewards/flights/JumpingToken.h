#pragma once
#include <cstdint>
#include <functional>

#include "engine/draw/Art.h"
#include "engine/scene/Assets.h"
#include "engine/scene/References.h"
#include "framework/core/MorvelSubscriber.h"
#include "framework/tweens/AnimationItems.h"
#include "framework/tweens/AnimationLoop.h"

namespace quillon {

class AnimationController;
class Image;
class Text;

/// Something that a win has earned for an icon at home: it fades in where it is put, and jumps onto that icon. Only the
/// gallery shows one: tokens fly into a `TokenIconInner`.
class JumpingToken : public MorvelSubscriber {
 public:
  Ref<quillon::Image> Image;
  Asset<DoJump> CrownJumpSequence;
  Asset<DoFade> CrownFadeIn;
  Ref<Object> CrownFadeInParticle;
  Asset<AnimationLoop> DiscoveryBoxMetaIconCrownHitLoop;  ///< played on the icon that is hit
  using Members =
      Fields<Field<&JumpingToken::Image>, Field<&JumpingToken::CrownJumpSequence>, Field<&JumpingToken::CrownFadeIn>,
             Field<&JumpingToken::CrownFadeInParticle>, Field<&JumpingToken::DiscoveryBoxMetaIconCrownHitLoop>>;

 protected:
  /// It is gone after `hit`.
  void Jump(const SpriteRef& sprite, Ref<Object> target, std::function<void()> hit);
};

/// Points for the season, with their number.
class AnimatedSeasonPass : public JumpingToken {
 public:
  Ref<Text> CountText;
  using Members = Fields<JumpingToken::Members, Field<&AnimatedSeasonPass::CountText>>;

  /// `callback` runs when it hits, `secondCallback` when the icon is at rest again.
  void Initialize(Ref<Object> target, const SpriteRef& gemSprite, std::int32_t gemCount, std::function<void()> callback,
                  std::function<void()> secondCallback);
};

/// The crown of a level.
class AnimatedLevelCrown : public JumpingToken {
 public:
  SpriteRef LevelCrownSprite;
  using Members = Fields<JumpingToken::Members, Field<&AnimatedLevelCrown::LevelCrownSprite>>;

  void Initialize(Ref<Object> target, Ref<AnimationController> animationController, std::function<void()> callback);
};

}  // namespace quillon
