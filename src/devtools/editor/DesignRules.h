#pragma once
#include <map>
#include <string>
#include <vector>

#include "data/levels/LevelCreateData.h"
#include "events/SceneLevelCreatorEvents.h"

namespace quillon {

// What the level editor decides without a picture.

using TileRecords = std::vector<std::shared_ptr<TileItemData>>;
TileRecords TilesOf(const PhaseData& phase);

/// So many cells to the right and down.
struct GridStep {
  std::int32_t X = 0, Y = 0;
  bool operator==(const GridStep&) const = default;
};

/// Whether some tiles of a phase can go a step together: all stay between cell 0, 0 and the last one, and none runs
/// into another tile of its layer.
bool CanStep(const TileRecords& moved, const PhaseData& phase, GridStep step, const GridData& lastCell);
/// What brings a phase to the middle of the grid. One that is half a cell off goes a whole one.
GridStep StepToCentre(const PhaseData& phase, const GridData& lastCell);

/// The keys that the board will give these tiles when the level is next laid out.
std::map<const TileItemData*, std::string> KeysOnLoading(const LevelCreateData& level);

/// The editor offers more layers than most levels need. Those above the highest tile aren't saved.
LevelCreateData WithoutSpareLayers(LevelCreateData level);
/// What is said behind a save that has replaced a level of a designer's.
std::string DescribeKept(const std::string& file);
/// How many tiles it has, how many of them are free at the start, and whether they come out in threes.
std::string DescribePhase(const PhaseData& phase);

/// The sets of the id selector that the tiles' own faces come from, or the first one. The board never asks for them,
/// but no level with own faces is saved without.
std::vector<std::int32_t> SetsOfOwnFaces(const LevelCreateData& level);
/// What keeps a level from being saved, a sentence each.
std::vector<std::string> FindingsBeforeSaving(const LevelCreateData& level, bool useCustomIds);
bool IsAgainstTheClock(LevelType type);
/// What the designer has typed beside the tiles. Coins of 0 stay so, until the level is saved.
void WriteSettings(LevelCreateData& level, const SceneLevelCreatorEvents::ClickActionSaveLevel& settings);

}  // namespace quillon
