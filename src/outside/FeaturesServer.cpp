#include "outside/FeaturesServer.h"

#include <cstdlib>

#include "config/vesk/features/FeaturesAnswer.h"
#include "engine/core/Random.h"
#include "framework/encoding/Base64.h"
#include "outside/LocalService.h"

namespace quillon {

FeaturesServer::FeaturesServer(LocalService& service, Settings settings) : settings_(std::move(settings)) {
  service.Route(WebMethod::Get, "/*/api/features/*/*",
                [this](const ServiceRequest& request) { return Answer(request); });
}

void FeaturesServer::SetFeature(const std::string& key, JsonValue feature) {
  features_.Set(key, std::move(feature));
  LastUpdate++;
}

void FeaturesServer::SetValue(const std::string& key, JsonValue value) {
  const JsonValue rule = JsonValue::Object({{"force", std::move(value)}});
  SetFeature(key, JsonValue::Object({{"rules", JsonValue::List({rule})}}));
}

/// The features of a list of keys in Base64.
static JsonValue Select(const JsonValue& features, std::string_view list) {
  const JsonValue keys = FromJson<JsonValue>(FromBase64(list).value_or("")).value_or(nullptr);
  JsonValue selected = JsonValue::Object();
  for (const JsonValue& key : keys.Items()) {
    if (const JsonValue* feature = features.Find(key.Text())) selected.Set(key.Text(), *feature);
  }
  return selected;
}

ServiceAnswer FeaturesServer::Answer(const ServiceRequest& request) const {
  const std::string &clientKey = request.Parts[1], &sinceAndKeys = request.Parts[2];
  if (std::strtoll(sinceAndKeys.c_str(), nullptr, 10) >= LastUpdate) return {200, R"({"hasUpdate":false})"};

  JsonValue answer = JsonValue::Object({{"hasUpdate", true}});
  const std::size_t slash = sinceAndKeys.find('/');
  if (slash == sinceAndKeys.npos) {
    answer.Set("features", features_);
  } else {
    const bool isDeveloper = clientKey == settings_.Text("vesk_client_key_dev");
    const std::string key = settings_.Text(isDeveloper ? "vesk_decryption_key_dev" : "vesk_decryption_key_prod");
    const std::string features = ToJson(Select(features_, sinceAndKeys.substr(slash + 1)));
    const std::string start = Random(std::uint64_t(LastUpdate)).Guid().substr(0, 16);
    answer.Set("encryptedFeatures", FeaturesAnswer::Encrypt(features, key, start));
    answer.Set("lastUpdatedTimestamp", LastUpdate);
  }
  return {200, ToJson(answer)};
}

}  // namespace quillon
