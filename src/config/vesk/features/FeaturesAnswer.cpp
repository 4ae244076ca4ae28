/*
 * Turns an answer of the service into readable features, one step at a time. Read takes the JSON
 * apart, Decrypt opens the encrypted text with the key, and Decompress unpacks what Decrypt
 * returns. Encrypt runs the same steps backwards, so a change to one direction needs its match in
 * the other.
 */
#include "config/vesk/features/FeaturesAnswer.h"

#include <stdexcept>

#include "engine/core/Log.h"
#include "framework/encoding/Base64.h"
#include "framework/encoding/Cipher.h"
#include "framework/encoding/Deflate.h"

namespace quillon {

static std::string BytesOf(std::string_view base64) {
  std::optional<std::string> bytes = FromBase64(base64);
  return bytes ? std::move(*bytes) : throw std::runtime_error("this is no Base64");
}

FeaturesAnswer FeaturesAnswer::Read(std::string_view json) {
  std::vector<std::string> problems;
  auto answer = FromJson<FeaturesAnswer>(
      json, {.Rules = JsonRules::Remote, .Source = "the features answer", .Problems = &problems});
  if (!answer) throw std::runtime_error("the answer is no JSON object");
  // Problems beside a readable answer are only logged; they don't stop it.
  for (const std::string& problem : problems) Log::Warning(problem);
  return std::move(*answer);
}

std::string FeaturesAnswer::Decrypt(std::string_view encrypted, std::string_view key) {
  const std::size_t point = encrypted.find('.');
  if (point == encrypted.npos) throw std::runtime_error("the encrypted features have no start value");
  // The start value is all that comes before the first point. The result is still Base64, since
  // Encrypt encodes the zipped text before it encrypts it.
  return Cipher{BytesOf(key), BytesOf(encrypted.substr(0, point))}.Decrypt(BytesOf(encrypted.substr(point + 1)));
}

std::string FeaturesAnswer::Decompress(std::string_view base64) { return Gunzip(BytesOf(base64)); }

std::string FeaturesAnswer::Encrypt(std::string_view features, std::string_view key, std::string start) {
  const Cipher cipher{BytesOf(key), std::move(start)};
  return ToBase64(cipher.Start) + "." + ToBase64(cipher.Encrypt(ToBase64(Gzip(features))));
}

}  // namespace quillon
