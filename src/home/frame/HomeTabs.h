#pragma once

#include <optional>

#include "engine/core/ClassState.h"
#include "engine/tween/Tween.h"
#include "events/MetaEvents.h"
#include "framework/lists/FAScrollSnapBehaviour.h"

namespace quillon {

/// The bar of tabs along the lower edge of home. It is there on the main screen only, and whenever it leaves, the pages
/// go back to the main one.
class HomeTabs : public MorvelSubscriber,
                 public IEventReceiver<MetaEvents::MetaSetUIElementTransition>,
                 public IEventReceiver<MetaEvents::SetMainSceneType>,
                 public IEventReceiver<MetaEvents::GoToHomePage>,
                 public IEventReceiver<MetaEvents::TabScrollEnd>,
                 public IEventReceiver<MetaEvents::AllPagesInitialized> {
 public:
  /// That is, the middle one. Without tabs there is no other.
  static bool IsMainPageInFront();
  /// Nobody pulls at them, or waits for another.
  static bool ArePagesAtRest();
  /// A tab was tapped whose page hasn't been brought in yet.
  static bool IsPageAwaited();

  Ref<FAScrollSnapBehaviour> Pager;

  using Members = Fields<Field<&HomeTabs::Pager>>;

  void TabClicked(int page);
  using Actions = Methods<Method<&HomeTabs::TabClicked>>;

  void OnCreated() override;

 private:
  void OnEvent(MetaEvents::MetaSetUIElementTransition e) override { Slide(e.Hide, e.Instant); }
  void OnEvent(MetaEvents::SetMainSceneType e) override;
  void OnEvent(MetaEvents::GoToHomePage) override { TurnTo(Pager->startingPage); }
  void OnEvent(MetaEvents::TabScrollEnd e) override;
  void OnEvent(MetaEvents::AllPagesInitialized) override;

  void Slide(bool hide, bool instant);
  void TurnTo(int page);
  float HiddenY() const;

  static inline ClassState<Ref<HomeTabs>> instance_;
  Tween slide_;
  int restingPage_ = 0;
  std::optional<int> awaitedPage_;
};

}  // namespace quillon
