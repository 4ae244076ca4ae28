/*
 * Turns the service's JSON into features, restores those of an earlier run, and merges each new
 * answer into them. Parsing the cache and the answer runs on workers through TakeStep, while the
 * cache file goes through VeskDataSaveWrapper. A damaged cache ends as an empty map plus
 * Vesk::ForgetLastUpdate, whereas an answer that is no JSON object throws out of SaveFeatures. The
 * flag isSaving is shared by the saves, because each reads the file, merges and writes it back
 * across several awaits.
 */
#include "config/vesk/features/VeskFeature.h"

#include <stdexcept>

#include "config/vesk/Vesk.h"
#include "config/vesk/helper/VeskDataSaveWrapper.h"
#include "config/vesk/helper/VeskExceptionHandler.h"
#include "config/vesk/helper/VeskLogger.h"
#include "config/vesk/helper/VeskStatusHandler.h"
#include "engine/Run.h"
#include "engine/system/Preferences.h"
#include "engine/system/Workers.h"

namespace quillon {

static constexpr int MostTries = 3;

FeatureMap VeskFeature::GetFeatureResult(std::string_view json, const std::vector<std::string>& knownKeys) {
  const JsonDocument document(json);
  if (document.Root().Kind() != JsonKind::Object) {
    throw std::runtime_error(document.Error().empty() ? "features are no JSON object" : document.Error());
  }
  FeatureMap features;
  for (const std::string& key : knownKeys) {
    const JsonNode node = document.Root()[key];
    // A known key that is absent or null leaves no entry, so in SaveFeatures the kept feature
    // under that key stays.
    if (node.IsNull()) continue;
    // The list is fresh for each key, so one malformed feature is left out without costing the
    // others.
    std::vector<std::string> problems;
    JsonReader reader({.Rules = JsonRules::Remote, .Source = key, .Problems = &problems});
    Feature feature;
    TypeOf<Feature>().Read(reader, node, &feature);
    if (problems.empty()) {
      features[key] = std::move(feature);
    } else {
      // Half a rule would reach players whom it isn't meant for.
      VeskLogger::LogWarningAll("A feature is passed over: ", problems.front());
    }
  }
  return features;
}

/// Versions of long ago kept each feature among the preferences.
FeatureMap VeskFeature::GetSeparatedFeatures(const std::vector<std::string>& knownKeys) {
  const Preferences& preferences = Run::Current().Preferences();
  // The added semicolons make whole names match: in ";a;bc;" a search for ";b;" finds nothing,
  // though "b" alone would.
  const std::string kept = ";" + preferences.GetString("vesk_all_config_key_list") + ";";
  FeatureMap features;
  for (const std::string& key : knownKeys) {
    if (kept.find(";" + key + ";") == kept.npos) continue;
    const std::string text = preferences.GetString("vesk_" + key);
    // Each of these texts is itself an object with the feature under its own key, so the same
    // parser serves with a list of one.
    if (!text.empty()) features.Update(GetFeatureResult(text, {key}));
  }
  return features;
}

/// No features, with a warning, for a damaged text: the service then has to send everything once more.
static Task<FeatureMap> ReadCache(std::string text, VeskFeature::KnownKeys knownKeys) {
  try {
    co_return co_await TakeStep(VeskStatus::SaveFeaturesGetSavedFeaturesResult, [text = std::move(text), knownKeys] {
      return VeskFeature::GetFeatureResult(text, *knownKeys);
    });
  } catch (const std::exception& error) {
    VeskLogger::LogWarningAll("The kept features are damaged: ", error.what());
  }
  // Reached only after a failure, since success returns from within the try.
  Vesk::ForgetLastUpdate();
  co_return {};
}

// Two preferences choose the source. With the first one set, or the second neither 0 nor 1, the
// encrypted file is read; otherwise 1 means one preference for each feature, and 0 means a single
// text for all.
Task<FeatureMap> VeskFeature::GetCachedFeatures(KnownKeys knownKeys) {
  const Preferences& preferences = Run::Current().Preferences();
  const int separated = preferences.GetInt("vesk_separated_system_save");
  if (!preferences.GetInt("vesk_local_save_system_save")) {
    if (separated == 1) co_return GetSeparatedFeatures(*knownKeys);
    const std::string text = preferences.GetString("vesk_features");
    // Nothing kept is no damage, so this leaves without the warning that ReadCache would give for
    // an empty text.
    if (separated == 0 && text.empty()) co_return {};
    if (separated == 0) co_return co_await ReadCache(text, knownKeys);
  }

  VeskDataSaveWrapper::Loaded loaded = co_await VeskDataSaveWrapper::LoadDataFromLocalFileWithRetryAsync(MostTries);
  if (loaded.Data) co_return co_await ReadCache(*loaded.Data, knownKeys);
  const std::string problem = loaded.IsSuccess ? "GetCachedFeatures savedFeature is null or empty"
                                               : "GetCachedFeatures LoadDataFromLocalFileWithRetryAsync fail";
  VeskLogger::LogWarningAll(problem);
  VeskExceptionHandler::LogFirebaseEvent(VeskSDKErrorName::GetCachedFeatures, problem);
  co_return {};
}

/// Lets one answer after the other be saved.
class Turn {
 public:
  explicit Turn(ClassState<bool>& isTaken) : isTaken_(isTaken) { *isTaken_ = true; }
  // Runs on exceptions too; otherwise one answer that can't be parsed would keep all later saves
  // waiting.
  ~Turn() { *isTaken_ = false; }
  Turn(const Turn&) = delete;

 private:
  ClassState<bool>& isTaken_;
};

Task<VeskFeature::Saved> VeskFeature::SaveFeatures(std::string response, KnownKeys knownKeys) {
  while (*isSaving) co_await NextFrame();
  // Nothing is awaited between the loop's last look at the flag and this line, so two waiting
  // answers can't both go on.
  const Turn turn(isSaving);

  Saved saved;
  // The answer is parsed before the file is touched, so a bad one throws with the kept features
  // unchanged.
  saved.Fetched =
      co_await TakeStep(VeskStatus::SaveFeaturesGetResponseResult,
                        [response = std::move(response), knownKeys] { return GetFeatureResult(response, *knownKeys); });
  VeskDataSaveWrapper::Loaded kept = co_await VeskDataSaveWrapper::LoadDataFromLocalFileWithRetryAsync(MostTries);
  if (!kept.IsSuccess) VeskLogger::LogWarning("SaveFeatures LoadDataFromLocalFileWithRetryAsync fail");
  if (kept.Data) saved.Features = co_await ReadCache(std::move(*kept.Data), knownKeys);
  // The order decides who wins: with a and b kept and b and c fetched, the result has the old a
  // and the new b and c.
  saved.Features.Update(saved.Fetched);

  // The worker gets a copy, as saved.Features still goes back to the caller, even when writing
  // fails.
  std::string text = co_await TakeStep(VeskStatus::SaveFeaturesForceSerializeToJson,
                                       [features = saved.Features] { return ToJson(features, JsonNulls::LeftOut); });
  saved.IsSaved = co_await VeskDataSaveWrapper::SaveDataToLocalFileWithRetryAsync(MostTries, std::move(text));
  VeskLogger::Log("SaveFeatures called");
  if (!saved.IsSaved) VeskLogger::LogWarning("SaveFeatures SaveDataToLocalFileWithRetryAsync fail");
  VeskStatusHandler::ReportDone(VeskStatus::SaveFeaturesGetResponseFinalResult);  // what was written is known
  co_return saved;
}

}  // namespace quillon
