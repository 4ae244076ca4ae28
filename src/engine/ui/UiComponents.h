#pragma once

namespace quillon {

/// Makes all widgets known to layouts.
void RegisterUiComponents();

}  // namespace quillon
