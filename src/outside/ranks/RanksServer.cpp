/*
 * Answers the backend's requests from accounts held in memory and written to a file. A request
 * passes the header checks in Answer, then its handler, which reads the body, checks who asks,
 * changes the account and returns JSON; after that the accounts are saved if they differ from the
 * last text. A failed check throws a Refusal, which becomes the status of the answer. Handlers
 * make their checks before their first change, so a refused request leaves the accounts as they
 * were. Ranks, lists and weekly standings are worked out afresh for each answer from the accounts,
 * the simulated players and the clock.
 */
#include "outside/ranks/RanksServer.h"

#include <algorithm>
#include <cstdlib>
#include <ctime>
#include <random>

#include "data/backend/ApiModels.h"
#include "data/backend/Proofs.h"
#include "engine/Run.h"
#include "engine/core/json/Json.h"
#include "engine/core/types/Bounded.h"
#include "engine/system/Files.h"
#include "framework/encoding/UtilsEncoding.h"
#include "framework/utils/StableSort.h"
#include "framework/utils/UtilsDate.h"
#include "outside/LocalService.h"
#include "outside/ranks/SimulatedPlayers.h"

namespace quillon {
namespace {

using ServedRows = std::vector<ApiModels::LeaderboardItem>;

constexpr std::string_view HomeCountryCode = "DE", HomeCountry = "Germany";
// The first of January 1970 was a Thursday, so the first Monday comes four days later. LastMoment
// is the upper bound for moments read from the file.
constexpr std::int64_t FirstMonday = 4 * 86'400'000, LastMoment = 253'370'764'800'000;
/// The game asks for the result of a week up to a second before its end.
constexpr std::int64_t ClosingEarly = 1000;

// JoinedAt decides from when on the rivals collect likes, and Id decides who they are. Score is
// the highest result that was sent for this week while it ran.
struct WeeklyGroup {
  std::string Id;
  std::int64_t Start = 0, End = 0;
  std::int64_t JoinedAt = 0;
  std::int32_t Score = 0;

  using Members = Fields<Field<&WeeklyGroup::Id>, Bounded<&WeeklyGroup::Start, 0, LastMoment>,
                         Bounded<&WeeklyGroup::End, 0, LastMoment>, Bounded<&WeeklyGroup::JoinedAt, 0, LastMoment>,
                         Field<&WeeklyGroup::Score>>;
};

/// Neither password nor token is kept: both follow from the id, the settings and the salt.
struct ServedAccount {
  std::string Id, Salt, Name;
  bool IsTester = false;
  std::int32_t Level = 0, Likes = 0, Picture = 0, LastPass = 0;
  std::optional<WeeklyGroup> Group;
  std::optional<WeeklyGroup> LaterGroup;  ///< joined by a clock that was ahead of today's

