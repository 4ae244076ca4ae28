#pragma once

namespace quillon {

/// Enters the components of the competition for fireworks and of its opponents, so that layouts can name them.
void RegisterFireworkComponents();

}  // namespace quillon
