#pragma once
#include <string_view>

#include "outside/Attribution.h"

// Attribution watches the store by itself, and asks the game what to report with each purchase that it sees.

namespace quillon {

inline constexpr std::string_view ConnectorUnresolvedTrigger = "pc_unresolved";

/// Whether purchases are only tests.
bool ResolvePurchaseSandboxEnvironment(bool isTester);
void InitializePurchaseConnector(Attribution& service, bool isTester);

/// "trigger" and "af_level" of the first purchase in the lists that the game knows. Stores describe one as an object,
/// as the JSON text of one, or by its id alone. On any thread.
JsonValue ResolveConnectorPurchaseParams(const JsonValue& products, const JsonValue& transactions,
                                         std::string_view source);

}  // namespace quillon
