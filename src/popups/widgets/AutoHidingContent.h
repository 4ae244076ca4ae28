#pragma once
#include <vector>

#include "engine/core/Task.h"
#include "engine/scene/References.h"
#include "events/MetaEvents.h"
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

/// Switches off what is on a page of home while that page is off the screen, and on again as soon as it begins to slide
/// in. A large page is switched a few children a frame.
class AutoHidingContent : public MorvelSubscriber,
                          public IEventReceiver<MetaEvents::AllPagesInitialized>,
                          public IEventReceiver<MetaEvents::TabScrolling>,
                          public IEventReceiver<MetaEvents::TabScrollEnd>,
                          public IEventReceiver<MetaEvents::ContentFirstInit> {
 public:
  std::int32_t Index = 0;               ///< of its page
  std::int32_t RoutineBundleCount = 0;  ///< children a frame; 0 for all at once
  Ref<Object> Content;                  ///< whose children are switched
  std::vector<Ref<Object>> ExtraItemsToHide;
  using Members = Fields<Field<&AutoHidingContent::Index>, Field<&AutoHidingContent::RoutineBundleCount>,
                         Field<&AutoHidingContent::Content>, Field<&AutoHidingContent::ExtraItemsToHide>>;

 private:
  void OnEvent(MetaEvents::AllPagesInitialized) override { isBottomBarInitialized_ = true; }
  void OnEvent(MetaEvents::TabScrolling e) override;
  void OnEvent(MetaEvents::TabScrollEnd e) override;
  void OnEvent(MetaEvents::ContentFirstInit e) override;
  void ChangeVisibility(bool isVisible);
  Task<> Apply(bool isVisible);

  bool isVisible_ = false;
  bool isBottomBarInitialized_ = false;
  std::int32_t activeTab_ = -1;
};

}  // namespace quillon
