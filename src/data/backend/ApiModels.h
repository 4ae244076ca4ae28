/*
 * Declares the plain data that travels between game and backend, with a `Members` list in each
 * message that names its fields for generic code. Requests are filled field by field or started by
 * a helper, and answers begin with defaults that remain wherever nothing is filled in. Two
 * generations of competition answers exist side by side, and the newer one converts itself into
 * the older, so readers need only `CompetitionResponse` and its `LeaderboardItem` rows. A field
 * added to a struct must also be added to its `Members`, or code that walks the list passes it by.
 */
#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "data/backend/ABTest.h"
#include "engine/core/Fields.h"

namespace quillon {

// Declaring the name is enough here, as `Self` takes the account by reference; the source file
// includes the full type.
struct LeaderboardEntity;

/// What the game and its servers say to each other, in the servers' words.
struct ApiModels {
  /// A name from outside as it may be shown: without markup and control characters, and no longer than a row bears.
  static std::string PlainName(std::string_view name);

  // Asking.
  /// Nothing in this game sends it.
  struct EmptyRequest {
    using Members = Fields<>;
  };

  /// Tells of the player at the start and when the game goes on.
  struct DataSaveRequest {
    bool is_init = false;
    // None differs from an empty text here. `Of` leaves it unset, so whoever knows the player must
    // fill it in afterwards.
    std::optional<std::string> player_id;
    // Must be set before `GetX` is called if the proof is to depend on it; none is reckoned like
    // an empty password.
    std::optional<std::string> password;
    // `Of` does not fill the levels, the task or the points, so they stay 0 until the caller sets
    // them.
    std::int32_t level = 0;
    std::int32_t meta_level = 0;
    std::int32_t meta_task_max = 0;
    std::int32_t xp = 0;
    bool is_tester = false;
    std::int32_t auth_type = 0;
    // The three platform ids are independent of each other, and `Of` leaves them all at none.
    std::optional<std::string> play_games_user_id;
    std::optional<std::string> facebook_user_id;
    std::optional<std::string> apple_user_id;
    std::string board;

    using Members =
        Fields<Field<&DataSaveRequest::is_init>, Field<&DataSaveRequest::player_id>, Field<&DataSaveRequest::password>,
               Field<&DataSaveRequest::level>, Field<&DataSaveRequest::meta_level>,
               Field<&DataSaveRequest::meta_task_max>, Field<&DataSaveRequest::xp>, Field<&DataSaveRequest::is_tester>,
               Field<&DataSaveRequest::auth_type>, Field<&DataSaveRequest::play_games_user_id>,
               Field<&DataSaveRequest::facebook_user_id>, Field<&DataSaveRequest::apple_user_id>,
               Field<&DataSaveRequest::board>>;

    /// All that is told so far.
    static DataSaveRequest Of(std::string board, bool isInit);
    /// Shows the servers that the game has written it.
    std::string GetX() const;
  };

  // Both texts are plain strings, so a missing id or password can't be told from an empty one.
  struct ProfileRequest {
    std::string player_id;
    std::string password;

    using Members = Fields<Field<&ProfileRequest::player_id>, Field<&ProfileRequest::password>>;
  };

  // `SigninRequest` is another name for this same type, so a field added or changed here changes
  // both requests, and no overload can tell them apart.
  struct ScoreRequest {
    std::string player_id;
    std::string password;
    std::int32_t level = 0;
    bool is_tester = false;
    std::int32_t xp = 0;
    std::string kwz;
    std::int32_t score = 0;
    // Kept apart from `score`; neither is derived from the other here, so the caller has to set
    // both.
    std::int32_t competition_score = 0;
    std::string competition_group;

    using Members = Fields<Field<&ScoreRequest::player_id>, Field<&ScoreRequest::password>, Field<&ScoreRequest::level>,
                           Field<&ScoreRequest::is_tester>, Field<&ScoreRequest::xp>, Field<&ScoreRequest::kwz>,
                           Field<&ScoreRequest::score>, Field<&ScoreRequest::competition_score>,
                           Field<&ScoreRequest::competition_group>>;
  };
  using SigninRequest = ScoreRequest;

  // Both groups are plain texts of the same type, so the compiler won't notice if `rewarded_group`
  // and `competition_group` are swapped.
  struct CompetitionRequest {
    std::string rewarded_group;
    std::string player_id;
    std::string password;
    std::int32_t level = 0;
    bool is_tester = false;
    std::int32_t xp = 0;
    std::string kwz;
    std::string competition_group;
    bool is_user_request = false;

    using Members =
        Fields<Field<&CompetitionRequest::rewarded_group>, Field<&CompetitionRequest::player_id>,
               Field<&CompetitionRequest::password>, Field<&CompetitionRequest::level>,
               Field<&CompetitionRequest::is_tester>, Field<&CompetitionRequest::xp>, Field<&CompetitionRequest::kwz>,
               Field<&CompetitionRequest::competition_group>, Field<&CompetitionRequest::is_user_request>>;
  };

