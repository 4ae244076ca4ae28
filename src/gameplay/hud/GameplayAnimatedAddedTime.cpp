/*
 * Writes added seconds as a text, flies it to a target and, on landing, runs the callback and
 * destroys the text's object.
 */
#include "gameplay/hud/GameplayAnimatedAddedTime.h"

#include "app/Localizer.h"
#include "data/assets/Motions.h"
#include "engine/ui/CanvasGroup.h"
#include "gameplay/hud/GameplayCountdownParent.h"

namespace quillon {

void GameplayAnimatedAddedTime::Initialize(std::int32_t addedSeconds, Vec3 target, std::function<void()> callback) {
  const Ref<CanvasGroup> group = Owner().Get<CanvasGroup>();
  group->Alpha = 0;
  Place().SetLocalScale(0);
  AddedTimeText->SetContent(JoinText("+", addedSeconds, Localizer::GetLocalizedString("key_seconds_s")));
  // The callback runs before the event, so whatever it changes is done when the countdown answers
  // with its particle and a scaling of the time.
  auto land = [this, target, callback = std::move(callback)] {
    if (callback) callback();
    Owner().Destroy();
    EventBus<GameplayEvents::SetGameplayCountdownParticle>::Raise({});
    // The false leaves the particle on the layer and order of its template.
    GameplayCountdownParent::ThrowParticle(CollideParticle, target, false);
  };
  timeTween_ = MotionOf(AnimationLoopLabel::TileRushAddedTimeLoop)
                   .StartAnim(&Owner(), group, {}, target)
                   .OnCompleted(land, this);
}

}  // namespace quillon
