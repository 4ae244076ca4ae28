/*
 * Tests that logged events reach the service with the right times and names, and neither get lost
 * nor arrive twice, through pauses, restarts, lost answers and wrong clocks. Log fills batches,
 * Step lets the game run so that they are sent, and StartAnew begins a run that finds what the
 * last one stored. Arrived counts the events the service took, while Sent lists each batch posted
 * to it, refused ones included. Settings in surroundings_ have to be changed before StartAnew.
 */
#include <map>
#include <random>

#include "VeskFixture.h"
#include "config/vesk/collect/EventBatch.h"
#include "config/vesk/collect/EventCollectorService.h"
#include "config/vesk/collect/TimeCorrectionService.h"
#include "engine/core/Text.h"
#include "framework/encoding/Base64.h"
#include "framework/encoding/Cipher.h"

namespace quillon {

using Urgency = EventCollectorService::Urgency;

class EventCollectorTest : public VeskFixture {
 protected:
  explicit EventCollectorTest(Line line = Line::Http) : VeskFixture(line) {}

  void Start() { EventCollectorService::Init({"device", "com.quillon", "1.2.3", "ad", "abcdefghijklmnopqrstu"}, true); }
  // A restart keeps the stored preferences, so Start finds the batches that an earlier run
  // couldn't send.
  void StartAnew() {
    Restart();
    Start();
  }
  void Log(int count, Urgency urgency = Urgency::Normal) {
    for (int i = 0; i < count; i++) EventCollectorService::LogEvent("event", {{"number", i}}, urgency);
  }
  std::size_t Arrived() const { return events_.EventCount(); }
  /// The batches that were sent, whatever became of them.
  std::vector<JsonValue> Sent() const {
    std::vector<JsonValue> batches;
    for (const ServiceRequest& request : service_.Asked()) {
      // Pings and requests for the time don't use Post, so the method is enough to pick out the
      // batches.
      if (request.Method == WebMethod::Post) batches.push_back(Parse(request.Body));
    }
    return batches;
  }
};

TEST_F(EventCollectorTest, SendsFullBatchesAtOnceAndOthersInTime) {
  Start();
  Log(1, Urgency::Critical);
  Step(10);
  EXPECT_EQ(Arrived(), 1u) << "it has waited for nothing but the clock";
  // A batch is full at 50 events, so 49 have to wait. With 2 more, the full batch goes off and the
  // event left over goes with it: 1 + 51 = 52.
  Log(49);
  Step(20);
  EXPECT_EQ(Arrived(), 1u);
  Log(2);
  Step(20);
  EXPECT_EQ(Arrived(), 52u) << "a cycle takes the open batch along";
  Log(1);
  ASSERT_TRUE(StepUntil([&] { return Arrived() == 53; }, 130));
  Log(1);
  Leave(10);
  Step(5);
  EXPECT_EQ(Arrived(), 54u) << "a pause sends what there is";
  Log(1, Urgency::Critical);
  Step(5);
  EXPECT_EQ(Arrived(), 55u);
  EXPECT_EQ(service_.Asked().back().Path, "/collect/event/critical");
}

TEST_F(EventCollectorTest, TellsAllThatGoesWithAnEvent) {
  // Logged before Init, this event is kept until then, but it must not get the user property that
  // is set after it.
  EventCollectorService::LogEvent("early", {});
  EventCollectorService::SetUserProperty("level", "12");
  surroundings_.Platform.DeviceModel = "Some Phone 3";
  Start();
  Step(10);
  EventCollectorService::SetCurrentScreen("home");
  EventCollectorService::SetCurrentScreen("shop");
  // Texts that are a JSON object or list themselves go in as such, even with spaces around them. A
  // lone brace isn't valid JSON and stays a text.
  EventCollectorService::LogEvent("buy", {{"text", "a \"b\"\n\\"},
                                          {"json", " {\"c\": [1]} "},
                                          {"list", "[1]"},
                                          {"number", 5},
                                          {"price", 0.25},
                                          {"none", nullptr},
                                          {"brace", "{"}});
  Leave(1);
  Step(5);
  ASSERT_EQ(Sent().size(), 1u);
  const JsonValue batch = Sent()[0];
  // A batch is named after its user and its time, so a batch that gets a new time gets a new name
  // as well.
  EXPECT_EQ(batch["batch_id"].Text(), JoinText("device_", batch["batch_ts"].Integer()));
  EXPECT_EQ(batch["session_id"].Text(), TimeCorrectionService::GetSessionTimeData().SessionId);
  EXPECT_EQ(batch["advertising_id"].Text(), "ad");
  EXPECT_TRUE(batch.Find("geo_city")->IsNull());
  ASSERT_EQ(batch["event_list"].Items().size(), 2u);

  const JsonValue &early = batch["event_list"].Items()[0], &buy = batch["event_list"].Items()[1];
  EXPECT_EQ(early["ep"].Text(), "");
  EXPECT_TRUE(early["up"].IsNull());
  // The event's time is in seconds, while trueTime_ is in milliseconds.
  EXPECT_NEAR(early["ts"].Real(), double(trueTime_) / 1000, 10);
  EXPECT_EQ(buy["up"].Text(), R"({"level":"12"})");
  EXPECT_EQ(buy["screen"].Text(), "shop");
  EXPECT_EQ(buy["previous_screen_class"].Text(), "home");
  EXPECT_TRUE(buy["is_online"].Bool());
  EXPECT_EQ(Parse(buy["ep"].Text()), Parse(R"({"text": "a \"b\"\n\\", "json": {"c": [1]}, "list": [1], "number": 5,
                                               "price": 0.25, "none": null, "brace": "{"})"));
}

TEST_F(EventCollectorTest, AnEmptiedBatchIsANewOne) {
  EventBatch batch;
  batch.UserId = "user";
  batch.Add(VeskEvent("old", {}));
  // This drops the events but keeps the user ID, with which the new name still begins.
  batch.ResetBatch();
  batch.Add(VeskEvent("new", {}));
  const JsonValue sent = Parse(batch.ToJson());
  ASSERT_EQ(sent["event_list"].Items().size(), 1u);
  EXPECT_EQ(sent["event_list"].Items()[0]["event_name"].Text(), "new");
  EXPECT_EQ(sent["batch_id"].Text(), JoinText("user_", clock_->UtcMilliseconds()));
}

TEST_F(EventCollectorTest, SignsWhatItSends) {
  // Signing takes two rounds: the first makes a key from the secret, and the second uses that key
  // on the time, a bar and the body.
  const std::string user = HmacSha256("abcdefghijklmnopqrstu", "com.test.quillondev-11.2.3");
  EXPECT_EQ(ToBase64(HmacSha256(user, "1700000000000|{\"event_list\":[]}")),
            "lkwXA5sAXv3ngXd9RgaMi2dMOFxtHhtDvUnFS/cioA0=");
  surroundings_.Values.Set("vesk_signing_secret", "another");
  EventsServer strict(service_, surroundings_.Values);
  // An empty request gets 400 for its content. The next one has a proper body but no signature,
  // and gets 401.
  EXPECT_EQ(Parse(strict.TakeBatch({}).Body)["status"].Integer(), 400);
  ServiceRequest forged;
  forged.Body = R"({"batch_id": "a", "event_list": [{}]})";
  EXPECT_EQ(Parse(strict.TakeBatch(forged).Body)["status"].Integer(), 401);
}

TEST_F(EventCollectorTest, ARefusedBatchComesBackUnderAnotherName) {
  EventCollectorService::UpdateBatchConstants({});
  Start();
  EventCollectorService::UpdateBatchConstants({.SendIntervalMillis = 1000, .AttemptCount = 3});
  Step(10);
  // The refusal stands in the body of an answer with status 200. It is a clear one, so the events
  // weren't taken and a new name can't double them. One attempt and 3 repeats use up the 4
  // refusals, and a fifth attempt would arrive, which the count of 0 rules out.
  for (int i = 0; i < 4; i++) service_.Script("/collect/event/*", {200, R"({"status": 500, "error": "full"})"});
  Log(1);
  Leave(1);
  Step(1300);
  std::set<std::string> ids;
  for (const JsonValue& batch : Sent()) ids.emplace(batch["batch_id"].Text());
  EXPECT_EQ(ids.size(), 4u);
  EXPECT_EQ(Arrived(), 0u) << "given up after so many attempts";
  EXPECT_EQ(run_->Preferences().GetString("PendingBatches"), "{}");
}

TEST_F(EventCollectorTest, KeepsEventsWhileThereIsNoNetwork) {
  surroundings_.Platform.IsNetworkReachable = false;
  StartAnew();
  // These are 22 full batches and one event more. One start sends only some of the stored batches,
  // so the loop below starts twice before all 1152 events are expected.
  Log(22 * 50 + 1);
  Log(51, Urgency::Critical);
  Step(100);
  surroundings_.Platform.IsNetworkReachable = true;
  for (int i = 0; i < 2; i++) {
    StartAnew();
    Step(100);
  }
  EXPECT_EQ(Arrived(), 22u * 50 + 1 + 51);
}

/// Without a network they become thousands.
TEST_F(EventCollectorTest, BatchesOfEarlierRunsAreReadWhenTheyAreToBeSent) {
  surroundings_.Platform.IsNetworkReachable = false;
  StartAnew();
  Log(22 * 50);
  StartAnew();
  std::vector<std::string> expected;
  Preferences& preferences = run_->Preferences();
  const JsonValue index = Parse(preferences.GetString("PendingBatches"));
  for (const auto& [id, mark] : index.Members()) {
    // The stored text is exchanged after the run has started. If the new text arrives, the batch
    // was read only when it was to be sent.
    preferences.SetString(id, R"({"event_list": [{"event_name": "read late"}], "batch_id": ")" + id + R"("})");
    expected.push_back(id + "read late");
  }
  // These two new batches and 18 of the 22 stored ones make the 20 expected below.
  Log(2 * 50);
  run_->Platform().IsNetworkReachable = true;
  ASSERT_TRUE(StepUntil([&] { return Arrived() >= 18 + 2 * 50; }, 300));
  expected.erase(expected.begin(), expected.begin() + 4);  // they wait for the next start
  std::vector<std::string> sent;
  for (const JsonValue& batch : Sent())
    sent.push_back(JoinText(batch["batch_id"].Text(), batch["event_list"].Items()[0]["event_name"].Text()));
  ASSERT_EQ(sent.size(), 20u);
  EXPECT_TRUE(std::equal(expected.begin(), expected.end(), sent.begin())) << "the oldest go first";
}

TEST_F(EventCollectorTest, PausesWithoutANetworkCostNoEvents) {
  Start();
  Step(10);
  Log(1);
  for (int i = 0; i < 8; i++) {
    // The ping is lost along with the batch, so the network is at fault and not the service. Such
    // failures must not use up attempts: 8 pauses are more than the 6 failures that end a batch.
    for (const char* path : {"/collect/event/batch", "/collect/ping"}) {
      service_.Script(path, {.Arrives = Arrives::Nothing});
    }
    Leave(1);
    Step(10);
  }
  EXPECT_EQ(Arrived(), 0u);
  Leave(1);
  Step(10);
  EXPECT_EQ(Arrived(), 1u);
}

TEST_F(EventCollectorTest, MovesTheBatchesOfARunWhoseClockWasAhead) {
  const std::int64_t now = clock_->UtcMilliseconds();
  // One hour ahead. The batch is stored with this time but never sent, so the next run may still
  // correct it.
  clock_->SetUtc(now + 3'600'000);
  surroundings_.Platform.IsNetworkReachable = false;
  StartAnew();
  Step(10);
  Log(1);
  clock_->SetUtc(now);
  surroundings_.Platform.IsNetworkReachable = true;
  StartAnew();
  Step(30);
  ASSERT_EQ(Sent().size(), 1u);
  EXPECT_NEAR(double(Sent()[0]["batch_ts"].Integer()), double(now), 5000);
  EXPECT_EQ(run_->Preferences().GetString("PendingBatches"), "{}");
}

/// The service gets each, but its answers are lost. Its clock is no better than the player's.
TEST_F(EventCollectorTest, ABatchKeepsItsTimeAndItsNameOnceItMayHaveArrived) {
  const std::int64_t now = clock_->UtcMilliseconds();
  clock_->SetUtc(now + 3'600'000);
  surroundings_.Platform.IsNetworkReachable = false;
  StartAnew();
  Step(10);
  Log(1);
  Log(1, Urgency::Critical);
  clock_->SetUtc(now);
  surroundings_.Platform.IsNetworkReachable = true;
  // The service's clock is right, two hours behind, right again and then a day ahead. In the first
  // round the batches may still be corrected. After that the service may have them, and a new time
  // would mean a new name, under which the same events could count twice.
  for (const std::int64_t lie : {0, -7'200'000, 0, 86'400'000}) {
    trueTime_ = clock_->UtcMilliseconds() + lie;
    for (int i = 0; i < 2; i++) service_.Script("/collect/event/*", {200, "x", 0, Arrives::Nothing});
    StartAnew();
    Step(30);
  }
  std::map<std::string, int> sent;
  for (const JsonValue& batch : Sent()) {
    sent[std::string(batch["batch_id"].Text())]++;
    EXPECT_NEAR(double(batch["batch_ts"].Integer()), double(now), 5000);
  }
  EXPECT_EQ(sent.size(), 2u);
  for (const auto& [id, times] : sent) EXPECT_GT(times, 1) << id;
}

/// The clock is wrong, and the service takes events but doesn't tell the time.
TEST_F(EventCollectorTest, ABatchThatWasSentBeforeTheTimeIsKnownKeepsItsNameToo) {
  clock_->SetUtc(trueTime_ + 3'600'000);
  // The first run can't learn the time, so its batch goes out with the wrong one. The second run
  // must still repeat it unchanged, or the service couldn't recognise the repeat.
  service_.Script("/collect/time", {.Status = 500});
  service_.Script("/collect/event/*", {.Arrives = Arrives::Nothing});
  StartAnew();
  Step(10);
  Log(50);
  Step(20);
  StartAnew();
  Step(30);
  const std::vector<JsonValue> sent = Sent();
  ASSERT_EQ(sent.size(), 2u);
  EXPECT_EQ(sent[0]["batch_id"].Text(), sent[1]["batch_id"].Text());
}

TEST_F(EventCollectorTest, DamagedMemoriesDoNotStopIt) {
  Start();
  Log(1);
  for (const char* key : {"PendingBatches", "PendingCriticalBatches", "UserProperties"}) {
    // Restart is called without Start, so that the damage is in place before Init.
    Restart();
    run_->Preferences().SetString(key, "{damaged");
    // This index can be read but its batches can't: one isn't JSON, and the other has a number
    // where the list of events belongs.
    run_->Preferences().SetString("PendingCriticalBatches", R"({"a": 1, "b": 1})");
    run_->Preferences().SetString("a", "{damaged");
    run_->Preferences().SetString("b", R"({"event_list": 5})");
    Start();
    Step(10);
    const std::size_t before = Arrived();
    Log(1, Urgency::Critical);
    Step(10);
    EXPECT_EQ(Arrived(), before + 1) << key;
  }
}

TEST_F(EventCollectorTest, CollectsNothingWhileSwitchedOff) {
  Log(1);
  // An Init that switches collecting off also drops what was logged before it, while one that
  // switches it on keeps it.
  EventCollectorService::Init({}, false);
  Start();
  Step(10);
  EventCollectorService::SetStatus(false);
  Log(1);
  EventCollectorService::SetStatus(true);
  Log(1);
  Leave(1);
  Step(5);
  EXPECT_EQ(Arrived(), 1u);
}

/// A service on a bad day. It writes down what it really got.
class UnreliableService {
 public:
  explicit UnreliableService(EventsServer& events) : events_(events) {}

