#pragma once
#include "gameplay/board/TileBehaviourBase.h"
#include "gameplay/fever/TileBalloon.h"

namespace quillon {

/// A tile with a balloon on it. Nothing hangs one there today.
class FeverTile final : public TileBehaviourBase {
 public:
  FeverTile(TileItem& tile, TileBalloon& balloon);

  bool ShouldRemoveListenersWhenDisabled() const override { return true; }
  /// Such tiles are picked late.
  void SetPickPriority(bool initialize) override;
  void Collect() override;
  void Dispose() override;
  void KillMaskTween() const;

 private:
  Ref<TileBalloon> tileBalloon_;
};

}  // namespace quillon
