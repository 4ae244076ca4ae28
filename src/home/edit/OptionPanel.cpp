/*
 * Lets the player try on the looks of one task and then keep or cancel them. Initialize fills the
 * cells and sets what may be pressed; a tap on an option announces the skins to put on and take
 * off, and shows the confirm button. Apply and cancel hand over to SkeletonCharacterController,
 * then forget the task, after which taps do nothing until the next Initialize.
 */
#include "home/edit/OptionPanel.h"

#include "data/Game.h"
#include "data/assets/AssetHolders.h"
#include "data/assets/MainAssetHolder.h"
#include "data/records/MetaEntity.h"
#include "engine/Run.h"
#include "engine/tween/Tweens.h"
#include "events/CoreEvents.h"
#include "framework/core/InputBlock.h"
#include "home/episodes/EpisodeRules.h"
#include "rewards/flights/Landing.h"

namespace quillon {

static void Pop(Ref<Object> object, float from) {
  // An earlier tween still running would pull the scale against the new one.
  Tweens::Kill(object);
  object->Place().SetLocalScale(from);
  Tweens::Scale(object, 1, 0.25f).Ease(Ease::OutBack);
}

void OptionPanel::OnCreated() {
  MorvelSubscriber::OnCreated();
  if (auto holder = MainAssetHolder::GetMetaAssetHolder()) {
    for (const Ref<Image>& cell : OptionPanels) cell->Sprite = holder->OptionPanel;
  }
}

void OptionPanel::OnEnabled() {
  MorvelSubscriber::OnEnabled();
  Scroll->SetValue(0);
  Pop(Owner(), 0.6f);
}

void OptionPanel::OnDisabled() {
  MorvelSubscriber::OnDisabled();
  Run::Current().SoftenCut();
  EventBus<CoreEvents::LockScroll>::Raise({.Lock = false});
}

void OptionPanel::Initialize(std::shared_ptr<MetaTaskItem> task, Opening opening) {
  taskItem_ = std::move(task);
  opening_ = opening;
  const MetaTaskItemData& looks = PresentationOf(*taskItem_);
  ConfirmButton->SetActive(false);
  // `at` throws if a task has fewer than three icons.
  OptionImage1->Sprite = looks.OptionIcons.at(0);
  OptionImage2->Sprite = looks.OptionIcons.at(1);
  OptionImage3->Sprite = looks.OptionIcons.at(2);

  // Three cells fit; a fourth has to be scrolled to.
  const bool canRemove = looks.IsRemovableTask && !opening.ReturnHome;
  RemoveButton->SetActive(canRemove);
  CancelButton->SetActive(!opening.ReturnHome);
  OptionLayout->Spacing = canRemove ? 16 : 32;
  Scroll->SetEnabled(canRemove);

  const MetaEntity& meta = *PlayedGame().MetaEntity;
  // A finished task opens with its earlier choice tried on, by the same path as a tap, which also
  // brings the confirm button back.
  if (meta.IsCompleted(*taskItem_)) ClickActionOption(meta.GetSelectedOptionOfMetaTask(*taskItem_));
}

void OptionPanel::ClickActionOption(std::int32_t index) {
  if (!taskItem_) return;
  // Sound and haptic mark a change of choice; a repeated tap skips them but still raises the event
  // below.
  if (std::exchange(selectedIndex_, index) != index) {
    PlaySound(Sounds::ChangeItem);
    PlayHaptic(Haptic::EditOptionSelect);
  }
  // Tested before the button is switched on, so that it grows from 0 at the first choice and does
  // not jump at later ones.
  if (!ConfirmButton->IsSwitchedOn()) Pop(ConfirmButton, 0);
  ConfirmButton->SetActive(true);
  SetSelectedBackground(index);

  const MetaTaskItemData& looks = PresentationOf(*taskItem_);
  // For the remove cell, say index 3, the selected skins are empty and the unselected ones are
  // those of the three options less the task's exceptions.
  EventBus<MetaEvents::MetaOptionClick>::Raise(
      {.PreRemovalSkins = std::make_shared<SkinNames>(looks.OptionSkinListPreRemoval),
       .SelectedOptionSkins = std::make_shared<SkinNames>(looks.OptionSkins(index)),
       .UnselectedOptionSkins = std::make_shared<SkinNames>(looks.SkinsOfOtherOptions(index)),
       .OptionIndex = index});
}

void OptionPanel::ClickActionApply() {
  if (selectedIndex_ == NoChoice || !taskItem_ || !SkeletonCharacterController) return;
  SkeletonCharacterController->ApplyOptionClicked(taskItem_, selectedIndex_);
  selectedIndex_ = NoChoice;
  ForgetTask();
}

void OptionPanel::ClickActionCancel() {
  SkeletonCharacterController->CancelOptionClicked();
  // Must precede ForgetTask, which clears the ReturnHome that the event carries as Home.
  EventBus<MetaEvents::ResetEditScreen>::Raise({.Home = opening_.ReturnHome, .Visit = opening_.Visit});
  GiveInputBack();
  ForgetTask();
}

void OptionPanel::ForgetTask() {
  taskItem_ = nullptr;
  opening_.ReturnHome = false;
  // Cells count from 0, so NoChoice, being -1, matches none and turns each highlight off.
  SetSelectedBackground(NoChoice);
}

void OptionPanel::SetSelectedBackground(std::int32_t index) const {
  for (std::int32_t cell = 0; const Ref<Object>& highlight : SelectedOptionBgList)
    highlight->SetActive(cell++ == index);
}

void OptionPanel::OnEvent(MetaEvents::TabScrollEnd e) {
  if (e.Index != PageIndex || !taskItem_) return;
  EventBus<CoreEvents::InputStateChange>::Raise({.Prioritized = true, .IgnoreScroll = true});
}

void OptionPanel::OnEvent(MetaEvents::SetUIElementTransition e) {
  // While the bars of home are there, it stands above them.
  Place().SetAnchoredPosition({0, e.Hide ? -860.0f : -556.0f});
}

}  // namespace quillon
