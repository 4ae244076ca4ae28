#pragma once

namespace quillon {

/// Makes the components of this folder known to layouts.
void RegisterDevtoolsComponents();

}  // namespace quillon
