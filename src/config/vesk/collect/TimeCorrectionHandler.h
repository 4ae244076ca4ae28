#pragma once
#include <cstdint>
#include <functional>
#include <map>
#include <vector>

#include "config/vesk/collect/SessionTimeData.h"
#include "engine/core/Task.h"

namespace quillon {

/// The logic of the trusted clock. It lives as long as the run.
class TimeCorrectionHandler : public OutlivesItsTasks {
 public:
  explicit TimeCorrectionHandler(bool keepsHistory);

  bool IsInitialized() const { return isInitialized_; }
  bool TimeCheat() const { return hasTimeCheat_; }
  void SetStatus(bool enabled) { isEnabled_ = enabled; }
  /// Whether the time of the last run may be carried on.
  bool IsCalculationTrusted() const { return lastSession_.IsTrusted(); }
  /// The listeners, by the numbers that they were given.
  std::map<int, std::function<void(bool)>> OnTimeCheatDetected;

  std::int64_t GetTimeMillis() const;
  /// Milliseconds for which the game has run, as no sync ever sets it back. Nothing in this game calls it.
  static std::int64_t GetTimeSinceLastSync();
  const SessionTimeData& Session() const { return session_; }

  void OnUpdate(double seconds);
  void Save();
  /// Time has passed without frames, and perhaps without a pause.
  void SyncTime();
  /// Works out the time of this run from its start.
  void CalculateTime();
  Task<std::vector<SessionTimeData>> FetchGetCorrectPreviousSessions();
  std::vector<SessionTimeData> GetCorrectPreviousSessions();

  enum class Shift { Uptime, StartUptime, LocalTime, StartLocalTime, RemoteTime };
  void Add(Shift what, double seconds);

 private:
  Task<> Start();
  Task<> FetchServerTime();
  void CarryOnLastSession();
  /// Moves the trusted time to the server's, once. False if that has happened before.
  bool CorrectToServer();
  void Advance(double seconds);

  bool isEnabled_ = true;
  bool isInitialized_ = false;
  bool hasTimeCheat_ = false;
  double remoteTime_ = 0;  ///< the server's, carried on since it was told
  double lastSave_ = 0;    ///< by the trusted time
  SessionTimeData session_;
  SessionTimeData lastSession_;
  std::vector<SessionTimeData> previousSessions_;  ///< oldest first
};

}  // namespace quillon
