#pragma once
#include <functional>

#include "engine/core/Task.h"
#include "engine/ui/arranging/ScrollView.h"

namespace quillon {

/// Brings what matters to the middle of a scroll view. Points are seen from the lower left corner of its content, in
/// the content's units; positions go from 0 at the left and at the bottom to 1. The game only brings items there, never
/// a plain point.
class UtilsScroll {
 public:
  /// A direction in which nothing is hidden keeps its position.
  static Vec2 CalculateFocusedScrollPosition(const ScrollView& scrollView, Vec2 focusPoint);
  static Vec2 CalculateFocusedScrollPosition(const ScrollView& scrollView, const Object& item);

  // At once.
  static void FocusAtPoint(ScrollView& scrollView, Vec2 focusPoint);
  static void FocusOnItem(ScrollView& scrollView, const Object& item);

  // Gently, in so many ways a second. What has begun goes on to its end.
  using Callback = std::function<void(bool)>;
  static Task<> LerpToScrollPositionRoutine(Ref<ScrollView> scrollView, Vec2 target, float speed,
                                            Callback callback = {});
  static Task<> FocusAtPointRoutine(Ref<ScrollView> scrollView, Vec2 focusPoint, float speed);
  /// Looks where the item is when the delay is over, a frame later at the earliest.
  static Task<> FocusOnItemRoutine(Ref<ScrollView> scrollView, Ref<Object> item, float speed, Callback callback = {},
                                   float delaySeconds = 0);
};

}  // namespace quillon
