#include "devtools/gallery/GalleryPage.h"

#include "engine/draw/View.h"
#include "framework/core/EventBus.h"
#include "framework/core/InputBlock.h"

namespace quillon {

void GalleryPage::OnStep() { Pages->CellSize.y = View::CanvasSize().y; }

/// Input is blocked until a scene is ready for it.
void GalleryPage::OnStarted() { GiveInputBack(); }

}  // namespace quillon
