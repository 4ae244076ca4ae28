#pragma once
#include <cstdint>
#include <optional>

#include "data/backend/ApiModels.h"

namespace quillon {

struct AnalyticsEntity;

/// Keeps the player's day, and the servers' clock between their answers.
class DateAndTimeHandler {
 public:
  static constexpr std::int64_t AnalyticsSaveIntervalMs = 10'000;

  DateAndTimeHandler() { SetDay(); }

  /// At each fixed step of the game.
  void Process();
  void ProcessServerTime(const ApiModels::DataSaveResponse& response);

  /// When the player's day began to be played, by the clock on the wall. Only tests call it.
  std::int64_t TodaySessionStart() const { return todaySessionStart_; }

 private:
  void SetDay();
  void CarryOnServerTime(AnalyticsEntity& analytics);

  // In milliseconds since the start of 1970, as the clock on the wall counts them.
  std::int64_t todaySessionStart_ = 0;
  std::int64_t dayStart_ = 0;
  std::int64_t lastAnalyticsSave_ = 0;
  /// The servers' time when the device was started. Its uptime can't be set, and goes on while it sleeps.
  std::optional<std::int64_t> serverTimeAtBoot_;
};

}  // namespace quillon
