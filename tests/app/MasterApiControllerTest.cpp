/*
 * Checks what the client sends to its backend and how it treats answers that are good, broken or
 * late. Most tests share a fixture in which a scripted service sits behind a loopback server, and
 * the player's settings lead to that server's address. The service records what it was asked, and
 * the tests filter that record by path. Two tests build a player of their own and use the servers
 * that come with it. Answers arrive while the player's game runs, so a test waits on the player
 * before it looks at a result.
 */
#include <gtest/gtest.h>

#include "app/MasterApiController.h"
#include "app/start/InitRequest.h"
#include "config/Features.h"
#include "data/Game.h"
#include "data/records/CurrencyEntity.h"
#include "data/records/LeaderboardEntity.h"
#include "engine/Run.h"
#include "engine/system/Files.h"
#include "engine/system/Folders.h"
#include "outside/MakersServers.h"
#include "playtest/Player.h"
#include "support/Heard.h"
#include "support/LoopbackServer.h"

namespace quillon {
namespace {

/// The shipped game, whose settings name a real server on this machine.
class MasterApiControllerTest : public testing::Test {
 protected:
  // The start sends a /user/info request of its own, so tests that count these requests have to
  // include it.
  MasterApiControllerTest() { player.Idle(); }

  MasterApiController& Client() { return *player.Game().MasterApiController; }
  LeaderboardEntity& Account() { return *player.Game().LeaderboardEntity; }
  // Keeps the order of the record. Matching the ending leaves open whether the path began with the
  // old or the new backend's prefix.
  std::vector<ServiceRequest> Asked(std::string_view ending) const {
    std::vector<ServiceRequest> requests;
    for (const ServiceRequest& request : service.Asked()) {
      if (request.Path.ends_with(ending)) requests.push_back(request);
    }
    return requests;
  }

  static RunSurroundings Shipped() {
    RunSurroundings surroundings;
    surroundings.Values.Read(ReadWholeFile(Folders::Assets() / "settings.json").value(), "settings.json");
    surroundings.Clock = std::make_shared<HandClock>();
    return surroundings;
  }

