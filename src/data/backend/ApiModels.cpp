/*
 * Builds requests and rows from the state of the running game, and turns competition answers of
 * the newer servers into the older form, so that one kind of response serves both. The backend
 * setting decides which id field a player's own row carries, and the row's `GetId` hides that
 * choice. Dates in text pass through one strict reader, and a date it refuses becomes 0 in the
 * converted answer.
 */
#include "data/backend/ApiModels.h"

#include <algorithm>
#include <cctype>
#include <chrono>
#include <cstdio>
#include <cstdlib>

#include "config/UtilsVesk.h"
#include "config/VeskClient.h"
#include "data/backend/Proofs.h"
#include "data/records/LeaderboardEntity.h"
#include "engine/Run.h"
#include "engine/core/Text.h"
#include "framework/encoding/UtilsEncoding.h"
#include "framework/utils/UtilsDate.h"

namespace quillon {

std::string ApiModels::PlainName(std::string_view name) {
  constexpr int longest = 32;
  std::string plain;
  int length = 0;
  // The limit counts characters, not bytes, and dropped ones don't use it up. Only the brackets of
  // markup go, so "<b>Al</b>" becomes "bAl/b".
  for (std::size_t at = 0; at < name.size() && length < longest;) {
    const char32_t letter = NextCharacter(name, at);
    // The last range holds the line and paragraph separators and the marks that change the reading
    // direction, which could disturb the text around a name.
    const bool isControl =
        letter < U' ' || (letter >= 0x7F && letter <= 0x9F) || (letter >= 0x2028 && letter <= 0x202E);
    if (isControl || letter == U'<' || letter == U'>') continue;
    AppendCharacter(plain, letter);
    ++length;
  }
  return plain;
}

ApiModels::DataSaveRequest ApiModels::DataSaveRequest::Of(std::string board, bool isInit) {
  return {.is_init = isInit, .is_tester = VeskClient::IsTester(), .board = std::move(board)};
}

std::string ApiModels::DataSaveRequest::GetX() const {
  return Proofs(Run::Current().Settings()).OfPassword(password.value_or(""));
}

std::string ApiModels::LeaderboardItem::HashPlayerId(std::string_view id) {
  std::string digest = UtilsEncoding::CreateMD5(id);
  std::ranges::transform(digest, digest.begin(), [](char letter) { return char(std::tolower(letter)); });
  return digest;
}

ApiModels::LeaderboardItem ApiModels::LeaderboardItem::Self(const LeaderboardEntity& account, std::int32_t level,
                                                            std::int32_t score) {
  LeaderboardItem item{.display_name = account.display_name,
                       .level = level,
                       .score = score,
                       .picture = account.picture,
                       .last_pass = account.last_pass};
  if (UtilsVesk::UseNewLeaderboardBackend()) {
    // Just one of the two ids is filled, and the other stays empty, which `GetId` relies on.
    item.player_id = HashPlayerId(account.player_id);
  } else {
    item.id = account.player_id;
  }
  return item;
}

/// Reads "2025-01-06T02:00:00.5+02:00" into milliseconds since 1970. None for anything else.
static std::optional<std::int64_t> ReadMoment(const std::string& text) {
  int year, month, day, hour, minute, second, read = 0;
  if (std::sscanf(text.c_str(), "%4d-%2d-%2d%*1[T ]%2d:%2d:%2d%n", &year, &month, &day, &hour, &minute, &second,
                  &read) != 6)
    return {};
  std::string rest = text.substr(std::size_t(read));
  // Fractions of a second are dropped. If digits run to the end, nothing is left and the missing
  // offset is refused below.
  if (rest.starts_with('.')) rest.erase(0, rest.find_first_not_of("0123456789", 1));
  int offsetHours = 0, offsetMinutes = 0;
  if (rest != "Z" && (rest.size() != 6 || std::sscanf(rest.c_str(), "%3d:%2d", &offsetHours, &offsetMinutes) != 2))
    return {};

  using namespace std::chrono;
  const year_month_day date{std::chrono::year(year), std::chrono::month(unsigned(month)),
                            std::chrono::day(unsigned(day))};
  if (!date.ok() || hour < 0 || hour > 23 || minute < 0 || minute > 59 || second < 0 || second > 60) return {};
  // The sign is taken from the text and not from the number, since "-00:30" reads as 0 hours. The
  // example above gives 02:00 less two hours, thus 1736121600000.
  const minutes offset = hours(std::abs(offsetHours)) + minutes(offsetMinutes);
  const auto reading = sys_days(date) + hours(hour) + std::chrono::minutes(minute) + seconds(second);
  return duration_cast<milliseconds>((rest[0] == '-' ? reading + offset : reading - offset).time_since_epoch()).count();
}

ApiModels::CompetitionResponse ApiModels::NewCompetitionResponse::ToCompetitionResponse(
    std::string_view lastRewardedGroupId) const {
  // With "w1" as the previous group and "w0" rewarded last, the previous week is shown; once "w1"
  // is passed in, the current one is.
  const bool isPrevious =
      previous_group && !previous_group->group_id.empty() && previous_group->group_id != lastRewardedGroupId;
  CompetitionResponse response;
  if (const auto& shown = isPrevious ? previous_group : group) {
    response.group_id = shown->group_id;
    response.start = ReadMoment(shown->start_ts).value_or(0);
    response.end = ReadMoment(shown->end_ts).value_or(0);
    // An unreadable end is 0, which leaves the competition inactive.
    response.is_active = UtilsDate::CurrentMillisecondUtc() < response.end;
  }
  for (const NewCompetitionLeaderboardItem& row : isPrevious ? previous_leaderboard : leaderboard) {
    // The newer `player_id` goes into `id`, where `GetId` finds it because `player_id` stays
    // empty. These rows bring no level, so it stays 0.
    response.items.push_back({.id = row.player_id,
                              .display_name = row.display_name,
                              .score = row.score,
                              .picture = row.picture,
                              .last_pass = row.last_pass});
  }
  return response;
}

}  // namespace quillon
