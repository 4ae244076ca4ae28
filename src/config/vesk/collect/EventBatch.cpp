/*
 * Holds a batch's events as one string of joined JSON objects, so that each event is turned into
 * text once, when added, and the whole batch can be written cheaply again and again. ToJson wraps
 * that string in a list next to the members; FromJson rebuilds both from a stored text.
 */
#include "config/vesk/collect/EventBatch.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/core/Text.h"

namespace quillon {

/// Far beyond any real one, and far from where numbers end.
static constexpr std::int64_t LatestTime = 1'000'000'000'000'000;

void EventBatch::SetTimestamp(std::int64_t milliseconds) {
  BatchTs = milliseconds;
  // The id is derived from user and time, so UserId has to be set first: "u7" at 1500 gives
  // "u7_1500".
  BatchId = JoinText(UserId, "_", BatchTs);
}

void EventBatch::Add(const VeskEvent& event) {
  if (!events_.empty()) events_ += ',';
  events_ += quillon::ToJson(event);
  EventCount++;
}

void EventBatch::ResetBatch() {
  events_.clear();
  EventCount = 0;
  SetTimestamp(EventTime());
}

std::string EventBatch::ToJson() const {
  std::string text;
  JsonWriter json(text);
  json.BeginObject();
  json.Name("event_list");
  json.Raw("[" + events_ + "]");
  RecordOf<EventBatch>().WriteMembers(json, this);
  json.EndObject();
  return text;
}

std::optional<EventBatch> EventBatch::FromJson(std::string_view json, std::string_view source) {
  const JsonDocument document(json);
  const JsonNode events = document.Root()["event_list"];
  if (events.Kind() != JsonKind::List) {
    Log::Warning(source, " is no batch of events. ", document.Error());
    return {};
  }
  EventBatch batch;
  batch.MayHaveArrived = true;  // the last run may have ended while it was sent
  JsonReader reader({.Source = source});
  RecordOf<EventBatch>().Read(reader, document.Root(), &batch);
  // Leaves room for a later correction to be added without overflow.
  batch.BatchTs = std::clamp<std::int64_t>(batch.BatchTs, 0, LatestTime);
  for (JsonNode event : events.Items()) {
    // The count isn't among the stored members, so it is regained here. The first event sees 0 and
    // gets no comma.
    if (batch.EventCount++) batch.events_ += ',';
    batch.events_ += quillon::ToJson(JsonValue(event));
  }
  return batch;
}

BatchSendResponse BatchSendResponse::Read(std::string_view json) {
  if (json.empty()) return {};
  return FromJson<BatchSendResponse>(json, {.Rules = JsonRules::Remote, .Source = "the event service"})
      .value_or(BatchSendResponse());
}

}  // namespace quillon
