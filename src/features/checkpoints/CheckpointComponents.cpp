/*
 * Registers the bubble and the view that show prizes, on behalf of RegisterFeaturesComponents.
 */
#include "features/checkpoints/CheckpointComponents.h"

#include "engine/scene/ComponentType.h"
#include "features/checkpoints/PrizeView.h"

namespace quillon {

void RegisterCheckpointComponents() { ComponentType::Register<PrizeBubble, PrizeView>(); }

}  // namespace quillon
