#include "app/GameComponents.h"

#include "app/AppComponents.h"
#include "devtools/DevtoolsComponents.h"
#include "framework/FrameworkComponents.h"

namespace quillon {

void RegisterGameComponents() {
  RegisterAppComponents();
  RegisterDevtoolsComponents();
  RegisterFrameworkComponents();
}

}  // namespace quillon
