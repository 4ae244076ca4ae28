#pragma once
#include <string>
#include <string_view>

namespace quillon {

/// AES with chained blocks. The key has 16, 24 or 32 bytes, the start value 16.
struct Cipher {
  std::string Key;
  std::string Start;

  std::string Encrypt(std::string_view text) const;
  /// Throws a runtime_error for what was not encrypted like this.
  std::string Decrypt(std::string_view bytes) const;
};

/// Shows that a text comes from somebody who knows the key: 32 bytes.
std::string HmacSha256(std::string_view key, std::string_view text);

/// A short mark of a text, 16 bytes, where others expect this kind. It proves nothing.
std::string Md5(std::string_view text);

}  // namespace quillon
