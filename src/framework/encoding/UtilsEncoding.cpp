#include "framework/encoding/UtilsEncoding.h"

#include <openssl/evp.h>

#include "engine/core/Text.h"
#include "framework/encoding/Base64.h"

namespace quillon {

std::string UtilsEncoding::CreateMD5(std::string_view input) {
  std::string ascii;
  for (std::size_t at = 0; at < input.size();) {
    const char32_t character = NextCharacter(input, at);
    ascii += character < 0x80 ? char(character) : '?';
  }
  unsigned char digest[EVP_MAX_MD_SIZE];
  unsigned size = 0;
  if (!EVP_Digest(ascii.data(), ascii.size(), digest, &size, EVP_md5(), nullptr))
    throw std::runtime_error("this machine makes no MD5 digests");
  std::string text;
  for (unsigned i = 0; i < size; i++) {
    text += "0123456789ABCDEF"[digest[i] >> 4];
    text += "0123456789ABCDEF"[digest[i] & 15];
  }
  return text;
}

std::string UtilsEncoding::Base64Encode(std::string_view plainText) { return ToBase64(plainText); }

std::string UtilsEncoding::Base64Decode(std::string_view base64EncodedData) {
  const std::optional<std::string> bytes = FromBase64(base64EncodedData);
  if (!bytes) throw FormatError("this is no Base64");
  return ToValidUtf8(*bytes);
}

}  // namespace quillon
