#pragma once
#include <memory>

#include "engine/core/Fields.h"

namespace quillon {

struct SeasonPassItemEntity;
struct SeasonPassJsonData;

/// The seasons that the player has met. There are none yet.
struct SeasonPassEntity {
  using Members = Fields<>;

  static std::shared_ptr<SeasonPassEntity> FirstRun();

  /// Unfinished: no season is kept yet.
  std::shared_ptr<SeasonPassItemEntity> GetSeason(std::int32_t /*id*/) const { return nullptr; }
  std::shared_ptr<SeasonPassItemEntity> AddSeason(const SeasonPassJsonData&, bool /*showEligible*/) { return nullptr; }
};

}  // namespace quillon
