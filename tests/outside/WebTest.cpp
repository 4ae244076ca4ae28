/*
 * Runs the web client against a scripted service, which is either called directly or reached
 * through a loopback server. Tests send through client_ or Ask and then step: time moves on,
 * servers finish, and answers are delivered. What the service was asked is read back from service_
 * to show what really arrived. The tests of WebSafetyTest run against the real server only, since
 * they deal with connections, redirects and addresses.
 */
#include <gtest/gtest.h>

#include <chrono>
#include <thread>

#include "engine/core/Time.h"
#include "engine/system/web/NearbyAddress.h"
#include "engine/system/web/Web.h"
#include "outside/LocalService.h"
#include "support/LoopbackServer.h"

namespace quillon {

/// The same promises hold for a real server and for the service that is called directly.
class WebTest : public testing::TestWithParam<bool> {
 protected:
  WebTest() {
    Time::Begin(std::make_shared<HandClock>());
    // The star takes the whole rest of the path, slashes included and nothing decoded:
    // /echo/a%20b/=+c is answered with a%20b/=+c.
    service_.Route(WebMethod::Get, "/echo/*",
                   [](const ServiceRequest& request) { return ServiceAnswer{200, request.Parts[0]}; });
    service_.Route(WebMethod::Post, "/mirror",
                   [](const ServiceRequest& request) { return ServiceAnswer{200, request.Body}; });
    service_.Connect(web_);
    if (GetParam()) {
      server_ = std::make_unique<LoopbackServer>(service_);
      base_ = server_->Address();
    } else {
      base_ = "https://" + std::string(LocalService::Host);
    }
  }

  // The order matters: waiting for the servers before delivering lets a step hand out what they
  // have finished, without sleeping in the tests.
  void Step(double seconds = 0.02) {
    Time::NextFrame(seconds);
    web_.WaitForServers();
    web_.Deliver();
  }

  /// Sends and steps until the answer is there.
  WebAnswer Ask(WebRequest request) {
    int answers = 0;
    WebAnswer answer;
    // The callback writes to locals of this method, which is why Ask stays in its loop until the
    // answer has come.
    Web::RequestId id = client_.Send(std::move(request), [&](WebAnswer given) {
      ++answers;
      answer = std::move(given);
    });
    EXPECT_EQ(answers, 0) << "never inside the call";
    EXPECT_FALSE(web_.IsDone(id));
    while (answers == 0) Step();
    // Further steps would bring a second answer to light if one were given.
    for (int i = 0; i < 5; ++i) Step();
    EXPECT_EQ(answers, 1);
    EXPECT_TRUE(web_.IsDone(id));
    return answer;
  }
  WebAnswer Get(const std::string& path) { return Ask({.Url = base_ + path}); }

