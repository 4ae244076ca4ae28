/*
 * Keeps the make-over button at home in step with the player's stars, level and open tasks. The
 * outer part decides by level whether the button is shown, and passes stars just won to the inner
 * part. The inner part measures them against the cheapest open task, fills the ring and sets the
 * badge. Both rely on StarCountToAnimate, the stars already counted in the balance but not yet
 * seen to arrive, which InitAction clears once they are dealt with.
 */
#include "home/edit/MetaEditIcon.h"

#include <algorithm>

#include "app/CombinedSceneController.h"
#include "config/models/VeskMetaPaceConfig.h"
#include "data/Game.h"
#include "data/assets/AssetHolders.h"
#include "data/assets/MainAssetHolder.h"
#include "data/records/CurrencyEntity.h"
#include "data/records/MetaEntity.h"
#include "data/records/UserEntity.h"
#include "home/episodes/EpisodeRules.h"
#include "home/episodes/MetaData.h"
#include "home/episodes/NewCharacterPopup.h"
#include "rewards/RewardAnimationController.h"

namespace quillon {

// The button.

void MetaEditIconInner::ClickActionIcon() {
  BaseHomeIconInner::ClickActionIcon();
  // While a new character waits, the tap offers that popup and the scene stays as it is.
  if (PlayedGame().MetaEntity->WaitingNewCharacter) return NewCharacterPopup::Offer();
  Ref(CombinedSceneController::Instance())->SwitchToEdit();
}

void MetaEditIconInner::OnEvent(MetaEvents::SetMainSceneType e) {
  // Stars were spent there.
  if (e.OldScreenType == GameScreenType::MetaEdit) SetProgress(FillMode::AtOnce);
}

std::optional<std::int32_t> MetaEditIconInner::LowestCost() {
  const Game& game = PlayedGame();
  if (!game.MetaData) return std::nullopt;
  const MetaTaskItems open = game.MetaData->GetActiveMetaTaskItems(*game.MetaEntity);
  // `std::ranges::min` needs at least one element, so an empty list has to leave here.
  if (open.empty()) return std::nullopt;
  return std::ranges::min(open, {}, [](const auto& task) { return task->Cost; })->Cost;
}

bool MetaEditIconInner::CanPay() {
  const std::optional<std::int32_t> cost = LowestCost();
  return cost && PlayedGame().MainCurrencyEntity->Stars >= *cost;
}

void MetaEditIconInner::SetProgress(FillMode mode) {
  InsetTooltipToQueue();
  const Color fill = MainAssetHolder::GetMetaAssetHolder()->MetaEditProgressBarColor;
  if (const auto& meta = PlayedGame().MetaEntity; meta && meta->WaitingNewCharacter) {
    // Nothing is left to save for. The badge beats only if somebody waits to come in.
    ProgressBar->Initialize(1, 1, insideColor, insideColor, fill);
    return IsLastEpisode() ? Notif->StopNotification() : Notif->StartNotification();
  }
  const std::optional<std::int32_t> cost = LowestCost();
  // Without an open task, ring and badge stay as they were.
  if (!cost) return;
  const std::int32_t stars = PlayedGame().MainCurrencyEntity->Stars;
  // With 7 stars, 3 of them still to fly, and a cost of 5, the ring starts at 4 of 5. Animated, it
  // then runs to 5, capped by the cost, and the badge is judged by all 7 when the fill ends. The
  // lower bound of 0 covers a balance smaller than the count still to fly.
  const std::int32_t arrived = std::max(stars - PlayedGame().RewardAnimationController->StarCountToAnimate, 0);
  ProgressBar->Initialize(*cost, std::min(*cost, arrived), insideColor, insideColor, fill);
  if (mode == FillMode::AtOnce) return SetNotification(arrived, *cost);
  ProgressBar->SetValue(std::min(*cost, stars), mode, [this, stars, cost](bool) { SetNotification(stars, *cost); });
}

void MetaEditIconInner::SetNotification(std::int32_t currentStars, std::int32_t minCost) const {
  Notif->StopNotification();
  if (currentStars >= minCost) Notif->StartNotification();
}

Task<> MetaEditIconInner::AnimateToken(std::function<void()> callback, std::int32_t count) {
  // This is a plain function and not a coroutine, so the ring is set during the call itself, while
  // StarCountToAnimate still holds its count.
  SetProgress(FillMode::Animated);
  auto landed = [callback](bool isLast) {
    if (isLast && callback) callback();
  };
  return FlyTokens(Tokens, count, {.Landed = landed});
}

// Its place at home.

void MetaEditIconOuter::OnCreated() {
  BaseHomeIconOuter::OnCreated();
  if (auto holder = MainAssetHolder::GetMetaAssetHolder()) {
    Background->Sprite = holder->MetaEditButton;
    Progress->Sprite = holder->MetaEditProgress;
  }
  EventBus<MetaEvents::SetAnimationTransforms>::Raise({.StarTarget = Owner()});
}

void MetaEditIconOuter::OnEvent(CommonEvents::EntitiesLoaded) {
  // Later loads of the entities change nothing here; the first one sets up the ring.
  if (std::exchange(initialized_, true)) return;
  Inner().Initialize();
  CheckUnlock();
}

void MetaEditIconOuter::OnEvent(MetaEvents::SetMetaEditIcon e) {
  // The level comes first: an event with Active set cannot bring out a button that is still
  // locked.
  if (CheckUnlock() && !e.Active) Disable();
}

bool MetaEditIconOuter::CheckUnlock() {
  auto pace = VeskMetaPaceConfig::GetConfig();
  const auto& user = PlayedGame().UserEntity;
  // A missing configuration or user counts as locked.
  const bool isUnlocked = pace && user && user->Level >= pace->MetaEditUnlockLevel;
  if (!isUnlocked) {
    Disable();
  } else if (IsDisabled()) {
    Enable();
  }
  return isUnlocked;
}

Task<IconInitResponse> MetaEditIconOuter::InitAction(IconTurn turn) {
  if (CheckUnlock()) {
    InitActionInvoked = true;
    if (!turn.InitialLoad && !turn.LevelLose) {
      // Has to come before the count is cleared below, since SetProgress subtracts it to find
      // where the ring starts.
      Inner().AnimateToken(nullptr, PlayedGame().RewardAnimationController->StarCountToAnimate);
    }
    // They are in the ring now, and must not be left out of it again.
    if (std::exchange(PlayedGame().RewardAnimationController->StarCountToAnimate, 0) > 0 && turn.InitialLoad) {
      Inner().SetProgress(FillMode::AtOnce);
    }
  }
  co_return IconInitResponse::Continue;
}

}  // namespace quillon
