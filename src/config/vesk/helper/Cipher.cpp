/*
 * Encrypts and decrypts with AES in CBC mode through OpenSSL, and makes HMAC-SHA256 signatures.
 * Both directions share Run, which differs only by the Way it is given, and every failure comes
 * out as a runtime_error.
 */
#include "config/vesk/helper/Cipher.h"

#include <openssl/evp.h>
#include <openssl/hmac.h>

#include <memory>
#include <stdexcept>

namespace quillon {
namespace {

const unsigned char* Bytes(std::string_view text) { return reinterpret_cast<const unsigned char*>(text.data()); }

// The key's length picks the AES variant. Lengths are checked here because OpenSSL gets bare
// pointers and would read past a value that is too short.
const EVP_CIPHER* KindOf(const Cipher& cipher) {
  if (cipher.Start.size() != 16) throw std::runtime_error("a cipher's start value has 16 bytes");
  switch (cipher.Key.size()) {
    case 16:
      return EVP_aes_128_cbc();
    case 24:
      return EVP_aes_192_cbc();
    case 32:
      return EVP_aes_256_cbc();
  }
  throw std::runtime_error("a cipher's key has 16, 24 or 32 bytes");
}

// The order matters: as numbers these are the 0 and 1 by which EVP_CipherInit_ex tells decryption
// from encryption.
enum class Way { Decrypt, Encrypt };

std::string Run(const Cipher& cipher, std::string_view input, Way way) {
  // OpenSSL takes the length as an int; this limit keeps the cast below from overflowing.
  if (input.size() > 1 << 30) throw std::runtime_error("too much to be encrypted");
  std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX*)> context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
  // Padding adds 1 to 16 bytes when encrypting: 5 bytes become 16, and 16 become 32.
  std::string output(input.size() + 16, '\0');
  auto* to = reinterpret_cast<unsigned char*>(output.data());
  int size = 0, rest = 0;
  if (!EVP_CipherInit_ex(context.get(), KindOf(cipher), nullptr, Bytes(cipher.Key), Bytes(cipher.Start), int(way)) ||
      !EVP_CipherUpdate(context.get(), to, &size, Bytes(input), int(input.size())) ||
      !EVP_CipherFinal_ex(context.get(), to + size, &rest)) {
    throw std::runtime_error("this was not encrypted with the same key");
  }
  // Decrypting those 16 bytes back gives 5, so the buffer is cut to what both calls wrote.
  output.resize(std::size_t(size + rest));
  return output;
}

}  // namespace

std::string Cipher::Encrypt(std::string_view text) const { return Run(*this, text, Way::Encrypt); }

std::string Cipher::Decrypt(std::string_view bytes) const { return Run(*this, bytes, Way::Decrypt); }

// Returns the 32 raw bytes of the sum, not hexadecimal text.
std::string HmacSha256(std::string_view key, std::string_view text) {
  std::string sum(32, '\0');
  if (!HMAC(EVP_sha256(), key.data(), int(key.size()), Bytes(text), text.size(),
            reinterpret_cast<unsigned char*>(sum.data()), nullptr)) {
    throw std::runtime_error("this machine makes no signatures");
  }
  return sum;
}

}  // namespace quillon
