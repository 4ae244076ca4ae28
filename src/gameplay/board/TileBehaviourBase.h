#pragma once
#include "data/levels/GridData.h"
#include "engine/core/Ref.h"
#include "framework/core/EventBus.h"

namespace quillon {

class TileItem;

/// What makes a tile more than a face: a cage, a curtain, a tether. Nothing gives one to a tile yet.
class TileBehaviourBase : public virtual IEventReceiverBase {
 public:
  explicit TileBehaviourBase(Ref<TileItem> tile) : TileBase(tile) {}
  TileBehaviourBase(const TileBehaviourBase&) = delete;
  ~TileBehaviourBase() override = default;

  /// True for one that hears events.
  virtual bool ShouldRemoveListenersWhenDisabled() const { return false; }
  virtual void Init();
  virtual void Dispose();
  /// The tile is taken.
  virtual void Collect() {}
  /// The one beside it is taken.
  virtual void NeighbourCollected(Direction /*side*/) {}
  virtual void SetPickPriority(bool /*initialize*/) {}

 protected:
  Ref<TileItem> TileBase;

 private:
  bool isRegistered_ = false;
};

}  // namespace quillon
