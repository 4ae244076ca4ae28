/*
 * Checks the trusted time of TimeCorrectionService against trueTime_, the clock of the fixture's
 * servers, while the device's clock is set wrong, moved or restarted. Start() subscribes a cheat
 * counter and steps frames until the service is initialized, and ErrorSeconds() then gives the
 * distance from the truth. Runs are chained by Restart(): what one run left in the preferences is
 * what the next one begins with. A test therefore sets clock, network and scripted answers first
 * and starts the service afterwards.
 */
#include "VeskFixture.h"
#include "config/vesk/collect/TimeCorrectionService.h"

namespace quillon {

class TimeCorrectionTest : public VeskFixture {
 protected:
  TimeCorrectionTest() : VeskFixture(Line::Direct) {}

  // The listener is subscribed after Initialize() and captures the fixture, so cheats_ goes on
  // counting over several runs within a test.
  void Start() {
    TimeCorrectionService::Initialize(TimeCorrectionService::History::Kept);
    TimeCorrectionService::SubTimeCheatDetected([this](bool) { cheats_++; });
    // ASSERT_TRUE returns from Start() alone. The calling test carries on, though it is marked as
    // failed.
    ASSERT_TRUE(StepUntil(&TimeCorrectionService::IsInitialized));
  }
  /// How far the trusted time is from the true one.
  double ErrorSeconds() { return double(TimeCorrectionService::GetTimeMillis() - trueTime_) / 1000; }
  void GoOffline() {
    // The flag is set in the surroundings, from which Restart() builds the next run.
    surroundings_.Platform.IsNetworkReachable = false;
    Restart();
  }

