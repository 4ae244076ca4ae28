#pragma once
#include <memory>

#include "engine/core/Fields.h"

namespace quillon {

/// The seasons that the player has met. There are none yet.
struct SeasonPassEntity {
  using Members = Fields<>;

  static std::shared_ptr<SeasonPassEntity> FirstRun();
};

}  // namespace quillon
