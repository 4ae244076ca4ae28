#include "gameplay/hud/GameplayAnimatedAddedTime.h"

#include "app/GameController.h"
#include "app/Localizer.h"
#include "engine/ui/CanvasGroup.h"
#include "gameplay/hud/GameplayCountdownParent.h"
#include "rewards/AnimationController.h"

namespace quillon {

void GameplayAnimatedAddedTime::Initialize(std::int32_t addedSeconds, Vec3 target, std::function<void()> callback) {
  const GameController& game = PlayedGame();
  const auto loop =
      game.AnimationController
          ? game.AnimationController->AnimationData->GetAnimationLoopByLabel(AnimationLoopLabel::TileRushAddedTimeLoop)
          : nullptr;
  auto arrive = [this, callback = std::move(callback)] {
    if (callback) callback();
    Owner().Destroy();
  };
  if (!loop) return arrive();

  const Ref<CanvasGroup> group = Owner().Get<CanvasGroup>();
  group->Alpha = 0;
  Place().SetLocalScale(0);
  AddedTimeText->SetContent(JoinText("+", addedSeconds, Localizer::GetLocalizedString("key_seconds_s")));
  auto land = [this, target, arrive] {
    arrive();
    EventBus<GameplayEvents::SetGameplayCountdownParticle>::Raise({});
    GameplayCountdownParent::ThrowParticle(CollideParticle, target, false);
  };
  timeTween_ = loop->StartAnim(&Owner(), group, {}, target).OnCompleted(land, this);
}

}  // namespace quillon
