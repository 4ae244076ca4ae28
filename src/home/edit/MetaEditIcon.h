#pragma once
#include <cstdint>
#include <functional>
#include <optional>
#include <vector>

#include "events/CommonEvents.h"
#include "framework/widgets/MorvelCircularProgressBar.h"
#include "home/icons/NotificationBadge.h"
#include "home/icons/TokenIcon.h"

namespace quillon {

/// The button that leads from home to the make-over. Its ring shows how near the player's stars are to the cheapest
/// open task, and a badge beats when they are enough. The stars of a win fly into it.
class MetaEditIconInner : public TokenIconInner,
                          public IEventReceiver<MetaEvents::MetaPageEnabled>,
                          public IEventReceiver<MetaEvents::SetMainSceneType> {
 public:
  std::vector<Ref<Image>> Tokens;
  Ref<MorvelCircularProgressBar> ProgressBar;
  Ref<NotificationBadge> Notif;
  Color insideColor{118 / 255.0f, 67 / 255.0f, 28 / 255.0f, 1};
  using Members = Fields<Field<&MetaEditIconInner::Tokens>, Field<&MetaEditIconInner::ProgressBar>,
                         Field<&MetaEditIconInner::Notif>, Field<&MetaEditIconInner::insideColor>>;

  void Initialize() { SetProgress(FillMode::AtOnce); }
  void SetName() override { IconName = "MetaEdit"; }
  void ClickActionIcon() override;

  /// Stars that have yet to fly in are left out, or, animated, are seen to come.
  void SetProgress(FillMode mode);
  /// As many as it has pictures for; `callback` runs when the last has arrived.
  Task<> AnimateToken(std::function<void()> callback, std::int32_t count);
  /// The player's stars are enough for an open task.
  static bool CanPay();

 private:
  void OnEvent(MetaEvents::MetaPageEnabled) override { SetProgress(FillMode::AtOnce); }
  void OnEvent(MetaEvents::SetMainSceneType e) override;

  /// None without an open task.
  static std::optional<std::int32_t> LowestCost();
  void SetNotification(std::int32_t currentStars, std::int32_t minCost) const;
};

/// Shows that button from the level on at which the make-over begins.
class MetaEditIconOuter : public BaseHomeIconOuter,
                          public IEventReceiver<CommonEvents::EntitiesLoaded>,
                          public IEventReceiver<MetaEvents::SetMetaEditIcon> {
 public:
  Ref<Image> Background;
  Ref<Image> Progress;
  using Members =
      Fields<BaseHomeIconOuter::Members, Field<&MetaEditIconOuter::Background>, Field<&MetaEditIconOuter::Progress>>;

  Task<IconInitResponse> InitAction(IconTurn turn) override;
  /// It invites to spend stars.
  bool IsTooltipBlocked() const override {
    return BaseHomeIconOuter::IsTooltipBlocked() || !MetaEditIconInner::CanPay();
  }
  /// Shows or hides it by the player's level, and tells which.
  bool CheckUnlock();

  void OnCreated() override;

 private:
  void OnEvent(CommonEvents::EntitiesLoaded) override;
  void OnEvent(MetaEvents::MetaPageEnabled) override { CheckUnlock(); }
  void OnEvent(MetaEvents::SetMetaEditIcon e) override;
  MetaEditIconInner& Inner() const { return dynamic_cast<MetaEditIconInner&>(*InnerParent); }

  bool initialized_ = false;
};

}  // namespace quillon
