/*
 * Lays pages side by side and brings one of them to rest after each drag. OnStep lays them out
 * when the view's width changes; until that has filled pagePositions_, requests to move are
 * ignored. From then on a finger holds the pages, they glide with the scroll view, or Lerp takes
 * them to a page, and OnStep drives the last two. Positions are those of the content, so they fall
 * as page numbers rise. Inner lists learn of the pager at its start or through events.
 */
#include "framework/lists/FAScrollSnapBehaviour.h"

#include "engine/core/Time.h"
#include "engine/ui/Selection.h"
#include "engine/ui/arranging/LayoutGroup.h"
#include "framework/core/LogManager.h"
#include "framework/core/MorvelBase.h"
#include "framework/utils/UtilsDate.h"

namespace quillon {
namespace {

// Lerp covers only a part of the remaining way in each frame and would hardly ever arrive by
// itself, so the last bit is skipped.
constexpr float ArrivedWithin = 3.16f;  // units
constexpr int LongWay = 3;              // in pages; made at double speed

}  // namespace

void FAScrollSnapBehaviour::OnStarted() {
  initStartedAt_ = UtilsDate::CurrentMillisecondUtc();
  scroll_ = Owner().Get<ScrollView>();
  scroll_->IsHorizontal = true;
  scroll_->IsVertical = false;
  scroll_->WheelStep = 0;
  isLocked_ = !MorvelBase::IsInputActive();
  scroll_->SetEnabled(!IsLocked());

  auto adopt = [this](const auto& lists) {
    for (const auto& list : lists) {
      if (list) list->mOuterScrollRect = this;
    }
  };
  adopt(innerScrolls);
  adopt(innerLoopScrolls);
  if (prevButton) prevButton->ClickAction.Add([this] { PreviousScreen(); }, this);
  if (nextButton) nextButton->ClickAction.Add([this] { NextScreen(); }, this);
}

void FAScrollSnapBehaviour::OnStep() {
  if (ViewWidth() != laidOutWidth_) LayOutPages();
  // The scroll view has measured their way to a page under a finger that holds a button, and would glide on from there.
  if (DidInit() && !finger_ && !isDecelarating_ && !IsBeyondEnds()) scroll_->Velocity = {};
  if (isLerping_) Lerp();
  // Listeners follow the glide in each frame. Once it is slow enough, GoToNearestPage ends this
  // state and starts a lerp.
  if (isDecelarating_) {
    InvokeScrollEvents();
    if (std::abs(scroll_->Velocity.x) < decelarationLimit) GoToNearestPage();
  }
}

void FAScrollSnapBehaviour::OnDisabled() {
  LetGo();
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
  // In a view 1000 wide with pages of 600, `side` is 200. The pages start at 200, 800 and 1400,
  // their positions are 0, -600 and -1200, and the content is 2200 wide.
  float side = centerSelectedItem ? float(int(laidOutWidth_ - first) / 2) : 0, start = side;
  // Must be read before pagePositions_ is cleared, because DidInit only looks whether it is empty.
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

  // Read before SetPage, which resets both flags. A new layout cuts a move short, and those who
  // wait for its end must still hear of it.
  const bool wasOnItsWay = isLerping_ || isDecelarating_;
  SetPage(isInit ? startingPage : GetCurrentPage());
  if (wasOnItsWay) onScrollEnded(GetCurrentPage());
  if (isInit) {
    LogManager::LogAll("Bottom Bar Init completed in ms: ", UtilsDate::CurrentMillisecondUtc() - initStartedAt_);
  }
}

int FAScrollSnapBehaviour::NearestPage() const {
  auto distance = [this](float position) { return std::abs(position - Position()); };
  // Halfway between two pages the earlier one wins: with positions 0 and -600, -300 gives page 0.
  return int(std::ranges::min_element(pagePositions_, {}, distance) - pagePositions_.begin());
}

bool FAScrollSnapBehaviour::IsBeyondEnds() const {
  return Position() > pagePositions_.front() || Position() < pagePositions_.back();
}

void FAScrollSnapBehaviour::SetScrollPosition(float position) {
  Transform& content = Content().Place();
  content.SetAnchoredPosition({position, content.AnchoredPosition().y});
}

void FAScrollSnapBehaviour::InvokeScrollEvents() {
  float position = Position(), first = pagePositions_.front(), last = pagePositions_.back();
  onScrolled(position);

  std::span<Object* const> pages = Content().Children();
  // Taken from the first two pages: with positions 0 and -600, at -150 the first page's item gets
  // 0.75 and the second's 0.25. A single page has no neighbour, and 1 keeps the division valid.
  float pageWidth = PageCount() > 1 ? first - pagePositions_[1] : 1;
  for (std::size_t i = 0; i < std::min(pages.size(), pagePositions_.size()); ++i) {
    auto* item = pages[i]->Get<FAScrollSnapItem>();
    float away = std::abs(position - pagePositions_[i]) / pageWidth;
    if (item && item->Animated) item->Animated->SetValue(std::max(0.f, 1 - away));
  }
  PlaceExtraLayer();

  // Equal ends would divide by zero. From 0 to -1200, a position of -300 gives 0.25; a single page
  // reports 1.
  float share = first == last ? 0 : std::clamp((position - first) / (last - first), 0.f, 1.f);
  onScrolledPercentage(PageCount() > 1 ? share : 1);
}

/// For a home of four pages, where the character is made over on the last one. This game has three.
void FAScrollSnapBehaviour::PlaceExtraLayer() {
  if (PageCount() < 4) return;
  // The later page has the smaller position, so `salon` is the lower bound. With pages of 600,
  // home is -1200 and salon -1800: at -1500 the extra layer stands at 0 and the share is 0.5,
  // while at -900 the layer is at 300 and the share is 0.
  float home = pagePositions_[2], salon = pagePositions_[3], still = std::clamp(Position(), salon, home);
  if (extraScroll) {
    Transform& extra = extraScroll->Place();
    extra.SetAnchoredPosition({Position() - still, extra.AnchoredPosition().y});
  }
  if (ZoomToSalon) ZoomToSalon(skeletonCharacter.Get(), charBackground.Get(), (still - home) / (salon - home));
}

// Going to a page.

void FAScrollSnapBehaviour::SetPage(int page) {
  // Without positions there is nowhere to go. The first layout then starts at startingPage,
  // whatever was asked before.
  if (!DidInit()) return;
  isLerping_ = isDecelarating_ = false;
  scroll_->Velocity = {};  // a window that has just grown has begun to pull the pages along
  *currentPage_ = std::clamp(page, 0, PageCount() - 1);
  SetScrollPosition(pagePositions_[std::size_t(GetCurrentPage())]);
  InvokeScrollEvents();
}

void FAScrollSnapBehaviour::LerpToPage(int page) {
  if (!DidInit()) return;
  isLerping_ = true;
  isDecelarating_ = false;
  scroll_->Velocity = {};  // or it would glide past
  // The shown number changes at once, not on arrival. The old one is kept so that Lerp can tell
  // how long the way is.
  oldPage_ = std::exchange(*currentPage_, std::clamp(page, 0, PageCount() - 1));
  lerpTo_ = pagePositions_[std::size_t(GetCurrentPage())];
}

bool FAScrollSnapBehaviour::TurnTo(int page) {
  // Unlike LerpToPage it refuses numbers beyond the ends, so that OnDragEnded can tell a swipe
  // past the last page from a turn.
  if (page < 0 || page >= PageCount()) return false;
  LerpToPage(page);
  onScrollStarted();
  onScrollToPage(page);
  return true;
}

void FAScrollSnapBehaviour::GoToNearestPage() {
  int page = NearestPage();
  onScrollToPage(page);
  LerpToPage(page);
}

/// Takes the pages from the finger. They don't stay between two.
void FAScrollSnapBehaviour::LetGo() {
  finger_.reset();
  // A lerp already leads to a page and is left to finish.
  if (!DidInit() || isLerping_) return;
  float off = pagePositions_[std::size_t(NearestPage())] - Position();
  // One unit or less counts as resting, so no signals are raised for it.
  if (std::abs(off) > 1) GoToNearestPage();
}

void FAScrollSnapBehaviour::Lerp() {
  float way = lerpTo_ - Position();
  float haste = std::abs(GetCurrentPage() - oldPage_) >= LongWay ? 2 : 1;
  // At a rate of 5 and a frame of 0.02 s, a tenth of the way is made: from 0 towards -600 the page
  // gets to -60. Over three pages or more it is a fifth. The clamp keeps a long frame from
  // overshooting.
  way *= 1 - std::clamp(haste * decelerationRate * Time::Delta(), 0.f, 1.f);
  isLerping_ = std::abs(way) >= ArrivedWithin;
  SetScrollPosition(isLerping_ ? lerpTo_ - way : lerpTo_);
  InvokeScrollEvents();
  if (!isLerping_) onScrollEnded(GetCurrentPage());
}

// Fingers.

void FAScrollSnapBehaviour::OnDragBegan(const PointerEvent& event) {
  // A second finger is ignored while the first one drags.
  if (IsLocked() || finger_ || !DidInit()) return;
  // A player who holds a button doesn't want another page.
  const Object* held = Selection::Current();
  scroll_->IsHorizontal = !held || !held->Get<Button>();
  if (!scroll_->IsHorizontal) return;
  finger_ = event.Finger;
  dragBegan_ = Time::RealNow();
  isLerping_ = isDecelarating_ = false;
  onScrollStarted();
  onMouseDown();
}

void FAScrollSnapBehaviour::OnDrag(const PointerEvent& event) {
  if (finger_ == event.Finger) InvokeScrollEvents();
}

void FAScrollSnapBehaviour::OnDragEnded(const PointerEvent& event) {
  // Comes before the check of the finger: a drag refused because of a held button never set
  // finger_, and sideways scrolling would stay off.
  scroll_->IsHorizontal = true;
  if (finger_ != event.Finger) return;
  finger_.reset();
  onMouseUp();
  // The finger's way, since the pages have hardly followed a very fast one.
  Affine toUnits = Place().World().Inverse();
  // Positive when the finger went left, which leads to the next page: from 400 to 250 the way is
  // 150.
  float way = (toUnits * View::ToWorld(event.Start) - toUnits * event.WorldPosition()).x;
  bool isFast = Time::RealNow() - dragBegan_ < fastSwipeThresholdTime &&
                std::abs(way) > float(fastSwipeThresholdDistance) && std::abs(way) < laidOutWidth_;
  // Counts from the current page, not the nearest. If the swipe caught a turn under way, that is
  // already its target, so quick swipes add up.
  if (isFast && TurnTo(GetCurrentPage() + (way > 0 ? 1 : -1))) return;
  if (isFast && IsBeyondEnds()) return;  // there is no further page, and the scroll view brings this one back
  if (snapToFirst) {
    GoToNearestPage();
  } else {
    isDecelarating_ = true;
  }
}

// Locks.

bool FAScrollSnapBehaviour::IsLocked() const { return isLocked_ || (MayTurnPages && !MayTurnPages()); }

void FAScrollSnapBehaviour::OnEvent(CoreEvents::LockScroll e) {
  // Before OnStarted there is no scroll view to lock; OnStarted takes the state from
  // IsInputActive.
  if (!scroll_) return;
  isLocked_ = e.Lock;
  // Asks IsLocked rather than the event, since MayTurnPages can still forbid scrolling after an
  // unlock.
  scroll_->SetEnabled(!IsLocked());
  LogManager::Log("Scroll lock state changed: ", IsLocked() ? "Locked" : "Unlocked");
  if (IsLocked()) LetGo();
}

void FAScrollSnapBehaviour::OnEvent(CoreEvents::AllowScrollIfNotLocked) {
  // Leaves isLocked_ alone. It only enables the view again, for instance when MayTurnPages has
  // changed its answer.
  if (!scroll_ || IsLocked()) return;
  scroll_->SetEnabled(true);
  LogManager::Log("Allowed scroll.");
}

void FAScrollSnapBehaviour::OnEvent(MetaEvents::SetInnerScroll e) {
  // The event reaches other receivers too, so only views beneath this pager are taken.
  if (e.ScrollRect->Owner().IsChildOf(Owner())) e.ScrollRect->mOuterScrollRect = this;
}

void FAScrollSnapBehaviour::OnEvent(MetaEvents::SetInnerLoopScroll e) {
  if (e.LoopList->Owner().IsChildOf(Owner())) e.LoopList->mOuterScrollRect = this;
}

}  // namespace quillon
