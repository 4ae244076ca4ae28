/*
 * Builds the messages about values that differ from what was expected, each from the source, the
 * path to the value and the problem, and hands them to the caller's list or the log. The path
 * comes from the chain of live `Step` objects, so a problem must be reported while the steps to
 * its value still stand.
 */
#include "engine/core/json/JsonReader.h"

#include "engine/core/Log.h"

namespace quillon {

static std::string Describe(JsonNode json) {
  switch (json.Kind()) {
    case JsonKind::Null:
      return "null";
    case JsonKind::Bool:
      return json.Bool() ? "true" : "false";
    case JsonKind::Integer:
      return json.IsHuge() ? JoinText(static_cast<std::uint64_t>(json.Integer())) : JoinText(json.Integer());
    case JsonKind::Real:
      return JoinText(json.Real());
    case JsonKind::Text:
      return "text";
    case JsonKind::List:
      return "a list";
    case JsonKind::Object:
      return "an object";
  }
  return {};
}

bool JsonReader::Expected(std::string_view what, JsonNode found) {
  if (found.IsNull()) return false;
  return Report(JoinText("expected ", what, ", found ", Describe(found)));
}

bool JsonReader::Report(std::string_view problem) {
  // A text that is wrong all over would fill the log.
  constexpr int most = 50;
  if (++problems_ > most) return false;
  std::string message;
  if (!options_.Source.empty()) message = JoinText(options_.Source, ": ");
  if (const std::string path = Path(); !path.empty()) message += path + ": ";
  message += problem;
  // `problems_` counts on past the limit, so only the 50th message carries this note.
  if (problems_ == most) message += " (what else is wrong is not listed)";
  if (options_.Problems) {
    options_.Problems->push_back(std::move(message));
  } else {
    Log::Warning(message);
  }
  return false;
}

std::string JsonReader::Path() const {
  std::string path;
  // Goes from the innermost step outwards and puts each in front of the path: index 2 within the
  // member `Items` of `User` gives "[2]", then "User.Items[2]".
  for (const Step* step = innermost_; step; step = step->outer_) {
    if (step->Name.empty()) {
      path = JoinText("[", step->Index, "]", path);
    } else {
      path = JoinText(step->outer_ ? "" : step->Record, ".", step->Name, path);
    }
  }
  if (path.starts_with('.')) path.erase(0, 1);  // a value that no record describes
  return path;
}

}  // namespace quillon
