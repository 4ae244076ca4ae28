#pragma once
#include "engine/ui/arranging/RecyclingScrollView.h"
#include "framework/lists/FAScrollSnapBehaviour.h"
#include "framework/lists/InnerScroll.h"

namespace quillon {

/// A list of any length on one of the home pages. It tells the pager that it is there.
class FALoopList : public InnerScroll<RecyclingScrollView> {
 public:
  using Members = Fields<RecyclingScrollView::Members, Field<&FALoopList::mOuterScrollRect>>;
  void OnCreated() override;
  /// During a level nobody drags it.
  void OnDragBegan(const PointerEvent& event) override;

 protected:
  FALoopList() : InnerScroll(BeyondPages::Holds) {}
};

/// One that scrolls up and down.
class FALoopVerticalList : public FALoopList {
 public:
  void OnCreated() override;
};

/// One that scrolls sideways. No layout has one.
class FALoopHorizantalList : public FALoopList {
 public:
  void OnCreated() override;
};

/// For rows of several kinds, in a pager that its layout would name. No layout has one.
class FALoopVerticalListMulti : public InnerScroll<RecyclingScrollView> {
 public:
  using Members = Fields<RecyclingScrollView::Members, Field<&FALoopVerticalListMulti::mOuterScrollRect>>;
  FALoopVerticalListMulti() : InnerScroll(BeyondPages::Holds) {}
  void OnCreated() override;
};

/// A plain scroll view on one of the home pages. No page has one.
class FAScrollRect : public InnerScroll<ScrollView> {
 public:
  FAScrollRect() : InnerScroll(BeyondPages::Pulls) {}
  void OnCreated() override;
};

}  // namespace quillon
