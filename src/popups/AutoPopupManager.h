#pragma once
#include <cstdint>
#include <functional>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/core/ClassState.h"
#include "engine/core/Ref.h"
#include "engine/core/Task.h"
#include "events/kinds/FeatureID.h"
#include "framework/core/InputBlock.h"

namespace quillon {

class BaseFeaturePopup;
class BasePopup;
enum class AutoPopupOpenRule : std::int32_t;

/// Decides when the popups show that open by themselves. The way home and the way into a level have moments, the open
/// rules, and each has a queue of templates. Whoever reaches a moment asks for its next popup; each popup that the
/// player closes asks again; and when nothing is left, the way goes on.
///
///     queue.SetActiveRule(AutoPopupOpenRule::OpenAfterAllTokens);
///     queue.IsNextPopupOpened([] { ShowTooltips(); });
///
/// Rewards wait in a list of their own, until others have flown to their counters.
class AutoPopupManager : public OutlivesItsTasks {
 public:
  using Queue = std::vector<Ref<BaseFeaturePopup>>;

  /// While this is set, the next reward waits.
  static inline ClassState<bool> HoldRewardPopup;

  // The moment.
  AutoPopupOpenRule GetActiveRule() const { return activeRule_; }
  void SetActiveRule(AutoPopupOpenRule rule);
  /// One of its popups was chosen, and more may follow. Only tests ask.
  bool IsRuleProcessing(AutoPopupOpenRule rule) const { return rule == activeRule_ && ruleProcessing_; }

  // The queues. Lower priorities come first.
  /// With `checkPrevious`, it isn't taken if one of its name has opened by itself in this run. Nothing in this game
  /// gives it another name than its own.
  void InsertPopupToQueue(AutoPopupOpenRule rule, BaseFeaturePopup& popup, std::int32_t priority,
                          const std::function<void()>& action, bool checkPrevious, const std::string& popupName = {});
  Queue GetPopupListOfOpenRule(AutoPopupOpenRule rule) const;
  bool IsPopupWaitingForRule(AutoPopupOpenRule rule) const { return !GetPopupListOfOpenRule(rule).empty(); }
  /// Tells whether it has opened one. The continuation runs once: at once if there is none to open, else after the
  /// last.
  Task<bool> IsNextPopupOpened(std::function<void()> continuation = nullptr);
  /// Runs the continuation that waits, unless popups of its moment are still to come.
  void CheckContinuationAction();
  /// A popup of a feature was opened, whoever did it.
  void PopupOpened(const BaseFeaturePopup& popup, const std::string& popupName, FeatureID id);
  /// Empties all queues; the player may be shown his share again.
  void ResetConsecutivePopupCounter();

  // Rewards. A template waits only once.
  void AddPendingRewardPopup(BasePopup& popup, std::int32_t priority, const std::function<void()>& action,
                             FeatureID id);
  bool IsRewardPopupWaiting() const { return !metaRewardPopups_.empty(); }
  /// The next one was asked for, and opens as soon as it may.
  bool IsRewardPopupComing() const { return rewardShow_.IsRunning(); }
  /// Lets the player in, unless the popup of a reward is coming, which does so itself.
  void GiveInputBack(InputBlock::Strength strength = InputBlock::Plain) const;
  /// Tells whether one will open, after a moment or, delayed, after a second; input is blocked until it does. When none
  /// waits, `rewardCallback` lets the icons of home go on.
  bool IsNextRewardPopupOpened(bool delayed, bool rewardCallback);
  /// When rewards have flown home: the next one that waits opens, or else the icons go on, and soon the last popups.
  void GoOnAfterRewards();

 private:
  struct RewardPopup {
    std::int32_t Priority = 0;
    FeatureID ID{};
    Ref<BasePopup> Popup;
    int CompareTo(const RewardPopup& other) const { return (Priority > other.Priority) - (Priority < other.Priority); }
  };

  /// Those of the moment, and of earlier ones whose turn a reward has taken.
  Queue DuePopups() const;
  Ref<BaseFeaturePopup> ChooseCandidate() const;
  void EndRule(const std::function<void()>& continuation);
  Task<> ShowRewardPopup(bool delayed);

  std::map<AutoPopupOpenRule, Queue> autoPopups_;
  std::set<std::string> shownPopups_;
  std::vector<RewardPopup> metaRewardPopups_;
  Task<> rewardShow_;
  std::function<void()> continuationAction_;  ///< none once it has run
  AutoPopupOpenRule activeRule_{};
  bool ruleProcessing_ = false;
  std::int32_t consecutiveAutoPopupCounter_ = 0;
};

}  // namespace quillon
