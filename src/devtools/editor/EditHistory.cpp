/*
 * Keeps whole drafts in a row, with present_ as the index of the one in use, and tells them apart
 * by their text.
 */
#include "devtools/editor/EditHistory.h"

#include "engine/core/json/Json.h"

namespace quillon {

static std::string TextOfDraft(const Draft& draft) {
  return ToJson(draft.Level.LevelData->PhaseList) + ToJson(draft.Groups);
}

void EditHistory::Notice(const Draft& draft) {
  std::string text = TextOfDraft(draft);
  if (text == presentText_) return;
  // With five drafts and present_ at 2, three stay and the new one gets index 3.
  if (!drafts_.empty()) drafts_.resize(++present_);
  drafts_.push_back(draft);
  presentText_ = std::move(text);
}

std::optional<Draft> EditHistory::Undo() {
  if (present_ == 0) return {};
  const LevelCreateData& undone = drafts_[present_].Level;
  Draft draft = drafts_[--present_];
  draft.Level.SetCurrentPhase(undone.CurrentPhase);
  draft.Level.SetCurrentLayer(1);  // it may not have the other
  draft.Level.SetCurrentLayer(undone.CurrentLayer);
  // Otherwise Notice would take the draft that is laid out next for a new change.
  presentText_ = TextOfDraft(draft);
  return draft;
}

std::optional<Draft> EditHistory::Redo() {
  if (present_ + 1 >= drafts_.size()) return {};
  const Draft& draft = drafts_[++present_];
  presentText_ = TextOfDraft(draft);
  return draft;
}

}  // namespace quillon
