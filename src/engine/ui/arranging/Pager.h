#pragma once
#include "engine/tween/Tween.h"
#include "engine/ui/PointerEvent.h"
#include "engine/ui/controls/Signal.h"

namespace quillon {

class ScrollView;

/// Makes the scroll view of the same object come to rest on whole pages: the children of its content, side by side,
/// each as wide as the view. A short fast swipe turns one page, another drag goes to the nearest. Lists on the pages
/// leave it the drags that go across them.
///
///     { "name": "Offers", "ScrollView": { "Content": "Pages" }, "Pager": { "PageChanged": "Dots.Show" }, "children":
///     […] }
class Pager : public Component, public TakesDrag {
 public:
  /// The number of the page that it now goes to.
  Signal<int> PageChanged;
  using Members = Fields<Field<&Pager::PageChanged>>;

  int Page() const { return page_; }  ///< for tests
  int PageCount() const;
  void ChangeToPage(int page);
  using Actions = Methods<Method<&Pager::ChangeToPage>>;

  /// After pages were added or taken away. It notices by itself when its size changes.
  void LayOut();

  void OnStarted() override;
  void OnStep() override;
  void OnDisabled() override;
  void OnDragBegan(const PointerEvent& event) override;
  void OnDrag(const PointerEvent&) override {}
  void OnDragEnded(const PointerEvent& event) override;

 private:
  std::vector<Object*> Pages() const;
  Object* Content() const;
  float Width() const;

  int page_ = 0;
  float laidOutWidth_ = 0;
  bool isDragged_ = false;
  float dragStart_ = 0;
  double dragBegan_ = 0;
  Tween turning_;
};

}  // namespace quillon
