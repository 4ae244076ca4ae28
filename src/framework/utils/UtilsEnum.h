#pragma once
#include "engine/core/EnumNames.h"

namespace quillon {

/// The values of an enum, for whoever goes through them all. The game itself asks `EnumValues`.
class UtilsEnum {
 public:
  /// All values that have a name, ascending.
  template <class Enum>
  static std::vector<Enum> GetValues() {
    return EnumValues<Enum>();
  }
};

}  // namespace quillon
