#pragma once
#include <cstdint>
#include <optional>
#include <vector>

#include "config/models/events/VeskEndlessConfig.h"
#include "engine/core/Task.h"
#include "engine/draw/animation/SkeletonData.h"
#include "engine/draw/animation/SkeletonView.h"
#include "engine/ui/Text.h"
#include "events/CommonEvents.h"
#include "events/MetaEvents.h"
#include "features/treasure/EndlessOffers.h"
#include "framework/core/EventBus.h"
#include "home/icons/BaseHomeIcon.h"
#include "home/icons/NotificationBadge.h"

namespace quillon {

/// What home shows of the endless treasure, which sleeps: a badge while the next offer is free. A tap opens the chain.
class EndlessTreasureIconInner : public BaseHomeIconInner, public IEventReceiver<CommonEvents::DismissBasePopup> {
 public:
  Ref<quillon::NotificationBadge> NotificationBadge;
  using Members = Fields<Field<&EndlessTreasureIconInner::NotificationBadge>>;

  void SetName() override { IconName = "EndlessTreasure"; }
  void SetWindow(std::int64_t endMs, bool vertical, const EndlessOffers::List& offers);

  void ClickActionIcon() override;
  void OnEnabled() override;

 private:
  void OnEvent(CommonEvents::DismissBasePopup) override { CheckBadge(); }
  void CheckBadge();

  std::int64_t currentEndDate_ = 0;
  bool vertical_ = true;
  EndlessOffers::List endlessOfferDataList_;
};

/// Shows the endless treasure while one of its windows runs. They take turns between the straight chain and the snake,
/// and each begins with the first offer. It sleeps until it is fed, which nothing in the game does.
class EndlessTreasureIconOuter : public BaseHomeIconOuter {
 public:
  Ref<Text> CountDown;
  Ref<SkeletonView> IconSkeleton;
  std::vector<Asset<SkeletonData>> SkeletonDataList;  ///< of the straight chain, and of the snake
  using Self = EndlessTreasureIconOuter;
  using Members = Fields<BaseHomeIconOuter::Members, Field<&Self::CountDown>, Field<&Self::IconSkeleton>,
                         Field<&Self::SkeletonDataList>>;

  void Feed(const VeskEndlessConfig& config);
  /// Locks it below its level. Answers whether it is shown.
  bool CheckOfferValidity();

  bool IsDisabled() override;
  Task<IconInitResponse> InitAction(IconTurn) override { co_return IconInitResponse::Continue; }
  void OnStep() override;

 private:
  void OnEvent(MetaEvents::MetaPageEnabled) override;
  const EndlessOffers::List& Offers() const;
  void CheckTime();

  std::optional<VeskEndlessConfig> config_;
  std::int64_t currentStartDate_ = -1;
  std::int64_t currentEndDate_ = -1;
  bool lockedByLevel_ = false;
  bool vertical_ = true;
};

/// As the icon and the popup write the time that is left.
void ShowTreasureCountdown(Text& text, std::int64_t endMs);

}  // namespace quillon
