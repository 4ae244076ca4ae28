/*
 * Small shared behaviour for pages: loading a font for an optional text, announcing a first
 * showing once, and moving the lit background between tabs.
 */
#include "home/frame/PageControllers.h"

#include "app/Feedback.h"
#include "app/Localizer.h"
#include "events/MetaEvents.h"

namespace quillon {

Task<> PageUIController::LoadDummyDummyFallbackText() {
  if (DummyDummyText) co_await Localizer::Instance()->LoadFontForDummyTextObject(DummyDummyText);
}

void BasePageController::TrySendContentFirstIndexEvent() {
  if (!std::exchange(isFirstInitCompleted_, true)) EventBus<MetaEvents::ContentFirstInit>::Raise({.Index = PageIndex});
}

void BaseTabPageController::TabClick(int tab) {
  PlaySound(Sounds::ButtonPress);
  // `SwitchTabs` still needs the old `CurrentTab` to know which image to darken, so the field
  // changes afterwards.
  SwitchTabs(tab);
  CurrentTab = tab;
}

void BaseTabPageController::SwitchTabs(int tab) {
  if (tab == CurrentTab) return;
  TabImages.at(std::size_t(CurrentTab))->Sprite = DeactiveBackgroundImage;
  TabImages.at(std::size_t(tab))->Sprite = ActiveBackgroundImage;
}

}  // namespace quillon