  /// Nothing in this game sends it, or reads the answer.
  struct JoinRequest {
    std::string player_id;
    std::string password;
    std::int32_t level = 0;

    using Members = Fields<Field<&JoinRequest::player_id>, Field<&JoinRequest::password>, Field<&JoinRequest::level>>;
  };

  // Name, picture and pass have no form for "unchanged": a field left alone holds an empty text or
  // 0, so fill in all of them.
  struct UpdateRequest {
    std::string player_id;
    std::string password;
    bool is_tester = false;
    std::string display_name;
    std::int32_t picture = 0;
    std::int32_t last_pass = 0;

    using Members =
        Fields<Field<&UpdateRequest::player_id>, Field<&UpdateRequest::password>, Field<&UpdateRequest::is_tester>,
               Field<&UpdateRequest::display_name>, Field<&UpdateRequest::picture>, Field<&UpdateRequest::last_pass>>;
  };

  // Answers. Times are in milliseconds since 1970.
  struct DataSaveResponse {
    bool is_updated = false;
    // Needs 64 bits, since milliseconds since 1970 are beyond 1.7 trillion by now and 32 bits end
    // near 2.1 billion.
    std::int64_t time = 0;
    // None means that no configuration is held, which differs from a configuration made of
    // defaults.
    std::optional<MorvelRemoteConfig> remote_config;
    std::string country_code;

    using Members = Fields<Field<&DataSaveResponse::is_updated>, Field<&DataSaveResponse::time>,
                           Field<&DataSaveResponse::remote_config>, Field<&DataSaveResponse::country_code>>;
  };

  /// Nobody reads them: the list of the week tells how it ended.
  struct WeeklyResult {
    std::int32_t score = 0;
    std::string group_id;
    std::int64_t start = 0;

    using Members = Fields<Field<&WeeklyResult::score>, Field<&WeeklyResult::group_id>, Field<&WeeklyResult::start>>;
  };

  // An empty list is also the default, so it doesn't show whether any results were given.
  struct JoinResponse {
    std::vector<WeeklyResult> competition_results;

    using Members = Fields<Field<&JoinResponse::competition_results>>;
  };

  /// Nobody reads `player_id`, `level`, `score` and `competition_results`.
  struct LoginResponse {
    std::string player_id;
    std::string token;
    std::string display_name;
    std::string country_code;
    std::string country;
    std::int32_t level = 0;
    bool is_blocked = false;
    bool is_tester = false;
    // A rank of 0 is also the default, so it can't be told from a rank that was never filled in.
    std::int32_t rank = 0;
    std::int32_t rank_country = 0;
    std::int32_t picture = 0;
    std::int32_t last_pass = 0;
    std::int32_t score = 0;
    std::vector<WeeklyResult> competition_results;
    // At 32 bits this can't hold a present time in milliseconds, unlike the 64-bit times of the
    // other answers.
    std::int32_t competition_updated = 0;

    using Members =
        Fields<Field<&LoginResponse::player_id>, Field<&LoginResponse::token>, Field<&LoginResponse::display_name>,
               Field<&LoginResponse::country_code>, Field<&LoginResponse::country>, Field<&LoginResponse::level>,
               Field<&LoginResponse::is_blocked>, Field<&LoginResponse::is_tester>, Field<&LoginResponse::rank>,
               Field<&LoginResponse::rank_country>, Field<&LoginResponse::picture>, Field<&LoginResponse::last_pass>,
               Field<&LoginResponse::score>, Field<&LoginResponse::competition_results>,
               Field<&LoginResponse::competition_updated>>;
  };

  /// Only the ranks are read.
  struct ProfileResponse {
    std::string player_id;
    std::string token;
    std::string display_name;
    std::string country_code;
    std::string country;
    std::int32_t level = 0;
    // The ranks start at 0 as in `LoginResponse`, but stand in another order among the fields;
    // initializers by position don't carry over from one struct to the other.
    std::int32_t rank = 0;
    std::int32_t rank_country = 0;
    bool is_blocked = false;
    bool is_tester = false;
    std::int32_t picture = 0;
    std::int32_t last_pass = 0;
    std::int32_t score = 0;
    std::vector<WeeklyResult> competition_results;
    // The two ends of the competition stay 0 unless filled in, which as a time would be the start
    // of 1970.
    std::int64_t competition_start = 0;
    std::int64_t competition_end = 0;

    using Members =
        Fields<Field<&ProfileResponse::player_id>, Field<&ProfileResponse::token>,
               Field<&ProfileResponse::display_name>, Field<&ProfileResponse::country_code>,
               Field<&ProfileResponse::country>, Field<&ProfileResponse::level>, Field<&ProfileResponse::rank>,
               Field<&ProfileResponse::rank_country>, Field<&ProfileResponse::is_blocked>,
               Field<&ProfileResponse::is_tester>, Field<&ProfileResponse::picture>, Field<&ProfileResponse::last_pass>,
               Field<&ProfileResponse::score>, Field<&ProfileResponse::competition_results>,
               Field<&ProfileResponse::competition_start>, Field<&ProfileResponse::competition_end>>;
  };

