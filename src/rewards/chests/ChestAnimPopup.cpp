/*
 * Shows a chest that belongs to another place opening in a popup. Initialize notes the chest's
 * position and scale, then hands a changed copy of the opening to ChestAnim; closing uses those
 * notes to put the chest back. The popup is either shown at once through OpenChestAnimPopup or
 * lined up with AddChestAnimPopup, which ends in the same call.
 */
#include "rewards/chests/ChestAnimPopup.h"

#include "data/Game.h"
#include "engine/draw/animation/SkeletonView.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/Layouts.h"
#include "engine/tween/Tweens.h"
#include "engine/ui/Canvas.h"
#include "framework/core/InputBlock.h"
#include "popups/AutoPopupManager.h"
#include "popups/CombinedPopupManager.h"
#include "rewards/chests/OpeningChest.h"

namespace quillon {

void ChestAnimPopup::Initialize(const ChestOpening& opening) {
  chestSkeleton_ = opening.Chest;
  // Must be read before ChestAnim gets the chest, or closing would restore a place it had only on
  // the way.
  chestAnchoredPosition_ = chestSkeleton_->Place().AnchoredPosition();
  defaultSize_ = chestSkeleton_->Place().LocalScale();

  // The caller's opening is const, so a copy gets the extended finish action: first the caller's
  // own, if there is one, then the closing of this popup.
  ChestOpening closing = opening;
  closing.FinishAction = [popup = Ref(*this), finish = opening.FinishAction] {
    if (finish) finish();
    popup->ClosePopupClick(/*checkMute=*/true);
  };
  ChestAnim->SetupAndDisable();
  ChestAnim->Initialize(closing);
}

void ChestAnimPopup::SetUpSample() {
  // No rewards come that would give input back.
  Initialize({.EntityAction = [] { GiveInputBack(InputBlock::Prioritized); },
              .Chest = Instantiate(*Layouts::Find("HomeChest"), &Owner()).GetInChildren<SkeletonView>(),
              .ButtonKey = "key_next_chapter"});
}

void ChestAnimPopup::ClosePopupClick(bool /*checkMute*/) {
  // The chest isn't owned here and may be gone by now; then there is nothing to put back.
  if (SkeletonView* chest = chestSkeleton_.Get()) {
    if (Canvas* lift = chest->Owner().Get<Canvas>()) lift->Remove();
    // Running tweens have to end first, or they would overwrite the scale and position set below.
    Tweens::Kill(chest->Owner());
    chest->Place().SetLocalScale(defaultSize_);
    chest->Place().SetAnchoredPosition(chestAnchoredPosition_);
    // Rushes through the idle animation: one second of it passes in a hundredth.
    chest->TimeScale = 100;
    chest->Play(AutoOpeningChest::IdleAnimationOf(*chest));
  }
  BaseFeaturePopup::ClosePopupClick(/*checkMute=*/true);
}

void CombinedPopupManager::OpenChestAnimPopup(const ChestOpening& opening, FeatureID id) {
  // The lambda holds copies, so it doesn't depend on the caller's references. The id is set before
  // Initialize starts the chest.
  Show(Template<ChestAnimPopup>(), {.DisableBackground = true, .Alpha = 0}, [opening, id](BasePopup& popup) {
    auto& chest = dynamic_cast<ChestAnimPopup&>(popup);
    chest.FeatureID = id;
    chest.Initialize(opening);
  });
}

void CombinedPopupManager::AddChestAnimPopup(std::int32_t priority, const std::function<void()>& openCallback,
                                             const ChestOpening& opening, FeatureID id) {
  auto* popup = Template<ChestAnimPopup>();
  // Without a template nothing is lined up, and openCallback never runs.
  if (!popup) return;
  auto open = [openCallback, opening, id] {
    // Looked up when the popup's turn comes rather than captured, as the manager may have changed
    // or gone by then. If it is gone, openCallback is skipped too.
    CombinedPopupManager* manager = GetInstance();
    if (!manager) return;
    if (openCallback) openCallback();
    manager->OpenChestAnimPopup(opening, id);
  };
  PlayedGame().AutoPopupManager->AddPendingRewardPopup(*popup, priority, open, id);
}

}  // namespace quillon
