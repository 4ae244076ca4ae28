/*
 * Shows or hides a page's content as tabs slide: both pages named by a scroll are shown, and at
 * its end just the one it stopped on. Until the pages are initialized, the first init of any
 * content hides this one.
 */
#include "popups/widgets/AutoHidingContent.h"

namespace quillon {

void AutoHidingContent::OnEvent(MetaEvents::TabScrolling e) {
  ChangeVisibility(Index == e.Index1 || Index == e.Index2);
}

void AutoHidingContent::OnEvent(MetaEvents::TabScrollEnd e) {
  activeTab_ = e.Index;
  ChangeVisibility(Index == e.Index);
}

void AutoHidingContent::OnEvent(MetaEvents::ContentFirstInit e) {
  if (!isBottomBarInitialized_ || (e.Index == Index && Index != activeTab_)) Apply(false);
}

void AutoHidingContent::ChangeVisibility(bool isVisible) {
  if (isBottomBarInitialized_ && isVisible != isVisible_) Apply(isVisible);
}

Task<> AutoHidingContent::Apply(bool isVisible) {
  isVisible_ = isVisible;
  for (const Ref<Object>& item : ExtraItemsToHide) {
    if (item) item->SetActive(isVisible);
  }
  if (!Content) co_return;
  const std::size_t count = Content->Children().size();
  // With bundles of 3 it waits a frame after children 3, 6 and so on. If the number of children
  // changes meanwhile, the loop stops early.
  for (std::size_t i = 0; i < count && Content->Children().size() == count; ++i) {
    Content->Children()[i]->SetActive(isVisible);
    if (RoutineBundleCount != 0 && std::int32_t(i + 1) % RoutineBundleCount == 0)
      co_await NextFrame().Under(LifeToken());
  }
  EventBus<MetaEvents::AutoHidingContentVisibilityChange>::Raise({.IsVisible = isVisible, .Index = Index});
}

}  // namespace quillon
