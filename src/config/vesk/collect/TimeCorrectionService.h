#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "config/vesk/collect/SessionTimeData.h"
#include "engine/core/ClassState.h"
#include "engine/core/Task.h"

namespace quillon {

class TimeCorrectionHandler;

/// A clock that survives a player's changes of the device's clock: the server's time where it is known, otherwise that
/// of the last run, carried on by the time since the device was started. It notices such changes, too.
class TimeCorrectionService {
 public:
  enum class History { Kept, Dropped };
  /// Starts the clock, once a run.
  static void Initialize(History history);
  /// Whether the clock runs: it begins when the server has answered for the first time, or failed to.
  static bool IsInitialized();
  /// While switched off, the clock answers −1, and nothing else happens.
  static void SetStatus(bool enabled);

  // The time, in milliseconds UTC.
  static std::int64_t GetTimeMillis();
  static std::int64_t GetLocalTimeMillis();       ///< only the demo of the library calls it
  static std::int64_t GetCalculatedTimeMillis();  ///< nothing in this game calls it
  static SessionTimeData GetSessionTimeData();

  /// The device's clock was moved.
  static bool GetTimeCheat();
  /// Called when a change is found on the way back from a pause. The clock must have been started.
  /// Answers the number under which it is taken off again.
  static int SubTimeCheatDetected(std::function<void(bool)> callback);
  static void UnsubTimeCheatDetected(int number);  ///< nothing in this game calls it

  // For the component that drives the clock.
  static void OnUpdate();
  static void SaveSessionTimeData();
  static void SyncSessionTimeData();

  /// Earlier runs, with their times corrected by what is known now. Each is handed out once.
  static Task<std::vector<SessionTimeData>> FetchGetCorrectPreviousSessions();
  /// The same without asking the server first. Nothing in this game calls it.
  static std::vector<SessionTimeData> GetCorrectPreviousSessions();

  // For developers.
  static void Recalculate();
  static void AddUptime(double seconds);
  static void AddStartUptime(double seconds);
  static void AddLocalTime(double seconds);
  static void AddStartLocalTime(double seconds);
  static void AddRemoteTime(double seconds);

 private:
  /// None before the start, and while switched off.
  static TimeCorrectionHandler* Handler();

  static inline ClassState<std::shared_ptr<TimeCorrectionHandler>> handler;
  static inline ClassState<bool> isEnabled{true};
  static inline ClassState<int> listenerCount;  ///< that there ever were
};

}  // namespace quillon