  /// A row of a leaderboard. The newer servers know the player by `player_id`, the older ones by `id`.
  struct LeaderboardItem {
    // Also holds the id in rows converted from the newer competition answer, although it was
    // called `player_id` there.
    std::string id;
    std::string player_id;
    std::string display_name;
    // Stays 0 in rows converted from the newer competition answer, which carries no level.
    std::int32_t level = 0;
    std::int32_t score = 0;
    std::int32_t picture = 0;
    std::int32_t last_pass = 0;

    using Members =
        Fields<Field<&LeaderboardItem::id>, Field<&LeaderboardItem::player_id>, Field<&LeaderboardItem::display_name>,
               Field<&LeaderboardItem::level>, Field<&LeaderboardItem::score>, Field<&LeaderboardItem::picture>,
               Field<&LeaderboardItem::last_pass>>;

    // A filled `player_id` wins over `id`, and if both are empty the result is empty. The
    // reference points into this row, so it must not outlive or be kept across a change of it.
    const std::string& GetId() const { return player_id.empty() ? id : player_id; }
    /// The player's own row.
    static LeaderboardItem Self(const LeaderboardEntity& account, std::int32_t level, std::int32_t score);
    /// How the newer servers write ids.
    static std::string HashPlayerId(std::string_view id);
  };

  struct LeaderboardResponse {
    // None says that there is no list at all, while an empty list is a leaderboard without rows.
    // Check before reading.
    std::optional<std::vector<LeaderboardItem>> items;

    using Members = Fields<Field<&LeaderboardResponse::items>>;
  };

  struct CompetitionResponse {
    std::int64_t start = 0;
    std::int64_t end = 0;
    // The conversion from the newer answer leaves this false and sets only `is_active`.
    bool is_current = false;
    bool is_active = false;
    std::vector<LeaderboardItem> items;
    std::string group_id;

    using Members = Fields<Field<&CompetitionResponse::start>, Field<&CompetitionResponse::end>,
                           Field<&CompetitionResponse::is_current>, Field<&CompetitionResponse::is_active>,
                           Field<&CompetitionResponse::items>, Field<&CompetitionResponse::group_id>>;

    // Either flag is enough, so converted answers count as current through `is_active` alone. It
    // was reckoned at conversion and doesn't change when the end passes later.
    bool IsCurrent() const { return is_current || is_active; }
  };

  /// Its times are dates with an offset, like "2025-01-06T00:00:00+00:00".
  struct NewCompetitionGroup {
    // An empty id makes a previous group count as none, even if its dates are filled.
    std::string group_id;
    // Needs a time of day and an offset or "Z"; a bare "2025-01-06" is refused and becomes 0 in
    // the conversion.
    std::string start_ts;
    std::string end_ts;

    using Members = Fields<Field<&NewCompetitionGroup::group_id>, Field<&NewCompetitionGroup::start_ts>,
                           Field<&NewCompetitionGroup::end_ts>>;
  };

  struct NewCompetitionLeaderboardItem {
    std::string player_id;
    std::string display_name;
    std::int32_t picture = 0;
    std::int32_t last_pass = 0;
    std::int32_t score = 0;

    using Members =
        Fields<Field<&NewCompetitionLeaderboardItem::player_id>, Field<&NewCompetitionLeaderboardItem::display_name>,
               Field<&NewCompetitionLeaderboardItem::picture>, Field<&NewCompetitionLeaderboardItem::last_pass>,
               Field<&NewCompetitionLeaderboardItem::score>>;
  };

  /// The week's competition, from the newer servers.
  struct NewCompetitionResponse {
    // Without it a converted answer has no id, zero times and is inactive, though the rows of
    // `leaderboard` are still copied.
    std::optional<NewCompetitionGroup> group;
    std::vector<NewCompetitionLeaderboardItem> leaderboard;
    bool is_active = false;  ///< nobody reads it
    // Chosen together with `previous_leaderboard`, so the two must describe the same week.
    std::optional<NewCompetitionGroup> previous_group;
    std::vector<NewCompetitionLeaderboardItem> previous_leaderboard;

    using Members = Fields<Field<&NewCompetitionResponse::group>, Field<&NewCompetitionResponse::leaderboard>,
                           Field<&NewCompetitionResponse::is_active>, Field<&NewCompetitionResponse::previous_group>,
                           Field<&NewCompetitionResponse::previous_leaderboard>>;

    /// In the form of the older ones. A week that was not rewarded yet comes first.
    CompetitionResponse ToCompetitionResponse(std::string_view lastRewardedGroupId) const;
  };
};

}  // namespace quillon