  using Members = Fields<Field<&ServedAccount::Id>, Field<&ServedAccount::Salt>, Field<&ServedAccount::Name>,
                         Field<&ServedAccount::IsTester>, Field<&ServedAccount::Level>, Field<&ServedAccount::Likes>,
                         Field<&ServedAccount::Picture>, Field<&ServedAccount::LastPass>, Field<&ServedAccount::Group>,
                         Field<&ServedAccount::LaterGroup>>;
};

/// Ends a request early.
struct Refusal {
  // Thrown by the checks at any depth of a handler; Answer catches it and sends Why as the body.
  int Status;
  const char* Why;
};

// The first part is what the star in "/backend*" stood for, so "/backend-new/user/login" is of the
// new generation.
bool IsNewGeneration(const ServiceRequest& request) { return request.Parts.at(0) == "-new"; }

// A missing header reads as an empty one, so both fail in the same way where a value is required.
std::string HeaderOf(const ServiceRequest& request, const std::string& name) {
  const auto header = request.Headers.find(name);
  return header == request.Headers.end() ? "" : header->second;
}

// Refuses a body with even one reported problem, or without a player id, so the handlers never
// work with a half-read request.
template <class Body>
Body BodyOf(const ServiceRequest& request) {
  std::vector<std::string> problems;
  const std::optional<Body> body = FromJson<Body>(request.Body, {.Problems = &problems});
  if (!body || !problems.empty() || body->player_id.empty()) throw Refusal{400, "the request can't be read"};
  return *body;
}

// Likes serve as the score in both kinds of list: SimulatedRivals has already replaced them with
// those earned in the week.
ApiModels::LeaderboardItem RowOf(const SimulatedPlayer& player) {
  return {.id = player.Id,
          .display_name = player.Name,
          .level = player.Level,
          .score = player.Likes,
          .picture = player.Picture};
}

// The caller chooses the score: the likes of the account for the world and the countries, the
// score of its group for the week.
ApiModels::LeaderboardItem RowOf(const ServedAccount& account, std::int32_t score) {
  return {.id = account.Id,
          .display_name = account.Name,
          .level = account.Level,
          .score = score,
          .picture = account.Picture,
          .last_pass = account.LastPass};
}

/// "2025-01-06T00:00:00+00:00"
std::string DateText(std::int64_t moment) {
  // Milliseconds are cut off, and the date is taken in UTC to match the fixed offset in the text:
  // 1736121600000 gives the example above.
  const std::time_t seconds = moment / 1000;
  std::tm date{};
  gmtime_r(&seconds, &date);
  char text[40];
  return {text, std::strftime(text, sizeof text, "%Y-%m-%dT%H:%M:%S+00:00", &date)};
}

// The old form has one week with a flag; here the flag decides whether group and rows go into the
// current or the previous fields. Without a group only the flag is filled in. Rows carry a hash in
// place of the player's id.
ApiModels::NewCompetitionResponse InNewForm(const ApiModels::CompetitionResponse& week) {
  ApiModels::NewCompetitionResponse answer{.is_active = week.is_active};
  if (week.group_id.empty()) return answer;
  (week.is_active ? answer.group : answer.previous_group) = {week.group_id, DateText(week.start), DateText(week.end)};
  for (const ApiModels::LeaderboardItem& row : week.items) {
    (week.is_active ? answer.leaderboard : answer.previous_leaderboard)
        .push_back({row.HashPlayerId(row.id), row.display_name, row.picture, row.last_pass, row.score});
  }
  return answer;
}

}  // namespace

// Owns the accounts and handles the requests. A handler returns the JSON of a successful answer or
// throws a Refusal, and leaves saving to Answer.
class RanksServer::Routes {
 public:
  Routes(const RunSurroundings& surroundings, std::int64_t weekLength)
      : clock_(surroundings.Clock),
        proofs_(surroundings.Values),
        appKeys_{surroundings.Values.Text("api_app_key_production"),
                 surroundings.Values.Text("api_app_key_development")},
        weekLength_(weekLength) {
    if (surroundings.Data.empty()) return;
    const std::filesystem::path file = surroundings.Data / FileName;
    if (const auto text = ReadWholeFile(file)) ReadJson(*text, accounts_, {.Source = file.native()});
    // The text is made from the accounts and not taken from the file, so a mere difference in
    // formatting causes no write.
    saved_ = ToJson(accounts_);
  }

  using Route = std::string (Routes::*)(const ServiceRequest&);
  ServiceAnswer Answer(Route route, const ServiceRequest& request) {
    try {
      if (HeaderOf(request, "Version").empty()) throw Refusal{400, "the version is missing"};
      // The old generation is served without a key; the new one may send either of the two.
      if (IsNewGeneration(request) && !std::ranges::count(appKeys_, HeaderOf(request, "App-Key")))
        throw Refusal{403, "the key of the app is wrong"};
      std::string body = (this->*route)(request);
      // Reached only when the handler has returned, as a Refusal jumps past it.
      Save();
      return {200, std::move(body)};
    } catch (const Refusal& refusal) {
      return {refusal.Status, refusal.Why};
    }
  }

  /// Whoever is unknown gets an account, and whoever is known gets his old one.
  std::string SignIn(const ServiceRequest& request) {
    const auto body = BodyOf<ApiModels::SigninRequest>(request);
    CheckPassword(request, body.player_id, body.password);
    CheckScore(body);
    auto account = std::ranges::find(accounts_, body.player_id, &ServedAccount::Id);
    // Inserting may move all accounts in memory, so the iterator is replaced by the one that
    // insert returns.
    if (account == accounts_.end()) account = accounts_.insert(account, NewAccount(body.player_id));
    return TakeScore(*account, body);
  }

  std::string SubmitScore(const ServiceRequest& request) {
    const auto body = BodyOf<ApiModels::ScoreRequest>(request);
    ServedAccount& account = Sender(request, body);
    CheckScore(body);
    return TakeScore(account, body);
  }

  std::string Profile(const ServiceRequest& request) {
    const ServedAccount& account = Sender(request, BodyOf<ApiModels::ProfileRequest>(request));
    auto profile = Describe<ApiModels::ProfileResponse>(account);
    profile.competition_start = WeekStart();
    // These are the bounds of the present week, whether or not the player has joined a group in
    // it.
    profile.competition_end = WeekStart() + weekLength_;
    return ToJson(profile);
  }

