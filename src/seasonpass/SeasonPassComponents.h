#pragma once

namespace quillon {

/// Enters the components of this folder, so that layouts can name them.
void RegisterSeasonPassComponents();

}  // namespace quillon
