#pragma once

namespace quillon {

/// Enters the components of this folder, so that layouts can name them.
void RegisterRewardsComponents();

// Those of its rooms, which it enters too.
void RegisterFlightComponents();
void RegisterChestComponents();

}  // namespace quillon
