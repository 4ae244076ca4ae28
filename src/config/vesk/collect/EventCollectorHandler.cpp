/*
 * Gathers events into one open batch per lane, stores them in the preferences, and posts them to
 * the service, critical ones first. An event goes into Open, QueueOpen moves the full or due batch
 * to Pending, and SendBatches takes it from there and deletes the stored copy once it is processed
 * or has failed too often. The flows are coroutines that share the lanes between their waits;
 * cycles_ counts them, so that LogEvent and WaitAndCheck start none beside a running one.
 * FixAndSendPendingBatches settles the times of stored batches before it sends them.
 */
#include "config/vesk/collect/EventCollectorHandler.h"

#include <algorithm>
#include <cmath>

#include "config/vesk/collect/TimeCorrectionService.h"
#include "config/vesk/helper/VeskLogger.h"
#include "config/vesk/helper/VeskSDKRestClient.h"
#include "engine/Run.h"
#include "engine/system/Preferences.h"
#include "framework/encoding/Base64.h"
#include "framework/encoding/Cipher.h"

namespace quillon {
namespace {

constexpr std::string_view KeyUserProperties = "UserProperties";
constexpr double RequestTimeout = 20;
constexpr int TimeIsSettled = 2;  ///< the mark of such a batch in the index; others have 1

// Without a space, find gives npos and the whole text is returned; "Brand X1" gives "Brand".
std::string FirstWord(const std::string& text) { return text.substr(0, text.find(' ')); }

/// Counts a flow for as long as it runs, however it ends.
class Counted {
 public:
  explicit Counted(int& count) : count_(count) { ++count_; }
  ~Counted() { --count_; }
  // A copy would count down without ever having counted up.
  Counted(const Counted&) = delete;

