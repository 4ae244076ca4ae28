#include "app/GameComponents.h"

#include "app/AppComponents.h"
#include "config/ConfigComponents.h"
#include "data/DataComponents.h"
#include "devtools/DevtoolsComponents.h"
#include "framework/FrameworkComponents.h"

namespace quillon {

void RegisterGameComponents() {
  RegisterAppComponents();
  RegisterConfigComponents();
  RegisterDataComponents();
  RegisterDevtoolsComponents();
  RegisterFrameworkComponents();
}

}  // namespace quillon
