/*
 * Ties each room button to one handler that moves the highlight and raises ApplyEditSettings,
 * while a task's animation moves the highlight alone.
 */
#include "home/edit/EditPanel.h"

#include "home/episodes/MetaData.h"

namespace quillon {

void EditPanel::OnCreated() {
  MorvelSubscriber::OnCreated();
  for (const EditButton& room : EditButtons) {
    room.Button->SetClickAction([this, type = room.EditType] { ClickActionEditButton(type); }, this);
  }
  Highlight(MetaEditType::Main);
}

// SwitchEditRoom ends here as well. `visit_` is read at the click, so SetVisit may come after
// OnCreated.
void EditPanel::ClickActionEditButton(MetaEditType type) {
  Highlight(type);
  EventBus<MetaEvents::ApplyEditSettings>::Raise({.Type = type, .SetEditMode = true, .Visit = visit_});
}

void EditPanel::OnEvent(MetaEvents::PlayMetaTaskAnimation e) { Highlight(PresentationOf(*e.TaskItem).Type); }

void EditPanel::Highlight(MetaEditType type) const {
  for (const EditButton& room : EditButtons) room.Highlight->SetActive(room.EditType == type);
}

}  // namespace quillon
