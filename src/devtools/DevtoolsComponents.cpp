#include "devtools/DevtoolsComponents.h"

#include "devtools/EffectsPage.h"
#include "devtools/GalleryPage.h"

namespace quillon {

void RegisterDevtoolsComponents() { ComponentType::Register<EffectsPage, GalleryPage>(); }

}  // namespace quillon
