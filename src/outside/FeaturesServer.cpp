/*
 * Serves features kept in memory under their keys. A request names the stamp its sender already
 * has and may add a list of keys; if the stamp still matches, the answer only says that there is
 * no update. Otherwise a request with keys gets its selection encrypted, and one without gets all
 * features as plain JSON.
 */
#include "outside/FeaturesServer.h"

#include <functional>

#include "config/vesk/features/FeaturesAnswer.h"
#include "engine/core/Random.h"
#include "framework/encoding/Base64.h"
#include "outside/LocalService.h"

namespace quillon {

FeaturesServer::FeaturesServer(LocalService& service, Settings settings) : settings_(std::move(settings)) {
  service.Route(WebMethod::Get, "/*/api/features/*/*",
                [this](const ServiceRequest& request) { return Answer(request); });
}

void FeaturesServer::SetFeature(const std::string& key, JsonValue feature) { features_.Set(key, std::move(feature)); }

void FeaturesServer::SetValue(const std::string& key, JsonValue value) {
  // A value of 5 becomes {"rules":[{"force":5}]}, a feature with a single rule.
  const JsonValue rule = JsonValue::Object({{"force", std::move(value)}});
  SetFeature(key, JsonValue::Object({{"rules", JsonValue::List({rule})}}));
}

/// The features of a list of keys in Base64. One that has none is sent empty, which takes back what was sent before.
static JsonValue Select(const JsonValue& features, std::string_view list) {
  const JsonValue keys = FromJson<JsonValue>(FromBase64(list).value_or("")).value_or(nullptr);
  JsonValue selected = JsonValue::Object();
  for (const JsonValue& key : keys.Items()) {
    const JsonValue* feature = features.Find(key.Text());
    selected.Set(key.Text(), feature ? *feature : JsonValue::Object());
  }
  return selected;
}

/// The same features have the same stamp, whenever they were written: the newest may come from an older file.
static std::int64_t StampOf(const std::string& features) {
  // Readers that hold JSON numbers as doubles are exact up to 2^53, so the 64-bit hash gives up
  // its lowest 11 bits.
  constexpr int bitsBeyondJson = 64 - 53;
  return std::int64_t(std::hash<std::string>()(features) >> bitsBeyondJson);
}

ServiceAnswer FeaturesServer::Answer(const ServiceRequest& request) const {
  const std::string &clientKey = request.Parts[1], &stampAndKeys = request.Parts[2];
  // The last part may hold a slash itself: "12/abc" means stamp 12 and the list "abc", while "12"
  // alone asks for everything.
  const std::size_t slash = stampAndKeys.find('/');
  const bool isForAll = slash == stampAndKeys.npos;
  const JsonValue wanted = isForAll ? features_ : Select(features_, stampAndKeys.substr(slash + 1));
  const std::string text = ToJson(wanted);
  // Taken from the selection, so a change to a feature that was not asked for causes no update.
  const std::int64_t stamp = StampOf(text);
  if (stampAndKeys.substr(0, slash) == std::to_string(stamp)) return {200, R"({"hasUpdate":false})"};

  JsonValue answer = JsonValue::Object({{"hasUpdate", true}});
  if (isForAll) {
    answer.Set("features", wanted);
  } else {
    const bool isDeveloper = clientKey == settings_.Text("vesk_client_key_dev");
    const std::string key = settings_.Text(isDeveloper ? "vesk_decryption_key_dev" : "vesk_decryption_key_prod");
    // Seeded with the stamp, so the same features start from the same 16 characters each time.
    const std::string start = Random(std::uint64_t(stamp)).Guid().substr(0, 16);
    answer.Set("encryptedFeatures", FeaturesAnswer::Encrypt(text, key, start));
    answer.Set("lastUpdatedTimestamp", stamp);
  }
  return {200, ToJson(answer)};
}

}  // namespace quillon
