/*
 * Turns an event's parameters into the lists that the two analytics receivers take, and into text
 * for reading. Both lists come from Stamped, which differs only in the pair type it builds.
 */
#include "services/analytics/MyEvent.h"

#include "config/vesk/collect/VeskEvent.h"
#include "framework/utils/UtilsDate.h"

namespace quillon {

static EventParam Timestamp() { return {"event_timestamp", UtilsDate::CurrentMillisecondUtc()}; }

template <class Pair>
static std::vector<Pair> Stamped(const std::vector<EventParam>& parameters) {
  std::vector<Pair> list;
  // An event without parameters stays without them: no lone timestamp is added. ToString, in
  // contrast, always ends with one.
  if (parameters.empty()) return list;
  list.reserve(parameters.size() + 1);
  for (const EventParam& one : parameters) list.emplace_back(one.Key(), one.Val());
  // Read at each conversion, so two lists of one event may differ slightly in time.
  const EventParam now = Timestamp();
  list.emplace_back(now.Key(), now.Val());
  return list;
}

JsonValue MyEvent::GetFirebaseParams() const {
  return JsonValue::Object(Stamped<JsonValue::MemberList::value_type>(EventParams));
}

std::vector<VeskEventParam> MyEvent::GetVeskEventParams() const { return Stamped<VeskEventParam>(EventParams); }

std::string MyEvent::ToString() const {
  std::string text = "EventName: " + EventName + "\n";
  for (const EventParam& one : EventParams) text += one.ToString();
  return text + Timestamp().ToString();
}

}  // namespace quillon
