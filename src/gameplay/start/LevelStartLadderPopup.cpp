/*
 * Draws the stretch of a ladder between two checkpoints, with the reward at its end and the time
 * left. Initialize looks up the running climb and hands it to ShowLadder, which checks it, keeps
 * it in entity_ and data_, and fills the diamonds and the reward. After that the tick of each
 * second renews only the countdown, which reads entity_ and does nothing until a ladder has been
 * accepted.
 */
#include "gameplay/start/LevelStartLadderPopup.h"

#include "app/Localizer.h"
#include "config/UtilsVesk.h"
#include "data/Game.h"
#include "data/assets/BoosterController.h"
#include "data/assets/BoosterData.h"
#include "data/assets/Motions.h"
#include "engine/scene/Instantiate.h"
#include "features/ladder/LadderClimb.h"
#include "rewards/Countdown.h"
#include "rewards/RewardMechanicController.h"

namespace quillon {

static void MoveAnchored(Object& object, Vec2 by) {
  object.Place().SetAnchoredPosition(object.Place().AnchoredPosition() + by);
}

static void ShowLadderAmount(Text& text, std::string amount) {
  text.Owner().SetActive(true);
  text.SetContent(std::move(amount));
}

void LevelStartLadderDiamond::Initialize(bool isReached, std::int32_t step) {
  StepText->SetContent(std::to_string(step));
  Diamond->SetActive(isReached);
}

bool LevelStartLadderPopup::Initialize() {
  if (!UtilsVesk::IsLadderActive()) return ShowLadder(nullptr, nullptr);
  const LadderClimb climb = LadderClimb::Now();
  return ShowLadder(climb.Entity, climb.Data);
}

bool LevelStartLadderPopup::ShowLadder(std::shared_ptr<const LadderOfFameEntity> entity,
                                       std::shared_ptr<const LadderOfFameData> data) {
  Background->SetActive(false);
  // The background was switched off first, so each refusal here or below leaves it hidden. A
  // checkpoint that is still unclaimed is a reason to refuse as well.
  if (!entity || !data || !entity->Active || !entity->UnclaimedCheckpoints.empty()) return false;
  const std::int32_t current = entity->CurrentLadderStep;
  // Takes the first checkpoint beyond the current step, which is the nearest only if the list is
  // sorted by step. The comparison is strict: with checkpoints at 10 and 20 and the player on 10,
  // next is 20, and the diamonds run from 11 to 20 with none filled.
  const auto next =
      std::ranges::find_if(data->Checkpoints, [&](const LadderOfFameCheckpoint& one) { return one.Step > current; });
  if (next == data->Checkpoints.end()) return false;

  entity_ = entity;
  data_ = data;
  Background->SetActive(true);
  SetDiamonds(next == data->Checkpoints.begin() ? 0 : next[-1].Step, next->Step, current);
  SetReward(*next);
  SetCountdown();
  Place().SetLocalScale(0);
  MotionOf(AnimationLoopLabel::PopupArrivalLoopScaleOne).StartAnim(Owner());
  return true;
}

void LevelStartLadderPopup::SetDiamonds(std::int32_t previous, std::int32_t next, std::int32_t current) {
  for (std::int32_t step = previous + 1; step <= next; ++step)
    Instantiate(*Diamond, DiamondLayout.Get()).Initialize(step <= current, step);
}

void LevelStartLadderPopup::SetPicture(const SpriteRef& picture, float raisedBy) {
  RewardImage->Sprite = picture;
  MoveAnchored(RewardImage->Owner(), {0, raisedBy});
}

void LevelStartLadderPopup::SetReward(const LadderOfFameCheckpoint& checkpoint) {
  // Generic, to serve gameplay boosters and pre-boosters alike. An empty list or an unknown
  // booster leaves the picture alone, and a quantity of one gets no label.
  const auto showBooster = [this](const auto& rewards, float raisedBy) {
    const auto booster = rewards.empty() ? nullptr : PlayedGame().BoosterController->GetBoosterData(rewards[0].Type);
    if (!booster) return;
    SetPicture(booster->BoosterSprite, raisedBy);
    if (rewards[0].Quantity != 1) ShowLadderAmount(*BoosterCount, JoinText("x", rewards[0].Quantity));
  };
  switch (checkpoint.RewardType) {
    case RewardType::CHEST:
      // An index past the end takes the last picture: with three pictures, index 5 becomes 2. The
      // list must hold at least one, or the subtraction wraps around.
      return SetPicture(
          ChestClosedSprites[std::min(std::size_t(checkpoint.ChestIndex), ChestClosedSprites.size() - 1)]);
    case RewardType::COIN:
      if (checkpoint.CurrencyRewards.empty()) return;
      SetPicture(CoinSprite, 4);
      return ShowLadderAmount(*CoinCount, std::to_string(checkpoint.CurrencyRewards[0].Quantity));
    case RewardType::GAMEPLAY_BOOSTER:
      return showBooster(checkpoint.GameplayBoosterRewards, 4);
    case RewardType::PRE_BOOSTER:
      return showBooster(checkpoint.PreBoosterRewards, 0);
    case RewardType::TIMED_BOOSTER:
      if (!checkpoint.TimedBoosterRewards.empty()) SetTimedReward(checkpoint.TimedBoosterRewards[0]);
      return;
    case RewardType::EMPTY:
      return;
  }
}

void LevelStartLadderPopup::SetTimedReward(const FeverCheckpoint::TimedBoosterReward& reward) {
  const auto booster = PlayedGame().BoosterController->GetBoosterData(reward.Type);
  if (!booster) return;
  // Whole hours such as 120 minutes move the icon by 20, while 90 minutes leave it in place.
  if (reward.DurationMinutes % 60 == 0) MoveAnchored(*PreBoosterInfinityIcon, {20, 0});
  const bool isLife = reward.Type == TimedBoosterType::UnlimitedLife;
  (isLife ? LifeInfinityIcon : PreBoosterInfinityIcon)->SetActive(true);
  ShowLadderAmount(isLife ? *LifeDuration : *PreBoosterDuration, DurationText(reward.DurationMinutes));
  SetPicture(isLife ? HeartSprite : booster->UnlimitedSprite, isLife ? 0 : 7);
}

void LevelStartLadderPopup::SetCountdown() {
  if (!entity_) return;
  ClockAnimator->Frozen = !entity_->Active;
  if (!entity_->Active) return CountdownText->SetContent(Localizer::GetLocalizedString("key_finished_upper"));
  const std::int64_t left = SecondsLeft(entity_->CurrentEndDateMs);
  CountdownText->SetContent(CountdownWords(left));
}

}  // namespace quillon
