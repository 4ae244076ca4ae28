/*
 * Draws single prizes, and the bubble that lines several of them up. Each picture goes through
 * ShowPicture, which clears the view first; Show then switches on the parts that its kind of prize
 * needs. PrizeBubble gives each of its slots one PrizeView, fits its width to their number, and
 * can swap the row for a warning.
 */
#include "features/checkpoints/PrizeView.h"

#include <algorithm>

#include "engine/core/Text.h"
#include "engine/draw/Sprite.h"
#include "events/kinds/BoosterTypes.h"
#include "events/kinds/CurrencyType.h"
#include "framework/utils/UtilsScreen.h"
#include "rewards/Countdown.h"
#include "rewards/WaitingRewards.h"
#include "rewards/flights/Landing.h"

namespace quillon {

void PrizeView::Show(const Prize& prize, One one) {
  const bool isCoin = std::holds_alternative<CurrencyType>(prize.Kind);
  const bool isLife = prize.Kind == RewardKind(TimedBoosterType::UnlimitedLife);
  ShowPicture(isCoin ? CoinSprite : isLife ? HeartSprite : BoosterSpriteOf(prize.Kind));
  // ShowPicture has hidden the parts by now, so a prize without a sprite leaves the view blank.
  if (!RewardImage->Sprite) return;

  const bool hasPlate = !isCoin && !isLife;
  BoosterPlate->SetActive(hasPlate);
  RewardImage->Place().SetLocalScale(hasPlate ? 0.56f : 0.82f);
  if (prize.IsTimed()) {
    InfinityIcon->SetActive(true);
    DurationLabel->Owner().SetActive(true);
    DurationLabel->SetContent(DurationText(prize.Amount));
  } else {
    // Coins show their number even if it is 1. A single booster stays silent unless Counted is
    // asked for, and three of them read "x3".
    QuantityText->Owner().SetActive(isCoin || prize.Amount != 1 || one == One::Counted);
    QuantityText->SetContent(JoinText(isCoin ? "" : "x", prize.Amount));
    UtilsScreen::SetPosX(QuantityText->Place(), isCoin ? 0 : 37);
  }
}

void PrizeView::ShowFirst(const Prizes& prizes) { prizes.empty() ? ShowPicture({}) : Show(prizes.front()); }

void PrizeView::ShowPicture(const SpriteRef& picture) {
  RewardImage->Sprite = picture;
  RewardImage->Owner().SetActive(bool(picture));
  RewardImage->Place().SetLocalScale(1);
  // Without this a view used again would keep the infinity icon or the label of its last prize.
  for (Object* part : {BoosterPlate.Get(), InfinityIcon.Get(), &QuantityText->Owner(), &DurationLabel->Owner()})
    part->SetActive(false);
}

void PrizeView::ShowChest(const std::vector<SpriteRef>& pictures, std::int32_t index) {
  // A negative index becomes a huge one in the cast, and so also falls back to 0. The list must
  // not be empty, or `at` throws.
  ShowPicture(pictures.at(std::size_t(index) < pictures.size() ? std::size_t(index) : 0));
}

// The bubble.

void PrizeBubble::Fill(const Prizes& prizes, PrizeView::One one) {
  constexpr float slotWidth = 170, narrowest = 440;
  // Prizes beyond the last slot are not shown.
  const std::size_t count = std::min(prizes.size(), ChestRewardParents.size());
  for (std::size_t slot = 0; slot < ChestRewardParents.size(); slot++) {
    ChestRewardParents[slot]->Owner().Parent()->SetActive(slot < count);
    if (slot < count) ChestRewardParents[slot]->Show(prizes[slot], one);
    // The plus at slot - 1 stands before this slot, so it shows only if this slot is filled. There
    // must be at least one plus fewer than slots.
    if (slot > 0) ChestPlusIcons.at(slot - 1)->SetActive(slot < count);
  }
  // Two prizes need 370 and get the least width of 440; three get 540.
  UtilsScreen::SetWidth(Place(), std::max(narrowest, slotWidth * float(count) + 30));
  ShowWords(false);
}

void PrizeBubble::ShowWords(bool isWarning) {
  ChestPopupSubParent->SetActive(!isWarning);
  WarningParent->SetActive(isWarning);
}

void PrizeBubble::Rotate(Side side) {
  Turn({0, 0, side == Side::Below ? 180.f : 0});
  Place().SetAnchoredPosition(side == Side::Below ? Below : Above);
}

void PrizeBubble::Turn(Vec3 halfTurn) {
  // Local rotations add up: 180 degrees on the bubble and 180 on its contents make a full turn,
  // which keeps the contents upright.
  for (Object* part : {&Owner(), ChestPopupSubParent.Get(), WarningParent.Get()})
    part->Place().SetLocalRotation(halfTurn);
}

}  // namespace quillon
