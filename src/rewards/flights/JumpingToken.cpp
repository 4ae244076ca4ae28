/*
 * Runs a token's way to its icon as a chain: fade in, jump, then the hit. Jump holds the shared
 * chain, and the two Initialize methods supply what the hit does.
 */
#include "rewards/flights/JumpingToken.h"

#include "data/Game.h"
#include "data/assets/AnimationController.h"
#include "engine/scene/Instantiate.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "framework/core/LogManager.h"
#include "rewards/flights/Landing.h"

namespace quillon {

void JumpingToken::Jump(const SpriteRef& sprite, Ref<Object> target, std::function<void()> hit) {
  Image->Sprite = sprite;
  Image->Tint.a = 0;
  // The particle goes under the parent so that it outlives the token. The hit runs after Destroy,
  // so it must not use the token's members; both callers therefore copy the loop asset into their
  // closures.
  auto land = [this, hit = std::move(hit)] {
    Instantiate(*CrownFadeInParticle, Owner().Parent(), Place().Position());
    Owner().Destroy();
    hit();
  };
  // The target's position is read only when the fade is over, so a target that moved meanwhile is
  // still hit. The target must not be null.
  auto jump = [this, target, land] {
    CrownJumpSequence->StartSingle(Owner(), target->Place().Position()).OnCompleted(land, this);
  };
  CrownFadeIn->StartSingle(Image).OnCompleted(jump, this);
}

void AnimatedSeasonPass::Initialize(Ref<Object> target, const SpriteRef& gemSprite, std::int32_t gemCount,
                                    std::function<void()> callback, std::function<void()> secondCallback) {
  CountText->SetContent(JoinText("+", gemCount));
  CountText->Tint.a = 0;
  CrownFadeIn->StartSingle(CountText);
  Jump(gemSprite, target, [=, loop = DiscoveryBoxMetaIconCrownHitLoop] {
    if (callback) callback();
    PlayedGame().AnimationController->PlaySequence(*loop, secondCallback, target);
    PlaySound(Sounds::SeasonPassIconHit);
  });
}

void AnimatedLevelCrown::Initialize(Ref<Object> target, Ref<AnimationController> animationController,
                                    std::function<void()> callback) {
  Jump(LevelCrownSprite, target, [=, loop = DiscoveryBoxMetaIconCrownHitLoop] {
    LogManager::Log("AnimatedLevelCrown DiscoveryBoxMetaIconCrownHitLoop Start");
    animationController->PlaySequence(
        *loop, [] { LogManager::Log("AnimatedLevelCrown DiscoveryBoxMetaIconCrownHitLoop Complete"); }, target);
    PlaySound(Sounds::MetaCrown);
    // Here the callback follows the start of the loop, whereas the season pass runs its own before
    // it.
    if (callback) callback();
  });
}

}  // namespace quillon