  // The order of these members matters: the service lives in the backend, the server hands it out,
  // and the player's settings need the server's address. They are destroyed in reverse, so the
  // player is gone before the server he talks to.
  MakersServers backend{Shipped()};
  LocalService& service = backend.Service();
  LoopbackServer server{service};
  Player player{{.Level = 5,
                 .Settings = {{"asset_host", server.Address()},
                              {"api_url_production", server.Address() + "/backend"},
                              {"api_url_new", server.Address() + "/backend-new"}}}};
};

TEST_F(MasterApiControllerTest, TellsOfThePlayerAtTheStartAndAfterAPause) {
  player.Away(60);
  ASSERT_TRUE(player.Await([&] { return Asked("/user/info").size() == 2; }));
  EXPECT_EQ(Asked("remote_config.json").size(), 1u);
  const std::vector<ServiceRequest> requests = Asked("/user/info");
  EXPECT_TRUE(FromJson<ApiModels::DataSaveRequest>(requests[0].Body)->is_init);
  EXPECT_FALSE(FromJson<ApiModels::DataSaveRequest>(requests[1].Body)->is_init);
  EXPECT_EQ(requests[0].Headers.at("Version"), "100");
  EXPECT_EQ(requests[0].Headers.at("KWZ").size(), 32u);
  EXPECT_EQ(player.Warnings(), std::vector<std::string>());
}

TEST_F(MasterApiControllerTest, HandsInABoardOnlyWhenThereIsOne) {
  // A blank board sends nothing and has its result, false, at once. That is why just two requests
  // are counted below: the one of the start and the one with H4sI.
  EXPECT_FALSE(SendUserInfo(" ", /*isInit=*/false).Result());
  const auto answer = SendUserInfo("H4sI", /*isInit=*/false);
  ASSERT_TRUE(player.Await([&] { return answer.IsDone(); }));
  EXPECT_TRUE(answer.Result());
  const std::vector<ServiceRequest> requests = Asked("/user/info");
  ASSERT_EQ(requests.size(), 2u);
  EXPECT_NE(requests[1].Body.find("H4sI"), std::string::npos);
}

TEST(MasterApiController, NamesItselfToTheNewBackend) {
  Player player({.Level = 5, .Remote = {{std::string(Features::KeyLeaderboardConfig), R"({"UseNewBackend":true})"}}});
  player.Idle();
  player.Away(60);
  player.Wait(0.1);
  auto requests = player.Servers().Asked();
  // Only the exact path of the new backend stays, so the header is checked on a request that the
  // remote setting UseNewBackend led there.
  std::erase_if(requests, [](const ServiceRequest& request) { return request.Path != "/backend-new/user/info"; });
  ASSERT_FALSE(requests.empty());
  EXPECT_EQ(requests.back().Headers.at("App-Key"), Run::Current().Settings().Text("api_app_key_production"));
}

TEST_F(MasterApiControllerTest, CallsBackOnceWhateverComes) {
  // Besides the good answer there is a server error, a body that breaks off halfway, a text where
  // a number belongs, and something that is no JSON. Comparing the whole list with a single entry
  // also proves that the callback ran exactly once.
  const std::pair<ServiceAnswer, bool> cases[] = {{{200, R"({"time":7})"}, true},
                                                  {{500, R"({"time":7})"}, false},
                                                  {{200, R"({"time":7})", 0, Arrives::Half}, false},
                                                  {{200, R"({"time":"noon"})"}, false},
                                                  {{200, "<html>"}, false}};
  for (const auto& [answer, isGood] : cases) {
    service.Script("/backend*/user/info", answer);
    std::vector<bool> told;
    Client().SendDataSaveRequest({}, [&](const auto& response) { told.push_back(response && response->time == 7); });
    player.Wait(6);
    EXPECT_EQ(told, std::vector{isGood}) << answer.Body;
  }
}

TEST(MasterApiController, DropsWhatComesAfterFiveSeconds) {
  Player player({.Level = 5});
  player.Idle();
  // The delays lie on both sides of the limit: after 4.9 seconds the file is handed over, after
  // 5.2 the callback gets none. Waiting for six seconds lets the late answer arrive too, so a
  // second call would show in the list.
  for (double delay : {4.9, 5.2}) {
    player.Servers().Script("/quillon/RemoteConfig/*", {200, "{}", delay});
    std::vector<bool> told;
    player.Game().MasterApiController->SendRemoteConfigRequest([&](const auto& file) { told.push_back(bool(file)); });
    player.Wait(6);
    EXPECT_EQ(told, std::vector{delay < 5});
  }
}

TEST_F(MasterApiControllerTest, ReportsHowTheLatestScoreFared) {
  Heard<MetaEvents::ScoreUpdated> reports;
  // Takes the whole list away and words its first event. Emptying the list makes the next call
  // wait for a new report instead of finding an old one.
  auto report = [&] {
    EXPECT_TRUE(player.Await([&] { return !reports.Events.empty(); }));
    const MetaEvents::ScoreUpdated e = std::exchange(reports.Events, {}).at(0);
    return JoinText(e.IsSuccess ? "success" : e.IsError ? "error" : "nothing", e.OnlyWeekly ? " weekly" : "");
  };
  EventBus<MetaEvents::LeaderboardPageInitialized>::Raise({});
  EXPECT_EQ(report(), "nothing");
  // Without a token the submission fails before anything is sent: the error is reported, and the
  // service has no request on record.
  Account().SetActiveToken("");
  Client().SubmitScore(6, /*onlyWeekly=*/true);
  EXPECT_EQ(report(), "error weekly") << "there is no account";
  EXPECT_TRUE(Asked("/score/submit").empty());

  Account().SetActiveToken("secret");
  Account().WeeklyScore = 12;
  player.Game().MainCurrencyEntity->Likes = 40;
  service.Script("/backend*/user/score/submit", {200, R"({"rank":3,"competition_updated":200})"});
  Client().SubmitScore(6, /*onlyWeekly=*/false);
  // The page opens right after the score was handed over. The first report must be the outcome of
  // that score, not the "nothing" that the page got earlier.
  EventBus<MetaEvents::LeaderboardPageInitialized>::Raise({});
  EXPECT_EQ(report(), "success");
  const auto sent = FromJson<ApiModels::ScoreRequest>(Asked("/score/submit").at(0).Body).value();
  // The score of 40 comes from Likes and the competition score of 12 from WeeklyScore, while the
  // level is the 6 passed in.
  EXPECT_EQ(std::tuple(sent.player_id, sent.level, sent.score, sent.competition_score),
            std::tuple(Run::Current().Platform().DeviceId, 6, 40, 12));
  // The rank is taken from the answer, but LastUpdatedScore is the weekly 12 that was sent.
  EXPECT_EQ(std::pair(Account().rank, Account().LastUpdatedScore), std::pair(3, 12));

  service.Script("/backend*/user/score/submit", {401, "who?"});
  Client().SubmitScore(6, /*onlyWeekly=*/true);
  EXPECT_EQ(report(), "error weekly");
}

}  // namespace
}  // namespace quillon
