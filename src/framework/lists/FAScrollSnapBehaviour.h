#pragma once
#include "engine/core/ClassState.h"
#include "engine/scene/References.h"
#include "engine/ui/PointerEvent.h"
#include "engine/ui/arranging/ScrollView.h"
#include "engine/ui/controls/Signal.h"
#include "events/CoreEvents.h"
#include "events/MetaEvents.h"
#include "framework/core/MorvelSubscriber.h"
#include "framework/lists/FALoopList.h"
#include "framework/widgets/MorvelButton.h"

namespace quillon {

/// Makes something of a page move as the page slides into place. No page has one.
class FAScrollSnapItem : public Component {
 public:
  Ref<HasValue> Animated;  ///< 1 while the page is shown, 0 from one page's width away
  using Members = Fields<Field<&FAScrollSnapItem::Animated>>;
};

/// The pages of the home screen, side by side: the children of the scroll view's content. A short fast swipe turns one
/// page; after any other drag the nearest one comes to rest. Lists on the pages hand over the drags that go across
/// them.
///
///     { "name": "Home", "ScrollView": { "Content": "Pages" }, "FAScrollSnapBehaviour": { "startingPage": 2 },
///       "children": [ { "name": "Pages", "rect": { "anchor": "stretch" }, "children": […] } ] }
///     { "name": "Shop", "MorvelButton": { "ClickAction": ["FAScrollSnapBehaviour.LerpToPage", 0] } }
class FAScrollSnapBehaviour : public MorvelSubscriber,
                              public TakesDrag,
                              public IEventReceiver<CoreEvents::LockScroll>,
                              public IEventReceiver<CoreEvents::AllowScrollIfNotLocked>,
                              public IEventReceiver<MetaEvents::SetInnerScroll>,
                              public IEventReceiver<MetaEvents::SetInnerLoopScroll> {
 public:
  std::int32_t startingPage = 0;
  float fastSwipeThresholdTime = 0.3f;           ///< a fast swipe takes less
  std::int32_t fastSwipeThresholdDistance = 50;  ///< and goes further, but less than a page
  float decelerationRate = 5;                    ///< the part of its way that a page makes in a second
  bool snapToFirst = false;                      ///< goes to the nearest page at once, instead of gliding first
  float decelarationLimit = 10;                  ///< when it glides slower than this, it goes to the nearest page
  bool centerSelectedItem = true;                ///< a page narrower than the view stands in its middle
  bool forceSize = false;                        ///< each page is as wide as the view, times the next
  float widthMultiplier = 0.6f;
  // Home's layout binds none of the following.
  Ref<MorvelButton> prevButton;  ///< turns a page, like the next; either may be missing
  Ref<MorvelButton> nextButton;
  // Lists that hand over their drags. Those on its pages that are made after it enter themselves.
  std::vector<Ref<FAScrollRect>> innerScrolls;
  std::vector<Ref<FALoopList>> innerLoopScrolls;
  Ref<Object> extraScroll;        ///< moves with the pages, but stands still between pages 2 and 3
  Ref<Object> skeletonCharacter;  ///< comes closer there, and so does the next
  Ref<Object> charBackground;

  // For the bar of tabs.
  Signal<> onScrollStarted;
  Signal<float> onScrolledPercentage;  ///< from 0 for the first page to 1 for the last
  Signal<int> onScrollEnded;           ///< a page has come to rest
  // Nobody hears these.
  Signal<float> onScrolled;    ///< the content's place: 0 for the first page, less for those behind it
  Signal<int> onScrollToPage;  ///< a drag leads to this page
  Signal<> onMouseDown;
  Signal<> onMouseUp;

  using Members =
      Fields<Field<&FAScrollSnapBehaviour::startingPage>, Field<&FAScrollSnapBehaviour::fastSwipeThresholdTime>,
             Field<&FAScrollSnapBehaviour::fastSwipeThresholdDistance>, Field<&FAScrollSnapBehaviour::decelerationRate>,
             Field<&FAScrollSnapBehaviour::snapToFirst>, Field<&FAScrollSnapBehaviour::decelarationLimit>,
             Field<&FAScrollSnapBehaviour::centerSelectedItem>, Field<&FAScrollSnapBehaviour::forceSize>,
             Field<&FAScrollSnapBehaviour::widthMultiplier>, Field<&FAScrollSnapBehaviour::prevButton>,
             Field<&FAScrollSnapBehaviour::nextButton>, Field<&FAScrollSnapBehaviour::innerScrolls>,
             Field<&FAScrollSnapBehaviour::innerLoopScrolls>, Field<&FAScrollSnapBehaviour::extraScroll>,
             Field<&FAScrollSnapBehaviour::skeletonCharacter>, Field<&FAScrollSnapBehaviour::charBackground>,
             Field<&FAScrollSnapBehaviour::onScrolled>, Field<&FAScrollSnapBehaviour::onScrolledPercentage>,
             Field<&FAScrollSnapBehaviour::onScrollToPage>, Field<&FAScrollSnapBehaviour::onScrollStarted>,
             Field<&FAScrollSnapBehaviour::onScrollEnded>, Field<&FAScrollSnapBehaviour::onMouseDown>,
             Field<&FAScrollSnapBehaviour::onMouseUp>>;

  // Whoever knows what the pages show sets these; both may be missing.
  std::function<bool()> MayTurnPages;
  /// Brings the player closer on the way from page 2, where `share` is 0, to page 3, where it is 1.
  std::function<void(Object* character, Object* background, float share)> ZoomToSalon;

  /// The page that is shown, or that the pager goes to. All pagers share the number.
  static int GetCurrentPage() { return *currentPage_; }
  bool IsFirstPage() const { return GetCurrentPage() == 0; }
  bool IsLastPage() const { return GetCurrentPage() + 1 == PageCount(); }
  int PageCount() const { return int(pagePositions_.size()); }

  // Numbers beyond the ends mean the first and the last page.
  void LerpToPage(int page);
  void SetPage(int page);
  // Nothing happens when there is none.
  void NextScreen() { TurnTo(GetCurrentPage() + 1); }
  void PreviousScreen() { TurnTo(GetCurrentPage() - 1); }
  using Actions = Methods<Method<&FAScrollSnapBehaviour::LerpToPage>, Method<&FAScrollSnapBehaviour::SetPage>,
                          Method<&FAScrollSnapBehaviour::NextScreen>, Method<&FAScrollSnapBehaviour::PreviousScreen>>;

  /// Puts the content anywhere, and tells nobody.
  void SetScrollPosition(float position);
  Vec2 Velocity() const { return scroll_ ? scroll_->Velocity : Vec2{}; }

  bool IsLocked() const;
  /// No finger moves it, and it goes nowhere.
  bool IsAtRest() const { return !finger_ && !isLerping_ && !isDecelarating_; }
  /// Its pages have their places.
  bool DidInit() const { return !pagePositions_.empty(); }

  // Nothing in this game calls these.
  void SetLocked(bool isLocked) { isLocked_ = isLocked; }
  bool IsLerping() const { return isLerping_; }

  void OnStarted() override;
  void OnStep() override;
  void OnDisabled() override;
  void OnDragBegan(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnDragEnded(const PointerEvent& event) override;

 private:
  void OnEvent(CoreEvents::LockScroll e) override;
  void OnEvent(CoreEvents::AllowScrollIfNotLocked) override;
  void OnEvent(MetaEvents::SetInnerScroll e) override;
  void OnEvent(MetaEvents::SetInnerLoopScroll e) override;

  Object& Content() const { return *scroll_->Content; }
  float ViewWidth() const { return Content().Parent()->Place().Size().x; }
  float Position() const { return Content().Place().AnchoredPosition().x; }
  void InvokeScrollEvents();
  void PlaceExtraLayer();

  void LayOutPages();
  int NearestPage() const;
  bool IsBeyondEnds() const;
  bool TurnTo(int page);  ///< false when there is no such page
  void GoToNearestPage();
  void LetGo();
  void Lerp();

  static inline ClassState<int> currentPage_;

  Ref<ScrollView> scroll_;
  float laidOutWidth_ = 0;
  std::vector<float> pagePositions_;  ///< of the content, to show each page
  std::int64_t initStartedAt_ = 0;
  bool isLocked_ = false;

  int oldPage_ = 0;
  float lerpTo_ = 0;
  bool isLerping_ = false;
  bool isDecelarating_ = false;
  std::optional<int> finger_;  ///< that drags it
  double dragBegan_ = 0;
};

}  // namespace quillon
