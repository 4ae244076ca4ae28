#pragma once
#include <cstdint>
#include <deque>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "config/vesk/collect/EventBatch.h"
#include "config/vesk/collect/EventCollectorService.h"
#include "engine/core/Task.h"

namespace quillon {

/// Puts events into batches, stores them, and sends them one after the other. A batch that holds events is stored from
/// its first event until the service has taken it. It lives as long as the run.
class EventCollectorHandler : public OutlivesItsTasks {
 public:
  using Urgency = EventCollectorService::Urgency;

  explicit EventCollectorHandler(const EventCollectorService::Account& account);

  void LogEvent(const std::string& eventName, std::vector<VeskEventParam> parameters, Urgency urgency);
  /// Events from before the start.
  void LogEvents(const std::vector<VeskEvent>& events);

  void SetUserProperty(const std::string& key, const std::string& value);
  void SetSessionProperty(std::string_view key, const std::string& value);
  void SetCurrentScreen(const std::string& screenName);
  void SetTimeCheat(bool timeCheat) { hasTimeCheat_ = timeCheat; }
  void SetStatus(bool enabled) { isEnabled_ = enabled; }
  void UpdateBatchConstants(const EventCollectorService::BatchConstants& constants);
  void OnPause();

 private:
  /// Normal and critical events travel apart.
  struct Lane {
    std::string_view IndexKey;  ///< where the ids of the stored batches are stored
    std::string_view Path;
    std::int32_t MaxBatchSize = 50;
    EventBatch Open = {};                 ///< takes new events
    std::deque<EventBatch> Pending = {};  ///< wait to be sent
    /// The ids of those that wait since earlier runs. They are read when something is about to be sent: without a
    /// network they become many.
    std::vector<std::string> Earlier = {};
    /// The ids of those that are stored, and whether their time stays as it is: it was looked at, or they were sent.
    /// The service may have got them, and knows them by their time.
    std::map<std::string, bool> Stored = {};

    bool HasPending() const { return !Pending.empty() || !Earlier.empty(); }
  };
  enum class Scope : std::uint8_t { Everything, OnlyCritical };
  enum class Outcome : std::uint8_t { Processed, Refused, Failed, TimedOut, Offline };

  void FillDeviceProperties();
  void LoadPendingBatches(Lane& lane);
  void ReadEarlier(Lane& lane);
  void Save(Lane& lane, const EventBatch& batch);
  void DeleteSaved(Lane& lane, const std::string& id);
  void WriteIndex(const Lane& lane);

  EventBatch NewBatch();
  /// Gives a batch another time, and an id that no other batch has or had.
  void Stamp(Lane& lane, EventBatch& batch, std::int64_t milliseconds);
  /// Closes the open batch, which waits to be sent from now on.
  void QueueOpen(Lane& lane);
  void DropOldest();

  bool IsReachable() const;
  bool HasEvents() const;
  Task<> WaitAndCheck();
  Task<> FixAndSendPendingBatches();
  Task<> FixPendingBatches();
  Task<> CheckConnectionAndSendEvents(Scope scope);
  /// Whether the service answers at all.
  Task<bool> IsConnected();
  Task<> SendBatches(Scope scope);
  Lane* NextLane(Scope& scope);
  Task<Outcome> SendBatch(std::string path, EventBatch batch);
  std::string CreateSignature(const EventBatch& batch, std::string_view body) const;

  Lane normal_{"PendingBatches", "/event/batch"};
  Lane critical_{"PendingCriticalBatches", "/event/critical"};
  std::set<std::string> usedIds_;
  EventBatch blank_;  ///< what all new batches have in common

  std::int32_t maxSendInterval_ = 120'000;
  static constexpr std::int32_t UsualBatchCount = 20;
  std::int32_t maxBatchCount_ = UsualBatchCount;
  std::int32_t maxAttemptNumber_ = 5;
  std::string secretKey_;

  std::map<std::string, std::string> userProperties_;
  std::string userPropertiesJson_;
  std::string currentScreen_, previousScreen_;

  bool isEnabled_ = true;
  bool isOnline_ = false;  ///< the trusted clock has reached its server
  bool hasTimeCheat_ = false;
  int cycles_ = 0;  ///< how many flows are sending, or about to
  std::int64_t lastSendTime_ = 0;
};

}  // namespace quillon
