#pragma once
#include <optional>

#include "engine/core/Ref.h"
#include "engine/ui/PointerEvent.h"

namespace quillon {

class FAScrollSnapBehaviour;

/// A scroll view on one of the pager's pages. A drag that goes across it turns the pages; one that goes along it, or
/// exactly between, is its own.
template <class View>
class InnerScroll : public View {
 public:
  Ref<FAScrollSnapBehaviour> mOuterScrollRect;  ///< without one it keeps every drag

  void OnDragBegan(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnDragEnded(const PointerEvent& event) override;
  void OnDisabled() override;

 protected:
  enum class BeyondPages { Pulls, Holds };  ///< what a drag does where there is no further page
  explicit InnerScroll(BeyondPages beyond) : beyond_(beyond) {}

 private:
  bool IsOuter(const PointerEvent& event) const { return draggingSide_ && draggingSide_->Finger == event.Finger; }
  bool IsHeld(float way) const;

  BeyondPages beyond_;
  std::optional<PointerEvent> draggingSide_;  ///< the first step of the drag that the pager has
};

}  // namespace quillon
