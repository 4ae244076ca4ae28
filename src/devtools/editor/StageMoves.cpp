/*
 * Carries a stage from one saved level into another, or exchanges two. Both functions load the
 * levels, exchange the stages and settings in memory, and only then save, so that a bad address or
 * an absent stage throws before a level is written. MoveStage saves the target alone; SwapStages
 * saves both, the source first, and writes the old source back if saving the target fails. Two
 * stages of one level are left to SwapStages, which then loads and saves that level once.
 */
#include "devtools/editor/StageMoves.h"

#include <stdexcept>

#include "data/persistence/DesignedLevels.h"
#include "data/persistence/SaveManager.h"
#include "devtools/editor/DesignRules.h"
#include "framework/utils/UtilsDate.h"

namespace quillon {

using SavedLevel = std::shared_ptr<LevelCreateData>;

static void CheckAddresses(const StageAddress& source, const StageAddress& target) {
  constexpr std::int32_t mostStages = 3;
  for (const StageAddress* address : {&source, &target}) {
    if (address->Level < 1 || address->Stage < 1 || address->Stage > mostStages) {
      throw std::invalid_argument("Enter positive decimal numbers that correspond to valid level and stages only.");
    }
  }
  if (source.Group.size() > 1 || target.Group.size() > 2) throw std::invalid_argument("Group string too long.");
  if ((!source.Group.empty() && IsBlank(target.Group)) || (!target.Group.empty() && IsBlank(source.Group))) {
    throw std::invalid_argument("Both groups must be empty or filled at the same time.");
  }
  // Any other would silently mean the player's own group.
  if (!std::ranges::all_of(source.Group + target.Group, [](unsigned char letter) { return std::isalnum(letter); })) {
    throw std::invalid_argument("A group is made of letters and digits.");
  }
}

static bool IsSameLevel(const StageAddress& one, const StageAddress& other) {
  return one.Level == other.Level && one.Group == other.Group;
}

/// A stage with the number of its faces.
struct StageOfLevel {
  // Both refer into the level itself, so swapping them exchanges the contents in place. They hold
  // only as long as its lists don't grow.
  PhaseData& Phase;
  std::int32_t& Faces;
};

static StageOfLevel FindStage(LevelCreateData& level, std::int32_t stage) {
  PhaseData* phase = level.GetPhaseData(stage);
  // Stages count from 1 and the list of faces from 0: stage 2 has its number at [1]. A stage
  // without such a number is refused like one that isn't there.
  if (!phase || std::ssize(level.TotalItemCounts) < stage) {
    throw std::out_of_range(JoinText("Level ", level.LevelData->Level, " has no stage ", stage, "."));
  }
  return {*phase, level.TotalItemCounts[std::size_t(stage) - 1]};
}

static void Renumber(PhaseData& phase, std::int32_t stage) {
  phase.Index = stage;
  // The tiles carry the stage's number too, and must follow it to its new place.
  for (const std::shared_ptr<TileItemData>& tile : TilesOf(phase)) tile->Phase = stage;
}

static void Exchange(LevelCreateData& first, std::int32_t firstStage, LevelCreateData& second,
                     std::int32_t secondStage) {
  // Both stages are looked up before anything is swapped, so a missing one throws while the two
  // levels are still unchanged.
  const StageOfLevel one = FindStage(first, firstStage), other = FindStage(second, secondStage);
  std::swap(one.Phase, other.Phase);
  std::swap(one.Faces, other.Faces);
  Renumber(one.Phase, firstStage);
  Renumber(other.Phase, secondStage);
  // The recipe can't make them again.
  first.CreationTimeStamp = second.CreationTimeStamp = UtilsDate::CurrentSecondUtc();
}

static void ExchangeSettings(LevelCreateData& one, LevelCreateData& other) {
  std::swap(one.LevelData->Type, other.LevelData->Type);
  std::swap(one.LevelData->LevelSeconds, other.LevelData->LevelSeconds);
  std::swap(one.UseCustomItemIds, other.UseCustomItemIds);
  std::swap(one.GuaranteedItemSets, other.GuaranteedItemSets);
  std::swap(one.UpdateVersionString, other.UpdateVersionString);
}

static Task<SavedLevel> LoadTarget(StageAddress target) {
  const SavedLevel level = co_await SaveManager::LoadDebugGameplayData(target.Level, target.Group);
  // The place right behind the last stage is let through: in a level with 1 stage, 2 passes (1 > 1
  // is false) and 3 doesn't (2 > 1). MoveStage adds a phase there; SwapStages adds none.
  if (target.Stage - 1 > level->GetTotalPhaseCount()) {
    throw std::out_of_range(
        "Cannot move stage. Target level does not have enough stages to move to the target stage consecutively.");
  }
  co_return level;
}

Task<std::string> MoveStage(StageAddress source, StageAddress target) {
  if (IsSameLevel(source, target)) co_return co_await SwapStages(source, target);
  CheckAddresses(source, target);
  const SavedLevel from = co_await SaveManager::LoadDebugGameplayData(source.Level, source.Group);
  const SavedLevel to = co_await LoadTarget(target);
  const bool isNew = target.Stage > to->GetTotalPhaseCount();
  if (isNew) {
    // An empty phase and a number of faces for it give Exchange something to swap with; FindStage
    // would throw without them.
    to->LevelData->PhaseList.emplace_back();
    to->TotalItemCounts.resize(std::size_t(target.Stage));
  }
  // The source gives up its stage only here, since it isn't saved.
  Exchange(*from, source.Stage, *to, target.Stage);
  ExchangeSettings(*from, *to);
  // This has to come before the save, which replaces the level that is to be kept. A stage added
  // at the end costs the target none of its own, so nothing is kept then.
  const std::string keptIn = isNew ? "" : KeepDesign(target.Level, target.Group, /*begunFrom=*/0);
  co_await SaveManager::SaveCreatorData(to, target.Group);
  co_return keptIn;
}

Task<std::string> SwapStages(StageAddress source, StageAddress target) {
  CheckAddresses(source, target);
  const SavedLevel from = co_await SaveManager::LoadDebugGameplayData(source.Level, source.Group);
  if (IsSameLevel(source, target)) {
    Exchange(*from, source.Stage, *from, target.Stage);
    co_await SaveManager::SaveCreatorData(from, source.Group);
    co_return "";
  }
  // Taken before the exchange changes the source, for the case that the target can't be saved.
  const SavedLevel before = std::make_shared<LevelCreateData>(*from);
  const SavedLevel to = co_await LoadTarget(target);
  Exchange(*from, source.Stage, *to, target.Stage);
  ExchangeSettings(*from, *to);
  co_await SaveManager::SaveCreatorData(from, source.Group);

  // A catch handler can't contain co_await, so the failure is held here until the old source has
  // been saved again, and is then thrown on.
  std::exception_ptr failure;
  try {
    co_await SaveManager::SaveCreatorData(to, target.Group);
    co_return "";
  } catch (const std::exception&) {
    failure = std::current_exception();
  }
  co_await SaveManager::SaveCreatorData(before, source.Group);  // or its stage would be in neither file
  std::rethrow_exception(failure);
}

}  // namespace quillon
