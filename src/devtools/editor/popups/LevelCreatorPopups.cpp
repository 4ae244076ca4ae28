/*
 * Fills the editor's popups and opens them. The manager answers events by showing a popup and
 * hands on what the event carries. The details are worked out once, as text, so later changes to
 * the level don't show in them. The move popup reads two addresses, waits for the change to be
 * carried out and tells in the status line how it went.
 */
#include "devtools/editor/popups/LevelCreatorPopups.h"

#include <cstdio>

#include "devtools/editor/DesignRules.h"
#include "devtools/editor/DesignersInput.h"
#include "devtools/editor/StatusLine.h"
#include "devtools/editor/popups/ItemTypePopup.h"
#include "framework/core/InputBlock.h"
#include "framework/utils/SerializableDictionary.h"

namespace quillon {

// Details.

static std::string RatioText(std::int32_t count, std::size_t tiles) {
  // An empty stage has no ratio, and this keeps it from a division by zero. Otherwise 12 faces on
  // 36 tiles give 0.33.
  if (tiles == 0) return "NaN";
  char text[32];
  std::snprintf(text, sizeof(text), "%.2f", double(count) / double(tiles));
  return text;
}

/// Plain tiles first, the others as they come.
static std::string KindsText(const LevelCreateData& level) {
  SerializableDictionary<TileType, std::int32_t> counts;
  // Naming the key enters it with a count of 0, ahead of the others. If the level has no such
  // tile, the check for count > 0 leaves it out again.
  counts[TileType::DefaultTile];
  for (const std::shared_ptr<TileItemData>& tile : level.GetAllTileDataList()) counts[tile->Type]++;
  std::string text = "Tile Types:";
  for (const auto& [type, count] : counts) text += count > 0 ? JoinText("\n", EnumName(type), ": ", count) : "";
  return text;
}

void LevelDetailsPopup::Initialize(const LevelCreateData& level) {
  std::string items = "Item Counts:", matches = "Match Ratios:", stacks = "Stack Ratio:";
  for (std::int32_t stage = 1; stage <= level.GetTotalPhaseCount(); stage++) {
    const std::size_t tiles = TilesOf(*level.GetPhaseData(stage)).size();
    const std::string line = JoinText("\n stage", stage, ": ");
    stacks += line + RatioText(0, tiles);  // no tile counts as stacked
    // The list may be shorter than the level. A stage beyond its end has a stack line, but none
    // for faces and matches.
    if (stage > std::ssize(level.TotalItemCounts)) continue;
    const std::int32_t faces = level.TotalItemCounts[std::size_t(stage) - 1];
    items += JoinText(line, faces);
    matches += line + RatioText(faces, tiles);
  }
  const auto& seconds = level.LevelData->LevelSeconds;
  ObstacleText->SetContent(KindsText(level));
  ItemText->SetContent(items);
  MatchText->SetContent(matches);
  StackText->SetContent(stacks);
  LevelTypeText->SetContent(JoinText("Level Type: ", EnumName(level.GetLevelType())));
  DurationText->SetContent("Level Duration: " + (seconds ? JoinWithCommas(*seconds) : "null"));
}

void LevelDetailsPopup::SetUpSample() { Initialize(LevelCreateData::Instantiate(12, 1, std::vector{2})); }

// Moving stages.

Task<> LevelCreatorMovePopup::Carry(Task<std::string> (*change)(StageAddress, StageAddress), std::string success) {
  // This runs on after the click handler has returned, so success is taken by value: a reference
  // to the handler's text would dangle after the wait.
  auto read = [](const InputField& level, const InputField& stage, const InputField& group) {
    return StageAddress{ReadTypedNumberOrZero({.Name = "level"}, level.Content()),
                        ReadTypedNumberOrZero({.Name = "phase"}, stage.Content()), group.Content()};
  };
  InputBlock block(InputBlock::Prioritized);
  try {
    // The fields are read inside the try and before the change starts, so a mistyped number
    // becomes a warning and nothing is moved.
    const std::string keptIn =
        co_await change(read(*LevelInput1, *StageInput1, *GroupInput1), read(*LevelInput2, *StageInput2, *GroupInput2));
    StatusLine::Tell(success + DescribeKept(keptIn));
  } catch (const std::exception& error) {
    StatusLine::Warn(error.what());
  }
  block.Release();
  // The popup may have gone during the wait. If it is still there it closes, after a failure too.
  if (!IsObjectDestroyed()) ClosePopupClick(true);
}

// The manager.

void LevelCreatorPopupManager::OnEvent(SceneLevelCreatorEvents::ClickActionOpenSavePopup e) {
  // The popup shares this level with the sender and writes the settings into it on closing.
  Show<ItemTypePopup>({}, e.Data);
}

void LevelCreatorPopupManager::OnEvent(SceneLevelCreatorEvents::ClickActionDetails e) {
  Show<LevelDetailsPopup>({}, *e.Data);
}

void LevelCreatorPopupManager::OnEvent(SceneLevelCreatorEvents::OpenCreatorErrorPopup e) {
  Show<LevelCreatorErrorPopup>({}, e.ErrorText);
}

void LevelCreatorPopupManager::OnEvent(SceneLevelCreatorEvents::OpenCreatorMovePopup) { Show<LevelCreatorMovePopup>(); }

}  // namespace quillon
