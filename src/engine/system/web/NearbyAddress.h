#pragma once
#include <string>

namespace quillon {

/// Whether an IP address belongs to this computer or to a network around it, which servers out there can't reach.
bool IsNearbyAddress(const std::string& ip);

}  // namespace quillon