 private:
  int& count_;
};

}  // namespace

EventCollectorHandler::EventCollectorHandler(const EventCollectorService::Account& account)
    : secretKey_(account.SecretKey) {
  // NewBatch copies blank_, so it has to be filled before the open batches are made.
  blank_.UserId = account.UserId;
  blank_.App = account.App;
  blank_.Version = account.Version;
  blank_.AdvertisingId = account.AdvertisingId;
  FillDeviceProperties();

  // The properties of earlier runs are read back, so that SetUserProperty adds to them instead of
  // replacing them all.
  userPropertiesJson_ = Run::Current().Preferences().GetString(KeyUserProperties);
  if (!userPropertiesJson_.empty()) ReadJson(userPropertiesJson_, userProperties_, {.Source = KeyUserProperties});

  // Loading comes before NewBatch, because it fills usedIds_, and a new batch must not get the id
  // of a stored one.
  LoadPendingBatches(critical_);
  LoadPendingBatches(normal_);
  critical_.Open = NewBatch();
  normal_.Open = NewBatch();
  FixAndSendPendingBatches();
  WaitAndCheck();
}

void EventCollectorHandler::FillDeviceProperties() {
  const PlatformProfile& device = Run::Current().Platform();
  blank_.DeviceLanguage = device.SystemLanguage;
  blank_.DeviceModel = device.DeviceModel;
  blank_.DeviceBrand = FirstWord(device.DeviceModel);
  blank_.DeviceType = device.DeviceType;
  blank_.OsVersion = device.OperatingSystem;
  blank_.Os = FirstWord(device.OperatingSystem);
}

// New events.

void EventCollectorHandler::LogEvent(const std::string& eventName, std::vector<VeskEventParam> parameters,
                                     Urgency urgency) {
  if (hasTimeCheat_) parameters.emplace_back("time_cheat", true);
  VeskEvent event(eventName, parameters);
  // The event takes the properties as they are now; a later SetUserProperty doesn't change it.
  event.UserProperties = userPropertiesJson_;
  event.Screen = currentScreen_;
  event.PreviousScreen = previousScreen_;
  event.IsOnline = isOnline_;

  Lane& lane = urgency == Urgency::Critical ? critical_ : normal_;
  lane.Open.Add(event);
  // The whole batch is written anew for each event, under the same id.
  Save(lane, lane.Open);

  const bool isFull = lane.Open.EventCount >= lane.MaxBatchSize;
  // Queued even while a cycle runs, since that cycle looks into Pending again after each batch.
  if (isFull) QueueOpen(lane);
  if (cycles_) return;  // it goes along if it can
  // A critical event doesn't wait for a full batch. A normal one waits until its batch is full or
  // WaitAndCheck finds the interval over.
  if (urgency == Urgency::Critical) {
    if (IsReachable()) CheckConnectionAndSendEvents(Scope::OnlyCritical);
  } else if (isFull) {
    CheckConnectionAndSendEvents(Scope::Everything);
  }
}

// Saves once for each full batch and once for the rest, not for each event: 120 events in batches
// of 50 make three saves, if the open batch was empty. It starts no sending by itself.
void EventCollectorHandler::LogEvents(const std::vector<VeskEvent>& events) {
  for (const VeskEvent& event : events) {
    normal_.Open.Add(event);
    if (normal_.Open.EventCount < normal_.MaxBatchSize) continue;
    Save(normal_, normal_.Open);
    QueueOpen(normal_);
  }
  if (normal_.Open.EventCount) Save(normal_, normal_.Open);
}

void EventCollectorHandler::SetUserProperty(const std::string& key, const std::string& value) {
  auto known = userProperties_.find(key);
  if (known != userProperties_.end() && known->second == value) return;
  userProperties_[key] = value;
  userPropertiesJson_ = ToJson(userProperties_);
  Run::Current().Preferences().SetString(KeyUserProperties, userPropertiesJson_);
}

// Changes only what later batches start with; open and waiting ones keep their values. Other keys
// are ignored.
void EventCollectorHandler::SetSessionProperty(std::string_view key, const std::string& value) {
  if (key == "user_id") blank_.UserId = value;
  if (key == "app") blank_.App = value;
  if (key == "version") blank_.Version = value;
  if (key == "advertising_id") blank_.AdvertisingId = value;
  if (key == "sessionId") blank_.SessionId = value;
}

void EventCollectorHandler::SetCurrentScreen(const std::string& screenName) {
  // The same name twice in a row makes both screens equal.
  previousScreen_ = std::exchange(currentScreen_, screenName);
}

void EventCollectorHandler::UpdateBatchConstants(const EventCollectorService::BatchConstants& constants) {
  // An absent value leaves the limit as it is, and one that is too small is raised: a batch size
  // of 3 becomes 10. The number of attempts has no such floor, so 0 drops a batch at its first
  // counted failure.
  auto set = [](std::int32_t& limit, std::optional<std::int32_t> value, std::int32_t least) {
    if (value) limit = std::max(*value, least);
  };
  set(normal_.MaxBatchSize, constants.BatchSize, 10);
  set(critical_.MaxBatchSize, constants.CriticalBatchSize, 10);
  set(maxSendInterval_, constants.SendIntervalMillis, 30'000);
  set(maxBatchCount_, constants.BatchCount, 5);
  set(maxAttemptNumber_, constants.AttemptCount, std::numeric_limits<std::int32_t>::min());
  VeskLogger::Log("Batch constants: ", normal_.MaxBatchSize, ", ", critical_.MaxBatchSize, ", ", maxSendInterval_, ", ",
                  maxBatchCount_, ", ", maxAttemptNumber_);
}

// Batches, and where they are stored.

void EventCollectorHandler::LoadPendingBatches(Lane& lane) {
  const Preferences& preferences = Run::Current().Preferences();
  const std::string index = preferences.GetString(lane.IndexKey);
  if (index.empty()) return VeskLogger::Log("No batches found in ", lane.IndexKey);
  const auto ids = FromJson<JsonValue>(index, {.Source = lane.IndexKey}).value_or(nullptr);
  for (const auto& [id, mark] : ids.Members()) lane.Stored[id] = mark.Integer() == TimeIsSettled;
  // The map is sorted by id, so batches of one user come in the order of their times, as long as
  // these have equally many digits. ReadEarlier and FixPendingBatches build on that.
  for (const auto& [id, isSettled] : lane.Stored) {
    usedIds_.insert(id);
    if (preferences.HasKey(id)) lane.Earlier.push_back(id);
  }
}

/// They go before those of this run. What is too much for this run stays stored for the next.
void EventCollectorHandler::ReadEarlier(Lane& lane) {
  if (lane.Earlier.empty()) return;
  const bool isNormal = &lane == &normal_, isFollowed = !lane.Pending.empty();
  // Reads from the newest end and puts each in front, which keeps the order: of a_1, a_2 and a_3
  // with room for two, a_2 and a_3 are taken. Critical batches have no such limit, and a missing
  // or damaged text uses up no room.
  std::size_t room = isNormal ? std::size_t(UsualBatchCount) : lane.Earlier.size();
  for (; room > 0 && !lane.Earlier.empty(); lane.Earlier.pop_back()) {
    const std::string& id = lane.Earlier.back();
    const std::string text = Run::Current().Preferences().GetString(id);
    if (text.empty()) continue;
    auto batch = EventBatch::FromJson(text, id);
    if (!batch) continue;
    lane.Pending.push_front(std::move(*batch));
    --room;
  }
  // Only the list is emptied. The ids left over remain in Stored, and so in the index that the
  // next run reads.
  lane.Earlier.clear();
  if (isNormal && isFollowed) DropOldest();
}

void EventCollectorHandler::Save(Lane& lane, const EventBatch& batch) {
  // An id that is known already keeps its mark; a new one starts as not settled. The index is
  // written before the text, since a text without an entry would not be found again, while an
  // entry without a text is skipped on loading.
  lane.Stored.try_emplace(batch.BatchId);
  WriteIndex(lane);
  Run::Current().Preferences().SetString(batch.BatchId, batch.ToJson());
}

void EventCollectorHandler::DeleteSaved(Lane& lane, const std::string& id) {
  // The id leaves the index first, so that the next run won't take up the batch if this one ends
  // in between.
  lane.Stored.erase(id);
  WriteIndex(lane);
  Run::Current().Preferences().DeleteKey(id);
}

void EventCollectorHandler::WriteIndex(const Lane& lane) {
  std::map<std::string, int> index;
  for (const auto& [id, isSettled] : lane.Stored) index[id] = isSettled ? TimeIsSettled : 1;
  Run::Current().Preferences().SetString(lane.IndexKey, ToJson(index));
  Run::Current().Preferences().Flush();
}

EventBatch EventCollectorHandler::NewBatch() {
  EventBatch batch = blank_;
  // The lane makes no difference here: a copy of blank_ has no id yet, so there is no stored batch
  // to move.
  Stamp(normal_, batch, EventTime());
  VeskLogger::Log("batch_ts: ", batch.BatchTs);
  if (TimeCorrectionService::GetTimeMillis() < 1) VeskLogger::LogWarning("batch ts from local time: ", batch.BatchTs);
  return batch;
}

void EventCollectorHandler::Stamp(Lane& lane, EventBatch& batch, std::int64_t milliseconds) {
  const std::string oldId = batch.BatchId;
  const std::int64_t oldTs = batch.BatchTs;
  // Every id used counts, also the batch's own present one, so the time moves on by a millisecond
  // until the id is free: with 1000 and 1001 taken, it becomes 1002.
  batch.SetTimestamp(milliseconds);
  while (!usedIds_.insert(batch.BatchId).second) batch.SetTimestamp(batch.BatchTs + 1);
  if (!oldId.empty()) VeskLogger::Log("setting batch ts to ", batch.BatchTs, " | old ts: ", oldTs);
  // A stored batch moves to its new id, and Save writes it as it is now. So callers change other
  // members before they call this, and the mark starts again as not settled.
  if (!lane.Stored.contains(oldId)) return;
  DeleteSaved(lane, oldId);
  Save(lane, batch);
}

void EventCollectorHandler::QueueOpen(Lane& lane) {
  // The batch has been saved by whoever added its events, so nothing is written here.
  lane.Pending.push_back(std::exchange(lane.Open, NewBatch()));
  DropOldest();
}

/// What is dropped stays stored for the next run.
void EventCollectorHandler::DropOldest() {
  while (std::int32_t(normal_.Pending.size()) > maxBatchCount_) normal_.Pending.pop_front();
}

// Sending.

bool EventCollectorHandler::IsReachable() const { return Run::Current().Platform().IsNetworkReachable; }

bool EventCollectorHandler::HasEvents() const {
  return normal_.Open.EventCount || critical_.Open.EventCount || normal_.HasPending() || critical_.HasPending();
}

Task<> EventCollectorHandler::WaitAndCheck() {
  while (isEnabled_) {
    co_await Seconds(1);
    // lastSendTime_ moves only with full cycles, so critical events sent in between don't put off
    // the normal ones.
    if (cycles_ || !IsReachable() || EventTime() - lastSendTime_ < maxSendInterval_) continue;
    if (isOnline_) {
      co_await CheckConnectionAndSendEvents(Scope::Everything);
    } else {
      // Without the clock's server the times can't be settled yet, so this tries that step again
      // instead of just sending.
      co_await FixAndSendPendingBatches();
    }
  }
}

void EventCollectorHandler::OnPause() {
  // Goes without the ping and doesn't look at cycles_, so it may run beside another cycle. Both
  // take their batches out of the same queues.
  if (isOnline_ && IsReachable()) SendBatches(Scope::Everything);
}

/// Once the trusted clock runs, the batches get its time, and the session's id.
Task<> EventCollectorHandler::FixAndSendPendingBatches() {
  // Counted before the wait, so that LogEvent and WaitAndCheck send nothing while the clock isn't
  // ready.
  const Counted counted(cycles_);
  co_await Until([] { return TimeCorrectionService::IsInitialized(); });
  const SessionTimeData session = TimeCorrectionService::GetSessionTimeData();
  const bool isClockOff = session.SessionId.empty();
  hasTimeCheat_ = TimeCorrectionService::GetTimeCheat();
  // Without a session id the clock is off. That counts as online, and EventTime serves instead, or
  // nothing would be sent.
  isOnline_ = session.IsSessionOnline || isClockOff;
  // Further tries without a server leave the open batches alone once a session id is known.
  if (isOnline_ || blank_.SessionId.empty()) {
    blank_.SessionId = session.SessionId;
    for (Lane* lane : {&normal_, &critical_}) {
      // Set before Stamp, which stores the batch again if it was stored.
      lane->Open.SessionId = session.SessionId;
      Stamp(*lane, lane->Open, isClockOff ? EventTime() : ToMilliseconds(session.CalculatedTime));
    }
  }
  if (!isOnline_) co_return;
  // Normal events in the open batch alone are no reason to send; they wait for the next interval,
  // which starts now.
  if (!normal_.HasPending() && !critical_.HasPending() && !critical_.Open.EventCount) {
    lastSendTime_ = EventTime();
  } else {
    co_await FixPendingBatches();
    co_await CheckConnectionAndSendEvents(Scope::Everything);
  }
}

/// Moves batches of runs whose clock was wrong, once; those of one run lie side by side.
Task<> EventCollectorHandler::FixPendingBatches() {
  std::vector<SessionTimeData> sessions = co_await TimeCorrectionService::FetchGetCorrectPreviousSessions();
  // The present session is added, since batches filled before its clock was ready may need the
  // correction too.
  sessions.push_back(TimeCorrectionService::GetSessionTimeData());
  for (Lane* lane : {&critical_, &normal_}) {
    ReadEarlier(*lane);
    for (const SessionTimeData& session : sessions) {
      if (std::abs(session.SessionTimeCorrection) <= 1) continue;
      auto batch = std::ranges::find(lane->Pending, session.SessionId, &EventBatch::SessionId);
      for (; batch != lane->Pending.end() && batch->SessionId == session.SessionId; ++batch) {
        // A run that has reached the server has moved its batches by itself, and may have sent them since.
        if (lane->Stored[batch->BatchId] || (batch->MayHaveArrived && session.IsSessionOnline)) continue;
        const std::int64_t correction = ToMilliseconds(session.SessionTimeCorrection);
        VeskLogger::Log("increase timestamp by amount ", correction);
        // The correction is added to the batch's own time, which keeps the distances within a run:
        // 5000 and 9000 with 3000 more become 8000 and 12000.
        Stamp(*lane, *batch, batch->BatchTs + correction);
        VeskLogger::Log("new batch id: ", batch->BatchId);
      }
    }
    // Marked whether moved or not, so that no later run adds the correction a second time. Those
    // that ReadEarlier left out keep their mark and get their turn in a later run.
    for (const EventBatch& batch : lane->Pending) lane->Stored[batch.BatchId] = true;
    WriteIndex(*lane);
  }
}

Task<> EventCollectorHandler::CheckConnectionAndSendEvents(Scope scope) {
  if (!HasEvents()) co_return;
  const Counted counted(cycles_);
  // The count is held over both the ping and the sending, so no second cycle starts between them.
  if (co_await IsConnected()) co_await SendBatches(scope);
}

Task<bool> EventCollectorHandler::IsConnected() {
  WebAnswer answer = co_await VeskSDKRestClient::Ask(
      {.Url = Run::Current().Settings().Text("vesk_collector_base") + "/ping", .TimeoutSeconds = RequestTimeout});
  if (!answer.IsSuccess()) VeskLogger::LogWarning("Cannot connect to server: ", answer.Error);
  co_return answer.IsSuccess();
}

/// Sends one batch after the other until nothing is left. Those that the service doesn't take wait for the next time.
Task<> EventCollectorHandler::SendBatches(Scope scope) {
  const Counted counted(cycles_);
  // Remembered now, because NextLane may narrow the scope during the loop.
  const bool isFullCycle = scope == Scope::Everything;
  // Kept out of Pending until the loop ends, or NextLane would hand out the same batch again and
  // again.
  std::vector<std::pair<Lane*, EventBatch>> failed;
  for (Lane* lane : {&critical_, &normal_}) ReadEarlier(*lane);

  while (Lane* lane = NextLane(scope)) {
    // Taken out before the wait, so that another flow can't send it as well.
    EventBatch batch = std::move(lane->Pending.front());
    lane->Pending.pop_front();
    lane->Stored[batch.BatchId] = true;  // also if this run ends before the answer
    WriteIndex(*lane);
    const Outcome outcome = co_await SendBatch(std::string(lane->Path), batch);
    if (isFullCycle) lastSendTime_ = EventTime();

    // A network that is slow or gone is no fault of the batch.
    const bool isItsFault = outcome == Outcome::Refused || outcome == Outcome::Failed;
    // With a limit of 5, five such failures are borne and the sixth deletes the batch. The number
    // isn't stored, so each run counts from 0.
    if (outcome == Outcome::Processed || (isItsFault && ++batch.AttemptNumber > maxAttemptNumber_)) {
      DeleteSaved(*lane, batch.BatchId);
      continue;
    }
    // What was refused comes back as a new batch. What the service may have got stays as it is, so that it can tell.
    batch.MayHaveArrived |= outcome != Outcome::Refused;
    // The session id is set first, because Stamp writes the batch. Critical batches keep their id
    // even when refused.
    if (!batch.MayHaveArrived && lane == &normal_) {
      batch.SessionId = blank_.SessionId;
      Stamp(*lane, batch, EventTime());
    }
    failed.emplace_back(lane, std::move(batch));
    // The rest stays in Pending, since the other batches would fail as well.
    if (outcome == Outcome::Offline) break;
  }
  for (auto& [lane, batch] : failed) lane->Pending.push_back(std::move(batch));
  DropOldest();
}

/// Where the next batch waits, or none. Critical ones come first.
EventCollectorHandler::Lane* EventCollectorHandler::NextLane(Scope& scope) {
  // Critical events are closed into a batch at once, however few they are, also those logged while
  // another batch was being sent.
  if (critical_.Open.EventCount) QueueOpen(critical_);
  if (!critical_.Pending.empty()) return &critical_;
  if (scope == Scope::OnlyCritical) return nullptr;
  if (normal_.Pending.empty()) {
    if (!normal_.Open.EventCount) return nullptr;
    // The last one: what happens while it is sent has time.
    QueueOpen(normal_);
    // This changes the caller's scope. Otherwise each event logged during a send would make
    // another small batch, and the loop might not end.
    scope = Scope::OnlyCritical;
  }
  return &normal_;
}

// Path and batch are taken by value, since the coroutine needs them beyond its waits. The outcome
// rests on the status in the answer's body: 409 counts as processed, while 0 means that no usable
// answer came.
Task<EventCollectorHandler::Outcome> EventCollectorHandler::SendBatch(std::string path, EventBatch batch) {
  WebRequest request{.Method = WebMethod::Post,
                     .Url = Run::Current().Settings().Text("vesk_collector_base") + path,
                     .Body = batch.ToJson(),
                     .TimeoutSeconds = RequestTimeout};
  // Signs the very text that is sent, so the body has to be complete before this.
  request.Headers = {{"Request-Signature", CreateSignature(batch, request.Body)},
                     {"App-Name", blank_.App},
                     {"App-Version", blank_.Version}};
  WebAnswer answer = co_await VeskSDKRestClient::Ask(std::move(request));

  const BatchSendResponse response = BatchSendResponse::Read(answer.Body);
  if (!response.Status) {
    VeskLogger::LogWarning("Failed to send batch ", batch.BatchId, ": ", answer.Error);
    if (answer.Result == WebResult::TimedOut) co_return Outcome::TimedOut;
    // A ping tells the two cases apart: if the service answers it, the failure counts against the
    // batch, otherwise the network is to blame.
    co_return co_await IsConnected() ? Outcome::Failed : Outcome::Offline;
  }
  if (!response.IsProcessed()) {
    VeskLogger::LogWarning("Failed to send batch ", batch.BatchId, " with error ", response.Error);
    co_return Outcome::Refused;
  }
  VeskLogger::Log("Batch ", batch.BatchId, " processed with status ", response.Status);
  co_return Outcome::Processed;
}

std::string EventCollectorHandler::CreateSignature(const EventBatch& batch, std::string_view body) const {
  // The secret signs the batch's own app, user and version, and the result is the key for time and
  // body. A time of 1500 and a body of {} sign "1500|{}", so a batch with a new time needs a new
  // signature.
  const std::string userKey = HmacSha256(secretKey_, batch.App + batch.UserId + batch.Version);
  return ToBase64(HmacSha256(userKey, JoinText(batch.BatchTs, "|", body)));
}

}  // namespace quillon
