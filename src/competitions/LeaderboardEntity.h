#pragma once
#include <cstdint>
#include <memory>
#include <string>

#include "engine/core/Fields.h"

namespace quillon {

/// The player's account for leaderboards. Only who the player is is known yet.
struct LeaderboardEntity {
  std::string player_id;
  std::string password;
  std::string display_name;
  std::int32_t picture = 0;
  std::int32_t last_pass = 0;

  using Members = Fields<Field<&LeaderboardEntity::player_id>, Field<&LeaderboardEntity::password>,
                         Field<&LeaderboardEntity::display_name>, Field<&LeaderboardEntity::picture>,
                         Field<&LeaderboardEntity::last_pass>>;
};

}  // namespace quillon
