#pragma once
#include "engine/core/EnumNames.h"

namespace quillon {

class UtilsEnum {
 public:
  /// All values that have a name, ascending.
  template <class Enum>
  static std::vector<Enum> GetValues() {
    return EnumValues<Enum>();
  }
};

}  // namespace quillon
