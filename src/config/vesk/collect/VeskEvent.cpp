/*
 * Builds events in the form in which they are sent. The constructor writes the parameters into one
 * JSON text at once and adds a time and a new id, so an event that waits keeps the moment at which
 * it was logged.
 */
#include "config/vesk/collect/VeskEvent.h"

#include "config/vesk/collect/TimeCorrectionService.h"
#include "config/vesk/features/Utilities.h"
#include "engine/core/Random.h"
#include "engine/core/Text.h"
#include "engine/core/Time.h"

namespace quillon {
namespace {

/// The event service takes such a text for a value of its own.
bool IsJson(std::string_view text) {
  // Only the outermost characters besides blanks are compared, not what is between them. A text
  // such as {"a":1} therefore goes out without quotes, as an object.
  const std::size_t first = text.find_first_not_of(" \t\r\n"), last = text.find_last_not_of(" \t\r\n");
  // Covers empty and blank texts, where both are npos, and a single bracket, which can't close
  // itself.
  if (first == text.npos || first == last) return false;
  return (text[first] == '{' && text[last] == '}') || (text[first] == '[' && text[last] == ']');
}

std::string Escape(std::string_view text) {
  // Both texts have the same order: a line break is at 2 in the first, and n at 2 in the second.
  constexpr std::string_view special = "\\\"\n\r\t\b\f", letters = "\\\"nrtbf";
  std::string escaped;
  for (const char c : text) {
    const std::size_t at = special.find(c);
    if (at != special.npos) escaped += '\\';
    escaped += at == special.npos ? c : letters[at];
  }
  return escaped;
}

std::string Write(const std::vector<VeskEventParam>& parameters) {
  if (parameters.empty()) return "";
  std::string text = "{";
  for (const VeskEventParam& parameter : parameters) {
    if (text.size() > 1) text += ',';
    text += "\"" + parameter.Key + "\":";
    const JsonValue& value = parameter.Value;
    const bool isQuoted = value.Kind() == JsonKind::Text && !IsJson(value.Text());
    if (isQuoted) {
      text += "\"" + Escape(value.Text()) + "\"";
    } else if (value.IsNull() || value.Kind() == JsonKind::Bool) {
      text += ToJson(value);
    } else {
      text += Utilities::TextOf(value);
    }
  }
  return text + "}";
}

}  // namespace

std::string VeskEventParam::ToString() const {
  return Value.IsNull() ? Key + ":null" : JoinText(" [ ", Key, " ", Utilities::TextOf(Value), " ] ");
}

std::int64_t EventTime() {
  const std::int64_t trusted = TimeCorrectionService::GetTimeMillis();
  // Below 1 lies the −1 of a clock that is off or not started.
  return trusted < 1 ? Time::Device().UtcMilliseconds() : trusted;
}

VeskEvent::VeskEvent(std::string eventName, const std::vector<VeskEventParam>& parameters)
    : EventName(std::move(eventName)),
      Parameters(Write(parameters)),
      Time(double(EventTime()) / 1000),
      EventId(Random::Shared().Guid()) {}

}  // namespace quillon
