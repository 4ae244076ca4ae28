/*
 * Steers the room buttons and the option panel by events, at home or on a visit; a missing
 * Page4MiddleView is what marks a visit. A category click hides the room buttons and, for a task
 * with options, opens and fills the option panel. A reset hides both, and at home the panel's
 * first position can be restored.
 */
#include "home/edit/EditScreen.h"

#include "events/CoreEvents.h"

namespace quillon {

void Page4MiddleView::Initialize(Ref<Object> optionPanelRect, Ref<Object> optionConfirmRect) {
  optionPanelRect_ = optionPanelRect;
  optionConfirmRect_ = optionConfirmRect;
  defaultOptionPanelPosition_ = optionPanelRect->Place().AnchoredPosition();
  defaultConfirmButtonPosition_ = optionConfirmRect->Place().AnchoredPosition();
}

void Page4MiddleView::SetOptionPanelPage() const {
  optionPanelRect_->Place().SetAnchoredPosition(defaultOptionPanelPosition_);
  optionConfirmRect_->Place().SetAnchoredPosition(defaultConfirmButtonPosition_);
}

void Page4MiddleView::OnEvent(MetaEvents::ResetEditScreen e) {
  if (e.Home && !e.Visit) SetOptionPanelPage();
}

void EditScreen::OnCreated() {
  MorvelSubscriber::OnCreated();
  if (IsVisit()) {
    EditPanel->SetVisit();
  } else {
    Page4MiddleView->Initialize(OptionPanel->Owner(), OptionPanel->ConfirmButton);
  }
}

bool EditScreen::BackButtonAction() {
  // Read before the cancel, which raises ResetEditScreen, whose handler switches the panel off.
  const bool wasOpen = IsOptionPanelActive();
  if (wasOpen) OptionPanel->ClickActionCancel();
  return wasOpen;
}

void EditScreen::CharacterEditCloseAction() {
  BackButtonAction();
  OptionPanel->Owner().SetActive(false);
}

void EditScreen::OnEvent(MetaEvents::EditCategoryButtonClick e) {
  // Home ignores what is meant for a visit; an event without Visit passes on either screen.
  if (e.Visit && !IsVisit()) return;
  EditPanel->Owner().SetActive(false);
  if (!PresentationOf(*e.TaskItem).IsOptionalTask) return;
  // OptionPanel::OnDisabled raises the matching unlock, so the ways of closing the panel need not
  // do it themselves.
  EventBus<CoreEvents::LockScroll>::Raise({.Lock = true});
  OptionPanel->Owner().SetActive(true);
  OptionPanel->Initialize(e.TaskItem, {.ReturnHome = e.ReturnHome, .Visit = IsVisit()});
  if (e.ReturnHome && Page4MiddleView) Page4MiddleView->SetOptionPanelPage();
}

void EditScreen::OnEvent(MetaEvents::ResetEditScreen e) {
  if (e.Visit && !IsVisit()) return;
  EditPanel->Owner().SetActive(false);
  OptionPanel->Owner().SetActive(false);
}

void EditScreen::OnEvent(MetaEvents::SetOptionPanelSkeletonReference e) {
  if (!IsVisit()) OptionPanel->SetOptionPanelSkeletonReference(e.SkeletonCharacterController);
}

}  // namespace quillon
