#pragma once

namespace quillon {

void RegisterLadderComponents();

}  // namespace quillon
