#pragma once
#include <memory>

#include "events/CommonEvents.h"
#include "home/icons/BaseHomeIcon.h"

namespace quillon {

struct VeskDailyGiftConfig;

/// Opens the gift of the day.
class DailyGiftIconInner : public BaseHomeIconInner {
 public:
  using BaseHomeIconInner::Initialize;
  void Initialize(std::shared_ptr<const VeskDailyGiftConfig> config) { config_ = std::move(config); }

  void SetName() override { IconName = "DailyGift"; }
  void ClickActionIcon() override;

 private:
  std::shared_ptr<const VeskDailyGiftConfig> config_;
};

/// Shows the gift's icon on every day on which no box was picked yet.
class DailyGiftIconOuter : public BaseHomeIconOuter, public IEventReceiver<CommonEvents::EntitiesLoaded> {
 public:
  Task<IconInitResponse> InitAction(IconTurn turn) override;

  void OnStep() override;

 private:
  void OnEvent(CommonEvents::EntitiesLoaded) override;
  void OnEvent(MetaEvents::MetaPageEnabled) override;

  bool HasReachedLevel() const;

  std::shared_ptr<const VeskDailyGiftConfig> config_;
  bool levelRequirementMet_ = false;
};

}  // namespace quillon
