#pragma once
#include <functional>

#include "engine/ui/arranging/RecyclingScrollView.h"

namespace quillon {

class BaseRecyclingController;

/// Where somebody was in a list, to come back to it. Nothing in this game does.
struct ScrollMemory {
  int Index = 0;         ///< the first row that was seen
  Vec2 Offset;           ///< of the content
  float Normalized = 0;  ///< how far the list was scrolled

  void Save(const BaseRecyclingController& controller);
};

/// Brings rows of a list into view. A negative time means at once.
class RecycleScrollerHandler {
 public:
  explicit RecycleScrollerHandler(BaseRecyclingController& controller) : controller_(controller) {}

  void ScrollCellFromTop(int index, float time, RowAt at = RowAt::Start);
  void ScrollToTop(float time) { ScrollCellFromTop(0, time); }
  /// Rows are counted from the last one, and the list is there at once.
  void ScrollCellFromBottom(int index, float time);
  void ScrollToBottom(float time) { ScrollCellFromBottom(0, time); }

  /// Gets slower as it arrives, after one second at a speed of 1.
  void LerpScrollCellFromTop(int index, float speed, std::function<void()> callback = nullptr, RowAt at = RowAt::Start);
  void SetNormalizedPosition(float value);

  // Nothing in this game calls these.
  void LerpScrollToTop(float speed, std::function<void()> callback = nullptr) {
    LerpScrollCellFromTop(0, speed, std::move(callback));
  }
  void LerpScrollToBottom(float time, RowAt at = RowAt::Start);
  void SetScrollVelocity(float velocity);
  void ContinueToScroll(const ScrollMemory& memory);

 private:
  RecyclingScrollView& List() const;

  BaseRecyclingController& controller_;  // which owns this
};

}  // namespace quillon
