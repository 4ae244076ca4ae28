#pragma once
#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "engine/core/Task.h"
#include "events/kinds/FeatureID.h"

namespace quillon {

class BaseFeaturePopup;
class BasePopup;
enum class AutoPopupOpenRule : std::int32_t;

/// The queue of popups that open by themselves. It takes none yet.
class AutoPopupManager : public OutlivesItsTasks {
 public:
  AutoPopupOpenRule GetActiveRule() const { return activeRule_; }
  void SetActiveRule(AutoPopupOpenRule rule) { activeRule_ = rule; }
  void ResetConsecutivePopupCounter() {}
  bool IsRewardPopupWaiting() const { return false; }
  bool IsNextRewardPopupOpened(bool /*delayed*/ = false, bool /*rewardCallback*/ = false) { return false; }

  /// Tells whether it had one to open; if not, the continuation runs at once.
  Task<bool> IsNextPopupOpened(std::function<void()> continuation = nullptr) {
    if (continuation) continuation();
    co_return false;
  }
  /// A popup of a feature was opened, whoever did it.
  void PopupOpened(const BaseFeaturePopup& /*popup*/, const std::string& /*name*/, FeatureID /*id*/) {}

  void InsertPopupToQueue(AutoPopupOpenRule /*rule*/, BaseFeaturePopup& /*popup*/, std::int32_t /*priority*/,
                          const std::function<void()>& /*action*/, bool /*checkPrevious*/,
                          const std::string& /*popupName*/) {}
  /// Rewards that wait until others have flown to their counters.
  void AddPendingRewardPopup(BasePopup& /*popup*/, std::int32_t /*priority*/, const std::function<void()>& /*action*/,
                             FeatureID /*id*/) {}

 private:
  AutoPopupOpenRule activeRule_{-1};
};

}  // namespace quillon
