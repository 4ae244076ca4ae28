/*
 * Switches an icon's badge on and off together with its looping motion. Starting while the loop is
 * active changes at most the text.
 */
#include "home/icons/NotificationBadge.h"

#include "engine/tween/Tweens.h"
#include "rewards/flights/RewardStage.h"

namespace quillon {

void NotificationBadge::StartNotification() {
  if (activeSequence_.IsActive()) return;
  Badge->SetActive(true);
  activeSequence_ = MotionOf(AnimationLoopLabel::NotificationLoop).StartAnim(Badge);
}

void NotificationBadge::StartNotification(std::string text) {
  SetText(std::move(text));
  StartNotification();
}

void NotificationBadge::StopNotification() {
  StopPulse();
  // The loop can be cut off at any point, so the size is reset for the next start.
  Badge->Place().SetLocalScale(1);
  Badge->SetActive(false);
}

void NotificationBadge::SetText(std::string text) {
  if (BadgeText) BadgeText->SetContent(std::move(text));
}

void NotificationBadge::StopPulse() {
  std::exchange(activeSequence_, {}).Kill();
  if (Badge) Tweens::Kill(Badge);
}

}  // namespace quillon
