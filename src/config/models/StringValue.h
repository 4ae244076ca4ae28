#pragma once
#include <string>

#include "engine/core/Fields.h"

namespace quillon {

/// A remote value that is just a text. Only the debug panel reads one.
struct StringValue {
  std::string Value;

  using Members = Fields<Field<&StringValue::Value>>;
};

}  // namespace quillon
