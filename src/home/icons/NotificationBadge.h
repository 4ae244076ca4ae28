#pragma once

#include <string>

#include "engine/scene/References.h"
#include "engine/tween/Sequence.h"
#include "engine/ui/Text.h"

namespace quillon {

/// A mark at the corner of an icon that pulses while something waits for the player.
///
///     { "name": "Notice", "layout": "Notice" }
class NotificationBadge : public Component {
 public:
  Ref<Object> Badge;
  Ref<Text> BadgeText;  ///< may be none

  using Members = Fields<Field<&NotificationBadge::Badge>, Field<&NotificationBadge::BadgeText>>;

  /// One that pulses already goes on as it does.
  void StartNotification();
  void StartNotification(std::string text);
  void StopNotification();
  /// Nothing calls it: a badge comes and goes by its notification.
  void SetBadgeEnabled(bool active) { Badge->SetActive(active); }
  void SetText(std::string text);

  void OnDestroyed() override { StopPulse(); }

 private:
  void StopPulse();

  Sequence activeSequence_;
};

}  // namespace quillon
