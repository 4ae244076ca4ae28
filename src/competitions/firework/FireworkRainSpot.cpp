/*
 * Shows on a slot of the tray how many fireworks it is worth, and sends a sticker with that number
 * into the air on demand. Initialize dresses the spot and starts filling the pool. SpawnFirework
 * then takes a sticker out, launches its flight and has PutBack return it when the flight ends.
 * PoolList holds the stickers that are out, and both the end of a flight and ClearSpawnedFireworks
 * go through PutBack.
 */
#include "competitions/firework/FireworkRainSpot.h"

#include "competitions/firework/FireworkRainAssetHolder.h"
#include "engine/tween/Tweens.h"
#include "rewards/flights/Landing.h"

namespace quillon {

void FireworkRainSticker::Initialize(SpriteRef sprite, std::int32_t count) {
  Image->Sprite = sprite;
  CountText->SetContent(JoinText("+", count));
}

void FireworkRainSpot::Initialize(const Setup& setup, const FireworkRainAssetHolder& assets) {
  Place().SetPosition(setup.Position);
  // The flag is set before the pool is filled, so a later Initialize dresses the spot anew without
  // starting a second filling.
  if (!std::exchange(hasPool_, true)) InitObjectPool();
  count_ = setup.Count;
  CountText->SetContent(JoinText("+", count_));
  fireworkSticker_ = assets.GameplayCurrency;
  Currency->Sprite = assets.GameplaySpotCurrency;
  Background->Sprite = setup.IsLast ? assets.GameplaySpecialSpotExtra : assets.GameplaySpecialSpot;
  Tweens::Fade(CanvasGroup, 1, 0.25f);
  // Scales from the size kept at creation, not from the current one, so repeated calls don't add
  // up: 0.5 given twice still gives half.
  Place().SetLocalScale({localScale_.x * setup.Scale, localScale_.y * setup.Scale, 0});
}

Task<> FireworkRainSpot::InitObjectPool() {
  std::vector<PoolableType> kinds{{.TypeName = "RewardedFirework",
                                   .Template = FireworkRainStickerTemplate->Owner(),
                                   .SortingTag = "Untagged",
                                   .InitSize = 3,
                                   .AutoExpand = true}};
  co_await ItemPool->Initialize(std::move(kinds));
  co_await NextFrame();
}

FireworkRainSticker* FireworkRainSpot::GetFireworkSticker() {
  Object* taken = ItemPool->Generate(FireworkRainStickerTemplate->Owner());
  if (!taken) return nullptr;
  taken->SetParent(&Owner(), Keep::LocalPlace);
  // A sticker may have flown before, so its place, scale and alpha are set back for the next
  // flight.
  taken->Place().SetAnchoredPosition({0, 30});
  taken->Place().SetLocalScale(0);
  taken->Get<quillon::CanvasGroup>()->Alpha = 1;
  return PoolList.emplace_back(taken->Get<FireworkRainSticker>()).Get();
}

void FireworkRainSpot::SpawnFirework() {
  FireworkRainSticker* sticker = GetFireworkSticker();
  if (!sticker) return;
  sticker->Initialize(fireworkSticker_, count_);
  sticker->Owner().SetActive(true);
  PlaySound(Sounds::TokenCollide);
  if (!RewardAnimationLoop) return;
  sticker->Flight = RewardAnimationLoop->StartAnim(sticker->Owner(), sticker->Owner().Get<quillon::CanvasGroup>());
  sticker->Flight.OnEnded([this, flown = Ref(*sticker)] { PutBack(flown); }, this);
}

void FireworkRainSpot::ClearSpawnedFireworks() {
  while (!PoolList.empty()) PutBack(PoolList.back());
}

// The sticker comes by value because ClearSpawnedFireworks passes an element of PoolList, which
// the erase removes. One that is no longer in the list has been put back already, and a second
// call for it does nothing.
void FireworkRainSpot::PutBack(Ref<FireworkRainSticker> sticker) {
  if (!std::erase(PoolList, sticker) || !sticker) return;
  sticker->Flight.Kill();
  sticker->Owner().SetActive(false);
  ItemPool->DisableObject(sticker->Owner());
  sticker->Owner().SetParent(&ItemPool->Owner(), Keep::LocalPlace);
}

}  // namespace quillon
