#pragma once

namespace quillon {

void RegisterTreasureComponents();

}  // namespace quillon
