/*
 * Fills the task button at home: a progress bar with its texts, a badge, and a notice in their
 * place while a new character is awaited. Refresh reads the progress afresh and sends it through
 * Show and Initialize, which ends in SetNewCharacterText. From the reveal of the last task until
 * the button begins anew, `isEpisodeEnding_` holds refreshes back, so that the full bar stays.
 */
#include "home/frame/TaskButton.h"

#include "app/Localizer.h"
#include "config/models/VeskLevelConfig.h"
#include "data/Game.h"
#include "data/records/CurrencyEntity.h"
#include "data/records/MetaEntity.h"
#include "engine/tween/Tweens.h"
#include "engine/ui/Canvas.h"
#include "home/episodes/EpisodeRules.h"
#include "home/episodes/MetaData.h"
#include "popups/tutorial/TutorialHelper.h"
#include "rewards/flights/RewardStage.h"

namespace quillon {

/// Of those that the list shows.
static std::ptrdiff_t AffordableTasks(const Game& game) {
  constexpr std::size_t listed = 3;
  auto tasks = game.MetaData->GetActiveMetaTaskItems(*game.MetaEntity);
  // Sorting comes before the cut, so that the lowest numbers stay. With costs 1, 2, 5, 1 in that
  // order and 2 stars, two tasks count; the fourth is cut off.
  std::ranges::sort(tasks, {}, &MetaTaskItem::TaskNo);
  // The minimum keeps a shorter list from growing by empty entries, which the count would
  // dereference.
  tasks.resize(std::min(tasks.size(), listed));
  return std::ranges::count_if(tasks, [&](const auto& task) { return task->Cost <= game.MainCurrencyEntity->Stars; });
}

void TaskBadge::SetTaskBadge(News news) {
  const Game& game = PlayedGame();
  if (news == News::None || !game.MetaData) return DisableTaskBadge();
  const std::string text = news == News::NewCharacter ? "!" : std::to_string(AffordableTasks(game));
  if (text == "0") return DisableTaskBadge();

  Owner().SetActive(true);
  TaskBadgeText->SetContent(text);
  // A loop that already runs goes on, so that a refresh doesn't start it over.
  if (!taskBadgeLoop_.IsActive()) taskBadgeLoop_ = MotionOf(AnimationLoopLabel::TaskBadgeLoop).StartAnim(Owner());
}

void TaskBadge::DisableTaskBadge() {
  taskBadgeLoop_.Kill();
  Tweens::Kill(Owner());
  // The scale is reset after the tweens are stopped, so that none of them writes to it later.
  Place().SetLocalScale(1);
  Owner().SetActive(false);
}

void TaskButton::OnEnabled() {
  MorvelSubscriber::OnEnabled();
  BeginAnew();
}

void TaskButton::BeginAnew() {
  // Must come before Refresh, which shows nothing while the flag is set.
  isEpisodeEnding_ = false;
  Refresh();
}

void TaskButton::Refresh() {
  if (PlayedGame().MetaData && !isEpisodeEnding_) Show(EpisodeProgress::Now());
}

void TaskButton::Show(const EpisodeProgress& progress) {
  Initialize(progress.Total, progress.Done, Localizer::GetLocalizedString("key_home_tasks"), progress.Text());
}

/// The last task is only booked with the chest, but the player has paid for it.
void TaskButton::OnEvent(MetaEvents::RevealTaskClicked) {
  const std::int32_t total = EpisodeProgress::Now().Total;
  Show({total, total});
  isEpisodeEnding_ = true;
  // Show may just have lit the badge through Initialize, so it is put out last.
  TaskBadge->DisableTaskBadge();
}

void TaskButton::Initialize(std::int32_t max, std::int32_t current, std::string episodeText, std::string progressText) {
  ProgressBar->Initialize(max, current);
  EpisodeText->SetContent(std::move(episodeText));
  ProgressText->SetContent(std::move(progressText));
  const bool isDone = PlayedGame().MetaEntity->WaitingNewCharacter;
  // While a new character is awaited, SetNewCharacterText chooses the badge instead.
  if (!isDone) TaskBadge->SetTaskBadge(TaskBadge::News::Tasks);
  SetNewCharacterText(isDone);
}

void TaskButton::SetNewCharacterText(bool active) {
  DefaultTaskButtonParent->SetActive(!active);
  TaskButtonNewCharacterText->SetActive(false);
  TaskButtonComingSoonText->SetActive(false);
  const MetaEntity& meta = *PlayedGame().MetaEntity;
  if (!active || !meta.WaitingNewCharacter) return;

  const auto levels = VeskLevelConfig::GetLevelConfig();
  const auto tasks = levels && levels->MetaPaceConfig ? levels->MetaPaceConfig->MetaTaskData : nullptr;
  // With 40 tasks configured, 40 completed ones mean "coming soon", and 39 a new character.
  // Without a config it is the new character too.
  const bool isAllDone = tasks && meta.CompletedMetaTaskItemEntities.size() >= tasks->MetaTasks.size();
  (isAllDone ? TaskButtonComingSoonText : TaskButtonNewCharacterText)->SetActive(true);
  TaskBadge->SetTaskBadge(isAllDone ? TaskBadge::News::None : TaskBadge::News::NewCharacter);
}

void TaskButton::OnEvent(CommonEvents::TutorialCompleted e) {
  const bool pointedHere = e.Index == 1 || e.Index == 12;
  if (pointedHere && !e.Finished) TutorialHelper::SetToDefaultSorting(Owner().Get<Canvas>());
}

}  // namespace quillon
