/*
 * Lists an episode's open tasks and plays what has changed since the list was last saved.
 * Initialize first shows the saved rows if one of their tasks is no longer open. As completed rows
 * report that they have disappeared, they are removed one by one, the rows below slide up, and
 * newly opened tasks grow in. In a reveal all rows count as completed, and the bar runs to its end
 * and opens the chest, which finishes the episode.
 */
#include "home/tasks/MetaTaskPopup.h"

#include <algorithm>

#include "data/Game.h"
#include "data/assets/Motions.h"
#include "data/records/MetaEntity.h"
#include "engine/Run.h"
#include "engine/scene/Instantiate.h"
#include "engine/ui/Canvas.h"
#include "framework/core/InputBlock.h"
#include "home/episodes/EpisodeProgressController.h"
#include "home/episodes/EpisodeRules.h"
#include "rewards/RewardAnimationController.h"

namespace quillon {

void MetaTaskPopup::SetUpSample() { Initialize(SampleEpisodes(), /*reveal=*/false); }

Task<> MetaTaskPopup::Initialize(std::shared_ptr<MetaData> metaData, bool reveal) {
  AutoOpeningChest->SetupAndDisable();
  revealing_ = reveal;
  if (reveal) DisableBackButton = true;
  // Leaves before metaEntity_ is set, which keeps OnDestroyed from saving a list that was not
  // loaded.
  if (!metaData) co_return ClosePopupClick(true);
  metaData_ = metaData;
  metaEntity_ = PlayedGame().MetaEntity;
  activeMetaTaskItems_ = metaData->GetActiveMetaTaskItems(*metaEntity_);
  Introduce();

  const MetaTaskItems outdated = OutdatedTasks();
  MakeRoom(outdated.size());
  const EpisodeProgress progress = EpisodeProgress::Now();
  const bool movesOn = reveal || !outdated.empty();
  // The bar starts one step back so that it can be seen to move. With 4 of 9 tasks done and an
  // outdated list it starts at 3 and goes to 4 below, while the text reads 4 from the start. In a
  // reveal the text is one ahead, because the reveal task is bought only when the chest finishes
  // the episode.
  ProgressBar->Initialize(progress.Total, std::max(progress.Done - (movesOn ? 1 : 0), 0));
  ProgressText->SetContent(EpisodeProgress{progress.Done + (reveal ? 1 : 0), progress.Total}.Text());
  co_await NextFrame().Under(LifeToken());

  for (const auto& task : outdated.empty() ? activeMetaTaskItems_ : outdated) {
    if (HasRoom()) AddRow(task, /*completed=*/reveal || !IsOpen(*task));
  }
  if (reveal) {
    ProgressBar->IncreaseToMax([this] { OpenChest(); });
  } else if (movesOn) {
    ProgressBar->SetFillAmount(progress.Done);
  }
}

void MetaTaskPopup::Introduce() const {
  auto person = metaData_->GetCharacterData(metaEntity_->MetaLevel);
  auto card = metaData_->GetVisitData(metaEntity_->MetaLevel);
  if (!person || !card) return;
  EpisodeName->SetKey(person->EpisodeNameKey);
  const std::string posture = metaData_->GetPosture(*metaEntity_);
  Portrait->Show(card->Level, posture);
  IntroText->SetKey(card->WordsFor(posture));
}

void MetaTaskPopup::OnDestroyed() {
  BasePopup::OnDestroyed();
  EventBus<MetaEvents::MetaTaskPopupDestroyed>::Raise({});
  // Saves the tasks that are open now, so the next opening doesn't play the same change again.
  if (!revealing_ && metaEntity_) RemakeActiveTaskList();
}

void MetaTaskPopup::OnEvent(MetaEvents::MetaTaskClicked e) {
  ClosePopupClick(true);
  EventBus<MetaEvents::PlayMetaTaskAnimation>::Raise({.TaskItem = e.TaskItem});
}

void MetaTaskPopup::OnEvent(CommonEvents::TutorialCompleted e) {
  // These two steps lift the popup in front of the tutorial's dim.
  if (e.Index == 2 || e.Index == 13) Owner().Get<Canvas>()->OverridesSorting = false;
}

// The list.

bool MetaTaskPopup::IsOpen(const MetaTaskItem& task) const {
  return std::ranges::any_of(activeMetaTaskItems_, [&](const auto& open) { return open.get() == &task; });
}

// Gives the whole saved list or nothing. If A, B and C were saved and A is done while D has
// opened, it returns A, B and C: A's row is shown as completed, and D waits for ScaleNewTasks. If
// all saved tasks are still open, or none was saved, the result is empty.
MetaTaskItems MetaTaskPopup::OutdatedTasks() const {
  MetaTaskItems shown;
  for (const MetaTaskItemEntity& saved : metaEntity_->LastActiveTaskItems) {
    auto task = metaData_->GetMetaTaskItem(metaEntity_->MetaLevel, saved.TaskNo);
    if (task && saved.IsOf(*task)) shown.push_back(task);
  }
  return std::ranges::all_of(shown, [&](const auto& task) { return IsOpen(*task); }) ? MetaTaskItems() : shown;
}

bool MetaTaskPopup::MakeRoom(std::size_t rows) const {
  const EpisodeProgress progress = EpisodeProgress::Now();
  // Completed rows need their slots until they have gone: 3 rows with 2 tasks left keep 3. The
  // inner maximum stops a negative difference from wrapping into a huge unsigned number.
  const std::size_t needed = std::max(rows, std::size_t(std::max(progress.Total - progress.Done, 0)));
  bool hasChanged = false;
  for (std::size_t place = 0; place < Slots.size(); place++) {
    hasChanged |= Slots[place]->IsSwitchedOn() != (place < needed);
    Slots[place]->SetActive(place < needed);
  }
  return hasChanged;
}

// Takes the next free index and the star that belongs to it. Callers ask HasRoom first, as the
// star is looked up without a range check.
MetaTaskPopupItem& MetaTaskPopup::AddRow(const std::shared_ptr<MetaTaskItem>& task, bool completed) {
  MetaTaskPopupItem& row = Instantiate(*MetaTaskRowTemplate, TaskLayoutTransform.Get());
  row.Initialize(task, AnimatedTaskStars[rows_.size()], std::int32_t(rows_.size()), completed);
  rows_.push_back(row);
  return row;
}

void MetaTaskPopup::OnEvent(MetaEvents::MetaCompletedTaskDisappeared e) {
  auto row = std::ranges::find_if(rows_, [&](const auto& one) { return one->Index() == e.Index; });
  if (row == rows_.end()) return;
  vanished_.push_back(*row);
  // Only the first row starts the removal; those that follow while it runs are picked up by its
  // loop.
  if (vanished_.size() == 1) RemoveVanishedRows();
}

Task<> MetaTaskPopup::RemoveVanishedRows() {
  InputBlock block;
  co_await NextFrame().Under(LifeToken());  // rows that were done together vanish in one frame
  // An entry leaves the queue after its row has been removed, so a row that vanishes meanwhile
  // finds the queue occupied and starts no second run.
  for (; !vanished_.empty(); vanished_.pop_front()) co_await RemoveRow(vanished_.front());
  if (revealing_) co_return block.HandOver();  // to the chest

  activeMetaTaskItems_ = metaData_->GetActiveMetaTaskItems(*metaEntity_);
  RemakeActiveTaskList();
  if (MakeRoom(rows_.size())) Run::Current().SoftenCut();
  // Closes the gaps in the numbering: rows 0 and 2 become 0 and 1. AddRow counts on this when it
  // uses the number of rows as the next index.
  for (std::size_t index = 0; index < rows_.size(); index++) {
    rows_[index]->SetIndex(AnimatedTaskStars[index], std::int32_t(index));
  }
  co_await ScaleNewTasks();
  block.Release();
}

Task<> MetaTaskPopup::RemoveRow(Ref<MetaTaskPopupItem> row) {
  // Copied before the erase, which shifts the rows behind the gap. The row must still be in rows_,
  // because its successor is reached by adding one.
  const std::vector<Ref<MetaTaskPopupItem>> below(std::ranges::find(rows_, row) + 1, rows_.end());
  std::erase(rows_, row);
  row->Owner().Destroy();

  // The layout would snap them into the gap, so they leave it while they slide.
  Tween slide;
  for (const auto& one : below) {
    one->Owner().SetParent(TaskLayoutTransform->Parent(), Keep::WorldPlace);
    slide = MotionOf(AnimationItemLabel::MetaTaskSlideUp).StartSingle(one->Owner());
  }
  // The slides start together with the same motion, so waiting for the last one is enough.
  co_await Until([slide] { return slide.HasEnded(); }).Under(LifeToken());
  for (const auto& one : below) one->Owner().SetParent(TaskLayoutTransform.Get(), Keep::WorldPlace);
}

Task<> MetaTaskPopup::ScaleNewTasks() {
  Tween growing;
  for (const auto& task : activeMetaTaskItems_) {
    const bool isShown = std::ranges::any_of(rows_, [&](const auto& row) { return row->GetMetaTaskItem() == task; });
    if (isShown || !HasRoom()) continue;
    Object& row = AddRow(task, /*completed=*/false).Owner();
    // Set before the motion starts, so the row isn't seen at full size first.
    row.Place().SetLocalScale(0);
    growing = MotionOf(AnimationItemLabel::TaskScaleUp).StartSingle(row);
  }
  co_await Until([growing] { return growing.HasEnded(); }).Under(LifeToken());
}

void MetaTaskPopup::RemakeActiveTaskList() const {
  metaEntity_->LastActiveTaskItems.clear();
  for (const auto& task : activeMetaTaskItems_) metaEntity_->LastActiveTaskItems.emplace_back(*task);
  SaveManager::SaveMetaEntity(metaEntity_);
}

// The end of the episode.

void MetaTaskPopup::OpenChest() {
  // Holds the entity and not the popup, so it doesn't depend on the popup still being there. The
  // rewards are set before AdvanceLevel, since they are chosen by the level that has just been
  // finished.
  auto finishEpisode = [meta = metaEntity_] {
    BuyRevealTask(RevealLikes::Without);
    PlayedGame().RewardAnimationController->SetEpisodeRewards(
        meta->MetaLevel, {.Origin = EpisodeChestMouth, .AddRewardParticle = false});
    if (!meta->DoneLastCharacter) meta->AdvanceLevel();
  };
  const float seconds = AutoOpeningChest->Initialize([this] { ClosePopupClick(true); }, finishEpisode);
  EventBus<MetaEvents::MetaTaskPopupDestroyed>::Raise({});
  // The popup's body shrinks in the first quarter of the time that the chest reports: half a
  // second out of two.
  Tweens::Scale(InnerPopupParent, 0, seconds * 0.25f);
}

}  // namespace quillon
