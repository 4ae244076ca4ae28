#include "data/assets/BoosterController.h"

#include <algorithm>

#include "app/GameController.h"
#include "config/models/VeskAutoPopupConfig.h"
#include "data/records/BoosterEntity.h"
#include "data/records/TutorialEntity.h"
#include "data/records/UserEntity.h"
#include "popups/AutoPopupManager.h"
#include "popups/CombinedPopupManager.h"
#include "rewards/RewardMechanicController.h"

namespace quillon {

template <class Data, class Type>
static std::shared_ptr<Data> Find(const std::vector<Asset<Data>>& boosters, Type Data::* type, Type wanted) {
  auto found = std::ranges::find_if(boosters, [&](const Asset<Data>& one) { return one && (*one).*type == wanted; });
  return found == boosters.end() ? nullptr : found->Shared();
}

std::shared_ptr<GameplayBoosterData> BoosterController::GetBoosterData(GameplayBoosterType type) const {
  return Find(GameplayBoosterDataList, &GameplayBoosterData::GameplayBoosterType, type);
}
std::shared_ptr<PreGameBoosterData> BoosterController::GetBoosterData(PreBoosterType type) const {
  return Find(PreGameBoosterDataList, &PreGameBoosterData::PreBoosterType, type);
}
std::shared_ptr<TimedBoosterData> BoosterController::GetBoosterData(TimedBoosterType type) const {
  return Find(TimedBoosterDataList, &TimedBoosterData::TimedBoosterType, type);
}

static bool WasUsed(const GameController& game, GameplayBoosterType type) {
  return game.BoosterEntity->GetGameplayBoosterCount(type) < BoosterEntity::StartAmount(type);
}
static bool WasUsed(const GameController&, PreBoosterType) { return false; }

/// The player may have hurried past it since the game was started. One from a level before that has been in use, if
/// only in a version of the game that introduced none.
template <class Data, class Type>
static std::shared_ptr<BoosterData> FindNew(const std::vector<Asset<Data>>& boosters, Type Data::* type) {
  const GameController& game = PlayedGame();
  for (const Asset<Data>& booster : boosters) {
    const std::int32_t since = game.UserEntity->Level - booster->GetUnlockLevel();
    if (since >= 0 && since <= game.SessionWinCount && !game.TutorialEntity->Introduced((*booster).*type) &&
        !WasUsed(game, (*booster).*type))
      return booster.Shared();
  }
  return nullptr;
}

std::shared_ptr<BoosterData> BoosterController::FindNewBooster() const {
  const auto inLevel = FindNew(GameplayBoosterDataList, &GameplayBoosterData::GameplayBoosterType);
  return inLevel ? inLevel : FindNew(PreGameBoosterDataList, &PreGameBoosterData::PreBoosterType);
}

void BoosterController::OnEvent(MetaEvents::CheckBoosterUnlocks e) {
  const GameController& game = PlayedGame();
  if (!game.AutoPopupManager) return;
  game.AutoPopupManager->SetActiveRule(AutoPopupOpenRule::OpenAfterAllTokens);
  if (!game.TutorialEntity || !game.UserEntity) return;
  if (CombinedPopupManager* popups = CombinedPopupManager::GetInstance()) {
    if (game.RewardMechanicController->LevelWon()) popups->CheckRateUsPopup();
    // Without an action a chest has just been opened, and the icons still have their turns before them.
    if (const auto booster = e.Action ? FindNewBooster() : nullptr) popups->AddBoosterUnlockPopup(booster);
  }
  game.AutoPopupManager->IsNextPopupOpened(e.Action);
}

}  // namespace quillon
