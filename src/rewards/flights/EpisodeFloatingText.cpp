/*
 * Shows a reward's amount as text that starts invisible at scale 0, then floats up and fades when
 * the currencies move off, and destroys itself.
 */
#include "rewards/flights/EpisodeFloatingText.h"

#include <utility>

#include "engine/scene/Object.h"
#include "engine/ui/Text.h"
#include "framework/tweens/AnimationItems.h"

namespace quillon {

void EpisodeFloatingText::Initialize(Asset<DoMoveYOffset> floatUp, Asset<DoFade> fadeOut, float delay) {
  floatUp_ = std::move(floatUp);
  fadeOut_ = std::move(fadeOut);
  delay_ = delay;
  Place().SetLocalScale(0);
  Owner().GetInChildren<Text>()->Tint.a = 1;
}

void EpisodeFloatingText::OnEvent(AnimationEvents::MoveDispersedCurrency) {
  // A repeated move event must not start both animations again. The end of the fade, not of the
  // float, destroys the object.
  if (std::exchange(isLeaving_, true)) return;
  floatUp_->StartSingle(Owner()).Delay(delay_);
  fadeOut_->StartSingle(Owner().GetInChildren<Text>()).OnCompleted([this] { Owner().Destroy(); }, this);
}

void EpisodeFloatingText::OnEvent(MetaEvents::LadderOfFameChestScreenDismissed) { Owner().Destroy(); }

}  // namespace quillon
