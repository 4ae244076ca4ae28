#pragma once
#include <memory>

#include "events/MetaEvents.h"
#include "framework/core/MorvelSubscriber.h"
#include "home/icons/NotificationBadge.h"

namespace quillon {

struct LeaderboardEntity;

/// The little flag that hangs from the icon of the leaderboards. It counts to the player's rank of the week, or
/// promises coins while he has no name. Its badge pulses when there is a week to join, or a result to see.
class LeaderboardRank : public MorvelSubscriber,
                        public IEventReceiver<MetaEvents::AnimateWeeklyRank>,
                        public IEventReceiver<MetaEvents::MetaDataInitialized>,
                        public IEventReceiver<MetaEvents::MetaPageEnabled> {
 public:
  Ref<Object> RankContainer;
  Ref<Text> RankText;
  Ref<Object> SignUpCoinContainer;
  Ref<Text> SignUpCoinText;
  Ref<NotificationBadge> NotifBadge;
  using Self = LeaderboardRank;
  using Members = Fields<Field<&Self::RankContainer>, Field<&Self::RankText>, Field<&Self::SignUpCoinContainer>,
                         Field<&Self::SignUpCoinText>, Field<&Self::NotifBadge>>;

  /// Shows how the record's week stands now. With `waitForIcon`, not before the icon has come in.
  Task<> AnimateRank(std::shared_ptr<LeaderboardEntity> account, bool waitForIcon);
  /// By the last digit, except for the 11th, 12th and 13th of each hundred.
  static std::string GetOrdinalSuffix(std::int32_t rank);

  void OnDisabled() override;

 private:
  enum class Shown { Nothing, Rank, JoinReward };

  void OnEvent(MetaEvents::AnimateWeeklyRank e) override { animate_ = e.Animate; }
  void OnEvent(MetaEvents::MetaDataInitialized) override { Initialize(); }
  void OnEvent(MetaEvents::MetaPageEnabled) override { Initialize(); }

  void Initialize();
  void SetVisibility(Shown shown) const;
  void HideRank();
  Tween MoveFlag();
  void AnimateRankChange(LeaderboardEntity& account, std::int32_t rank);
  void SetRankText(std::int32_t rank) const;

  std::int32_t startRank_ = 0;
  bool animate_ = false;  ///< the icon is in its place
  TokenSource wait_;
  Tween move_;
  Tween count_;
  Sequence swell_;
};

/// A badge that nothing but its owner starts and stops. No layout has one.
class LeaderBoardIconController : public MorvelSubscriber {
 public:
  Ref<quillon::NotificationBadge> NotificationBadge;
  using Members = Fields<Field<&LeaderBoardIconController::NotificationBadge>>;

  void Initialize(bool isDisplayNameChangedBefore) { isDisplayNameChangedBefore_ = isDisplayNameChangedBefore; }
  void ArrangeNotification(bool isOn) const {
    isOn ? NotificationBadge->StartNotification() : NotificationBadge->StopNotification();
  }
  bool IsDisplayNameChangedBefore() const { return isDisplayNameChangedBefore_; }

 private:
  bool isDisplayNameChangedBefore_ = false;
};

}  // namespace quillon
