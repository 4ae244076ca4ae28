#include "data/assets/BoosterController.h"

#include <algorithm>

#include "app/GameController.h"
#include "config/models/VeskAutoPopupConfig.h"
#include "data/records/TutorialEntity.h"
#include "data/records/UserEntity.h"
#include "popups/AutoPopupManager.h"
#include "popups/CombinedPopupManager.h"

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

template <class Data, class Type>
static std::shared_ptr<BoosterData> FindNew(const std::vector<Asset<Data>>& boosters, Type Data::* type) {
  constexpr std::int32_t levelsToNotice = 3;  // he may have hurried past it at first
  const GameController& game = *GameController::Instance();
  for (const Asset<Data>& booster : boosters) {
    const std::int32_t since = game.UserEntity->Level - booster->GetUnlockLevel();
    if (since >= 0 && since < levelsToNotice && !game.TutorialEntity->Introduced((*booster).*type))
      return booster.Shared();
  }
  return nullptr;
}

std::shared_ptr<BoosterData> BoosterController::FindNewBooster() const {
  const auto inLevel = FindNew(GameplayBoosterDataList, &GameplayBoosterData::GameplayBoosterType);
  return inLevel ? inLevel : FindNew(PreGameBoosterDataList, &PreGameBoosterData::PreBoosterType);
}

void BoosterController::OnEvent(MetaEvents::CheckBoosterUnlocks e) {
  const GameController* game = GameController::Instance();
  if (!game || !game->AutoPopupManager) return;
  game->AutoPopupManager->SetActiveRule(AutoPopupOpenRule::OpenAfterAllTokens);
  if (!game->TutorialEntity || !game->UserEntity) return;
  if (CombinedPopupManager* popups = CombinedPopupManager::GetInstance()) {
    popups->CheckRateUsPopup();
    // Without an action a chest has just been opened, and the icons still have their turns before them.
    if (const auto booster = e.Action ? FindNewBooster() : nullptr) popups->AddBoosterUnlockPopup(booster);
  }
  game->AutoPopupManager->IsNextPopupOpened(e.Action);
}

}  // namespace quillon
