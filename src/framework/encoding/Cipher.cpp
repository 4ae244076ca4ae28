/*
 * Encrypts and decrypts with AES in CBC mode, and makes HMAC-SHA256 and MD5 sums, all through an
 * OpenSSL that is loaded when first needed. Encrypt and Decrypt share Apply, which differs only in
 * the direction it passes on. Failures are thrown as runtime errors, so a returned string is a
 * complete result.
 */
#include "framework/encoding/Cipher.h"

#include <openssl/evp.h>
#include <openssl/hmac.h>

#include <memory>
#include <stdexcept>

#include "engine/system/LateLibrary.h"

namespace quillon {
namespace {

/// OpenSSL is as large as the game, and nothing is secret before the first picture.
struct OpenSsl : LateLibrary {
  /// Loads it at the first call. Throws when it is missing.
  static const OpenSsl& Loaded() {
    // Made once and then shared by all callers. If the constructor throws, the next call tries
    // again.
    static const OpenSsl library;
    return library;
  }

  // The base class is constructed before these members, so the library is named before the first
  // Find. The types come from the OpenSSL headers, and each name must match its type.
  decltype(&EVP_aes_128_cbc) Aes128 = Find("EVP_aes_128_cbc");
  decltype(&EVP_aes_192_cbc) Aes192 = Find("EVP_aes_192_cbc");
  decltype(&EVP_aes_256_cbc) Aes256 = Find("EVP_aes_256_cbc");
  decltype(&EVP_CIPHER_CTX_new) NewContext = Find("EVP_CIPHER_CTX_new");
  decltype(&EVP_CIPHER_CTX_free) FreeContext = Find("EVP_CIPHER_CTX_free");
  decltype(&EVP_CipherInit_ex) Begin = Find("EVP_CipherInit_ex");
  decltype(&EVP_CipherUpdate) Update = Find("EVP_CipherUpdate");
  decltype(&EVP_CipherFinal_ex) End = Find("EVP_CipherFinal_ex");
  decltype(&HMAC) Sign = Find("HMAC");
  decltype(&EVP_sha256) Sha256 = Find("EVP_sha256");
  decltype(&EVP_Digest) Digest = Find("EVP_Digest");
  decltype(&EVP_md5) Md5 = Find("EVP_md5");

 private:
  // The version is that of the headers the game is built with, so the function types above fit the
  // library.
  OpenSsl() : LateLibrary(("libcrypto.so." + std::to_string(OPENSSL_SHLIB_VERSION)).c_str()) {}
};

const unsigned char* Bytes(std::string_view text) { return reinterpret_cast<const unsigned char*>(text.data()); }

const EVP_CIPHER* KindOf(const Cipher& cipher) {
  // OpenSSL gets bare pointers without lengths for key and start value, so both sizes are checked
  // before it reads them.
  if (cipher.Start.size() != 16) throw std::runtime_error("a cipher's start value has 16 bytes");
  switch (cipher.Key.size()) {
    case 16:
      return OpenSsl::Loaded().Aes128();
    case 24:
      return OpenSsl::Loaded().Aes192();
    case 32:
      return OpenSsl::Loaded().Aes256();
  }
  throw std::runtime_error("a cipher's key has 16, 24 or 32 bytes");
}

// The order matters: the values 0 and 1 are handed to OpenSSL as its flag for decrypting or
// encrypting.
enum class Way { Decrypt, Encrypt };

std::string Apply(const Cipher& cipher, std::string_view input, Way way) {
  // OpenSSL takes the length as an int; this limit keeps it, and the output with its extra block,
  // within range.
  if (input.size() > 1 << 30) throw std::runtime_error("too much to be encrypted");
  const OpenSsl& ssl = OpenSsl::Loaded();
  // The context is freed on every way out, also when something below throws.
  std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX*)> context(ssl.NewContext(), ssl.FreeContext);
  // Padding adds 1 to 16 bytes when encrypting, so one more block is always enough: 16 bytes
  // become 32.
  std::string output(input.size() + 16, '\0');
  auto* to = reinterpret_cast<unsigned char*>(output.data());
  int size = 0, rest = 0;
  if (!ssl.Begin(context.get(), KindOf(cipher), nullptr, Bytes(cipher.Key), Bytes(cipher.Start), int(way)) ||
      !ssl.Update(context.get(), to, &size, Bytes(input), int(input.size())) ||
      !ssl.End(context.get(), to + size, &rest)) {
    throw std::runtime_error("this was not encrypted with the same key");
  }
  // Encrypting 20 bytes gives 16 from Update and 16 from End, so the 36 bytes of room shrink to
  // 32.
  output.resize(std::size_t(size + rest));
  return output;
}

}  // namespace

std::string Cipher::Encrypt(std::string_view text) const { return Apply(*this, text, Way::Encrypt); }

std::string Cipher::Decrypt(std::string_view bytes) const { return Apply(*this, bytes, Way::Decrypt); }

std::string HmacSha256(std::string_view key, std::string_view text) {
  const OpenSsl& ssl = OpenSsl::Loaded();
  // The sum is 32 raw bytes, not hexadecimal text. Its length is fixed, so none is asked back.
  std::string sum(32, '\0');
  if (!ssl.Sign(ssl.Sha256(), key.data(), int(key.size()), Bytes(text), text.size(),
                reinterpret_cast<unsigned char*>(sum.data()), nullptr)) {
    throw std::runtime_error("this machine makes no signatures");
  }
  return sum;
}

std::string Md5(std::string_view text) {
  const OpenSsl& ssl = OpenSsl::Loaded();
  // Also raw: 16 bytes, which a caller has to encode before showing them as text.
  std::string sum(16, '\0');
  if (!ssl.Digest(text.data(), text.size(), reinterpret_cast<unsigned char*>(sum.data()), nullptr, ssl.Md5(),
                  nullptr)) {
    throw std::runtime_error("this machine makes no MD5 digests");
  }
  return sum;
}

}  // namespace quillon
