/*
 * Talks to the leaderboard's servers and writes what they answer into the account of the played
 * game. LoadAccount prepares the shared request headers, AuthenticateUser obtains a token, and the
 * other requests are refused until hasAuthToken_ is set. Each request goes out through Ask, and
 * its answer is parsed and checked before the account sees it. Lists and the weekly competition
 * are also cut to a size that can be shown. Failures are logged and come back as false, as an
 * empty optional or as a Result.
 */
#include "competitions/leaderboard/LeaderboardClient.h"

#include <cctype>

#include "app/MasterApiController.h"
#include "config/UtilsVesk.h"
#include "config/VeskClient.h"
#include "data/Game.h"
#include "data/backend/ApiConfig.h"
#include "data/records/CurrencyEntity.h"
#include "data/records/UserEntity.h"
#include "engine/Run.h"
#include "engine/core/json/Json.h"
#include "engine/system/Preferences.h"
#include "framework/core/LogManager.h"
#include "framework/utils/UtilsData.h"
#include "framework/utils/UtilsDate.h"
#include "services/SDKController.h"

namespace quillon {
namespace {

Game& AskingGame() { return PlayedGame(); }
LeaderboardEntity& AskingAccount() { return *AskingGame().LeaderboardEntity; }

bool IsBackendInReach(std::string_view operation) {
  if (Run::Current().Platform().IsNetworkReachable) return true;
  LogManager::Log("Internet Inactive ", operation);
  return false;
}

// Tells a successful answer without content from a failed one. Blanks are skipped first, so both
// an empty body and \" null\" count as nothing. The test for npos must come before compare, which
// throws for a start beyond the end.
bool SaysNothing(const WebAnswer& answer) {
  const std::size_t start = answer.Body.find_first_not_of(" \t\r\n");
  return answer.IsSuccess() && (start == answer.Body.npos || answer.Body.compare(start, 4, "null") == 0);
}

/// None, with a warning, for a failure, for an empty answer and for one that is no such record.
template <class Record>
std::optional<Record> ReadBackendAnswer(const WebAnswer& answer, std::string_view operation) {
  if (!answer.IsSuccess()) {
    LogManager::LogWarning("Leaderboard ", operation, " error:", MasterApiController::DescribeFailure(answer));
    return {};
  }
  std::vector<std::string> problems;
  std::optional<Record> record = FromJson<Record>(answer.Body, {.Problems = &problems});
  // A record that was parsed with problems is dropped as a whole, so callers don't get one that is
  // half filled.
  if (record && problems.empty()) return record;
  LogManager::LogWarning("Leaderboard ", operation,
                         SaysNothing(answer) ? " error: response== null" : " error: the answer can't be read");
  return {};
}

// Bounds what a server can put on the screen: of 700 rows the first 500 stay, and the names are
// reduced to plain ones. An id of more than 128 characters is emptied and not shortened, since a
// shortened one would be a different id.
LeaderboardRows FitToBeShown(LeaderboardRows rows) {
  constexpr std::size_t mostRows = 500, longestId = 128;
  rows.resize(std::min(rows.size(), mostRows));
  for (ApiModels::LeaderboardItem& row : rows) {
    row.display_name = ApiModels::PlainName(row.display_name);
    if (row.id.size() > longestId) row.id.clear();
    if (row.player_id.size() > longestId) row.player_id.clear();
  }
  return rows;
}

}  // namespace

// What comes back.

std::optional<LeaderboardRows> LeaderboardClient::ReadList(const WebAnswer& answer, std::string_view operation) {
  auto list = ReadBackendAnswer<ApiModels::LeaderboardResponse>(answer, operation);
  if (!list) return {};
  // An empty list is a valid answer and is returned as such; only a missing one counts as an
  // error.
  if (list->items) return FitToBeShown(std::move(*list->items));
  LogManager::LogWarning("Leaderboard ", operation, " error: response.items == null");
  return {};
}

std::optional<ApiModels::CompetitionResponse> LeaderboardClient::ReadWeek(const WebAnswer& answer, Backend backend,
                                                                          std::string_view lastRewardedGroupId) {
  constexpr std::int64_t lastMoment = 253'370'764'800'000;
  std::optional<ApiModels::CompetitionResponse> week;
  // The two backends answer in different shapes. The new one is converted to the old shape here,
  // so the rest of the client deals with one kind of week.
  if (backend == Backend::Old) {
    week = ReadBackendAnswer<ApiModels::CompetitionResponse>(answer, "GetCompetition");
  } else if (const auto response = ReadBackendAnswer<ApiModels::NewCompetitionResponse>(answer, "GetCompetition")) {
    week = response->ToCompetitionResponse(lastRewardedGroupId);
  }
  if (!week) return {};
  // Keeps the end within bounds for the date arithmetic that follows from it: an end of -5 becomes
  // 0, and one beyond lastMoment becomes lastMoment.
  week->end = std::clamp<std::int64_t>(week->end, 0, lastMoment);
  week->items = FitToBeShown(std::move(week->items));
  return week;
}

// The account.

void LeaderboardClient::CheckEnvironment() {
  const std::string current = UtilsData::LoadString(VeskClient::PrefsKeyClientKey);
  const std::string remembered = UtilsData::LoadString(PrefsKeyLeaderboardEnv);
  if (remembered == current) return;
  // With nothing remembered there is no earlier environment to which the tokens could belong, so
  // they stay and the current one is merely noted.
  if (!remembered.empty()) {
    AskingAccount().token.clear();
    AskingAccount().new_token.clear();
    SaveManager::SaveLeaderboardEntity();
    LogManager::Log("Leaderboard environment changed, tokens cleared");
  }
  // Noted after the tokens have been cleared. In the reverse order, an interruption in between
  // would leave the old tokens looking like those of the new environment.
  UtilsData::SaveString(PrefsKeyLeaderboardEnv, current);
  Run::Current().Preferences().Flush();
}

void LeaderboardClient::LoadAccount() {
  // Must come first, since it may clear the tokens on which the flag and the headers below depend.
  CheckEnvironment();
  const LeaderboardEntity& account = AskingAccount();
  hasAuthToken_ = account.HasAuth();
  WebHeaders& headers = *MasterApiController::DefaultHeaders;
  headers.erase("Authorization");  // it may be one of other servers
  if (account.IsUserCreated()) headers["Authorization"] = account.GetActiveToken();
  headers["KWZ"] = account.GetX();
  if (UtilsVesk::UseNewLeaderboardBackend()) headers["App-Key"] = ApiConfig::GetAppKey();
}

bool LeaderboardClient::MayAsk(std::string_view operation) const {
  // Both conditions are needed, and the token is tested first, so a client without one logs that
  // reason even when it is offline.
  if (hasAuthToken_) return IsBackendInReach(operation);
  LogManager::Log("Leaderboard not authenticated");
  return false;
}

Task<WebAnswer> LeaderboardClient::Ask(std::string url, std::optional<std::string> body) {
  // The callback holds its own copy of the completion, so it refers to nothing in this coroutine's
  // frame and may still be called after the wait has ended. The wait itself is bound to the life
  // of the client.
  const Completion<WebAnswer> answer;
  MasterApiController::Send(
      std::move(url), std::move(body), [answer](WebAnswer given) { answer.Set(std::move(given)); }, ApiTimeout);
  co_await Until([&answer] { return answer.IsSet(); }).Under(LifeToken());
  co_return co_await answer;
}

Task<bool> LeaderboardClient::AuthenticateUser() {
  if (!IsBackendInReach("AuthenticateUser")) co_return false;
  // Decides between logging in and creating a user. It is read once before the wait, so the
  // endpoint and the name in the log agree.
  const bool isKnown = AskingAccount().IsUserCreated();
  const char* operation = isKnown ? "LoginUser" : "CreateUser";
  const ApiModels::SigninRequest request =
      AskingAccount().DescribeScore(AskingGame().UserEntity->Level, AskingGame().MainCurrencyEntity->Likes);
  const WebAnswer answer =
      co_await Ask(isKnown ? ApiConfig::LoginEndpoint() : ApiConfig::CreateEndpoint(), ToJson(request));

  const auto login = ReadBackendAnswer<ApiModels::LoginResponse>(answer, operation);
  // Withdrawn only once an answer is there: a failed login leaves the client without
  // authentication, while being offline at the start leaves the flag as it was.
  hasAuthToken_ = false;
  if (!login) co_return false;
  // Looked up again after the wait and not kept across it, so the answer goes to the account of
  // the game that is played by then.
  LeaderboardEntity& account = AskingAccount();
  account.UpdateUser(*login, /*updateRanks=*/false);
  (*MasterApiController::DefaultHeaders)["Authorization"] = account.GetActiveToken();
  // Follows UpdateUser, because HasAuth and the header above must see the token that the answer
  // has just brought.
  hasAuthToken_ = account.HasAuth();
  AskingGame().TokenFetchSuccessInSession = true;
  SaveManager::SaveLeaderboardEntity();
  LogManager::Log("Leaderboard ", operation, " success name: ", account.display_name,
                  " country: ", account.country_code, " blocked: ", account.is_blocked);
  co_return true;
}

Task<bool> LeaderboardClient::GetProfile() {
  if (!MayAsk("GetProfile")) co_return false;
  const ApiModels::ProfileRequest request{AskingAccount().player_id, AskingAccount().password};
  const WebAnswer answer = co_await Ask(ApiConfig::ProfileEndpoint(), ToJson(request));
  // On failure the profile stored earlier stays untouched.
  const auto profile = ReadBackendAnswer<ApiModels::ProfileResponse>(answer, "GetProfile");
  if (!profile) co_return false;
  AskingAccount().SetLeaderboardProfile(*profile);
  LogManager::Log("Leaderboard GetProfile success");
  co_return true;
}

Task<LeaderboardClient::Result> LeaderboardClient::UpdateUserName(std::string name, std::int32_t avatarIndex) {
  if (!hasAuthToken_ || !SDKController::Instance()) {
    LogManager::Log("Leaderboard not authenticated");
    co_return Result{};
  }
  // Offline is reported apart from a missing login, so the caller can tell the two by the error
  // code.
  if (!IsBackendInReach("UpdateUserName")) co_return Result{.ErrorCode = Result::NoConnection};
  const ApiModels::UpdateRequest request{.player_id = AskingAccount().player_id,
                                         .password = AskingAccount().password,
                                         .is_tester = VeskClient::IsTester(),
                                         .display_name = name,
                                         .picture = avatarIndex,
                                         .last_pass = AskingAccount().last_pass};
  const WebAnswer answer = co_await Ask(ApiConfig::UpdateEndpoint(), ToJson(request));

  // An answer without content is remembered here because it gets a result of its own below,
  // although reading it fails like an unreadable one.
  const bool isEmpty = SaysNothing(answer);
  if (const auto login =
          ReadBackendAnswer<ApiModels::LoginResponse>(answer, isEmpty ? "UpdateUserName" : "UpdateUser")) {
    AskingAccount().UpdateUser(*login, /*updateRanks=*/false);
    LogManager::Log("Leaderboard UpdateUser success");
    co_return Result{.IsSuccess = true};
  }
  if (isEmpty) co_return Result{};
  // Tells a server that replied from one that was not reached. An HTTP error or an unreadable
  // success is Refused, while a failure without any reply is NoConnection.
  const bool wasHeard = answer.IsSuccess() || answer.Result == WebResult::HttpError;
  co_return Result{.ErrorCode = wasHeard ? Result::Refused : Result::NoConnection};
}

// The week.

Task<bool> LeaderboardClient::GetCompetition(CompetitionWish wish) {
  const auto refuse = [](std::string_view why) {
    LogManager::Log(why);
    return false;
  };
  const LeaderboardEntity& account = AskingAccount();
  if (UtilsVesk::LeaderboardWeeklyDisabled()) co_return refuse("WeeklyLeaderboard disabled");
  if (!account.IsEligible() || !account.is_display_name_changed)
    co_return refuse("User not eligible for weekly leaderboard");
  if (!MayAsk("GetCompetition")) co_return false;
  // One request for the week runs at a time. A call that comes meanwhile returns false at once and
  // does not queue.
  if (competitionLock_) co_return refuse("Competition lock");

  const ApiModels::ScoreRequest score = account.DescribeScore(AskingGame().UserEntity->Level, 0);
  const ApiModels::CompetitionRequest request{.rewarded_group = account.LastRewardedGroupId,
                                              .player_id = score.player_id,
                                              .password = score.password,
                                              .level = score.level,
                                              .is_tester = score.is_tester,
                                              .xp = score.xp,
                                              .kwz = score.kwz,
                                              .competition_group = account.WeeklyId,
                                              .is_user_request = wish.IsUserRequest};
  // Chosen before the wait, so the answer is read in the shape that was current when the request
  // was made, even if the setting changes meanwhile.
  const Backend backend = UtilsVesk::UseNewLeaderboardBackend() ? Backend::New : Backend::Old;
  const std::int64_t start = UtilsDate::CurrentMillisecondUtc();
  // Nothing suspends between the test of the lock and this line, so two calls can't both pass.
  competitionLock_ = true;
  const WebAnswer answer = co_await Ask(ApiConfig::LeaderboardCompetitionEndpoint(), ToJson(request));
  // Released before the answer is read, so that a failed or unreadable one doesn't block the next
  // request.
  competitionLock_ = false;

  // The rewarded group is read anew, since a reward may have been settled during the wait and the
  // value in the request would then be out of date.
  const auto week = ReadWeek(answer, backend, AskingAccount().LastRewardedGroupId);
  if (!week) co_return false;
  LogManager::Log("Leaderboard GetCompetition success: ", UtilsDate::CurrentMillisecondUtc() - start);
  AskingAccount().SetWeeklyLeaderboardProfile(*week, wish.UpdateList);
  co_return true;
}

// The lists.

Task<std::optional<LeaderboardRows>> LeaderboardClient::GetList(std::string operation, std::string url) {
  if (!MayAsk(operation)) co_return std::nullopt;
  const std::int64_t start = UtilsDate::CurrentMillisecondUtc();
  const WebAnswer answer = co_await Ask(std::move(url), std::nullopt);
  // The string parameters are held by value, so the operation's name is still valid here after the
  // wait.
  std::optional<LeaderboardRows> rows = ReadList(answer, operation);
  if (rows) LogManager::Log("Leaderboard ", operation, " success: ", UtilsDate::CurrentMillisecondUtc() - start);
  co_return rows;
}

Task<bool> LeaderboardClient::GetLeaderboard() {
  auto rows = co_await GetList("GetLeaderboard", ApiConfig::LeaderboardEndpoint());
  const Game& game = AskingGame();
  // The level and likes are read after the wait, so the list is set with the player's present
  // score. The result is false both when no list came and when the account did not take it.
  const bool isTaken =
      rows && AskingAccount().SetLeaderboard(std::move(*rows), game.UserEntity->Level, game.MainCurrencyEntity->Likes);
  co_return isTaken;
}

Task<bool> LeaderboardClient::GetCountryLeaderboard() {
  const std::string code = AskingAccount().country_code;
  // The code becomes part of the endpoint, so one without a single letter or digit, such as an
  // empty one or \"--\", is not asked for. The letters are taken as unsigned char because isalnum
  // is undefined for negative values.
  if (std::ranges::none_of(code, [](unsigned char letter) { return std::isalnum(letter); })) {
    LogManager::LogWarning("Leaderboard GetCountryLeaderboard error: the player has no country");
    co_return false;
  }
  auto rows = co_await GetList("GetCountryLeaderboard", ApiConfig::LeaderboardCountryEndpoint(code));
  Game& game = AskingGame();
  const bool isTaken = rows && AskingAccount().SetLeaderboardCountry(std::move(*rows), game.UserEntity->Level,
                                                                     game.MainCurrencyEntity->Likes);
  // Set only for a list that the account has taken, so a failed request leaves the flag as it was.
  if (isTaken) game.LeaderboardFetchedFromRemote = true;
  co_return isTaken;
}

}  // namespace quillon
