#pragma once
#include <cstdint>
#include <functional>

#include "engine/scene/References.h"
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

class SubOfferView;

/// A strip inside a popup, with an offer or news of its own. Those of a popup lie side by side, lower priorities first.
/// Only `LevelStartPopup` and `LifePopup` have some, which nothing in this game opens.
class BaseSubOffer : public MorvelSubscriber {
 public:
  /// Fills a strip; it may be called more than once.
  using SubOfferAction = std::function<void(BaseSubOffer& strip)>;

  Ref<Object> UIContainer;
  std::int32_t Priority = 0;
  using Members = Fields<Field<&BaseSubOffer::UIContainer>, Field<&BaseSubOffer::Priority>>;

  virtual int CompareTo(const BaseSubOffer* other) const {
    if (other == this) return 0;
    return other ? (Priority > other->Priority) - (Priority < other->Priority) : 1;
  }

  void InitializeActions(SubOfferAction initializeAction, SubOfferView& view);
  void InitializeSubOffer();
  /// Shows it, and fills it.
  void Enable();
  /// Hides it, and takes it out of its list for good.
  void Disable(bool updateScrollView);
  void DestroyAction(bool updateScrollView);

 private:
  SubOfferAction initializeAction_;
  Ref<SubOfferView> subOfferView_;
};

}  // namespace quillon
