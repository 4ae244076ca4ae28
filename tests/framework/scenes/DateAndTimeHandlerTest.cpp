/*
 * Moves the test clock across a player's local midnight to see when a new session day starts, then
 * feeds server times to the handler to see which of them reach the analytics record. The new day
 * is noticed in Process, so it runs after each later change of the clock.
 */
#include "app/time/DateAndTimeHandler.h"
#include "data/records/services/AnalyticsEntity.h"
#include "services/SDKController.h"
#include "support/GameTest.h"

namespace quillon {
namespace {

class DateAndTimeHandlerTest : public GameTest {};

TEST_F(DateAndTimeHandlerTest, ANewDayBeginsAtThePlayersMidnight) {
  constexpr std::int64_t hour = 3'600'000, midnight = 20'000 * 24 * hour;
  // The zone is 120 minutes ahead, so local midnight falls at 22:00 UTC. Session starts come back
  // in local time: 21:00 UTC is midnight - 3 h + 2 h = midnight - 1 h.
  Clock->Zone = 120;
  Clock->SetUtc(midnight - 3 * hour);
  DateAndTimeHandler handler;
  std::int64_t start = handler.TodaySessionStart();
  EXPECT_EQ(start, midnight - hour);
  Clock->SetUtc(midnight - 2 * hour - 1000);
  handler.Process();
  EXPECT_EQ(handler.TodaySessionStart(), start);
  Clock->SetUtc(midnight - 2 * hour);
  handler.Process();
  EXPECT_EQ(handler.TodaySessionStart(), midnight);
}

TEST_F(DateAndTimeHandlerTest, TakesTheServersTimeWhenItTellsOne) {
  DateAndTimeHandler handler;
  SDKController& services = Object::Make("services").Add<SDKController>();
  // No analytics record exists yet, and the call has to get by without one.
  handler.ProcessServerTime({.time = 5});
  services.AnalyticsEntity = std::make_shared<AnalyticsEntity>();
  handler.ProcessServerTime({.time = 0});
  EXPECT_FALSE(services.AnalyticsEntity->CanGetRemoteTime);
  handler.ProcessServerTime({.time = 1'700'000'000'000});
  EXPECT_TRUE(services.AnalyticsEntity->CanGetRemoteTime);
  EXPECT_EQ(services.AnalyticsEntity->LastServerTime, 1'700'000'000'000);
}

}  // namespace
}  // namespace quillon
