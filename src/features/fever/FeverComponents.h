#pragma once

namespace quillon {

void RegisterFeverComponents();

}  // namespace quillon
