/*
 * Keeps two clocks going. The local day rests on the wall clock and starts anew once that clock
 * leaves it. The servers' time rests on the device's uptime: an answer fixes what their clock read
 * at boot, and later steps add the uptime to that, so setting the wall clock no longer moves it.
 */
#include "app/time/DateAndTimeHandler.h"

#include <cmath>

#include "config/VeskClient.h"
#include "data/Game.h"
#include "data/records/services/AnalyticsEntity.h"
#include "engine/core/Time.h"
#include "framework/core/LogManager.h"
#include "framework/utils/UtilsDate.h"
#include "services/SDKController.h"

namespace quillon {

static void SaveAnalytics() {
  Game* controller = Game::Instance();
  if (controller && controller->SaveManager) controller->SaveManager->SaveAnalyticsEntity();
}

void DateAndTimeHandler::SetDay() {
  todaySessionStart_ = UtilsDate::CurrentMillisecondLocal();
  // Rounds down to local midnight: with 86,400,000 ms in a day, 90,000,000 gives 86,400,000.
  dayStart_ = todaySessionStart_ - todaySessionStart_ % UtilsDate::OneDayInMilliSeconds;
}

static std::int64_t UptimeMilliseconds() { return std::llround(Time::Device().UptimeSeconds() * 1000); }

void DateAndTimeHandler::CarryOnServerTime(AnalyticsEntity& analytics) {
  if (!analytics.CanGetRemoteTime) return;
  const std::int64_t uptime = UptimeMilliseconds();
  // Only the first step without a fresh answer estimates, from the stored answer or else the last
  // stored time.
  if (!serverTimeAtBoot_) {
    const auto& told = analytics.ServerAnswer;
    const std::int64_t now = told ? told->TimeAt(Time::Device().UtcMilliseconds(), uptime) : analytics.LastServerTime;
    serverTimeAtBoot_ = now - uptime;
  }
  analytics.LastServerTime = *serverTimeAtBoot_ + uptime;
}

void DateAndTimeHandler::Process() {
  std::int64_t sinceDayStart = UtilsDate::CurrentMillisecondLocal() - dayStart_;
  // Negative when the clock was set back to before this day, which also begins a new one.
  if (sinceDayStart < 0 || sinceDayStart >= UtilsDate::OneDayInMilliSeconds) SetDay();

  std::shared_ptr<AnalyticsEntity> analytics = VeskClient::GetAnalyticsEntity();
  if (!analytics) return;
  CarryOnServerTime(*analytics);
  std::int64_t now = UtilsDate::CurrentMillisecondUtc();
  // The absolute difference lets a clock that was set far back save at once instead of waiting to
  // catch up.
  if (std::abs(now - lastAnalyticsSave_) <= AnalyticsSaveIntervalMs) return;
  lastAnalyticsSave_ = now;
  SaveAnalytics();
}

void DateAndTimeHandler::ProcessServerTime(const ApiModels::DataSaveResponse& response) {
  SDKController* services = SDKController::Instance();
  if (!services || !services->AnalyticsEntity || response.time <= 0) return;
  const std::int64_t uptime = UptimeMilliseconds();
  services->AnalyticsEntity->LastServerTime = response.time;
  services->AnalyticsEntity->CanGetRemoteTime = true;
  services->AnalyticsEntity->ServerAnswer = {response.time, Time::Device().UtcMilliseconds(), uptime};
  // An answer of 1,000,000 at uptime 40,000 gives 960,000, so at uptime 45,000 the servers' time
  // is 1,005,000.
  serverTimeAtBoot_ = response.time - uptime;
  LogManager::Log("LastServerTime: ", response.time);
  SaveAnalytics();
}

}  // namespace quillon
