#include "framework/lists/FAScrollSnapBehaviour.h"

#include "engine/core/Time.h"
#include "engine/ui/Button.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/Selection.h"
#include "framework/core/LogManager.h"
#include "framework/core/MorvelBase.h"
#include "framework/lists/FALoopList.h"
#include "framework/utils/UtilsDate.h"
#include "home/MetaScene.h"

namespace quillon {
namespace {

constexpr float ArrivedWithin = 3.16f;
constexpr int LongWay = 3;  // in pages; made at double speed

bool IsScrollingAllowed() { return MorvelBase::IsGameplay() || *MetaScene::ArePagesInitialized; }

}  // namespace

void FAScrollSnapBehaviour::OnStarted() {
  initStartedAt_ = UtilsDate::CurrentMillisecondUtc();
  scroll_ = Owner().Get<ScrollView>();
  scroll_->IsHorizontal = true;
  scroll_->IsVertical = false;
  scroll_->WheelStep = 0;
  isLocked_ = !MorvelBase::IsInputActive();
  if (isLocked_) scroll_->SetEnabled(false);
}

void FAScrollSnapBehaviour::OnStep() {
  if (ViewWidth() != laidOutWidth_) LayOutPages();
  if (isLerping_) Lerp();
  if (isDecelarating_) {
    InvokeScrollEvents();
    if (std::abs(scroll_->Velocity.x) < decelarationLimit) GoToNearestPage();
  }
}

void FAScrollSnapBehaviour::OnDisabled() {
  if (std::exchange(finger_, {})) GoToNearestPage();
  MorvelSubscriber::OnDisabled();
}

// Places.

void FAScrollSnapBehaviour::LayOutPages() {
  laidOutWidth_ = ViewWidth();
  std::span<Object* const> pages = Content().Children();
  if (pages.empty()) return;
  auto widthOf = [this](const Object& page) {
    return forceSize ? laidOutWidth_ * widthMultiplier : PreferredSizeOf(page).x;
  };
  float first = widthOf(*pages.front());
  float side = centerSelectedItem ? float(int(laidOutWidth_ - first) / 2) : 0, start = side;
  bool isInit = !DidInit();
  pagePositions_.clear();
  for (Object* page : pages) {
    float width = widthOf(*page);
    PlaceAlong(page->Place(), Axis::Across, start, width);
    pagePositions_.push_back(side - start);
    start += width;
  }
  Transform& content = Content().Place();
  content.SetPivot({0, content.Pivot().y});
  PlaceAlong(content, Axis::Across, 0, start + side);
  if (extraScroll && forceSize) extraScroll->Place().SetSize({first, extraScroll->Place().Size().y});

  SetPage(isInit ? startingPage : GetCurrentPage());
  if (isInit) {
    LogManager::LogAll("Bottom Bar Init completed in ms: ", UtilsDate::CurrentMillisecondUtc() - initStartedAt_);
  }
}

int FAScrollSnapBehaviour::NearestPage() const {
  auto distance = [this](float position) { return std::abs(position - Position()); };
  return int(std::ranges::min_element(pagePositions_, {}, distance) - pagePositions_.begin());
}

void FAScrollSnapBehaviour::SetPosition(float position) {
  Transform& content = Content().Place();
  content.SetAnchoredPosition({position, content.AnchoredPosition().y});
}

void FAScrollSnapBehaviour::InvokeScrollEvents() {
  float position = Position(), first = pagePositions_.front(), last = pagePositions_.back();
  onScrolled(position);

  float pageWidth = PageCount() > 1 ? first - pagePositions_[1] : 0;
  for (int i = 0; i < PageCount() && pageWidth > 0; ++i) {
    auto* item = Content().Children()[std::size_t(i)]->Get<FAScrollSnapItem>();
    float away = std::abs(position - pagePositions_[std::size_t(i)]) / pageWidth;
    if (item && item->Animated) item->Animated->SetValue(std::max(0.f, 1 - away));
  }
  if (extraScroll && PageCount() > LongWay) {
    Transform& extra = extraScroll->Place();
    float still = std::clamp(position, pagePositions_[3], pagePositions_[2]);
    extra.SetAnchoredPosition({position - still, extra.AnchoredPosition().y});
  }

  float share = first == last ? 0 : std::clamp((position - first) / (last - first), 0.f, 1.f);
  onScrolledPercentage(PageCount() > 1 ? share : 1);
}

// Going to a page.

void FAScrollSnapBehaviour::SetPage(int page) {
  if (!DidInit()) return;
  isLerping_ = isDecelarating_ = false;
  *currentPage_ = std::clamp(page, 0, PageCount() - 1);
  SetPosition(pagePositions_[std::size_t(GetCurrentPage())]);
  InvokeScrollEvents();
}

void FAScrollSnapBehaviour::LerpToPage(int page) {
  if (!DidInit()) return;
  isLerping_ = true;
  isDecelarating_ = false;
  scroll_->Velocity = {};  // or it would glide past
  oldPage_ = std::exchange(*currentPage_, std::clamp(page, 0, PageCount() - 1));
}

void FAScrollSnapBehaviour::TurnTo(int page) {
  if (page < 0 || page >= PageCount()) return;
  LerpToPage(page);
  onScrollStarted();
  onScrollToPage(page);
}

void FAScrollSnapBehaviour::GoToNearestPage() {
  int page = NearestPage();
  onScrollToPage(page);
  LerpToPage(page);
}

void FAScrollSnapBehaviour::Lerp() {
  float to = pagePositions_[std::size_t(GetCurrentPage())], way = to - Position();
  float haste = std::abs(GetCurrentPage() - oldPage_) >= LongWay ? 2 : 1;
  way *= 1 - std::clamp(haste * decelerationRate * Time::Delta(), 0.f, 1.f);
  isLerping_ = std::abs(way) >= ArrivedWithin;
  SetPosition(isLerping_ ? to - way : to);
  InvokeScrollEvents();
  if (!isLerping_) onScrollEnded(GetCurrentPage());
}

// Fingers.

void FAScrollSnapBehaviour::OnDragBegan(const PointerEvent& event) {
  if (IsLocked() || finger_ || !DidInit()) return;
  // Who holds a button doesn't want another page.
  Object* held = Selection::Current();
  scroll_->IsHorizontal = !held || !held->Get<Button>();
  if (!scroll_->IsHorizontal) return;
  finger_ = event.Finger;
  dragBegan_ = Time::RealNow();
  dragStart_ = Position();
  isLerping_ = isDecelarating_ = false;
  onScrollStarted();
  onMouseDown();
}

void FAScrollSnapBehaviour::OnDrag(const PointerEvent& event) {
  if (finger_ == event.Finger) InvokeScrollEvents();
}

void FAScrollSnapBehaviour::OnDragEnded(const PointerEvent& event) {
  scroll_->IsHorizontal = true;
  if (finger_ != event.Finger) return;
  finger_.reset();
  onMouseUp();
  float position = Position(), way = dragStart_ - position;
  bool isFast = Time::RealNow() - dragBegan_ < fastSwipeThresholdTime &&
                std::abs(way) > float(fastSwipeThresholdDistance) && std::abs(way) < laidOutWidth_;
  if (isFast && !(way > 0 ? IsLastPage() : IsFirstPage())) {
    way > 0 ? NextScreen() : PreviousScreen();
  } else if (isFast && (position > pagePositions_.front() || position < pagePositions_.back())) {
    // There is no further page: the scroll view brings the last one back.
  } else if (snapToFirst) {
    GoToNearestPage();
  } else {
    isDecelarating_ = true;
  }
}

// Locks.

bool FAScrollSnapBehaviour::IsLocked() const { return isLocked_ || !IsScrollingAllowed(); }

void FAScrollSnapBehaviour::OnEvent(CoreEvents::LockScroll e) {
  if (!scroll_) return;
  isLocked_ = e.Lock;
  scroll_->SetEnabled(!IsLocked());
  LogManager::Log("Scroll lock state changed: ", IsLocked() ? "Locked" : "Unlocked");
  if (IsLocked() && std::exchange(finger_, {})) GoToNearestPage();  // it has lost the pages
}

void FAScrollSnapBehaviour::OnEvent(CoreEvents::AllowScrollIfNotLocked) {
  if (!scroll_ || IsLocked()) return;
  scroll_->SetEnabled(true);
  LogManager::Log("Allowed scroll.");
}

void FAScrollSnapBehaviour::OnEvent(MetaEvents::SetInnerScroll e) {
  if (e.ScrollRect->Owner().IsChildOf(Owner())) e.ScrollRect->mOuterScrollRect = this;
}

void FAScrollSnapBehaviour::OnEvent(MetaEvents::SetInnerLoopScroll e) {
  if (e.LoopList->Owner().IsChildOf(Owner())) e.LoopList->mOuterScrollRect = this;
}

}  // namespace quillon
