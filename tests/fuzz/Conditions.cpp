#include "Fuzz.h"
#include "config/vesk/features/Utilities.h"
#include "engine/core/json/Json.h"

namespace quillon {

/// A condition of a rule, tested on a user who comes with it: [user, condition].
void TryText(std::string_view text) {
  const auto both = FromJson<JsonValue>(text).value_or(nullptr);
  if (both.Items().size() != 2) return;
  const JsonValue &user = both.Items()[0], &condition = both.Items()[1];
  const bool holds = Utilities::EvalCondition(user, condition);
  Demand(Utilities::EvalCondition(user, JsonValue::Object({{"$not", condition}})) != holds);
}

}  // namespace quillon
