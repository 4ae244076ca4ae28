#include "gameplay/boosters/PlusOneBooster.h"

#include "gameplay/scene/GameplayScene.h"

namespace quillon {

void PlusOneBooster::ClickActionBooster() {
  if (!IsOnOffer()) return;  // there is nothing to pay for
  GameplayBooster::ClickActionBooster();
  if (!IsOnOffer()) SetUnusable(true);
  UpdateButton();
}

bool PlusOneBooster::CheckUsability(const TileList&, const TileList&) const {
  UpdateButton();
  return IsOnOffer();
}

bool PlusOneBooster::IsOnOffer() const {
  const GameplayScene* scene = GameplayScene::Instance();
  return !scene || !scene->IsPlusOneActive();
}

void PlusOneBooster::UpdateButton() const {
  const GameplayScene* scene = GameplayScene::Instance();
  if (Button) Button->SetClickableStatus(scene && !scene->IsPlusOneActive());
}

}  // namespace quillon