  std::string Update(const ServiceRequest& request) {
    const auto body = BodyOf<ApiModels::UpdateRequest>(request);
    ServedAccount& account = Sender(request, body);
    // A name has to come out of PlainName unchanged, otherwise it is refused rather than
    // corrected. This stands before the assignments, so a bad name doesn't let the picture through
    // either.
    if (IsBlank(body.display_name) || ApiModels::PlainName(body.display_name) != body.display_name)
      throw Refusal{406, "that is no name"};
    account.Name = body.display_name;
    account.Picture = body.picture;
    account.LastPass = body.last_pass;
    account.IsTester = body.is_tester;
    return ToJson(Describe<ApiModels::LoginResponse>(account));
  }

  /// A week that is over is answered until the player has seen it. Only his own wish puts him into a new group.
  std::string Group(const ServiceRequest& request) {
    const auto body = BodyOf<ApiModels::CompetitionRequest>(request);
    ServedAccount& account = Sender(request, body);
    CheckScore(body);
    // The order matters. A finished group goes first, once the player names it as rewarded; that
    // makes room for a group that FollowClock brings back, and only if there is still none may a
    // new one be made. Without any, the answer is an empty week.
    if (account.Group && IsOver(*account.Group) && account.Group->Id == body.rewarded_group) account.Group.reset();
    FollowClock(account);
    if (!account.Group && body.is_user_request) account.Group = NewGroup(account);
    const auto week = account.Group ? StandingOf(account) : ApiModels::CompetitionResponse{};
    return IsNewGeneration(request) ? ToJson(InNewForm(week)) : ToJson(week);
  }

  std::string WorldList(const ServiceRequest& request) { return List(request, ""); }
  std::string CountryList(const ServiceRequest& request) { return List(request, request.Parts.at(1)); }

 private:
  // Who asks.

  std::string TokenOf(const ServedAccount& account) const {
    // The same account gets the same token at each sign-in and after a restart, because its salt
    // is in the file.
    return UtilsEncoding::CreateMD5(account.Salt + proofs_.PasswordOf(account.Id));
  }

  void CheckPassword(const ServiceRequest& request, const std::string& id, const std::string& password) const {
    if (password != proofs_.PasswordOf(id)) throw Refusal{401, "the password is wrong"};
    if (HeaderOf(request, "KWZ") != proofs_.OfPassword(password)) throw Refusal{401, "the password isn't proved"};
  }

  void CheckScore(const auto& body) const {
    if (!proofs_.ProvesScore(body.kwz, body.level, body.xp)) throw Refusal{400, "the score isn't proved"};
  }

  // No token is stored, so that of one account after the other is computed until one matches. The
  // reference points into accounts_ and would not survive an insertion; SignIn, which inserts,
  // doesn't come through here.
  ServedAccount& Bearer(const ServiceRequest& request) {
    const auto account = std::ranges::find(accounts_, HeaderOf(request, "Authorization"),
                                           [this](const ServedAccount& known) { return TokenOf(known); });
    if (account == accounts_.end()) throw Refusal{401, "the token is unknown"};
    return *account;
  }

  // The token finds the account, and the body must then name the same player and bring his
  // password.
  ServedAccount& Sender(const ServiceRequest& request, const auto& body) {
    ServedAccount& account = Bearer(request);
    if (account.Id != body.player_id) throw Refusal{401, "the token is another player's"};
    CheckPassword(request, body.player_id, body.password);
    return account;
  }

  // Accounts.

  static std::int32_t NumberOf(const std::string& id) {
    // Six hex digits of the hash give a steady number from 1000 to 9999: "00ff10" is 65296, the
    // rest after 9000 is 2296, and the result is 3296. Two ids can share a number.
    return 1000 + std::int32_t(std::strtol(UtilsEncoding::CreateMD5(id).substr(0, 6).c_str(), nullptr, 16) % 9000);
  }

  static ServedAccount NewAccount(const std::string& id) {
    std::random_device chance;
    return {
        .Id = id, .Salt = JoinText(chance(), "-", chance(), "-", chance()), .Name = JoinText("Player", NumberOf(id))};
  }

  // Fills what the answers to a login and to a profile have in common. Both ranks are counted on
  // the spot, so changes to the account must come before the call.
  template <class Response>
  Response Describe(const ServedAccount& account) const {
    Response answer;
    answer.player_id = account.Id;
    answer.token = TokenOf(account);
    answer.display_name = account.Name;
    answer.country_code = HomeCountryCode;
    answer.country = HomeCountry;
    answer.level = account.Level;
    answer.score = account.Likes;
    answer.is_tester = account.IsTester;
    answer.picture = account.Picture;
    answer.last_pass = account.LastPass;
    answer.rank = RankOf(account, "");
    answer.rank_country = RankOf(account, HomeCountryCode);
    return answer;
  }

