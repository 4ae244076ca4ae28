/*
 * Shows one booster as locked, free, counted, empty or selected. Initialize comes first, since it
 * remembers the unselected sprites and fetches the data that taps and the countdown need. A tap
 * only raises an event; the look changes when SetQuantity or SetBorder is called from outside.
 */
#include "gameplay/boosters/PreBooster.h"

#include "data/Game.h"
#include "data/records/UserEntity.h"
#include "events/CommonEvents.h"
#include "framework/utils/UtilsDate.h"
#include "rewards/AnimationHelper.h"

namespace quillon {

void PreBooster::Initialize(LevelData::LevelType type) {
  if (type == LevelData::LevelType::Hard) {
    ButtonInside->Sprite = HardInside;
    ButtonTop->Sprite = HardTop;
  }
  // Taken after the hard sprites are in place, so that deselecting on a hard level brings those
  // back.
  unselectedSpriteInside_ = ButtonInside->Sprite;
  unselectedSpriteTop_ = ButtonTop->Sprite;
  const Game& game = PlayedGame();
  timedBoosterEntity_ = game.TimedBoosterEntity;
  boosterData_ = game.BoosterController->GetBoosterData(Type);
  if (!boosterData_) return;
  // With an unlock level of 10, level 8 gives 2 and shows the lock, level 10 gives 0 and shows the
  // free badge, and level 11 gives -1 and leaves everything as it is.
  const std::int32_t missing = boosterData_->GetUnlockLevel() - game.UserEntity->Level;
  if (missing > 0) {
    LockImage->SetActive(true);
    BoosterImage->SetActive(false);
  }
  if (missing >= 0) ButtonBadge->SetActive(false);
  if (missing == 0) FreeBadge->SetActive(true);
}

void PreBooster::SetQuantity(std::int32_t quantity) {
  QuantityText->SetContent(std::to_string(quantity));
  quantity_ = quantity;
  ShowQuantityBadge();
}

void PreBooster::ShowQuantityBadge() {
  // The free badge takes the place of both the number and the plus.
  if (FreeBadge->IsSwitchedOn()) return;
  ButtonBadge->SetActive(quantity_ != 0);
  PlusBadge->SetActive(quantity_ == 0);
}

void PreBooster::SetBorder(bool active, bool manual) {
  Active = active;
  ButtonInside->Sprite = active ? SelectedSpriteInside : unselectedSpriteInside_;
  ButtonTop->Sprite = active ? SelectedSpriteTop : unselectedSpriteTop_;
  // While the free badge is on, a selected booster gets neither the tick nor the time.
  const bool hasBadge = active && !FreeBadge->IsSwitchedOn();
  ButtonBadgeTick->SetActive(hasBadge && manual);
  TimeBadgeParent->SetActive(hasBadge && !manual);
  if (!active) return ShowQuantityBadge();
  ButtonBadge->SetActive(false);
  PlusBadge->SetActive(false);
}

void PreBooster::ClickActionBooster() {
  if (TutorialLock || !boosterData_) return;
  if (PlayedGame().UserEntity->Level >= boosterData_->GetUnlockLevel())
    return EventBus<CommonEvents::PreBoosterUsed>::Raise({Type});
  WarningText->ThrowCustomWarning(Place().Position() + Vec3(0, 0.5f),
                                  WarningText::WithLineBreaks(boosterData_->UnlockText()));
}

/// How long it is unlimited.
void PreBooster::OnStep() {
  if (!timedBoosterEntity_ || !Active || ManuallyUsed) return;
  const auto* booster = timedBoosterEntity_->GetTimedBoosterEntity(Type);
  // Without an entry this is -1, as if it had run out; the text then keeps what it last showed.
  const std::int64_t left = booster ? booster->EndTimeStampMs - UtilsDate::CurrentMillisecondUtc() : -1;
  if (left < 0) return;
  constexpr std::int64_t hour = 3'600'000;
  // 3,599,999 ms still counts down with colons, as 3599 whole seconds; from 3,600,000 ms on the
  // longer form is used.
  if (left < hour) return UtilsDate::SetColonTimeToText(*TimeText, double(left / 1000), {.Align = true});
  TimeText->SetContent(AnimationHelper::GetDisplayStringFromSeconds(left / 1000, AnimationHelper::Days::AsHours));
}

}  // namespace quillon
