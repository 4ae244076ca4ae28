/*
 * Counts the player's boosters in two lists of rows, one for boosters used during play and one for
 * pre-boosters, where a missing row counts as 0. A change looks up its row, refuses to overdraw it
 * unless forced, and then reports to analytics, tells listeners and saves as the caller's options
 * ask. Saving without an argument stores the game controller's own record, so apart from the first
 * run these methods expect to be called on that one. Start amounts from the configuration are
 * applied once, guarded by two flags in the record.
 */
#include "data/records/BoosterEntity.h"

#include <algorithm>

#include "app/CombinedSceneController.h"
#include "config/models/VeskGeneralEconomyConfig.h"
#include "data/Game.h"
#include "data/records/Amount.h"
#include "data/records/TimedBoosterEntity.h"
#include "events/CommonEvents.h"
#include "events/FirebaseEvents.h"
#include "gameplay/scene/GameplayScene.h"

namespace quillon {

std::shared_ptr<BoosterEntity> BoosterEntity::FirstRun() {
  auto stock = std::make_shared<BoosterEntity>();
  stock->PreBoosterEntities = {{PreBoosterType::Joker, 1}, {PreBoosterType::Vacuum, 1}};
  stock->GameplayBoosterEntities = {{GameplayBoosterType::Hint, 2},
                                    {GameplayBoosterType::Revert, 2},
                                    {GameplayBoosterType::Shuffle, 2},
                                    {GameplayBoosterType::Undo, 2},
                                    {GameplayBoosterType::PlusOne, 0}};
  // The new stock is passed along because the game controller doesn't have to hold it yet; without
  // an argument its own record would be saved instead.
  SaveManager::SaveBoosterEntity(stock);
  return stock;
}

// The pointer leads into the list itself, so it must not be used after a row has been added. For a
// const list it is a pointer to const.
static auto* Find(auto& stock, GameplayBoosterType type) {
  auto row = std::ranges::find(stock, type, &BoosterEntity::GameplayBoosterEntity::GameplayBoosterType);
  return row == stock.end() ? nullptr : &*row;
}
static auto* Find(auto& stock, PreBoosterType type) {
  auto row = std::ranges::find(stock, type, &BoosterEntity::PreBoosterEntity::PreBoosterType);
  return row == stock.end() ? nullptr : &*row;
}

void BoosterEntity::CheckForNullEntities() {
  // Stocks without a row for `PlusOne` get one at 0. Where the row is there, nothing is saved.
  if (Find(GameplayBoosterEntities, GameplayBoosterType::PlusOne)) return;
  GameplayBoosterEntities.push_back({GameplayBoosterType::PlusOne, 0});
  SaveManager::SaveBoosterEntity();
}

std::int32_t BoosterEntity::GetGameplayBoosterCount(GameplayBoosterType type) const {
  const GameplayBoosterEntity* row = Find(GameplayBoosterEntities, type);
  return row ? row->Quantity : 0;
}

std::int32_t BoosterEntity::GetPreBoosterCount(PreBoosterType type) const {
  const PreBoosterEntity* row = Find(PreBoosterEntities, type);
  return row ? row->Quantity : 0;
}

/// What analytics calls the kinds of boosters.
enum class ReportedKind : std::int32_t { Gameplay, Pre };

static void ReportGain(ReportedKind kind, std::int32_t id, std::int32_t amount, const std::string& trigger) {
  // Spending and gains without a trigger aren't reported as gains.
  if (amount < 1 || trigger.empty()) return;
  EventBus<FirebaseEvents::BoosterGet>::Raise(
      {.Type = std::int32_t(kind), .Id = id, .Amount = amount, .Trigger = trigger});
}

static void ReportUse(GameplayBoosterType type) {
  const GameplayScene* level = GameplayScene::Instance();
  EventBus<FirebaseEvents::BoosterUsed>::Raise({.Id = std::int32_t(type),
                                                .ScreenType = *CombinedSceneController::CurrentScreen,
                                                .Progression = level ? level->ProgressPercentage() : 0});
}

bool BoosterEntity::ChangeGameplayBooster(GameplayBoosterType type, std::int32_t quantity, const Change& change) {
  GameplayBoosterEntity* row = Find(GameplayBoosterEntities, type);
  if (!row) {
    // A missing row is created even when the change fails: -1 adds a row with 0 and answers false.
    GameplayBoosterEntities.push_back({type, std::max(0, quantity)});
    EventBus<CommonEvents::BoosterUpdated>::Raise({});
    return quantity >= 0;
  }
  // Added in 64 bits so that the sum can't overflow. With 2 in stock, -3 would give -1 and is
  // refused; with `ForceUpdate` it goes through, and `ChangedAmount` stops at 0.
  if (std::int64_t(row->Quantity) + quantity < 0 && !change.ForceUpdate) return false;
  ReportGain(ReportedKind::Gameplay, std::int32_t(type), quantity, change.Trigger);
  if (quantity < 0) ReportUse(type);
  row->Quantity = ChangedAmount(row->Quantity, quantity);
  if (change.Update) EventBus<CommonEvents::BoosterUpdated>::Raise({});
  if (change.Save) SaveManager::SaveBoosterEntity();
  return true;
}

bool BoosterEntity::ChangePreBooster(PreBoosterType type, std::int32_t quantity, const Change& change) {
  const auto* unlimited = PlayedGame().TimedBoosterEntity->GetTimedBoosterEntity(type);
  // While the timed booster of this type is active, using one is free: it succeeds without
  // touching stock, events or the save. Gains still go on below.
  if (quantity < 0 && unlimited && unlimited->Active) return true;

  PreBoosterEntity* row = Find(PreBoosterEntities, type);
  if (!row) {
    PreBoosterEntities.push_back({type, std::max(0, quantity)});
    if (change.Save) SaveManager::SaveBoosterEntity();
    EventBus<CommonEvents::BoosterUpdated>::Raise({});
    return quantity >= 0;
  }
  if (std::int64_t(row->Quantity) + quantity < 0 && !change.ForceUpdate) return false;
  ReportGain(ReportedKind::Pre, std::int32_t(type), quantity, change.Trigger);
  row->Quantity = ChangedAmount(row->Quantity, quantity);
  EventBus<CommonEvents::BoosterUpdated>::Raise({});
  if (change.Save) SaveManager::SaveBoosterEntity();
  return true;
}

std::int32_t BoosterEntity::StartAmount(GameplayBoosterType type) {
  const auto economy = VeskGeneralEconomyConfig::GetConfig();
  const auto* model = economy ? economy->BoosterConfig.GetBoosterModel(type) : nullptr;
  // 2 is the amount when there is no configuration or it doesn't list this type.
  return model ? model->DefaultStartAmount : 2;
}

void BoosterEntity::GetDefaultStartValuesFromVesk() {
  // `exchange` sets the flag and answers its old value, so this branch runs once per record. It
  // overwrites the quantities of all gameplay boosters, whatever they were.
  if (!std::exchange(GotGameplayBoosterVeskDefaultStartCount, true)) {
    for (GameplayBoosterEntity& row : GameplayBoosterEntities) row.Quantity = StartAmount(row.GameplayBoosterType);
    GotPlusOneBoosterVeskDefaultStartCount = true;  // or the next start would give back those that were used
  } else if (!std::exchange(GotPlusOneBoosterVeskDefaultStartCount, true)) {
    // What was bought or won meanwhile stays.
    if (GameplayBoosterEntity* row = Find(GameplayBoosterEntities, GameplayBoosterType::PlusOne))
      row->Quantity = std::max(row->Quantity, StartAmount(row->GameplayBoosterType));
  } else {
    // Both flags were set already, so nothing has changed and the save is skipped.
    return;
  }
  SaveManager::SaveBoosterEntity();
}

}  // namespace quillon
