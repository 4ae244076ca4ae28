#include "app/GameComponents.h"

#include "devtools/DevtoolsComponents.h"
#include "framework/FrameworkComponents.h"

namespace quillon {

void RegisterGameComponents() {
  RegisterDevtoolsComponents();
  RegisterFrameworkComponents();
}

}  // namespace quillon
