/*
 * Keeps the edited level and its groups as JSON in one file, and the same text in memory. Keep and
 * Forget go through Write, which passes over text that hasn't changed. Find reads the file only
 * while no text is in memory, and hands out a draft only if its tiles can be laid out.
 */
#include "devtools/editor/OpenDraft.h"

#include "data/levels/LevelProblems.h"
#include "devtools/editor/StatusLine.h"
#include "engine/Run.h"
#include "engine/core/json/Json.h"
#include "engine/system/Files.h"

namespace quillon {

static constexpr std::string_view FileName = "LevelCreatorDraft.json";

/// Whether its tiles can be laid out. All else that keeps a level from being played is still the designer's to mend.
static bool CanBeEdited(LevelCreateData& level) {
  if (!level.GetCurrentLayerData() || level.LevelData->Level < 1) return false;
  std::int32_t index = 0;
  for (const PhaseData& phase : level.LevelData->PhaseList) {
    // Phases, and the layers within each, must count up from 1 without a gap: phases 1 and 3 fail
    // at the second, where 2 is due.
    if (phase.Index != ++index || phase.Layers.empty()) return false;
    std::int32_t id = 0;
    for (const LayerData& layer : phase.Layers) {
      if (layer.Id != ++id) return false;
      const bool isSound = std::ranges::all_of(layer.TileItems, [&](const std::shared_ptr<TileItemData>& tile) {
        return tile && tile->Phase == index && tile->Layer == id && IsOnBoard(tile->GridData);
      });
      if (!isSound) return false;
    }
  }
  return true;
}

void OpenDraft::Write(std::string text) {
  if (text == *text_) return;
  *text_ = text;
  Run::Current().Files().WriteSoon(FileName, std::move(text), [](bool isWritten) {
    // A row of failed writes warns once; a write that succeeds lets the next failure warn again.
    if (!isWritten && !*hasWarned_) {
      StatusLine::Warn("What you draw can't be kept on the disk, and is lost if the game ends. Save the level soon.");
    }
    *hasWarned_ = !isWritten;
  });
}

void OpenDraft::Keep(const Draft& draft) {
  if (draft.Level.GetTotalTileDataCount() > 0) Write(ToJson(draft));
}

// Empty text stands for no draft, which Find answers without a warning.
void OpenDraft::Forget() { Write(""); }

std::optional<Draft> OpenDraft::Find() {
  if (!*text_) *text_ = Run::Current().Files().Read(FileName).value_or("");
  if ((*text_)->empty()) return {};
  std::optional<Draft> draft(std::in_place);
  if (ReadJson(**text_, *draft) && CanBeEdited(draft->Level)) return draft;
  StatusLine::Warn("The level that was open can't be read.");
  return {};
}

}  // namespace quillon
