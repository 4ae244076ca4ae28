#pragma once
#include <string>
#include <string_view>

#include "engine/core/json/Json.h"

namespace quillon {

/// What the configuration service answers: nothing new, features as they are, or packed and encrypted ones.
struct FeaturesAnswer {
  bool HasUpdate = true;
  JsonValue Features;
  std::string EncryptedFeatures;
  JsonValue LastUpdatedTimestamp;

  using Members = Fields<Field<&FeaturesAnswer::HasUpdate, "hasUpdate">, Field<&FeaturesAnswer::Features, "features">,
                         Field<&FeaturesAnswer::EncryptedFeatures, "encryptedFeatures">,
                         Field<&FeaturesAnswer::LastUpdatedTimestamp, "lastUpdatedTimestamp">>;

  // The steps to readable features. Each throws a runtime_error for what has another form.
  static FeaturesAnswer Read(std::string_view json);
  /// From "start value.text", with a key in Base64, to another text in Base64.
  static std::string Decrypt(std::string_view encrypted, std::string_view key);
  static std::string Decompress(std::string_view base64);

  /// The way back, for those who speak for the service.
  static std::string Encrypt(std::string_view features, std::string_view key, std::string start);
};

}  // namespace quillon
