#include "devtools/gallery/GalleryPage.h"

#include "engine/draw/View.h"
#include "events/CoreEvents.h"
#include "framework/core/EventBus.h"

namespace quillon {

void GalleryPage::OnStep() { Pages->CellSize.y = View::CanvasSize().y; }

/// Input is blocked until a scene is ready for it.
void GalleryPage::OnStarted() { EventBus<CoreEvents::InputStateChange>::Raise({.Block = false}); }

}  // namespace quillon
