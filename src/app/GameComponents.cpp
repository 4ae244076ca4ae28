#include "app/GameComponents.h"

#include "devtools/DevtoolsComponents.h"

namespace quillon {

void RegisterGameComponents() { RegisterDevtoolsComponents(); }

}  // namespace quillon