  ServiceAnswer Answer(const ServiceRequest& request) {
    if (IsDown) return Lost;
    const JsonValue batch = Parse(request.Body);
    auto [known, isNew] = contents_.emplace(batch["batch_id"].Text(), request.Body);
    // An existing entry isn't replaced by emplace, so known holds the first body sent under this
    // name, and each repeat must equal it.
    EXPECT_EQ(known->second, request.Body) << "one id, two contents";

    // A batch is given up after the sixth failure, and keeps its events for good.
    int& failures = failures_[std::string(batch["event_list"].Items()[0]["event_id"].Text())];
    // Failures are counted under the first event, because the batch changes its name after a
    // refusal. After 5 of them the answer is a good one, so that no batch is given up. Moods 1 to
    // 3 fail without taking the events, 4 to 6 take them but spoil the answer, and the others go
    // well.
    const int mood = IsCalm || failures == 5 ? 0 : int(random_() % 10);
    if (mood && mood < 7) failures++;
    if (mood == 1) return {200, R"({"status": 500})"};
    if (mood == 2) return {503, "<html>"};
    if (mood == 3) return Lost;
    ServiceAnswer answer = events_.TakeBatch(request);
    if (Parse(answer.Body)["status"].Integer() == 202) {
      for (const JsonValue& event : batch["event_list"].Items()) Arrivals[std::string(event["event_id"].Text())]++;
    }
    if (mood == 4) answer.Arrives = Arrives::Half;
    if (mood == 5) answer.DelaySeconds = 25;
    if (mood == 6) return {504, "<html>"};
    return answer;
  }

