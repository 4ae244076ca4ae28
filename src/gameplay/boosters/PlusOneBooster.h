#pragma once
#include "framework/widgets/MorvelButton.h"
#include "gameplay/boosters/GameplayBooster.h"

namespace quillon {

/// The button that opens the tray's extra slot. Once that is open, it is grey until the next level, and can't
/// be clicked.
class PlusOneBooster final : public GameplayBooster {
 public:
  Ref<MorvelButton> Button;
  using Members = Fields<GameplayBooster::Members, Field<&PlusOneBooster::Button>>;

  PlusOneBooster() : GameplayBooster(GameplayBoosterType::PlusOne) {}

  void ClickActionBooster() override;
  /// The slot has opened or closed.
  void UpdateButton();

 private:
  bool CheckUsability(const TileList& tiles, const TileList& heldTiles) const override;
  bool IsOnOffer() const override;
};

}  // namespace quillon
