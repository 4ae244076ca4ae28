#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "engine/core/Math.h"
#include "engine/core/Task.h"
#include "events/AnimationEvents.h"
#include "events/EventPayload.h"
#include "events/GameplayEvents.h"
#include "events/MetaEvents.h"
#include "framework/core/MorvelSubscriber.h"
#include "rewards/WaitingRewards.h"

namespace quillon {

struct FeatureRewardModel;
struct MetaEpisodeRewardData;

/// How a reward joins those that wait to be shown.
struct RewardQueueing {
  bool LevelWin = false;
  bool SetDisplay = false;  ///< of coins and stars: their counter is held back until they land
};

/// Which chest rewards spring from, and what follows.
struct ChestShowing {
  Vec2 Origin;                     ///< the chest's mouth, in units of the canvas from the middle of the screen
  std::function<void()> Callback;  ///< once, when they have arrived
  bool IsLevelChest = false;       ///< analytics is told what it held
  bool AddRewardParticle = true;
};

/// Shows rewards on their way to the counters. They are booked when they are earned; here they only wait until the
/// screen is ready, and then fly tier after tier while input is blocked. Rewards from a chest don't wait: they fan out
/// around it at once, and leave with the player's next tap.
///
///     GiveToPlayer(CurrencyType::Coin, 50, trigger);
///     rewards.AnimateWaitingRewards([] { … });
class RewardAnimationController : public MorvelSubscriber,
                                  public IEventReceiver<AnimationEvents::AnimateNextTier>,
                                  public IEventReceiver<GameplayEvents::InitializeGameplay>,
                                  public IEventReceiver<MetaEvents::SetMainSceneType> {
 public:
  /// Stars of a win that have yet to fly to the icon of the make-over.
  std::int32_t StarCountToAnimate = 0;

  // The waiting list, for what is booked. During a level it takes only those boosters that a win gave. The amount of a
  // booster that works for a time is in seconds.

  void AddToWaitingList(const RewardKind& reward, std::int64_t amount, RewardQueueing queueing = {});
  void AddCollectableToWaitingAnimationList(CurrencyType type, std::int32_t quantity, RewardQueueing queueing = {}) {
    AddToWaitingList(type, quantity, queueing);
  }
  void AddBoosterToWaitingAnimationList(const RewardKind& booster, std::int64_t amount, RewardQueueing queueing = {}) {
    AddToWaitingList(booster, amount, queueing);
  }
  bool IsWaitingAnimation() const { return !waiting_.IsEmpty(); }
  const WaitingRewards& Waiting() const { return waiting_; }  ///< only tests call it

  /// Lets all that waits fly, and calls back when it has arrived: at once, if nothing waits. `customPosition` chooses
  /// the pattern of so many rewards, however many there are.
  void AnimateWaitingRewards(const EventCallback<>& callback = {}, std::int32_t customPosition = 0);
  /// Something is still on its way to the counters, or a chest is open.
  bool IsAnimating() const { return onTheirWay_ > 0; }
  /// For home at rest, and on the way into a level: the counters show what nothing is going to bring any more. Its
  /// chest may have been lost with its round, or the way to it with the network.
  void ShowWhatIsLost() const;

  /// What the counters are to show while rewards are on their way; −1 where nothing is held back.
  struct DisplayValues {
    std::int32_t Coin = -1;
    std::int32_t Star = -1;
  };
  DisplayValues GetDisplayValues() const { return display_; }
  /// A negative value leaves the old one.
  void SetDisplayValues(DisplayValues values);
  void ResetDisplayValues() { display_ = {}; }

  // Chests, at the moment they open. Those of features are in `FeatureChests`.

  /// Books what the chest of an episode holds, and shows it.
  void SetEpisodeRewards(std::int32_t episode, const ChestShowing& showing);
  /// Only shows it: whoever gave the chest has booked it.
  void SetChestRewards(const FeatureRewardModel& reward, const ChestShowing& showing);

  // For what flies.

  /// A tier or a chest has begun.
  void SetOff() { ++onTheirWay_; }
  /// All of it has landed. With the last of them, input and popups come back, and the callbacks run.
  void Arrive();
  /// An effect that is not to be seen again after the next level.
  void DestroyWithNextLevel(Ref<Object> particle);

  void OnCreated() override;
  void OnStep() override;

 private:
  void OnEvent(AnimationEvents::AnimateNextTier) override;
  void OnEvent(GameplayEvents::InitializeGameplay) override;
  void OnEvent(MetaEvents::SetMainSceneType e) override;

  /// Their counter leaves out what is about to fly to it, so that it can count it as it lands.
  void HoldStarsBack() const;
  void PlayTier(float delay, const EventCallback<>& callback, std::int32_t customPosition);
  void EndPlayback();
  /// Answers what its end has to call.
  std::function<void()> BeginChest(const std::function<void()>& callback);

  WaitingRewards waiting_;
  DisplayValues display_;
  int onTheirWay_ = 0;
  float secondsAtRest_ = 0;  ///< home, with something left to show
  std::vector<EventCallback<>> waitingCallbacks_;
  std::vector<Ref<Object>> particlesToDestroy_;
  std::shared_ptr<MetaEpisodeRewardData> metaEpisodeRewardData_;
};

}  // namespace quillon
