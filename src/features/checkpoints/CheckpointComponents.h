#pragma once

namespace quillon {

void RegisterCheckpointComponents();

}  // namespace quillon
