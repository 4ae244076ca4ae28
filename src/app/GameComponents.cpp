#include "app/GameComponents.h"

#include "app/AppComponents.h"
#include "data/DataComponents.h"
#include "devtools/DevtoolsComponents.h"
#include "framework/FrameworkComponents.h"

namespace quillon {

void RegisterGameComponents() {
  RegisterAppComponents();
  RegisterDataComponents();
  RegisterDevtoolsComponents();
  RegisterFrameworkComponents();
}

}  // namespace quillon
