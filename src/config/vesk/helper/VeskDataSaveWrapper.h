#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "engine/core/ClassState.h"
#include "engine/core/Task.h"
#include "framework/encoding/Cipher.h"

namespace quillon {

/// Where the library keeps what it must remember: small values among the preferences, and the features of the last
/// answer in an encrypted file.
class VeskDataSaveWrapper {
 public:
  static constexpr std::string_view AllConfigEncryptFileName = "all_config_data.txt";
  static constexpr double PrefsSafetySaveInterval = 0.5;

  // Saved at once, unless the value is as it was.
  static void SetString(std::string_view key, std::string value);
  static void SetInt(std::string_view key, int value);
  /// Has the preferences written. Asking twice within the interval is reported, since it hints at careless callers.
  static void SavePrefs();

  struct Loaded {
    bool IsSuccess = false;
    std::optional<std::string> Data;  ///< none when there is no file, or an empty one
  };
  // Both try again, after 1 and 2 seconds of game time. The file is replaced in one step.
  static Task<Loaded> LoadDataFromLocalFileWithRetryAsync(int maxRetries);
  static Task<bool> SaveDataToLocalFileWithRetryAsync(int maxRetries, std::string text);

  // How the file is written: encrypted, in Base64.
  static Cipher CacheCipher();
  static std::string Encrypt(const Cipher& cipher, std::string_view text);
  /// Throws a runtime_error for anything else.
  static std::string Decrypt(const Cipher& cipher, std::string_view content);

 private:
  static inline ClassState<double> prefsLastSaveTime;
};

}  // namespace quillon
