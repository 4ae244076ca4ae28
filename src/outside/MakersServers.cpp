/*
 * Sets up the maker's servers on one shared LocalService, adds the pages for terms and privacy,
 * and fills the remote configuration from live_values.json. Values from the file and later changes
 * both go through SetRemoteValue, which merges them into liveValues_ and passes the merged value
 * to the feature server.
 */
#include "outside/MakersServers.h"

#include <algorithm>

#include "config/Features.h"
#include "engine/Run.h"
#include "engine/core/Log.h"
#include "engine/core/json/Json.h"
#include "engine/system/Files.h"

namespace quillon {

/// In the language that is asked for if there is such a page, else in English.
static ServiceAnswer ServeDocument(const std::filesystem::path& folder, const std::string& name,
                                   const ServiceRequest& request) {
  const auto asked = request.Headers.find("Accept-Language");
  // "de-AT,de" becomes "de". Without the header the text is empty, which leads to the English
  // page.
  const std::string language = asked == request.Headers.end() ? "" : asked->second.substr(0, 2);
  const auto isLetter = [](char one) { return one >= 'a' && one <= 'z'; };  // it becomes a part of a path
  std::optional<std::string> page;
  if (language.size() == 2 && std::ranges::all_of(language, isLetter))
    page = ReadWholeFile(folder / language / (name + ".html"));
  if (!page) page = ReadWholeFile(folder / "en" / (name + ".html"));
  return {page ? 200 : 404, page.value_or("")};
}

// Null stands both for a file that can't be read and for text that can't be parsed.
static JsonValue ReadValues(const std::filesystem::path& file) {
  const std::optional<std::string> text = ReadWholeFile(file);
  return text ? FromJson<JsonValue>(*text, {.Rules = JsonRules::Operated, .Source = file.native()}).value_or(nullptr)
              : nullptr;
}

MakersServers::MakersServers(const RunSurroundings& surroundings)
    : features_(service_, surroundings.Values),
      events_(service_, surroundings.Values),
      backend_(service_, surroundings.Clock),
      ranks_(service_, surroundings) {
  // The function outlives the constructor's argument, so it keeps its own copy of the clock's
  // pointer.
  events_.Clock = [clock = surroundings.Clock] { return clock->UtcMilliseconds(); };
  for (const std::string name : {"terms", "privacy"}) {
    service_.Route(WebMethod::Get, "/" + name,
                   [folder = surroundings.Assets / "remote/documents", name](const ServiceRequest& request) {
                     return ServeDocument(folder, name, request);
                   });
  }

  const std::filesystem::path folder = surroundings.Assets / "remote";
  const JsonValue values = ReadValues(folder / "live_values.json");
  if (values.IsNull()) Log::Warning("live_values.json can't be read, so none of its values is sent");
  for (const auto& [key, value] : values.Members()) {
    const std::string_view file = value.Text();
    // A text that isn't empty names a file in the same folder whose content is sent; everything
    // else is sent as it stands.
    const JsonValue sent = file.empty() ? value : ReadValues(folder / file);
    // A missing file also reads as null, so it is looked for first to get a warning of its own.
    if (!file.empty() && !std::filesystem::exists(folder / file)) {
      Log::Warning("live_values.json: the file for ", key, " isn't there: ", (folder / file).native());
    } else if (sent.IsNull()) {
      Log::Warning("live_values.json: there is no value for ", key, file.empty() ? "" : " in ", file);
    } else {
      SetRemoteValue(key, sent);
    }
  }
}

static void Overlay(JsonValue& value, const JsonValue& changes) {
  // A change without members, such as a number or an empty object, replaces the whole value.
  // Otherwise only the named members change: {"b":3} over {"a":1,"b":2} gives {"a":1,"b":3}.
  if (changes.Members().empty()) value = changes;
  for (const auto& [name, change] : changes.Members()) Overlay(value.Member(name), change);
}

void MakersServers::SetRemoteValue(const std::string& key, const JsonValue& value) {
  // This only warns; the value is set and sent all the same.
  if (!Features::StaticFeatures().Find(key)) Log::Warning("The game asks for no remote value ", key);
  Overlay(liveValues_.Member(key), value);
  features_.SetValue(key, liveValues_[key]);
}

}  // namespace quillon
