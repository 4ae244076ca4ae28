/*
 * Keeps small values in the preferences and the features' text in one encrypted file. Saving goes
 * from text through the cipher to Base64 and then to disk, and loading goes the same way back.
 * Both file operations run on workers inside Retry, which turns exceptions into further attempts
 * and finally into a plain failure value, so callers check the result instead of catching.
 */
#include "config/vesk/helper/VeskDataSaveWrapper.h"

#include <stdexcept>

#include "config/vesk/Vesk.h"
#include "config/vesk/helper/VeskExceptionHandler.h"
#include "config/vesk/helper/VeskLogger.h"
#include "config/vesk/helper/VeskStatusHandler.h"
#include "engine/Run.h"
#include "engine/core/Time.h"
#include "engine/system/Files.h"
#include "engine/system/Preferences.h"
#include "engine/system/Workers.h"
#include "framework/encoding/Base64.h"

namespace quillon {

void VeskDataSaveWrapper::SetString(std::string_view key, std::string value) {
  Preferences& preferences = Run::Current().Preferences();
  // HasKey is asked first, so that a first value is stored even if it equals what an absent key
  // reads as.
  if (preferences.HasKey(key) && preferences.GetString(key) == value) return;
  preferences.SetString(key, std::move(value));
  SavePrefs();
}

void VeskDataSaveWrapper::SetInt(std::string_view key, int value) {
  Preferences& preferences = Run::Current().Preferences();
  if (preferences.HasKey(key) && preferences.GetInt(key) == value) return;
  preferences.SetInt(key, value);
  SavePrefs();
}

void VeskDataSaveWrapper::SavePrefs() {
  const double passed = Time::RealNow() - *prefsLastSaveTime;
  // Coming too soon brings only a warning: after 0.3 seconds the preferences are still written.
  if (passed <= PrefsSafetySaveInterval) {
    VeskLogger::LogWarning("VeskDataSaveWrapper Saving Prefs request too much, lastPrefsSaveDif: ", passed);
  }
  Run::Current().Preferences().Flush();
  VeskLogger::Log("VeskDataSaveWrapper Saving Prefs To Disc");
  *prefsLastSaveTime = Time::RealNow();
}

// Loading and saving both take their cipher from here, so that one can read what the other wrote.
Cipher VeskDataSaveWrapper::CacheCipher() {
  const Settings& settings = Run::Current().Settings();
  return {settings.Text("vesk_cache_key"), settings.Text("vesk_cache_iv")};
}

std::string VeskDataSaveWrapper::Encrypt(const Cipher& cipher, std::string_view text) {
  return ToBase64(cipher.Encrypt(text));
}

std::string VeskDataSaveWrapper::Decrypt(const Cipher& cipher, std::string_view content) {
  const std::optional<std::string> bytes = FromBase64(content);
  if (!bytes) throw std::runtime_error("this is no Base64");
  return cipher.Decrypt(*bytes);
}

/// Takes a step until it succeeds, with a longer wait after each failure.
template <class Work>
static Task<std::invoke_result_t<Work&>> Retry(int maxRetries, VeskStatus step, VeskSDKErrorName error, Work work) {
  // maxRetries counts all attempts, the first included. Listeners hear a start for each attempt,
  // but a finish only for one that succeeds.
  for (int attempt = 1; attempt <= maxRetries; attempt++) {
    try {
      co_return co_await TakeStep(step, work);
    } catch (const std::exception& failure) {
      VeskLogger::LogWarningAll(VeskDataSaveWrapper::AllConfigEncryptFileName, ": attempt ", attempt,
                                " failed. Error: ", failure.what());
      VeskExceptionHandler::LogFirebaseEvent(error, failure.what());
    }
    // What can't be read has to be sent once more.
    if (step == VeskStatus::SaveFeaturesLoadLocalSavedFeatures) Vesk::ForgetLastUpdate();
    // The wait stands outside the handler, as co_await isn't allowed in a catch block. With 3
    // attempts it lasts 1 and then 2 seconds, and none follows the last.
    if (attempt < maxRetries) co_await Seconds(attempt);
  }
  // The result's default means failure: false, or a Loaded whose IsSuccess is false.
  co_return {};
}

/// Empty in a run that remembers nothing.
static std::filesystem::path CacheFile() {
  const std::filesystem::path& folder = Run::Current().Files().DataFolder();
  return folder.empty() ? folder : folder / VeskDataSaveWrapper::AllConfigEncryptFileName;
}

// An empty result means that nothing is kept and counts as success; exceptions stand for trouble
// that is worth another attempt.
static std::optional<std::string> ReadCacheFile(const std::filesystem::path& file, const Cipher& cipher) {
  if (file.empty() || !std::filesystem::exists(file)) return {};
  const std::optional<std::string> content = ReadWholeFile(file);
  if (!content) throw std::runtime_error("it can't be read");
  if (content->empty()) return {};
  return VeskDataSaveWrapper::Decrypt(cipher, *content);
}

Task<VeskDataSaveWrapper::Loaded> VeskDataSaveWrapper::LoadDataFromLocalFileWithRetryAsync(int maxRetries) {
  // Path and cipher are found here and copied into the work, which a worker may run several times.
  Loaded loaded = co_await Retry(
      maxRetries, VeskStatus::SaveFeaturesLoadLocalSavedFeatures, VeskSDKErrorName::LoadDataFromLocalFileAsync,
      [file = CacheFile(), cipher = CacheCipher()] { return Loaded{true, ReadCacheFile(file, cipher)}; });
  // Retry sees a missing or empty file as success and leaves the last update alone, so that case
  // is dealt with here.
  if (!loaded.Data) Vesk::ForgetLastUpdate();
  co_return loaded;
}

Task<bool> VeskDataSaveWrapper::SaveDataToLocalFileWithRetryAsync(int maxRetries, std::string text) {
  return Retry(maxRetries, VeskStatus::SaveFeaturesSaveToLocalFile, VeskSDKErrorName::SaveDataToLocalFileAsync,
               [file = CacheFile(), cipher = CacheCipher(), text = std::move(text)] {
                 // Without a data folder nothing is written, and the save still counts as done.
                 if (!file.empty() && !WriteWholeFile(file, Encrypt(cipher, text))) {
                   throw std::runtime_error("it can't be written");
                 }
                 return true;
               });
}

}  // namespace quillon
