/*
 * Works out a time for this run and keeps it going from frame to frame. The constructor loads what
 * earlier runs stored, then Start asks the server once and CalculateTime settles the time, from
 * the answer or from the last run. Until then OnUpdate, Save and SyncTime do nothing. Later a
 * server's answer may still correct the time, and the regular saves are what the next run carries
 * on from.
 */
#include "config/vesk/collect/TimeCorrectionHandler.h"

#include <cmath>
#include <utility>

#include "config/vesk/helper/VeskLogger.h"
#include "config/vesk/helper/VeskSDKRestClient.h"
#include "engine/Run.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/core/json/Json.h"
#include "engine/system/Preferences.h"

namespace quillon {
namespace {

constexpr std::string_view KeyLastSession = "lastSessionData";
constexpr std::string_view KeyPreviousSessions = "previousSessionData";
constexpr std::size_t MostPreviousSessions = 100;

// By how many seconds the device's clock may differ from what the uptime suggests before it counts
// as moved.
constexpr double MostDrift = 30;
/// One run may follow the other at once, and the clocks are not that exact.
constexpr double MostOverlap = 2;
constexpr double SaveInterval = 120;
constexpr double RetrySeconds = 5;
constexpr double TimeRequestTimeout = 20;

double DeviceSeconds() { return double(Time::Device().UtcMilliseconds() / 1000); }

/// What was stored; a damaged text counts as none, with a warning.
template <class T>
T Load(std::string_view key) {
  const std::string text = Run::Current().Preferences().GetString(key);
  return text.empty() ? T() : FromJson<T>(text, {.Source = key}).value_or(T());
}

}  // namespace

TimeCorrectionHandler::TimeCorrectionHandler(bool keepsHistory) {
  lastSession_ = Load<SessionTimeData>(KeyLastSession);
  if (keepsHistory) {
    previousSessions_ = Load<std::vector<SessionTimeData>>(KeyPreviousSessions);
    // A run that ended before its clock ran has stored nothing, so the last one may be known already.
    const bool isKnown = !previousSessions_.empty() && previousSessions_.back().SessionId == lastSession_.SessionId;
    // This has to happen before the first Save of this run, which overwrites the last session
    // under its own key. Without an id there was no stored run, so nothing is added.
    if (!lastSession_.SessionId.empty() && !isKnown) previousSessions_.push_back(lastSession_);
    if (previousSessions_.size() > MostPreviousSessions) {
      // The oldest go first: of 101 runs, the one at the front is dropped.
      previousSessions_.erase(previousSessions_.begin(), previousSessions_.end() - MostPreviousSessions);
    }
    Run::Current().Preferences().SetString(KeyPreviousSessions, ToJson(previousSessions_));
  }
  session_.SessionId = Random::Shared().Guid();
  VeskLogger::Log("TimeCorrectionHandler initialized");
  Start();
}

Task<> TimeCorrectionHandler::Start() {
  co_await FetchServerTime();
  // The clock starts after the first try, whether the server answered or not, so a run without
  // network has a time as well.
  CalculateTime();
  while (isEnabled_ && !session_.IsSessionOnline) {
    co_await Seconds(RetrySeconds);
    co_await FetchServerTime();
    // The clock already runs here, so the answer moves it instead of starting it anew. LocalTime
    // follows only if this was the first correction.
    if (session_.IsSessionOnline && CorrectToServer()) session_.LocalTime = remoteTime_;
  }
}

Task<> TimeCorrectionHandler::FetchServerTime() {
  if (!Run::Current().Platform().IsNetworkReachable) co_return;
  WebAnswer answer = co_await VeskSDKRestClient::Ask(
      {.Url = Run::Current().Settings().Text("vesk_collector_base") + "/time", .TimeoutSeconds = TimeRequestTimeout});
  // A failed request counts as 0, and only a number above 0 is taken: 1700000000500 becomes
  // 1700000000.5 seconds. A later failure leaves IsSessionOnline and remoteTime_ as they were.
  const std::int64_t milliseconds =
      answer.IsSuccess() ? FromJson<JsonValue>(answer.Body).value_or(nullptr)["ts"].Integer() : 0;
  if (milliseconds > 0) {
    session_.IsSessionOnline = true;
    remoteTime_ = double(milliseconds) / 1000;
  } else {
    VeskLogger::Log("Cannot connect to server: ", answer.Error);
  }
}

void TimeCorrectionHandler::CalculateTime() {
  // The two start values are set only while they are still empty, so another calculation keeps the
  // start of the run.
  if (session_.SessionStartUptime <= 0) session_.SessionStartUptime = Time::Device().UptimeSeconds();
  if (session_.SessionStartLocalTime <= 0) session_.SessionStartLocalTime = DeviceSeconds();
  session_.Uptime = Time::Device().UptimeSeconds();
  if (session_.IsSessionOnline) {
    session_.LocalTime = session_.CalculatedTime = remoteTime_;
  } else {
    CarryOnLastSession();
  }
  // Must come before Save, which does nothing until the flag is set.
  isInitialized_ = true;
  Save();
}

/// Without the server, the time of the last run goes on by the device's uptime, which players can't change. It is
/// compared with the device's clock, which they can.
void TimeCorrectionHandler::CarryOnLastSession() {
  const SessionTimeData& last = lastSession_;
  const double uptime = session_.SessionStartUptime, deviceTime = session_.SessionStartLocalTime;
  // Both say how long ago the last run was saved, one by uptime and one by the device's clock.
  // With 600 and 605 seconds they differ by 5, less than MostDrift, so a trusted time goes on by
  // 600.
  const double uptimePassed = uptime - last.Uptime, devicePassed = deviceTime - last.LocalTime;
  auto carryOn = [&](double passed) { session_.LocalTime = session_.CalculatedTime = last.CalculatedTime + passed; };

  // The device's clock is the answer wherever no branch below replaces it.
  session_.LocalTime = session_.CalculatedTime = deviceTime;
  session_.TrustCalculation = false;
  // Uptime lower than the stored one means a restart: 9000 then and 100 now gives −8900. If the
  // clock has moved forward, it is believed. Otherwise at least the 100 seconds since the restart
  // are added to the last time.
  if (uptimePassed <= -MostOverlap) {
    // The device was restarted, so nobody knows how much time has passed, but it can't be less than none.
    if (devicePassed > 0) return;
    hasTimeCheat_ = true;
    if (IsCalculationTrusted()) {
      carryOn(uptime);
    } else {
      session_.CalculatedTime = last.LocalTime + uptime;
    }
  } else if (std::abs(uptimePassed - devicePassed) < MostDrift) {
    // Trust is handed from run to run this way, without the server, as long as clock and uptime
    // agree.
    session_.TrustCalculation = IsCalculationTrusted();
    if (IsCalculationTrusted()) carryOn(uptimePassed);
  } else if (devicePassed < uptimePassed) {
    // The clock was set back: 3600 seconds of uptime have passed, but only 600 by the clock.
    hasTimeCheat_ = true;
    if (IsCalculationTrusted()) carryOn(uptimePassed);
  } else if (uptime > devicePassed) {
    // The clock went ahead, and the device wasn't off.
    hasTimeCheat_ = true;
    // With an uptime of 10000, 9000 at the last save and 4600 seconds passed by the clock, the
    // device was already running back then, so only 1000 can have passed. Had the uptime been
    // below 4600, a restart in between could explain the gap, and the clock would stand.
    // TrustCalculation alone isn't enough here, unlike in IsTrusted.
    if (last.IsSessionOnline || last.CalculatedTime >= last.LocalTime) {
      carryOn(uptimePassed);
    } else {
      session_.CalculatedTime = last.LocalTime + uptimePassed;
    }
  }
}

bool TimeCorrectionHandler::CorrectToServer() {
  // A correction of up to 0.01 seconds doesn't count as one, so the next call may still correct.
  if (std::abs(session_.SessionTimeCorrection) > 0.01) return false;
  session_.SessionTimeCorrection = remoteTime_ - session_.CalculatedTime;
  session_.CalculatedTime = remoteTime_;
  return true;
}

std::int64_t TimeCorrectionHandler::GetTimeMillis() const {
  // Each answer of the server renews remoteTime_, while CalculatedTime is moved by CorrectToServer
  // alone, so the two can differ.
  if (session_.IsSessionOnline) return ToMilliseconds(remoteTime_);
  return isInitialized_ ? ToMilliseconds(session_.CalculatedTime) : Time::Device().UtcMilliseconds();
}

std::int64_t TimeCorrectionHandler::GetTimeSinceLastSync() { return ToMilliseconds(Time::RealNow()); }

void TimeCorrectionHandler::OnUpdate(double seconds) {
  if (!isInitialized_) return;
  Advance(seconds);
  // Nobody tells when the device has slept with the window open.
  if (Time::Device().UptimeSeconds() - session_.Uptime > MostOverlap) return SyncTime();
  if (session_.CalculatedTime - lastSave_ > SaveInterval) Save();
}

// All four move by the same amount, which keeps the differences between them.
void TimeCorrectionHandler::Advance(double seconds) {
  remoteTime_ += seconds;
  session_.Uptime += seconds;
  session_.LocalTime += seconds;
  session_.CalculatedTime += seconds;
}

void TimeCorrectionHandler::Save() {
  if (!isInitialized_) return;
  Run::Current().Preferences().SetString(KeyLastSession, ToJson(session_));
  lastSave_ = session_.CalculatedTime;
}

void TimeCorrectionHandler::SyncTime() {
  if (!isInitialized_) return;
  // Afterwards Uptime equals the device's, so the time spent asleep is counted once.
  Advance(Time::Device().UptimeSeconds() - session_.Uptime);
  Save();
  // LocalTime isn't set to the device's clock, so a clock that stays wrong is reported at every
  // sync.
  if (std::abs(session_.LocalTime - DeviceSeconds()) <= MostDrift) return;
  hasTimeCheat_ = true;
  // Goes through a copy, as a listener may add or remove listeners while it is called.
  for (const auto& [id, listener] : std::map(OnTimeCheatDetected)) listener(true);
}

Task<std::vector<SessionTimeData>> TimeCorrectionHandler::FetchGetCorrectPreviousSessions() {
  co_await FetchServerTime();
  if (session_.IsSessionOnline) CorrectToServer();
  co_return GetCorrectPreviousSessions();
}

std::vector<SessionTimeData> TimeCorrectionHandler::GetCorrectPreviousSessions() {
  // Offline there is nothing to correct by, so a copy goes out and the list stays for a later
  // call.
  if (!session_.IsSessionOnline) return previousSessions_;

  // No run can have ended before the next one began.
  const SessionTimeData* later = &session_;
  for (auto earlier = previousSessions_.rbegin(); earlier != previousSessions_.rend(); ++earlier) {
    // A run with a time of 10000 that lasted from uptime 500 to 700 began at 9800. An earlier one
    // that claims to have ended at 9900 is moved to 9799, with a correction of −101.
    const double laterStart = later->CalculatedTime - (later->Uptime - later->SessionStartUptime);
    if (earlier->CalculatedTime > laterStart + MostOverlap) {
      earlier->SessionTimeCorrection = laterStart - 1 - earlier->CalculatedTime;
      earlier->CalculatedTime = laterStart - 1;
    }
    // The corrected run now limits the one before it, which is why the walk goes from newest to
    // oldest.
    later = &*earlier;
  }
  return std::exchange(previousSessions_, {});
}

// Moves one value and leaves the others, so that they disagree. Taking 10 seconds off Uptime, for
// example, makes the next OnUpdate find a gap and sync.
void TimeCorrectionHandler::Add(Shift what, double seconds) {
  switch (what) {
    case Shift::Uptime:
      session_.Uptime += seconds;
      break;
    case Shift::StartUptime:
      session_.SessionStartUptime += seconds;
      break;
    case Shift::LocalTime:
      session_.LocalTime += seconds;
      break;
    case Shift::StartLocalTime:
      session_.SessionStartLocalTime += seconds;
      break;
    case Shift::RemoteTime:
      remoteTime_ += seconds;
      break;
  }
  VeskLogger::Log("startLocalTime: ", session_.SessionStartLocalTime, ", localTime: ", session_.LocalTime,
                  ", remoteTime: ", remoteTime_);
}

}  // namespace quillon
