/*
 * Reads and writes a range of users as a list of three, turns a typed record back into JSON, and
 * logs warnings about values without repeating them.
 */
#include "config/vesk/features/Feature.h"

#include <set>

#include "engine/core/ClassState.h"
#include "engine/core/Log.h"

namespace quillon {

bool TypeTrait<Namespace>::Read(JsonReader& reader, JsonNode json, Namespace& value) {
  if (json.Kind() != JsonKind::List || json.Count() != 3) return reader.Expected("[id, start, end]", json);
  const JsonValue parts(json);
  value = {std::string(parts.Items()[0].Text()), parts.Items()[1].Real(), parts.Items()[2].Real()};
  return true;
}

void TypeTrait<Namespace>::Write(JsonWriter& writer, const Namespace& value) {
  writer.BeginList();
  writer.Text(value.Id);
  writer.Real(value.Start);
  writer.Real(value.End);
  writer.EndList();
}

std::string TypedValue::ToJson() const {
  std::string text;
  JsonWriter writer(text);
  // An empty value has no type_ to ask, so a caller tests it first, as Feature::ValueText does.
  type_->Write(writer, value_.get());
  return text;
}

void Feature::WarnOnce(const std::vector<std::string>& problems) {
  static ClassState<std::set<std::string>> told;
  for (const std::string& problem : problems) {
    // A text that is in the set already isn't logged again.
    if (told->insert(problem).second) Log::Warning(problem);
  }
}

}  // namespace quillon
