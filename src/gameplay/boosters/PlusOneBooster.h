#pragma once
#include "framework/widgets/MorvelButton.h"
#include "gameplay/boosters/GameplayBooster.h"

namespace quillon {

/// The button that opens the tray's extra slot. Once that is open, it can't be clicked until the next level.
class PlusOneBooster final : public GameplayBooster {
 public:
  Ref<MorvelButton> Button;
  using Members = Fields<GameplayBooster::Members, Field<&PlusOneBooster::Button>>;

  PlusOneBooster() : GameplayBooster(GameplayBoosterType::PlusOne) {}

  void ClickActionBooster() override;
  /// It can be clicked while the slot is closed.
  void UpdateButton() const;

 private:
  bool CheckUsability(const TileList& tiles, const TileList& heldTiles) const override;
  bool IsOnOffer() const override;
};

}  // namespace quillon
