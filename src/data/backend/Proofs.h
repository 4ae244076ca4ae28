#pragma once
#include <cstdint>
#include <string>
#include <string_view>

namespace quillon {

class Settings;

/// How the game shows the backend that a request is its own. Both ends reckon with the same numbers of the settings.
class Proofs {
 public:
  explicit Proofs(const Settings& settings);

  std::string PasswordOf(std::string_view deviceId) const;
  /// For the header "KWZ".
  std::string OfPassword(std::string_view password) const;

  std::int32_t XpPerLevel() const { return xpPerLevel_; }
  std::int32_t XpOf(std::int32_t level) const { return std::int32_t(std::int64_t(level) * xpPerLevel_); }
  /// The mask, and under it the level, the points, and the points at which this level and the next begin.
  std::string OfScore(std::int32_t level, std::int32_t xp, std::int64_t mask) const;
  bool ProvesScore(std::string_view proof, std::int32_t level, std::int32_t xp) const;

 private:
  std::string accountNumber_;
  std::string proofNumber_;
  std::int32_t xpPerLevel_;
};

}  // namespace quillon
