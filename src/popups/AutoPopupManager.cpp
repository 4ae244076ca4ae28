/*
 * Opens popups one at a time from queues kept per rule, and reward popups from a queue of their
 * own that goes first at home. A request picks a candidate, blocks input, waits for flying rewards
 * and then checks everything again, because the queues may have changed meanwhile. Show alone
 * doesn't empty a queue: PopupOpened takes the popup out. If nothing can open, the continuation
 * runs instead.
 */
#include "popups/AutoPopupManager.h"

#include <algorithm>

#include "app/CombinedSceneController.h"
#include "app/HapticSettings.h"
#include "data/Game.h"
#include "data/assets/GameData.h"
#include "data/records/UserEntity.h"
#include "events/MetaEvents.h"
#include "framework/core/InputBlock.h"
#include "framework/core/MorvelBase.h"
#include "framework/popups/BaseFeaturePopup.h"
#include "framework/popups/PopupManager.h"
#include "framework/utils/UtilsList.h"
#include "home/HomeAtRest.h"
#include "home/icons/TokenIcon.h"
#include "rewards/RewardAnimationController.h"

namespace quillon {

/// No popup comes between the coins of a win and their counter, or the tokens and their icons.
static Task<> UntilRewardsHaveLanded() {
  co_await Until([] {
    const RewardAnimationController* rewards = PlayedGame().RewardAnimationController.Get();
    return !rewards || !rewards->IsAnimating();
  });
  if (!TokenIconInner::AreTokensFlying()) co_return;
  BlockInput();  // the coins have given it back
  co_await Until([] { return !TokenIconInner::AreTokensFlying(); });
}

/// At home a reward that waits comes first.
static bool IsRoomForAutoPopup() {
  // Only home knows these two obstacles; elsewhere it is enough that no popup is open.
  const bool isHomeBusy =
      MorvelBase::IsMeta() && (!IsMainPageInFront() || PlayedGame().AutoPopupManager->IsRewardPopupWaiting());
  return PopupManager::Instance() && !PopupManager::IsAnyPopupActive() && !isHomeBusy;
}

void AutoPopupManager::SetActiveRule(AutoPopupOpenRule rule) {
  activeRule_ = rule;
  ruleProcessing_ = false;
}

// The queues.

void AutoPopupManager::InsertPopupToQueue(AutoPopupOpenRule rule, BaseFeaturePopup& popup, std::int32_t priority,
                                          const std::function<void()>& action, bool checkPrevious,
                                          const std::string& popupName) {
  const Game& game = PlayedGame();
  if (!game.UserEntity || game.UserEntity->Level < popup.AutoPopupFirstShowLevel) return;
  // Names outlast ResetConsecutivePopupCounter, so the check covers earlier visits too.
  if (checkPrevious && shownPopups_.contains(popupName.empty() ? popup.GetName() : popupName)) return;
  Queue& queue = autoPopups_[rule];
  if (std::ranges::count(queue, Ref(popup))) return;
  // Priority and action lie in the popup itself, so queuing it under a second rule changes them
  // for the first as well.
  popup.PriorityOrder = priority;
  popup.SetShowAction(action);
  UtilsList::InsertSorted(queue, popup);
}

AutoPopupManager::Queue AutoPopupManager::GetPopupListOfOpenRule(AutoPopupOpenRule rule) const {
  const auto queue = autoPopups_.find(rule);
  return queue == autoPopups_.end() ? Queue() : queue->second;
}

// Merges the queues of the active rule and of those before it, so a popup that missed its own
// moment is still due later.
AutoPopupManager::Queue AutoPopupManager::DuePopups() const {
  Queue due;
  for (const auto& [rule, queue] : autoPopups_) {
    for (const Ref<BaseFeaturePopup>& popup : queue) {
      const bool wasReleased = !popup;  // with its content
      if (rule <= activeRule_ && !wasReleased) UtilsList::InsertSorted(due, popup);
    }
  }
  return due;
}

// With a limit of 1 and one already shown, an ordinary popup at the front is passed over in favour
// of the first that ignores the limit.
Ref<BaseFeaturePopup> AutoPopupManager::ChooseCandidate() const {
  for (const Ref<BaseFeaturePopup>& popup : DuePopups()) {
    if (popup->IgnoreAutoPopupCapacity) return popup;
    if (consecutiveAutoPopupCounter_ < PlayedGame().GameData->ConsecutiveAutoPopupLimit) return popup;
  }
  return nullptr;
}

Task<bool> AutoPopupManager::IsNextPopupOpened(std::function<void()> continuation) {
  const Ref<BaseFeaturePopup> candidate = IsRoomForAutoPopup() ? ChooseCandidate() : nullptr;
  if (!candidate) {
    EndRule(continuation);
    co_return false;
  }

  InputBlock block;
  ruleProcessing_ = true;
  // Kept until the rule has ended, because the popup that opens now puts the continuation off.
  if (continuation) continuationAction_ = continuation;
  co_await Seconds(0.1);
  co_await UntilRewardsHaveLanded();
  block.Release();

  // A reset during the wait may have emptied the queues, or the popup may have been reported as
  // opened.
  const bool isStillQueued = std::ranges::any_of(
      autoPopups_, [&](const auto& queue) { return std::ranges::count(queue.second, candidate) > 0; });
  // An empty place means that the given continuation has already run, and it must not run twice.
  // Otherwise it is taken out here and EndRule runs it.
  if (!IsRoomForAutoPopup() || !candidate || !isStillQueued) {
    // Its own continuation may have been run meanwhile, by a request that found nothing to open.
    if (!continuation || std::exchange(continuationAction_, nullptr)) EndRule(continuation);
    co_return false;
  }
  candidate->Show();
  if (const auto& haptics = PlayedGame().HapticSettings) {
    haptics->Play(HapticSettings::HapticUseFor::AutomaticPopup);
  }
  ++consecutiveAutoPopupCounter_;
  co_return true;
}

void AutoPopupManager::EndRule(const std::function<void()>& continuation) {
  // Cleared before the continuation runs, since that may start the next request, and
  // CheckContinuationAction does nothing while it is set.
  ruleProcessing_ = false;
  if (continuation) return continuation();
  CheckContinuationAction();
}

void AutoPopupManager::CheckContinuationAction() {
  if (!continuationAction_ || ruleProcessing_) return;
  std::exchange(continuationAction_, nullptr)();  // out of its place first: it may store the next one
}

void AutoPopupManager::PopupOpened(const BaseFeaturePopup& popup, const std::string& popupName, FeatureID id) {
  for (auto& [rule, queue] : autoPopups_) {
    // A popup that was in no queue isn't remembered as shown.
    if (!std::erase_if(queue, [&](const Ref<BaseFeaturePopup>& one) { return one.Get() == &popup; })) continue;
    shownPopups_.insert(popupName);
    break;
  }
  // Both must match, so a popup opened for another feature leaves the waiting reward in place.
  std::erase_if(metaRewardPopups_, [&](const RewardPopup& one) { return one.Popup.Get() == &popup && one.ID == id; });
}

void AutoPopupManager::ResetConsecutivePopupCounter() {
  autoPopups_.clear();
  consecutiveAutoPopupCounter_ = 0;
}

// Rewards.

void AutoPopupManager::AddPendingRewardPopup(BasePopup& popup, std::int32_t priority,
                                             const std::function<void()>& action, FeatureID id) {
  // One entry for each popup: a second request is dropped even with another id, and the first
  // action stays.
  if (std::ranges::count(metaRewardPopups_, Ref(popup), &RewardPopup::Popup)) return;
  popup.SetShowAction(action);
  UtilsList::InsertSorted(metaRewardPopups_, {.Priority = priority, .ID = id, .Popup = popup});
}

void AutoPopupManager::GiveInputBack(InputBlock::Strength strength) const {
  // While a reward popup is coming the input stays blocked, so the player can't slip in before it.
  if (!IsRewardPopupComing()) quillon::GiveInputBack(strength);
}

bool AutoPopupManager::IsNextRewardPopupOpened(bool delayed, bool rewardCallback) {
  if (IsRewardPopupWaiting()) {
    // True means that a popup is on its way, not that it is visible. The task is kept in a member
    // while it waits.
    rewardShow_ = ShowRewardPopup(delayed);
    return true;
  }
  if (rewardCallback) EventBus<MetaEvents::ContinueHomeIconInitSequence>::Raise({});
  return false;
}

static Task<> OpenLastPopupsSoon() {
  co_await RealSeconds(0.5);
  // If home doesn't come to rest, the check is left out.
  if (co_await UntilHomeRests()) EventBus<MetaEvents::CheckBoosterUnlocks>::Raise({});
}

void AutoPopupManager::GoOnAfterRewards() {
  if (!IsNextRewardPopupOpened(/*delayed=*/false, /*rewardCallback=*/true)) OpenLastPopupsSoon();
}

Task<> AutoPopupManager::ShowRewardPopup(bool delayed) {
  InputBlock block;
  co_await Seconds(delayed ? 1 : 0.1).Under(MorvelBase::CancellationToken());
  co_await Until([] { return !*HoldRewardPopup; });
  co_await UntilRewardsHaveLanded();
  // The queue may have been emptied during the waits; then the input has to be given back here, as
  // no popup will do it.
  if (!IsRewardPopupWaiting()) co_return block.Release();
  // A copy, because the entry may be erased by PopupOpened while the popup is being shown.
  const Ref<BasePopup> popup = metaRewardPopups_.front().Popup;
  popup->Show();
  block.HandOver();  // to the popup, which lets the player in when its reward is ready
}

}  // namespace quillon
