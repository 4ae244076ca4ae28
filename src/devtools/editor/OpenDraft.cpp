#include "devtools/editor/OpenDraft.h"

#include "data/levels/LevelProblems.h"
#include "devtools/editor/DesignRules.h"
#include "devtools/editor/StatusLine.h"
#include "engine/Run.h"
#include "engine/core/json/Json.h"
#include "engine/system/Files.h"

namespace quillon {

static constexpr std::string_view FileName = "LevelCreatorDraft.json";

/// Unlike a level that is played, one that is still made may have empty phases.
static bool CanBeEdited(LevelCreateData level) {
  if (!level.LevelData || !level.GetCurrentLayerData()) return false;
  for (PhaseData& phase : level.LevelData->PhaseList) {
    if (phase.Layers.empty() || !TilesOf(phase).empty()) continue;
    phase.Layers.front().AddTileItem(std::make_shared<TileItemData>(TileItemData{.Layer = 1, .Phase = phase.Index}));
  }
  return IsPlayable(level);
}

void OpenDraft::Write(std::string text) {
  if (text == *text_) return;
  *text_ = text;
  Run::Current().Files().WriteSoon(FileName, std::move(text), [](bool isWritten) {
    if (!isWritten && !*hasWarned_) {
      StatusLine::Warn("What you draw can't be kept on the disk, and is lost if the game ends. Save the level soon.");
    }
    *hasWarned_ = !isWritten;
  });
}

void OpenDraft::Keep(const Draft& draft) {
  if (draft.Level.GetTotalTileDataCount() > 0) Write(ToJson(draft));
}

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
