/*
 * Sends requests to the game's servers and turns the JSON that comes back into records. An answer
 * passes through the function made by Guarded, where ReadServerAnswer yields a record or the
 * reason why there is none, and then reaches whoever asked. A score goes another way: SubmitScore
 * and TakeScoreAnswer write its outcome into leaderboardUpdateStatus_, and WaitForSubmitScore
 * waits there, takes it out and raises the event.
 */
#include "app/MasterApiController.h"

#include "data/Game.h"
#include "data/backend/ApiConfig.h"
#include "data/records/CurrencyEntity.h"
#include "data/records/LeaderboardEntity.h"
#include "engine/Run.h"
#include "engine/core/json/Json.h"
#include "framework/core/LogManager.h"
#include "services/SDKController.h"

namespace quillon {

// Send strips these from requests to foreign addresses, and DescribeFailure hides their values in
// the log, so a new secret header has to be added here.
constexpr const char* SecretHeaders[] = {"Authorization", "KWZ", "App-Key"};

void MasterApiController::Send(std::string url, std::optional<std::string> body, Web::Done done, double timeout) {
  WebClient client(Run::Current().Web());
  client.Headers = *DefaultHeaders;
  // The slash marks where the base ends: with a base of "a.b", "a.b/x" keeps the secrets, while
  // "a.bc/x" loses them.
  if (!url.starts_with(ApiConfig::GetBaseUrl() + "/")) {
    for (const char* secret : SecretHeaders) client.Headers.erase(secret);
  }
  if (body) {
    client.Post(std::move(url), std::move(*body), timeout, std::move(done));
  } else {
    client.Get(std::move(url), timeout, std::move(done));
  }
}

std::string MasterApiController::DescribeFailure(const WebAnswer& answer) {
  // Secrets are hidden before the text is cut. If one of 40 characters began at 190, cutting first
  // would leave its first ten in the log, where the search no longer finds them.
  constexpr std::size_t searched = 2000, shown = 200;
  std::string text = answer.Body.substr(0, searched);
  const auto conceal = [&](const std::string& secret) {
    // An empty text is found at each position, so the loop below would insert stars without end.
    if (secret.empty()) return;
    for (std::size_t at = 0; (at = text.find(secret, at)) != text.npos; ++at) text.replace(at, secret.size(), "*");
  };
  for (const char* name : SecretHeaders) {
    if (const auto header = DefaultHeaders->find(name); header != DefaultHeaders->end()) conceal(header->second);
  }
  const Game& game = PlayedGame();
  if (game.LeaderboardEntity) conceal(game.LeaderboardEntity->password);
  // The cut counts bytes and may split a character, hence the repair to valid UTF-8.
  return JoinText(ToValidUtf8(text.substr(0, shown)), " code:", answer.Status, " message:", answer.Error);
}

/// None, and why, for a failure and for a text that is no such record.
template <class Record>
static std::optional<Record> ReadServerAnswer(const WebAnswer& answer, std::string& why) {
  why = answer.Error;
  if (!answer.IsSuccess()) return {};
  std::vector<std::string> problems;
  std::optional<Record> record = FromJson<Record>(answer.Body, {.Problems = &problems});
  // A record that was parsed with problems is refused too; the first problem becomes the reason.
  if (record && problems.empty()) return record;
  why = problems.empty() ? "the answer can't be read" : problems.front();
  return {};
}

/// Hands the record to the callback, or warns in the name of the operation and hands it none.
template <class Record>
static Web::Done Guarded(std::string operation, std::function<void(const std::optional<Record>&)> callback) {
  return [operation = std::move(operation), callback = std::move(callback)](const WebAnswer& answer) {
    std::string why;
    const std::optional<Record> record = ReadServerAnswer<Record>(answer, why);
    if (answer.Result == WebResult::TimedOut) {
      LogManager::LogWarning(operation, " timeout exception:");
    } else if (!record) {
      LogManager::LogWarning(operation, " exception: ", why);
    }
    callback(record);
  };
}

void MasterApiController::SendDataSaveRequest(const ApiModels::DataSaveRequest& request, DataSaveCallback callback) {
  // is_init is copied, as the request itself may be gone when the answer comes.
  auto logged = [isInit = request.is_init, callback = std::move(callback)](const auto& answer) {
    if (answer) LogManager::Log("SendDataSaveRequest response isInit: ", isInit ? "True" : "False");
    callback(answer);
  };
  // A lambda gives nothing to deduce the record's type from, so it is named here; the other
  // senders pass a std::function.
  Send(ApiConfig::SaveEndpoint(), ToJson(request), Guarded<ApiModels::DataSaveResponse>("SendDataSaveRequest", logged));
}

void MasterApiController::SendRemoteConfigRequest(RemoteConfigCallback callback) {
  constexpr const char* REMOTE_CONFIG_PATH = "/quillon/RemoteConfig/remote_config.json";
  Send(Run::Current().Settings().Text("asset_host") + REMOTE_CONFIG_PATH, std::nullopt,
       Guarded("SendRemoteConfigRequest", std::move(callback)));
}

void MasterApiController::SendSocialStatusChangeRequest(const ApiModels::DataSaveRequest& request, SocialChange change,
                                                        DataSaveCallback callback) {
  const std::string url =
      change == SocialChange::Logout ? ApiConfig::SocialLogoutEndpoint() : ApiConfig::SocialLoginEndpoint();
  Send(url, ToJson(request), Guarded(url, std::move(callback)));
}

// The score.

/// None when it can't be sent.
static std::optional<ApiModels::ScoreRequest> MakeScoreRequest(std::int32_t level) {
  const Game& game = PlayedGame();
  const LeaderboardEntity& account = *game.LeaderboardEntity;
  if (!account.HasAuth() || !SDKController::Instance()) {
    LogManager::Log("Leaderboard not authenticated");
    return {};
  }
  if (!Run::Current().Platform().IsNetworkReachable) {
    LogManager::Log("Internet Inactive SubmitScore");
    return {};
  }
  return account.DescribeScore(level, game.MainCurrencyEntity->Likes);
}

void MasterApiController::SubmitScore(std::int32_t newLevel, bool onlyWeekly) {
  // Pending has to be set before the wait begins. An outcome left from an earlier score would end
  // that wait at once and be reported as this one's.
  leaderboardUpdateStatus_ = Submission::Pending;
  if (onlyWeekly) WaitForSubmitScore(/*isWeekly=*/true);
  const std::optional<ApiModels::ScoreRequest> request = MakeScoreRequest(newLevel);
  if (!request) {
    leaderboardUpdateStatus_ = Submission::Failed;
    return;
  }
  Send(ApiConfig::ScoreEndpoint(), ToJson(*request), [self = Ref(this)](const WebAnswer& answer) {
    if (self) self->TakeScoreAnswer(answer);
  });
}

void MasterApiController::TakeScoreAnswer(const WebAnswer& answer) {
  // Failure is assumed first, so that a time-out or an unreadable answer ends the waiting too.
  leaderboardUpdateStatus_ = Submission::Failed;
  std::string why;
  if (const auto login = ReadServerAnswer<ApiModels::LoginResponse>(answer, why)) {
    LeaderboardEntity& account = *PlayedGame().LeaderboardEntity;
    account.SetLastUpdatedScore(login->competition_updated);
    account.UpdateUser(*login, /*updateRanks=*/true);
    LogManager::Log("Leaderboard UpdateUser success");
    leaderboardUpdateStatus_ = Submission::Succeeded;
  } else if (answer.IsSuccess()) {
    LogManager::Log("Leaderboard UpdateUser error: response== null");
  } else if (answer.Result == WebResult::HttpError) {
    LogManager::Log("Leaderboard UpdateUser error:", DescribeFailure(answer));
  }
}

Task<> MasterApiController::WaitForSubmitScore(bool isWeekly) {
  // Idle passes as well: a page set up with no score sent gets an event with neither success nor
  // error. The exchange below hands out an outcome once and leaves Idle for the next page.
  co_await Until([this] { return splashOpened_ && leaderboardUpdateStatus_ != Submission::Pending; });
  const Submission status = std::exchange(leaderboardUpdateStatus_, Submission::Idle);
  EventBus<MetaEvents::ScoreUpdated>::Raise(
      {.IsSuccess = status == Submission::Succeeded, .IsError = status == Submission::Failed, .OnlyWeekly = isWeekly});
}

}  // namespace quillon
