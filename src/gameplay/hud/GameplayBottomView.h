#pragma once
#include <vector>

#include "engine/core/Task.h"
#include "engine/scene/References.h"
#include "events/CommonEvents.h"
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

class GameplayBooster;

/// The boosters below the tray.
class GameplayBottomView : public MorvelSubscriber,
                           public IEventReceiver<CommonEvents::InitializeTutorial>,
                           public IEventReceiver<CommonEvents::TutorialCompleted>,
                           public IEventReceiver<CommonEvents::BannerDestroyed> {
 public:
  Ref<Object> Row;      ///< of the boosters
  Ref<Object> Blocker;  ///< lies over all of them while a lesson is about something else
  std::vector<Ref<GameplayBooster>> Boosters;
  using Members = Fields<Field<&GameplayBottomView::Row>, Field<&GameplayBottomView::Blocker>,
                         Field<&GameplayBottomView::Boosters>>;

  /// They come when the tiles have nearly appeared, which takes so many seconds.
  Task<> Animate(float duration, float betweenDelay, float totalTileAnimDuration, bool isQuit);

  void OnCreated() override;
  void OnEvent(CommonEvents::InitializeTutorial e) override;
  void OnEvent(CommonEvents::TutorialCompleted) override;
  void OnEvent(CommonEvents::BannerDestroyed) override;

 private:
  /// So high above its place, in units of the world.
  void LiftRow(float height);

  Vec2 usualPlace_;
};

extern template const ComponentType& ComponentType::Of<GameplayBottomView>();

}  // namespace quillon