  // The order of these members counts. They are destroyed from the last to the first, so client_
  // goes before the web_ it was built with, and server_ before the service_ it serves.
  LocalService service_;
  std::unique_ptr<LoopbackServer> server_;
  std::string base_;
  Web web_;
  WebClient client_{web_};
};

INSTANTIATE_TEST_SUITE_P(Service, WebTest, testing::Values(false, true),
                         [](const auto& info) { return info.param ? "BehindHttp" : "CalledDirectly"; });

TEST_P(WebTest, TellsTheWaysOfEndingApart) {
  service_.Script("/error", {503, "busy"});
  // The half that arrives is not handed out: the case below expects an empty body and status 0, as
  // if nothing had come.
  service_.Script("/half", {200, "0123456789", 0, Arrives::Half});
  service_.Script("/nothing", {200, "0123456789", 0, Arrives::Nothing});
  service_.Script("/slow", {200, "late", 1});
  // One byte more than the 4999 that the requests below allow.
  service_.Script("/large", {200, std::string(5000, 'x')});

  const struct {
    std::string Path;
    WebResult Result;
    int Status;
    std::string Body;
  } cases[] = {
      {"/echo/a%20b/=+c", WebResult::Answered, 200, "a%20b/=+c"},
      {"/error", WebResult::HttpError, 503, "busy"},
      {"/half", WebResult::Failed, 0, ""},
      {"/nothing", WebResult::Failed, 0, ""},
      {"/slow", WebResult::TimedOut, 0, ""},
      {"/large", WebResult::Failed, 0, ""},
      {"/unknown", WebResult::HttpError, 404, "nothing at /unknown"},
  };
  for (const auto& expected : cases) {
    // The slow answer takes 1 second, so 0.2 runs out first. The others get plenty of time, so
    // that none of them ends as a timeout by accident.
    double timeout = expected.Result == WebResult::TimedOut ? 0.2 : 30;
    WebAnswer answer = Ask({.Url = base_ + expected.Path, .TimeoutSeconds = timeout, .LargestAnswer = 4999});
    EXPECT_EQ(answer.Result, expected.Result) << expected.Path << ": " << answer.Error;
    EXPECT_EQ(answer.Status, expected.Status) << expected.Path;
    EXPECT_EQ(answer.Body, expected.Body) << expected.Path;
    // An HttpError keeps its status and body but must explain itself in Error as well.
    EXPECT_EQ(answer.Error.empty(), answer.IsSuccess()) << expected.Path;
  }
}

TEST_P(WebTest, SendsBodiesAndHeaders) {
  // The zero byte is added as a string of its own, because a literal would end at it. It shows
  // that bodies are sent by length and not up to the first zero.
  std::string body = "{\"zero\":\"" + std::string(1, '\0') + std::string(300'000, 'x') + "\"}";
  client_.Headers = {{"Version", "12"}, {"App-Key", "client"}};
  WebAnswer answer =
      Ask({.Method = WebMethod::Post, .Url = base_ + "/mirror", .Headers = {{"app-key", "own"}}, .Body = body});
  // Compared outside of EXPECT_EQ, which would print both bodies of some 300,000 characters on
  // failure.
  EXPECT_TRUE(answer.Body == body);

  // Names are compared without regard to case: "version" finds "Version", and the request's
  // "app-key" replaces the client's "App-Key". The content type was set by neither of them.
  WebHeaders headers = service_.Asked().back().Headers;
  EXPECT_EQ(headers["version"], "12");
  EXPECT_EQ(headers["App-Key"], "own");
  EXPECT_EQ(headers["Content-Type"], "application/json");
}

TEST_P(WebTest, RequestsDoNotWaitForEachOther) {
  // With 30 seconds this cannot be answered during the few steps the others need.
  service_.Script("/echo/slow", {200, "slow", 30});
  std::string answers;
  auto take = [&](WebAnswer answer) { answers += answer.Body; };
  Web::RequestId slow = client_.Get(base_ + "/echo/slow", 60, take);
  Web::RequestId dropped = client_.Get(base_ + "/echo/dropped", 60, take);
  for (int i = 0; i < 3; ++i) client_.Get(base_ + "/echo/x", 60, take);
  web_.Dispose(dropped);
  // Disposing of a request twice must do no harm.
  web_.Dispose(dropped);
  EXPECT_TRUE(web_.IsDone(dropped));

  while (answers.size() < 3) Step();
  // Each finished echo adds one letter, so three letters mean three answers, with nothing from the
  // slow or the dropped request.
  EXPECT_EQ(answers, "xxx");
  EXPECT_FALSE(web_.IsDone(slow));
}

TEST_P(WebTest, TasksCanAwaitAnAnswer) {
  // This is the client's own Ask, not the fixture's. The loop therefore has to step the web and
  // also run the tasks, so that the waiting one can go on.
  Task<WebAnswer> answer = client_.Ask({.Url = base_ + "/echo/a"});
  while (answer.IsRunning()) {
    Step();
    Tasks::RunPhase();
  }
  EXPECT_EQ(answer.Result().Body, "a");
}

TEST_P(WebTest, CanEndWithRequestsOnTheirWay) {
  service_.Script("/echo/a", {200, "never seen", 30});
  {
    // The fixture connected only its own web_, so this one needs a connection too. It is destroyed
    // at the end of the block with both requests open, and neither callback may run.
    Web web;
    service_.Connect(web);
    web.Send({.Url = base_ + "/echo/a"}, [](WebAnswer) { ADD_FAILURE(); });
    web.Send({.Url = base_ + "/echo/b"}, [](WebAnswer) { ADD_FAILURE(); });
  }
}

// A class of its own, so that its tests can be instantiated with true alone. They may therefore
// count on server_ being there.
class WebSafetyTest : public WebTest {};
INSTANTIATE_TEST_SUITE_P(Service, WebSafetyTest, testing::Values(true));

TEST_P(WebSafetyTest, WhatIsSentAtTheVeryEndStillArrives) {
  for (int tries = 0; service_.Asked().empty() && tries < 5; tries++) {  // a busy machine may need more than its second
    {
      // Ends right after the post, without a single step. It is not connected to service_, so the
      // words can arrive only through the server behind base_.
      Web web;
      WebClient(web).Post(base_ + "/mirror", "the last words", 10, {});
    }
    // Measured in real time, as the clock of the fixture moves only in Step.
    const auto giveUp = std::chrono::steady_clock::now() + std::chrono::seconds(2);
    while (service_.Asked().empty() && std::chrono::steady_clock::now() < giveUp) std::this_thread::yield();
  }
  ASSERT_FALSE(service_.Asked().empty());
  EXPECT_EQ(service_.Asked()[0].Body, "the last words");
}

TEST_P(WebSafetyTest, OnlyThisMachineIsSpokenToWithoutEncryption) {
  for (const char* url :
       {"", "not an address", "http://example.com/", "http://127.example.com/", "file:///etc/hostname",
        "http://127.0.0.1@example.com/", "ftp://127.0.0.1/", "http://128.0.0.1/"}) {
    WebAnswer answer = Ask({.Url = url});
    EXPECT_EQ(answer.Result, WebResult::Failed) << url;
    EXPECT_NE(answer.Error, "") << url;
  }
  // The rule holds for the target of a redirect too, not just for the address first asked for.
  service_.Script("/away", {302, "http://example.com/"});
  EXPECT_EQ(Get("/away").Result, WebResult::Failed);
  // The line break would turn one header into two, so the request must fail.
  EXPECT_EQ(Ask({.Url = base_ + "/echo/a", .Headers = {{"Name", "a\r\nOther: b"}}}).Result, WebResult::Failed);
}

TEST_P(WebSafetyTest, AServerMustProveWhoItIs) {
  // Serves the same service_, so /echo/a would be answered if the connection were accepted. That
  // nothing was asked shows that the request ended before it was sent.
  LoopbackServer stranger(service_, LoopbackServer::Kind::Encrypted);
  WebAnswer answer = Ask({.Url = stranger.Address() + "/echo/a"});
  EXPECT_EQ(answer.Result, WebResult::Failed);
  EXPECT_NE(answer.Error.find("certificate"), std::string::npos) << answer.Error;
  EXPECT_TRUE(service_.Asked().empty());
}

TEST_P(WebSafetyTest, FollowsARedirectButTakesNoHeadersToAnotherServer) {
  LocalService otherService;
  otherService.Script("/there", {200, "other"});
  LoopbackServer other(otherService);
  client_.Headers["Authorization"] = "secret";

  // A target without a host stays on the same server, so the header goes along.
  service_.Script("/near", {302, "/echo/near"});
  EXPECT_EQ(Get("/near").Body, "near");
  EXPECT_EQ(service_.Asked().back().Headers["Authorization"], "secret");

  service_.Script("/far", {302, other.Address() + "/there"});
  EXPECT_EQ(Get("/far").Body, "other");
  EXPECT_FALSE(otherService.Asked().back().Headers.contains("Authorization"));

  // A path that leads back to itself has to end in a failure at some point instead of being
  // followed on and on.
  for (int i = 0; i < 10; ++i) service_.Script("/round", {302, "/round"});
  EXPECT_EQ(Get("/round").Result, WebResult::Failed);
}

TEST_P(WebSafetyTest, WhatComesFromOutThereReachesNobodyNearBy) {
  for (std::string host : {"127.0.0.1", "localhost"}) {
    // The last colon of base_ stands before the port, the first one behind the scheme.
    const std::string url = "http://" + host + base_.substr(base_.rfind(':')) + "/echo/a";
    EXPECT_EQ(Ask({.Url = url}).Body, "a");
    EXPECT_NE(Ask({.Url = url, .StaysOutside = true}).Error.find("this computer"), std::string::npos);
  }
  // One request for each of the two hosts. Those with StaysOutside never reached the service.
  EXPECT_EQ(service_.Asked().size(), 2u);

  for (const char* ip : {"127.0.0.1", "127.8.0.1", "0.0.0.0", "10.1.2.3", "100.64.0.1", "169.254.169.254", "172.31.0.1",
                         "192.168.1.1", "224.0.0.1", "::1", "::", "::ffff:192.168.1.1", "64:ff9b::10.0.0.1",
                         "fe80::1%eth0", "fd00::1", "ff02::1", ""}) {
    EXPECT_TRUE(IsNearbyAddress(ip)) << ip;
  }
  for (const char* ip : {"1.1.1.1", "100.128.0.1", "172.32.0.1", "192.169.0.1", "198.18.0.1", "::ffff:8.8.8.8",
                         "64:ff9b::8.8.8.8", "2606:4700::1111"}) {
    EXPECT_FALSE(IsNearbyAddress(ip)) << ip;
  }
}

TEST_P(WebSafetyTest, AServerThatIsNotThereIsAFailure) {
  // base_ keeps the address, so the request goes to a port where nobody listens any more.
  server_.reset();
  EXPECT_EQ(Get("/echo/a").Result, WebResult::Failed);
}

}  // namespace quillon
