/*
 * Runs the gallery's page: it keeps the grid's cells as high as the canvas and shows one popup at
 * a time above it. OpenPopup fills open_ and ties the popup's buttons to ClosePopup, which empties
 * it again.
 */
#include "devtools/GalleryPage.h"

#include "engine/draw/View.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/Layouts.h"
#include "engine/tween/Tweens.h"
#include "engine/ui/CanvasGroup.h"
#include "framework/core/CoreEvents.h"
#include "framework/core/EventBus.h"
#include "framework/widgets/MorvelButton.h"

namespace quillon {

void GalleryPage::OnStep() { Pages->CellSize.y = View::CanvasSize().y; }

/// Input is blocked until a scene is ready for it.
void GalleryPage::OnStarted() { EventBus<CoreEvents::InputStateChange>::Raise({.Block = false}); }

void GalleryPage::OpenPopup(std::string layout) {
  Object* popup = Layouts::Find(layout);
  // A request is ignored while a popup is up, and so is an unknown layout.
  if (open_ || !popup) return;
  PopupRoom->SetActive(true);
  CanvasGroup& fading = *PopupRoom->Get<CanvasGroup>();
  fading.Alpha = 0;
  Tweens::Fade(&fading, 1, 0.15f);

  open_ = Instantiate(*popup, PopupRoom.Get());
  open_->Place().SetLocalScale(0.6f);
  Tweens::Scale(open_, 1, 0.35f).Ease(Ease::OutBack);
  std::vector<MorvelButton*> buttons;
  open_->GetAllInChildren(buttons);
  for (MorvelButton* button : buttons) button->ClickAction.Add([this] { ClosePopup(); }, this);
}

void GalleryPage::ClosePopup() {
  if (!open_) return;
  // Emptied before the animation starts, so a second tap finds nothing to close.
  Ref<Object> closing = std::exchange(open_, {});
  Tweens::Fade(PopupRoom->Get<CanvasGroup>(), 0, 0.2f);
  auto leave = [this, closing] {
    closing->Destroy();
    // The room stays on if another popup was opened during the animation.
    PopupRoom->SetActive(bool(open_));
  };
  Tweens::Scale(closing, 0.6f, 0.2f).Ease(Ease::InBack).OnCompleted(leave, this);
}

}  // namespace quillon
