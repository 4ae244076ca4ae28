/*
 * Shows one task of an episode as a button and starts it when clicked. Initialize has to come
 * first, because the later lookups use the level it stores; SetMetaTaskItem then finds the task
 * that the price, the visibility and the click depend on. A click raises events and leaves the
 * work to their receivers.
 */
#include "home/character/EditCategoryButton.h"

#include <algorithm>

#include "data/Game.h"
#include "data/assets/AssetHolders.h"
#include "data/assets/MainAssetHolder.h"
#include "data/records/MetaEntity.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "events/MetaEvents.h"
#include "framework/core/InputBlock.h"
#include "home/MetaScene.h"
#include "home/episodes/EpisodeRules.h"
#include "popups/CombinedPopupManager.h"

namespace quillon {

void EditCategoryButton::OnCreated() {
  if (auto holder = MainAssetHolder::GetMetaAssetHolder()) Background->Sprite = holder->CharacterTaskButton;
  // It can't be seen until something scales it up.
  Place().SetLocalScale(0);
}

void EditCategoryButton::Initialize(std::int32_t level) {
  level_ = level;
  const Game& game = PlayedGame();
  auto task = game.MetaData ? game.MetaData->GetMetaTaskItem(level, TaskNo) : nullptr;
  if (task && task->MetaTaskItemData) CategoryImage->Sprite = task->MetaTaskItemData->OptionGroupIcon;
}

void EditCategoryButton::SetMetaTaskItem(const MetaData& metaData, bool visit) {
  taskItem_ = metaData.GetMetaTaskItem(level_, TaskNo);
  visit_ = visit;
  if (!taskItem_) return;
  StarCount->SetContent(std::to_string(taskItem_->Cost));
  // Turns the price the same way as the picture.
  StarCount->Place().SetLocalRotation(CategoryImage->Place().LocalRotation());
}

void EditCategoryButton::ArrangeEditButtonState(const std::vector<MetaTaskItemEntity>& completed) {
  // Reads the task without a check, so it may only run after the test for none in the next
  // statement.
  auto isMine = [&](const MetaTaskItemEntity& done) { return done.IsOf(*taskItem_); };
  Owner().SetActive(taskItem_ && std::ranges::none_of(completed, isMine));
}

bool EditCategoryButton::IsButtonAvailable(const MetaTaskItems& openTasks) const {
  return !visit_ && std::ranges::any_of(
                        openTasks, [&](const auto& task) { return task->Level == level_ && task->TaskNo == TaskNo; });
}

void EditCategoryButton::ClickAction() {
  if (!*MetaScene::ArePagesInitialized) return;  // for a few frames; a choice of looks could never be ended
  if (!CanPayFor(*taskItem_)) return Ref(CombinedPopupManager::GetInstance())->ShowStarPopup(/*insufficient=*/true);
  // The same stars must not start a second task. Whoever ends this one gives input back.
  InputBlock block(InputBlock::Prioritized);
  EventBus<MetaEvents::SetEditButtonState>::Raise({});
  // A reveal has no animation of its own to play: the interface is hidden and the character
  // controller prepares the photo.
  if (IsRevealTask(*taskItem_)) {
    EventBus<MetaEvents::SetUIElementTransition>::Raise({.Hide = true, .Instant = true});
    EventBus<MetaEvents::RevealTaskClicked>::Raise({});
  } else {
    EventBus<MetaEvents::PlayMetaTaskAnimation>::Raise({.TaskItem = taskItem_});
  }
  // Otherwise the block would end with this function, while the task is still running.
  block.HandOver();
}

}  // namespace quillon
