/*
 * Offers the extra slot while the scene doesn't have it active; one answer gates the tap, the
 * button's clickability and its grey look.
 */
#include "gameplay/boosters/PlusOneBooster.h"

#include "gameplay/scene/GameplayScene.h"

namespace quillon {

void PlusOneBooster::ClickActionBooster() {
  if (IsOnOffer()) GameplayBooster::ClickActionBooster();
}

bool PlusOneBooster::CheckUsability(const TileList&, const TileList&) const {
  if (Button) Button->SetClickableStatus(IsOnOffer());
  return IsOnOffer();
}

bool PlusOneBooster::IsOnOffer() const {
  const GameplayScene* scene = GameplayScene::Instance();
  // Without a scene it counts as on offer.
  return !scene || !scene->IsPlusOneActive();
}

void PlusOneBooster::UpdateButton() { SetUnusable(!CheckUsability({}, {})); }

}  // namespace quillon
