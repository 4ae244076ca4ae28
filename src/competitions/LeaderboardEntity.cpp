/*
 * Keeps the account in step with the backend. Reads and writes of the token go through one switch
 * between two fields, so a login on one backend leaves the other's token alone. Login answers
 * overwrite the profile in memory, while an accepted weekly score is also saved.
 */
#include "competitions/LeaderboardEntity.h"

#include "config/UtilsVesk.h"
#include "data/persistence/SaveManager.h"
#include "engine/core/Random.h"
#include "engine/core/Text.h"
#include "events/FirebaseEvents.h"
#include "framework/core/EventBus.h"
#include "framework/encoding/Base64.h"
#include "framework/utils/UtilsGeneral.h"

namespace quillon {

LeaderboardEntity::LeaderboardEntity(std::string deviceId, std::string accountPassword)
    : player_id(std::move(deviceId)), password(std::move(accountPassword)), is_tester(UtilsGeneral::IsDeviceEditor()) {}

const std::string& LeaderboardEntity::GetActiveToken() const {
  return UtilsVesk::UseNewLeaderboardBackend() ? new_token : token;
}

void LeaderboardEntity::SetActiveToken(std::string activeToken) {
  (UtilsVesk::UseNewLeaderboardBackend() ? new_token : token) = std::move(activeToken);
}

bool LeaderboardEntity::HasAuth() const { return !is_blocked && !IsBlank(GetActiveToken()); }

/// A random mask, and under it the level, the points, and the points at which this level and the next begin.
std::string LeaderboardEntity::GetKWZ(std::int32_t level, std::int32_t totalXp) {
  // Widened before multiplying, so a high level can't overflow. With mask 5, level 3 and 34
  // points, the text before encoding is 5$6$39$27$45.
  const std::int64_t mask = Random::Shared().Int(1, 1 << 30), lowest = std::int64_t(level) * XP_PER_LEVEL;
  return ToBase64(
      JoinText(mask, "$", level ^ mask, "$", totalXp ^ mask, "$", lowest ^ mask, "$", (lowest + XP_PER_LEVEL) ^ mask));
}

void LeaderboardEntity::UpdateUser(const ApiModels::LoginResponse& response, bool updateRanks) {
  // An answer without a token keeps the one in use.
  if (!response.token.empty()) SetActiveToken(response.token);
  country = response.country;
  country_code = response.country_code;
  is_blocked = response.is_blocked;
  is_tester = response.is_tester;
  display_name = response.display_name;
  // Must come before the assignment, which would hide the change.
  if (picture != response.picture) EventBus<FirebaseEvents::ProfilePictureChangeEvent>::Raise({response.picture});
  picture = response.picture;
  if (updateRanks) {
    rank = response.rank;
    rank_country = response.rank_country;
  }
  last_pass = response.last_pass;
}

void LeaderboardEntity::SetLastUpdatedScore(std::int32_t status) {
  // A refusal leaves the last accepted score as it was and saves nothing.
  if (status >= 400 && status <= 499) return;
  LastUpdatedScore = WeeklyScore;
  SaveManager::SaveLeaderboardEntity();
}

}  // namespace quillon