  int cheats_ = 0;
};

TEST_F(TimeCorrectionTest, CarriesTheTimeOnWithoutTheServer) {
  GoOffline();
  // The whole-number division drops the milliseconds, so that now is a full second and the sums
  // below start from a round value.
  const double uptime = clock_->UptimeSeconds(), now = double(clock_->UtcMilliseconds() / 1000);
  enum Last { Trusted, Doubtful };
  // With now as zero, "steady" saved its local time at -110 and its trusted time at -60; 100 s of
  // uptime bring that to 40. "set back" saved 3500 and 3550, which gives 3650. When the last run
  // was doubtful, its trusted time is not carried on: "set ahead, never sure" counts from the
  // local time, -500 + 100 = -400. "long away" is no cheat, although the device's clock went 4900
  // s further than the uptime, and falls back to the device's time.
  const struct {
    const char* Name;
    Last Run;             ///< a doubtful one had its trusted time 50 s behind the device's, a trusted one 50 s ahead
    double UptimePassed;  ///< less than nothing when the device was restarted
    double DevicePassed;  ///< by the device's clock
    double Expected;      ///< seconds ahead of the device's clock
    bool IsCheat, IsTrusted;
  } cases[] = {
      {"steady", Trusted, 100, 110, 40, false, true},
      {"steady, but never sure", Doubtful, 100, 110, 0, false, false},
      {"set back", Trusted, 100, -3500, 3650, true, false},
      {"set back, never sure", Doubtful, 100, -3500, 0, true, false},
      {"long away", Trusted, 100, 5000, 0, false, false},
      {"set ahead", Trusted, 100, 500, -350, true, false},
      {"set ahead, never sure", Doubtful, 100, 500, -400, true, false},
      {"restarted", Trusted, -100, 500, 0, false, false},
      {"restarted and set back", Trusted, -100, -500, 1550, true, false},
      {"restarted and set back, never sure", Doubtful, -100, -500, 1500, true, false},
  };
  for (const auto& expected : cases) {
    Restart();
    // Puts the device's clock back to the same moment, as the expected values are all relative to
    // now.
    clock_->SetUtc(std::int64_t(now * 1000));
    SessionTimeData last;
    last.SessionId = "last";
    // A negative UptimePassed gives the last run a greater uptime than the present one, which can
    // only come from a restart of the device.
    last.Uptime = clock_->UptimeSeconds() - expected.UptimePassed;
    last.LocalTime = now - expected.DevicePassed;
    last.CalculatedTime = last.LocalTime + (expected.Run == Trusted ? 50 : -50);
    run_->Preferences().SetString("lastSessionData", ToJson(last));

    TimeCorrectionService::Initialize(TimeCorrectionService::History::Dropped);
    // No frame is stepped in between: without a network, the service has to be ready when
    // Initialize() returns.
    ASSERT_TRUE(TimeCorrectionService::IsInitialized());
    const SessionTimeData session = TimeCorrectionService::GetSessionTimeData();
    // For a restarted device that was set back, the expected time includes the present uptime.
    // What the uptime has gained since the start of the test is therefore added here.
    const double restarted = expected.UptimePassed < 0 && expected.IsCheat ? clock_->UptimeSeconds() - uptime : 0;
    EXPECT_NEAR(session.CalculatedTime - now, expected.Expected + restarted, 1) << expected.Name;
    EXPECT_EQ(TimeCorrectionService::GetTimeCheat(), expected.IsCheat) << expected.Name;
    EXPECT_EQ(session.TrustCalculation, expected.IsTrusted) << expected.Name;
  }
}

TEST_F(TimeCorrectionTest, TakesTheServersTime) {
  // Before Initialize() there is no time to give, and -1 says so. SetStatus(false) leads back to
  // the same answer at the end.
  EXPECT_EQ(TimeCorrectionService::GetTimeMillis(), -1);
  clock_->SetUtc(trueTime_ + 20'000);
  Start();
  EXPECT_NEAR(ErrorSeconds(), 0, 0.5);
  Time::SetScale(0);  // as behind an ad
  // A hundred frames of 0.1 s are 10 s of true time. If the service counted scaled time, it would
  // now be 10 s behind.
  Step(100);
  EXPECT_NEAR(ErrorSeconds(), 0, 0.5);

  // The next run knows it without the server.
  GoOffline();
  Start();
  EXPECT_NEAR(ErrorSeconds(), 0, 1);
  EXPECT_TRUE(TimeCorrectionService::GetSessionTimeData().TrustCalculation);
  TimeCorrectionService::SetStatus(false);
  EXPECT_EQ(TimeCorrectionService::GetTimeMillis(), -1);
}

TEST_F(TimeCorrectionTest, ALateAnswerMovesTheTimeOnce) {
  // The three refusals let the service come up on the device's clock, 100 s ahead. The correction
  // is the true time minus the device's, hence -100 once an answer gets through.
  for (int i = 0; i < 3; i++) service_.Script("/collect/time", {500, "{}"});
  clock_->SetUtc(trueTime_ + 100'000);
  Start();
  EXPECT_NEAR(ErrorSeconds(), 100, 0.5);
  EXPECT_TRUE(StepUntil([] { return TimeCorrectionService::GetSessionTimeData().IsSessionOnline; }));
  EXPECT_NEAR(ErrorSeconds(), 0, 0.5);
  EXPECT_NEAR(TimeCorrectionService::GetSessionTimeData().SessionTimeCorrection, -100, 0.5);
}

/// The event collector may be the first to reach the server. The trusted time moves then, but not what the device's
/// clock should say.
TEST_F(TimeCorrectionTest, AWrongClockThatNobodyMovedIsNoCheat) {
  service_.Script("/collect/time", {500, "{}"});
  clock_->SetUtc(trueTime_ + 100'000);
  Start();
  auto sessions = TimeCorrectionService::FetchGetCorrectPreviousSessions();
  ASSERT_TRUE(StepUntil([&] { return sessions.IsDone(); }));
  EXPECT_NEAR(ErrorSeconds(), 0, 0.5);
  // Device and servers both go on by 500 s, so their distance of 100 s stays. Only a comparison
  // with the trusted time from before the answer would take this for a moved clock.
  Leave(500);
  EXPECT_EQ(cheats_, 0);
}

TEST_F(TimeCorrectionTest, NoticesAClockThatWasMovedDuringAPause) {
  Start();
  int others = 0;
  TimeCorrectionService::SubTimeCheatDetected([&](bool) { others++; });
  // Unsubscribed at once by the handle that subscribing returned. If that failed, others would be
  // 2 below.
  TimeCorrectionService::UnsubTimeCheatDetected(TimeCorrectionService::SubTimeCheatDetected([&](bool) { others++; }));
  // A shift of 5 s within 500 s is tolerated, one of 60 s is not. The trusted time stays right in
  // both cases.
  Leave(500, 5);
  EXPECT_EQ(cheats_, 0);
  EXPECT_NEAR(ErrorSeconds(), 0, 0.5);
  Leave(500, 60);
  EXPECT_EQ(cheats_, 1) << "a further listener displaces nobody";
  EXPECT_EQ(others, 1);
  EXPECT_TRUE(TimeCorrectionService::GetTimeCheat());
  EXPECT_NEAR(ErrorSeconds(), 0, 0.5);
}

TEST_F(TimeCorrectionTest, APauseBeforeTheFirstAnswerChangesNothing) {
  Start();
  Restart();
  const std::string last = run_->Preferences().GetString("lastSessionData");
  // The answer is held back so that the single frame and the pause below come before it. Until it
  // arrives, the record of the previous run must stay as it was.
  service_.Script("/collect/time", {200, "{}", 10});
  TimeCorrectionService::Initialize(TimeCorrectionService::History::Kept);
  Step();
  Leave(100);
  EXPECT_EQ(run_->Preferences().GetString("lastSessionData"), last);
  EXPECT_FALSE(TimeCorrectionService::GetTimeCheat());
}

TEST_F(TimeCorrectionTest, CorrectsEarlierRunsByTheServer) {
  // 10,000,000 ms are 10,000 s, the correction expected at the end. The offline run cannot know
  // it; the next run finds it with the server's help and applies it to the earlier session.
  clock_->SetUtc(trueTime_ + 10'000'000);
  GoOffline();
  Start();
  const std::string id = TimeCorrectionService::GetSessionTimeData().SessionId;
  surroundings_.Platform.IsNetworkReachable = true;
  Restart();
  Start();
  auto sessions = TimeCorrectionService::FetchGetCorrectPreviousSessions();
  ASSERT_TRUE(StepUntil([&] { return sessions.IsDone(); }));
  ASSERT_EQ(sessions.Result().size(), 1u);
  EXPECT_EQ(sessions.Result()[0].SessionId, id);
  EXPECT_NEAR(sessions.Result()[0].SessionTimeCorrection, -10'000, 5);
}

TEST_F(TimeCorrectionTest, DamagedMemoriesCountAsNone) {
  run_->Preferences().SetString("lastSessionData", "{damaged");
  // Valid JSON this time, but not a list.
  run_->Preferences().SetString("previousSessionData", "7");
  Start();
  EXPECT_NEAR(ErrorSeconds(), 0, 0.5);
  for (int i = 0; i < 3; i++) {
    Restart();
    Start();
  }
  // Four runs have been started by now and the list holds three sessions, so the damaged text was
  // replaced by a proper list.
  const JsonValue kept = Parse(run_->Preferences().GetString("previousSessionData"));
  EXPECT_EQ(kept.Items().size(), 3u);
}

}  // namespace quillon
