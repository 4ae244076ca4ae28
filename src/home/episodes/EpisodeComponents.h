#pragma once

namespace quillon {

/// Enters the components of the make-over, so that layouts can name them.
void RegisterEpisodeComponents();

}  // namespace quillon