  static inline const ServiceAnswer Lost{200, "x", 0, Arrives::Nothing};
  bool IsCalm = false;
  bool IsDown = false;
  std::map<std::string, int> Arrivals;

 private:
  EventsServer& events_;
  // The seed is fixed, so the moods follow the same sequence each time.
  std::mt19937 random_{7};
  std::map<std::string, std::string> contents_;
  std::map<std::string, int> failures_;
};

/// Late answers take no time when the service is called directly.
class BadDayTest : public EventCollectorTest {
 protected:
  BadDayTest() : EventCollectorTest(Line::Direct) {}
};

TEST_F(BadDayTest, NothingIsLostAndNothingIsMixedUp) {
  UnreliableService unreliable(events_);
  service_.Route(WebMethod::Post, "/badday/event/*",
                 [&](const ServiceRequest& request) { return unreliable.Answer(request); });
  service_.Route(WebMethod::Get, "/badday/*", [&](const ServiceRequest&) {
    return unreliable.IsDown ? unreliable.Lost : ServiceAnswer{200, JoinText(R"({"ts":)", trueTime_.load(), "}")};
  });
  surroundings_.Values.Set("vesk_collector_base", address_ + "/badday");
  // Batches of 10 are sent far more often than the usual 50, and each new start sets the constants
  // again.
  auto begin = [this] {
    StartAnew();
    EventCollectorService::UpdateBatchConstants({.BatchSize = 10, .SendIntervalMillis = 30'000});
  };

  std::mt19937 random(11);
  std::size_t logged = 0;
  begin();
  for (int i = 0; i < 400; i++) {
    const int count = int(random() % 4);
    // Numbers 8 to 16 share the default, so about half of the turns just log and go on.
    switch (random() % 17) {
      case 0:
        begin();
        break;
      case 1:
        Leave(random() % 100);
        break;
      case 2:
        service_.Script("/badday/ping", {500, ""});
        break;
      case 3:
        service_.Script("/badday/time", {500, ""});
        break;
      case 4:
      case 5:
        Log(count, Urgency::Critical);
        logged += count;
        break;
      case 6:
        Step(int(random() % 300));
        break;
      case 7:
        unreliable.IsDown = !unreliable.IsDown;
        break;
      default:
        Log(count);
        logged += count;
        Step(int(random() % 20));
    }
  }
  ASSERT_GT(logged, 300u);

  unreliable.IsCalm = true;
  unreliable.IsDown = false;
  // One start may not send all that is stored, so up to five are allowed.
  for (int i = 0; i < 5 && unreliable.Arrivals.size() < logged; i++) {
    begin();
    Step(600);
  }
  // Equal counts mean that no event was lost, and the loop checks that none was taken twice.
  EXPECT_EQ(unreliable.Arrivals.size(), logged);
  for (const auto& [id, times] : unreliable.Arrivals) EXPECT_EQ(times, 1) << id;
}

}  // namespace quillon