  // Level and likes are taken as sent, even if they are lower than before. The score of the week
  // counts only if the request names the account's own group and that is still running.
  std::string TakeScore(ServedAccount& account, const ApiModels::ScoreRequest& score) const {
    account.Level = score.level;
    account.Likes = score.score;
    account.IsTester = score.is_tester;
    const bool counts = account.Group && account.Group->Id == score.competition_group && !IsOver(*account.Group);
    // It can only rise: with 120 stored, a late request with 90 leaves 120.
    if (counts) account.Group->Score = std::max(account.Group->Score, score.competition_score);
    auto answer = Describe<ApiModels::LoginResponse>(account);
    // This is a field within the answer; the request itself succeeds either way, since level and
    // likes were taken.
    answer.competition_updated = counts ? 200 : 410;
    return ToJson(answer);
  }

  /// Some disks take long, and the player plays on. What can't be written now comes with the next answer.
  void Save() {
    std::string text = ToJson(accounts_);
    if (text == saved_) return;
    // Set before the write has ended, so that answers in the meantime don't write the same text
    // again. If the write fails, the text is emptied, the next comparison differs, and Save tries
    // anew.
    saved_ = text;
    Run::Current().Files().WriteSoon(FileName, std::move(text), [this](bool isWritten) {
      if (!isWritten) saved_.clear();
    });
  }

  // The lists of the world, which has no code, and of a country. Of two equals the simulated one comes first.

  std::int32_t RankOf(const ServedAccount& account, std::string_view country) const {
    const std::pair own(account.Level, account.Likes);
    std::int32_t rank = 1;
    for (const SimulatedPlayer& other : SimulatedWorld()) {
      // The world is sorted with the best first, so nobody after the first weaker player can
      // count. Equals don't stop the loop and do count.
      if (std::pair(other.Level, other.Likes) < own) break;
      rank += country.empty() || other.CountryCode == country;
    }
    for (const ServedAccount& other : accounts_) {
      const std::pair his(other.Level, other.Likes);
      // Served accounts all belong to the home country, so they count in both ranks. Among equals
      // the earlier one in accounts_ is ahead, as in the stable sort of List. With two players
      // ahead and one simulated equal, the rank is 4.
      rank += his > own || (his == own && &other < &account);
    }
    return rank;
  }

  std::string List(const ServiceRequest& request, std::string_view country) {
    const std::string& id = Bearer(request).Id;
    // A list is asked for without a body, so the password is derived from the account, and what is
    // really tested is the proof in the header.
    CheckPassword(request, id, proofs_.PasswordOf(id));
    // Text without a number gives 0 and so an empty list; 9999 gives 500.
    const auto limit = std::size_t(std::clamp(std::strtol(request.Parts.back().c_str(), nullptr, 10), 0L, 500L));

    ServedRows rows;
    for (const SimulatedPlayer& player : SimulatedWorld()) {
      // The simulated players come in order, so those after the first `limit` that fit can't reach
      // the list. Accounts have no such order and are all added before sorting and cutting.
      if (rows.size() == limit) break;
      if (country.empty() || player.CountryCode == country) rows.push_back(RowOf(player));
    }
    if (country.empty() || country == HomeCountryCode) {
      for (const ServedAccount& account : accounts_) rows.push_back(RowOf(account, account.Likes));
    }
    StableSort(rows, std::greater(), [](const auto& row) { return std::pair(row.level, row.score); });
    rows.resize(std::min(rows.size(), limit));
    if (IsNewGeneration(request)) {
      // The id is taken out of the row while its hash is put in, so the new generation doesn't
      // receive the id itself.
      for (auto& row : rows) row.player_id = row.HashPlayerId(std::exchange(row.id, {}));
    }
    return ToJson(ApiModels::LeaderboardResponse{std::move(rows)});
  }

  // The week.

  std::int64_t Now() const { return clock_->UtcMilliseconds(); }
  bool IsOver(const WeeklyGroup& group) const { return Now() >= group.End - ClosingEarly; }
  std::int64_t WeekStart() const {
    // The closing second counts toward the next week, in step with IsOver. On Sunday at 23:59:59 a
    // week of the usual length is over and WeekStart already gives the coming midnight; without
    // the addition, a group made in that second would be over at once.
    return FirstMonday + (Now() + ClosingEarly - FirstMonday) / weekLength_ * weekLength_;
  }

