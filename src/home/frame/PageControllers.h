#pragma once

#include <array>
#include <vector>

#include "engine/core/Task.h"
#include "engine/scene/References.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

/// The root of a page of home: its bands at the top, in the middle and at the bottom.
///
///     { "name": "ShopPage", "layout": "HomePageFrame", "children": [ { "name": "Middle", "children": […] } ] }
class PageUIController : public Component {
 public:
  Ref<Text> DummyDummyText;  ///< no page has one
  Ref<Object> TopContentUI;
  Ref<Object> MiddleContentUI;
  Ref<Object> BottomContentUI;

  using Members = Fields<Field<&PageUIController::DummyDummyText>, Field<&PageUIController::TopContentUI>,
                         Field<&PageUIController::MiddleContentUI>, Field<&PageUIController::BottomContentUI>>;

  std::array<Ref<Object>, 3> GetContentUIList() const { return {TopContentUI, MiddleContentUI, BottomContentUI}; }
  /// Has the letters of the player's language ready before the page is seen.
  Task<> LoadDummyDummyFallbackText();
};

/// A page that tells when it is shown for the first time. No layout has one.
class BasePageController : public MorvelSubscriber {
 public:
  std::int32_t PageIndex = 0;

  using Members = Fields<Field<&BasePageController::PageIndex>>;

  void TrySendContentFirstIndexEvent();
  using Actions = Methods<Method<&BasePageController::TrySendContentFirstIndexEvent>>;

 private:
  bool isFirstInitCompleted_ = false;
};

/// A page with tabs of its own, of which one is lit.
class BaseTabPageController : public MorvelSubscriber {
 public:
  std::vector<Ref<Image>> TabImages;
  SpriteRef ActiveBackgroundImage;
  SpriteRef DeactiveBackgroundImage;
  std::int32_t CurrentTab = 0;

  using Members =
      Fields<Field<&BaseTabPageController::TabImages>, Field<&BaseTabPageController::ActiveBackgroundImage>,
             Field<&BaseTabPageController::DeactiveBackgroundImage>, Field<&BaseTabPageController::CurrentTab>>;

  virtual void OnTabClick(int tab) { TabClick(tab); }
  virtual void TabClick(int tab);
  virtual void SwitchTabs(int tab);
  using Actions = Methods<Method<&BaseTabPageController::OnTabClick>>;
};

}  // namespace quillon
