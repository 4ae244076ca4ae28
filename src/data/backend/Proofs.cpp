/*
 * Derives passwords and proofs from MD5 digests and Base64 text, mixed with two numbers from the
 * settings. Both sides must join the parts in the same order, or their results differ.
 */
#include "data/backend/Proofs.h"

#include <algorithm>
#include <charconv>

#include "engine/core/Text.h"
#include "engine/system/Settings.h"
#include "framework/encoding/Base64.h"
#include "framework/encoding/UtilsEncoding.h"

namespace quillon {

Proofs::Proofs(const Settings& settings)
    : accountNumber_(settings.Text("api_account_number")),
      proofNumber_(settings.Text("api_proof_number")),
      xpPerLevel_(std::int32_t(std::clamp<double>(settings.Number("api_xp_per_level", 10), 1, 1000))) {}

std::string Proofs::PasswordOf(std::string_view deviceId) const {
  return UtilsEncoding::CreateMD5(JoinText(deviceId, accountNumber_));
}

std::string Proofs::OfPassword(std::string_view password) const {
  return UtilsEncoding::CreateMD5(JoinText(password, proofNumber_, password));
}

std::string Proofs::OfScore(std::int32_t level, std::int32_t xp, std::int64_t mask) const {
  // With level 3, 30 points, 10 points per level and mask 0, the text before encoding is
  // "0$3$30$30$40".
  const std::int64_t lowest = std::int64_t(level) * xpPerLevel_;
  return ToBase64(
      JoinText(mask, "$", level ^ mask, "$", xp ^ mask, "$", lowest ^ mask, "$", (lowest + xpPerLevel_) ^ mask));
}

bool Proofs::ProvesScore(std::string_view proof, std::int32_t level, std::int32_t xp) const {
  const std::string numbers = FromBase64(proof).value_or("");
  std::int64_t mask = 0;
  std::from_chars(numbers.data(), numbers.data() + numbers.size(), mask);
  // The mask is read up to the first "$", then the whole proof is built anew and compared.
  return xp == XpOf(level) && proof == OfScore(level, xp, mask);
}

}  // namespace quillon