  /// A week that is far ahead waits for its time, and leaves room for today's.
  void FollowClock(ServedAccount& account) const {
    const auto isFarAhead = [this](const WeeklyGroup& group) {
      return group.Start - Now() > UtilsDate::MostClockSlipSeconds * 1000;
    };
    // A group put aside here is still far ahead on the next line, so it doesn't come straight
    // back. It replaces one that was put aside earlier.
    if (account.Group && isFarAhead(*account.Group)) account.LaterGroup = std::exchange(account.Group, {});
    if (!account.Group && account.LaterGroup && !isFarAhead(*account.LaterGroup))
      account.Group = std::exchange(account.LaterGroup, {});
  }

  // Week and player alone make the id: for the week of 6 January 2025 and the number 3296 it is
  // "w2870-3296". As the id is the seed of the rivals, joining again in the same week brings the
  // same ones.
  WeeklyGroup NewGroup(const ServedAccount& account) const {
    const std::int64_t start = WeekStart();
    return {.Id = JoinText("w", start / weekLength_, "-", NumberOf(account.Id)),
            .Start = start,
            .End = start + weekLength_,
            .JoinedAt = Now()};
  }

  /// A group is made of those who came at about the same time, so that a late player has his chance too.
  ApiModels::CompetitionResponse StandingOf(const ServedAccount& account) const {
    constexpr std::int64_t headStart = 8 * 3'600'000;
    const WeeklyGroup& group = *account.Group;
    const bool isRunning = !IsOver(group);
    // After the end the time stands still here, so the rivals stop earning and the final standing
    // stays the same however late it is asked for.
    const std::int64_t until = std::min(Now(), group.End);
    // Who joins on Wednesday at 20:00 meets rivals who have earned since 12:00; who joins on
    // Monday at 03:00 meets them from midnight on, as the start is later than the head start. The
    // last bound matters only for a stored group that is longer than a week is now, and keeps the
    // earning within one week.
    const std::int64_t since = std::max({group.Start, group.JoinedAt - headStart, until - weekLength_});

    ServedRows rows;
    for (const SimulatedPlayer& rival : SimulatedRivals(group.Id, since, until)) rows.push_back(RowOf(rival));
    rows.push_back(RowOf(account, group.Score));
    // The player was added last and the sort is stable, so he stands behind a rival with the same
    // score.
    StableSort(rows, std::greater(), &ApiModels::LeaderboardItem::score);
    // In the closing second the week is over before its stored end, so the present moment is given
    // and the end is never ahead of the clock.
    return {.start = group.Start,
            .end = isRunning ? group.End : until,
            .is_current = isRunning,
            .is_active = isRunning,
            .items = std::move(rows),
            .group_id = group.Id};
  }

  std::shared_ptr<const DeviceClock> clock_;
  Proofs proofs_;
  std::vector<std::string> appKeys_;
  std::int64_t weekLength_;
  std::string saved_;  ///< what the file holds
  // The order is that of the first sign-in, and it decides between equals in ranks and lists.
  std::vector<ServedAccount> accounts_;
};

// The handlers hold a pointer to this object, so it must stay in place for as long as the service
// may call them. Each star in a path becomes one of the request's Parts, the one after "/backend"
// being the first.
RanksServer::RanksServer(LocalService& service, const RunSurroundings& surroundings, std::int64_t weekLength)
    : routes_(std::make_unique<Routes>(surroundings, weekLength)) {
  const auto add = [&](WebMethod method, const std::string& path, Routes::Route route) {
    service.Route(method, "/backend*" + path,
                  [this, route](const ServiceRequest& request) { return routes_->Answer(route, request); });
  };
  add(WebMethod::Post, "/user/create", &Routes::SignIn);
  add(WebMethod::Post, "/user/login", &Routes::SignIn);
  add(WebMethod::Post, "/user/profile", &Routes::Profile);
  add(WebMethod::Post, "/user/update", &Routes::Update);
  add(WebMethod::Post, "/user/score/submit", &Routes::SubmitScore);
  add(WebMethod::Post, "/leaderboard/competition/group", &Routes::Group);
  add(WebMethod::Get, "/leaderboard/limit/*", &Routes::WorldList);
  add(WebMethod::Get, "/leaderboard/country/*/limit/*", &Routes::CountryList);
}

// Stands here because the unique_ptr can delete Routes only where the class is complete.
RanksServer::~RanksServer() = default;

}  // namespace quillon
