#include "devtools/DevtoolsComponents.h"

#include "devtools/GalleryPage.h"

namespace quillon {

void RegisterDevtoolsComponents() { ComponentType::Register<GalleryPage>(); }

}  // namespace quillon
