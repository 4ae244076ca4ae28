#pragma once

namespace quillon {

/// Enters the components and kinds of assets of this folder, so that designers' files can name them.
void RegisterDataComponents();

}  // namespace quillon
