#pragma once
#include <stdexcept>
#include <string>
#include <string_view>

namespace quillon {

/// A text that isn't written in the form it should have.
struct FormatError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

/// Texts in the forms that servers and stores ask for.
class UtilsEncoding {
 public:
  /// 32 upper-case hexadecimal digits. Characters beyond ASCII count as question marks.
  static std::string CreateMD5(std::string_view input);

  static std::string Base64Encode(std::string_view plainText);
  /// Throws a FormatError for what isn't Base64. Nothing in this game calls it.
  static std::string Base64Decode(std::string_view base64EncodedData);
};

}  // namespace quillon
