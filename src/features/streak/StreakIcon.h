#pragma once
#include <cstdint>
#include <memory>

#include "events/CommonEvents.h"
#include "features/checkpoints/EventIcons.h"

namespace quillon {

class FeatureHandler;

/// What the streak's icon shows: the wins in a row, and how long they still count. A tap opens the tower, or tells from
/// which level on it does.
class StreakIconInner : public EventIconInner, public IEventReceiver<MetaEvents::UpdateStreakIcon> {
 public:
  Ref<Text> ProgressText;

  using Members = Fields<EventIconInner::Members, Field<&StreakIconInner::ProgressText>>;

  void SetName() override { IconName = "Streak"; }
  void SetHandler(std::shared_ptr<FeatureHandler> handler) { handler_ = std::move(handler); }
  /// Shows a round from here on. Chests that were earned before are taken as seen, except for that of a win whose flame
  /// has yet to fly in.
  void Initialize(BaseHomeIconOuter& outer);
  /// A clock that is set may lead from one round straight into another.
  bool IsRoundChanged() const;
  void CheckUnlock();
  void SetCountdown();
  void SetProgressText(std::int32_t winStreak) { ProgressText->SetContent(std::to_string(winStreak)); }

  void ClickActionIcon() override;

 private:
  void OnEvent(MetaEvents::UpdateStreakIcon) override;
  void LookAtLevel();

  std::shared_ptr<FeatureHandler> handler_;
  std::int64_t shownRound_ = 0;  ///< its start
  bool canOpenFeaturePopup_ = false;
};

/// Shows the streak's icon while a round runs or is announced. Back from a win, it lets the flame fly in, and has the
/// tower open if a chest was earned.
class StreakIconOuter : public BaseHomeIconOuter, public IEventReceiver<CommonEvents::UpdateTickSecond> {
 public:
  StreakIconOuter() { Direction = Direction::Left; }

  bool IsActive() const;
  bool CanShowIcon() const { return IsActive(); }  ///< nothing in this game calls it
  Task<IconInitResponse> InitAction(IconTurn turn) override;
  void OnStarted() override;

 private:
  void OnEvent(CommonEvents::UpdateTickSecond) override;
  void OnEvent(MetaEvents::MetaPageEnabled) override;
  Task<> Start();
  /// To the queue of rewards. The flame flies in first.
  void OfferEarnedChest();
  void SettleRound();
  StreakIconInner& Inner() const { return dynamic_cast<StreakIconInner&>(*InnerParent); }

  std::shared_ptr<FeatureHandler> handler_;  ///< none until it has started
  std::int64_t round_ = 0;                   ///< its start
  bool hadTurn_ = false;
};

}  // namespace quillon
