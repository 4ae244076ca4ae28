/*
 * Decides whether a special offer's popup may open by itself. AreRequirementsMet picks the step
 * for the player's level, checks its trigger point and the counts since the last showing, and only
 * then compares what the player owns with the step's limits.
 */
#include "config/models/shop/VeskOfferPopupConfig.h"

#include "data/Game.h"
#include "data/records/BoosterEntity.h"
#include "data/records/CurrencyEntity.h"
#include "data/records/MetaEntity.h"
#include "data/records/UserEntity.h"
#include "framework/popups/PopupManager.h"

namespace quillon {

const LevelOfferRequirement* OfferPopupModel::GetLevelRequirements(std::int32_t level) const {
  const LevelOfferRequirement* reached = nullptr;
  // Stops at the first step beyond the level, so the list must rise by StartLevel: with 5, 20 and
  // 50, level 30 gets the step of 20.
  for (const LevelOfferRequirement& step : LevelRequirements) {
    if (step.StartLevel > level) break;
    reached = &step;
  }
  return reached;
}

bool OfferPopupModel::CheckIntervalRequirements(const LevelOfferRequirement& step, bool& checkPrevious) const {
  const Game& game = PlayedGame();
  // Returns before the counters are touched, so another trigger point doesn't disturb them.
  if (!game.MetaEntity || step.TriggerPoint != *PopupManager::LastTriggerPoint) return false;
  MetaEntity& meta = *game.MetaEntity;

  // A counter that isn't asked for begins anew when it is.
  std::int32_t levels = 0, sessions = 0;
  if (step.IsLevel) {
    levels = meta.GetLevelCountByPopupLabel(Type);
  } else {
    meta.RemoveFromLevelCount(Type);
  }
  if (step.IsSession) {
    sessions = meta.GetSessionCountByPopupLabel(Type);
  } else {
    meta.RemoveFromSessionCount(Type);
  }
  // A count of 0 doesn't pass, even if LevelCount is 0. Only enough levels lift CheckPrevious;
  // enough sessions leave it set.
  if (levels != 0 && levels >= step.LevelCount) {
    checkPrevious = false;
    return true;
  }
  return sessions != 0 && sessions >= step.SessionCount;
}

// What the player has; 0 for what isn't counted here.
static std::int32_t GetUserValue(const Game& game, CurrencyType type) {
  return game.MainCurrencyEntity->GetCurrencyValue(type);
}
static std::int32_t GetUserValue(const Game& game, GameplayBoosterType type) {
  return game.BoosterEntity->GetGameplayBoosterCount(type);
}

template <class Kind>
static bool CheckRequirements(const std::vector<OfferRequirement<Kind>>& requirements) {
  // An empty list counts as met, so under the step's IsOr it is enough by itself.
  if (requirements.empty()) return true;
  const Game& game = PlayedGame();
  if (!game.MainCurrencyEntity || !game.BoosterEntity) return false;
  bool areMet = true;
  for (const OfferRequirement<Kind>& requirement : requirements) {
    // Strictly less: with a Value of 100, owning 99 meets it and owning 100 does not.
    const bool isMet = GetUserValue(game, requirement.Type) < requirement.Value;
    if (requirement.IsOr && isMet) return true;
    areMet = areMet && isMet;
  }
  return areMet;
}

OfferPopupModel::Answer OfferPopupModel::AreRequirementsMet() const {
  const Game& game = PlayedGame();
  if (!game.UserEntity) return {.Disabled = true};
  const std::int32_t level = game.UserEntity->Level;
  const LevelOfferRequirement* step = GetLevelRequirements(level);
  // Disabled rules the offer out at this level, while the returns below only say not now.
  if (!step || level < UnlockLevel || step->Disabled) return {.Disabled = true};

  Answer answer;
  if (!CheckIntervalRequirements(*step, answer.CheckPrevious)) return answer;
  const bool currencies = CheckRequirements(step->CurrencyList);
  const bool boosters = CheckRequirements(step->BoosterList);
  answer.AreMet = step->IsOr ? currencies || boosters : currencies && boosters;
  return answer;
}

}  // namespace quillon
