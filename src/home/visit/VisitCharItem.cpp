/*
 * Draws one row of the page of people. A recycled row receives its model, and the drawing is
 * repeated from that kept model whenever one of the notices it listens for arrives. The state
 * comes from comparing the card's level with the player's, and it decides which parts are visible.
 * The finished look is settled last, because it may replace the background chosen before.
 */
#include "home/visit/VisitCharItem.h"

#include <algorithm>

#include "data/Game.h"
#include "data/records/MetaEntity.h"
#include "engine/ui/CanvasGroup.h"
#include "framework/widgets/MorvelButton.h"
#include "home/edit/CharacterEdit.h"
#include "home/episodes/EpisodeRules.h"

namespace quillon {

// With the player at level 3, card 4 is Inactive, card 2 Complete and card 3 Incomplete; card 3 is
// Complete as well while WaitingNewCharacter is set.
static VisitCharItem::VisitStatus StatusOf(std::int32_t level, const MetaEntity& meta) {
  using enum VisitCharItem::VisitStatus;
  if (level > meta.MetaLevel) return Inactive;
  return level == meta.MetaLevel && !meta.WaitingNewCharacter ? Incomplete : Complete;
}

void VisitCharItem::OnScrollRecycle(int /*index*/, std::shared_ptr<BaseRecycleScrollModel> model) {
  model_ = std::dynamic_pointer_cast<VisitScreenItemModel>(model);
  UpdateUI();
}

std::int32_t VisitCharItem::GetCharacterLevel() const {
  return model_ && model_->MetaVisitData ? model_->MetaVisitData->Level : -1;
}

void VisitCharItem::UpdateUI() {
  // Notices lead here too, and before the first recycle there is no model.
  if (!model_) return;
  const bool isCard = model_->Order > 0;
  CharParent->SetActive(isCard);
  MoreCharactersComingParent->SetActive(!isCard);
  Seperator->SetActive(model_->Order != 1);
  // The top row, of order 0, has no MetaVisitData, so it must not reach this dereference.
  if (isCard) ShowCard(*model_->MetaVisitData, *PlayedGame().MetaEntity);
}

void VisitCharItem::ShowCard(const MetaVisitData& card, const MetaEntity& meta) {
  status_ = StatusOf(card.Level, meta);
  const bool isLocked = status_ == VisitStatus::Inactive;
  const bool isDone = status_ == VisitStatus::Complete;

  CharName->SetKey(CharacterNameKey(card.Level));
  if (auto person = model_->MetaData->GetCharacterData(card.Level)) EpisodeName->SetKey(person->EpisodeNameKey);
  CharImage->Sprite = isDone ? card.MetaCollectionDoneBackground : card.MetaCollectionIncompleteBackground;
  CharProfileImage->Sprite = card.BeforePicture;
  CharProfileImage->Owner().SetActive(isLocked);
  CharPortrait->Owner().SetActive(!isLocked);
  if (!isLocked) CharPortrait->Show(card.Level, isDone ? "Happy" : model_->MetaData->GetPosture(meta));
  BeforeImage->Sprite = card.BeforePicture;
  for (const Ref<Image>& image : {CharImage, CharProfileImage}) image->Owner().Get<ColorShift>()->SetEnabled(isLocked);
  for (const Ref<Object>& part : {DarkOverlay, LockIcon, LockBackground}) part->SetActive(isLocked);
  NameParent->SetActive(!isLocked);
  VisitButton->SetActive(isDone);
  CharParent->Get<MorvelButton>()->SetClickableStatus(isDone);
  ProgressBar->Owner().SetActive(status_ == VisitStatus::Incomplete);
  if (status_ == VisitStatus::Incomplete) SetProgressBar();
  // Must follow the choice of background above: with all tasks of the present level done the
  // status can still be Incomplete, and this call then puts the finished background in place.
  ArrangeCompletedUIPanels(card, meta);
}

void VisitCharItem::OnVisitClicked() { CharacterEdit::Open(model_->MetaData, GetCharacterLevel()); }

void VisitCharItem::SetProgressBar() const {
  const EpisodeProgress progress = EpisodeProgress::Now();
  ProgressBar->Initialize(progress.Total, progress.Done);
  ProgressText->SetContent(progress.Text());
}

void VisitCharItem::ArrangeCompletedUIPanels(const MetaVisitData& card, const MetaEntity& meta) const {
  const auto taskCount = std::ranges::count_if(model_->MetaData->MetaTaskItemDataList,
                                               [&](const auto& task) { return task->Level == meta.MetaLevel; });
  // On the present level the tasks decide: of 5 tasks, 4 done leave the panel hidden and 5 show
  // it.
  const bool isCompleted =
      card.Level < meta.MetaLevel || (card.Level == meta.MetaLevel && EpisodeProgress::Now().Done >= taskCount);
  CompletedPanelUI->SetActive(isCompleted);
  if (isCompleted) CharImage->Sprite = card.MetaCollectionDoneBackground;
}

}  // namespace quillon
