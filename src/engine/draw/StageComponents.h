#pragma once

namespace quillon {

/// Enters skeletons, particles and flip books, so that layouts can name them.
void RegisterStageComponents();

}  // namespace quillon
