/*
 * Turns texts into MD5 digits and Base64 and back, and reports malformed Base64 as a FormatError
 * instead of an empty optional.
 */
#include "framework/encoding/UtilsEncoding.h"

#include "engine/core/Text.h"
#include "framework/encoding/Base64.h"
#include "framework/encoding/Cipher.h"

namespace quillon {

std::string UtilsEncoding::CreateMD5(std::string_view input) {
  std::string ascii;
  for (std::size_t at = 0; at < input.size();) {
    const char32_t character = NextCharacter(input, at);
    // One question mark stands for a whole character, not for each of its UTF-8 bytes.
    ascii += character < 0x80 ? char(character) : '?';
  }
  std::string text;
  for (const char byte : Md5(ascii)) {
    // The mask drops the sign bits of a negative char: 0xAF gives 10 and 15, thus "AF".
    text += "0123456789ABCDEF"[byte >> 4 & 15];
    text += "0123456789ABCDEF"[byte & 15];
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
