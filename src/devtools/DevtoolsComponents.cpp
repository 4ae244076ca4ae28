#include "devtools/DevtoolsComponents.h"

#include "devtools/EffectsPage.h"
#include "devtools/GalleryPage.h"
#include "devtools/LanguageList.h"

namespace quillon {

void RegisterDevtoolsComponents() { ComponentType::Register<EffectsPage, GalleryPage, LanguageList>(); }

}  // namespace quillon
