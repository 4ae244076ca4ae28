#pragma once

namespace quillon {

void RegisterStartComponents();

}  // namespace quillon
