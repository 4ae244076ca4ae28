/*
 * Makes a ScrollView rest on whole pages. LayOut puts the switched-on children side by side in the
 * content and the content at page_; OnStep repeats that when the width changes. The pager moves
 * nothing during a drag; the end of the drag picks a page for ChangeToPage, which tweens the
 * content there. page_ is the page aimed at, so it changes before the movement is done.
 */
#include "engine/ui/arranging/Pager.h"

#include "engine/core/Time.h"
#include "engine/tween/Tweens.h"
#include "engine/ui/arranging/LayoutGroup.h"
#include "engine/ui/arranging/ScrollView.h"

namespace quillon {
namespace {

constexpr double FastSwipeSeconds = 0.3;
constexpr float FastSwipeWay = 50;
constexpr float TurningSeconds = 0.35f;

}  // namespace

Object* Pager::Content() const {
  ScrollView* view = Owner().Get<ScrollView>();
  return view ? view->Content.Get() : nullptr;
}

float Pager::Width() const {
  Object* content = Content();
  return content && content->Parent() ? content->Parent()->Place().Size().x : 0;
}

std::vector<Object*> Pager::Pages() const {
  std::vector<Object*> pages;
  if (Object* content = Content()) {
    std::ranges::copy_if(content->Children(), std::back_inserter(pages), &Object::IsSwitchedOn);
  }
  return pages;
}

int Pager::PageCount() const { return int(Pages().size()); }

void Pager::LayOut() {
  Object* content = Content();
  if (!content) return;
  std::vector<Object*> pages = Pages();
  laidOutWidth_ = Width();
  // Pages may have gone since; PageChanged isn't sent when this picks another page.
  page_ = std::clamp(page_, 0, std::max(0, int(pages.size()) - 1));
  // A tween still running would pull the content away from the place set next.
  turning_.Kill();
  PlaceAlong(content->Place(), Axis::Across, -float(page_) * laidOutWidth_, float(pages.size()) * laidOutWidth_);
  for (std::size_t i = 0; i < pages.size(); ++i) {
    PlaceAlong(pages[i]->Place(), Axis::Across, float(i) * laidOutWidth_, laidOutWidth_);
  }
}

void Pager::ChangeToPage(int page) {
  Object* content = Content();
  if (!content) return;
  page = std::clamp(page, 0, std::max(0, PageCount() - 1));
  turning_.Kill();
  // With a width of 400, page 2 and the content at -400, the way is -800 + 400 = -400.
  float way = float(-page) * Width() - content->Place().OffsetMin().x;
  turning_ = Tweens::AnchoredMoveX(*content, content->Place().AnchoredPosition().x + way, TurningSeconds)
                 .Ease(Ease::OutCubic)
                 .RealTime();
  if (std::exchange(page_, page) != page) PageChanged(page);
}

void Pager::OnStarted() {
  if (ScrollView* view = Owner().Get<ScrollView>()) {
    view->IsHorizontal = true;
    view->IsVertical = view->HasInertia = false;
    view->WheelStep = 0;
  }
  LayOut();
}

void Pager::OnStep() {
  if (Width() != laidOutWidth_) LayOut();
}

void Pager::OnDisabled() {
  // A drag cut short here may leave the content between two pages, and OnDragEnded would then do
  // nothing.
  if (std::exchange(isDragged_, false)) LayOut();
}

void Pager::OnDragBegan(const PointerEvent&) {
  ScrollView* view = Owner().Get<ScrollView>();
  if (!Content() || !view->IsActive() || view->IsLocked) return;
  isDragged_ = true;
  dragStart_ = Content()->Place().OffsetMin().x;
  dragBegan_ = Time::RealNow();
  turning_.Kill();
}

void Pager::OnDragEnded(const PointerEvent&) {
  if (!std::exchange(isDragged_, false) || !Content()) return;
  float place = Content()->Place().OffsetMin().x, way = place - dragStart_;
  bool isFast = Time::RealNow() - dragBegan_ < FastSwipeSeconds && std::abs(way) > FastSwipeWay;
  // At -500 with a width of 400 this is 1.25, so page 1; the 1 keeps a width of 0 from dividing.
  int nearest = int(std::lround(-place / std::max(1.f, Width())));
  ChangeToPage(isFast ? page_ + (way < 0 ? 1 : -1) : nearest);
}

}  // namespace quillon
