/*
 * Starts the configuration library and keeps its features up to date. Starting lays the cached
 * features over the game's own. A request then goes from `GetFeatures` through `Fetch`, which
 * builds the address and waits for the answer, to `TakeAnswer`, which reads, saves and merges it.
 * The stored timestamp and app version decide how much the next full request asks for. The
 * coroutines are static and hold the library by a shared pointer, so that it outlives `Destroy`
 * while one of them still waits.
 */
#include "config/vesk/Vesk.h"

#include <stdexcept>

#include "config/vesk/features/FeaturesAnswer.h"
#include "config/vesk/features/Utilities.h"
#include "config/vesk/features/VeskFeature.h"
#include "config/vesk/helper/VeskDataSaveWrapper.h"
#include "config/vesk/helper/VeskExceptionHandler.h"
#include "config/vesk/helper/VeskLogger.h"
#include "config/vesk/helper/VeskSDKRestClient.h"
#include "config/vesk/helper/VeskStatusHandler.h"
#include "engine/Run.h"
#include "engine/core/Boundary.h"
#include "engine/core/ParseNumber.h"
#include "engine/system/Preferences.h"

namespace quillon {
namespace {

constexpr std::string_view KeyLastUpdatedTimestamp = "vesksdk_last_updated_timestamp";
constexpr std::string_view KeyLastUpdatedAppVersion = "vesksdk_last_updated_appversion";

/// Asks for values whatever their age.
constexpr std::int64_t SinceEver = 1;

// A copy of the keys in shared ownership, so it doesn't change when the map does while a load or
// save is under way.
VeskFeature::KnownKeys KeysOf(const FeatureMap& features) {
  auto keys = std::make_shared<std::vector<std::string>>();
  for (const auto& [key, feature] : features) keys->push_back(key);
  return keys;
}

}  // namespace

Vesk& Vesk::Init(const std::string& domain, const std::string& clientKey, const std::string& userId, Context context,
                 int timeoutSeconds) {
  // The arguments of a second start are dropped, its context included.
  if (*instance) {
    VeskLogger::LogWarningAll("Vesk runs already");
    return **instance;
  }
  *instance = std::shared_ptr<Vesk>(new Vesk);
  Vesk& vesk = **instance;
  vesk.Timeout = timeoutSeconds;
  // `Fetch` appends the time and the suffix to this, and `RunExperiment` looks in it for
  // overrides.
  vesk.Url = domain + "/api/features/" + clientKey;
  vesk.context_ = std::move(context);
  vesk.Attributes = VeskAttribute::GetCachedAttributes();
  // Needs the context set above, since it starts from the static features. Nobody awaits it, so
  // the cached values may arrive after `Init` has returned.
  LoadCachedFeatures(*instance);
  VeskAttribute::SetDefaultAttributes(userId, GetPlatform());
  VeskStatusHandler::Initialize();
  VeskLogger::LogAll("VeskSDK version ", Version);
  return vesk;
}

Task<> Vesk::LoadCachedFeatures(std::shared_ptr<Vesk> self) {
  self->Features = self->context_.StaticFeatures;
  self->Features.Update(co_await VeskFeature::GetCachedFeatures(KeysOf(self->Features)));
}

const Feature* Vesk::GetDefaultFeatureValue(std::string_view key) {
  return *instance ? (*instance)->context_.StaticFeatures.Find(key) : nullptr;
}

// Null JSON when the game brought no such feature or the library isn't running.
JsonValue Vesk::LocalValue(std::string_view key) {
  const Feature* local = GetDefaultFeatureValue(key);
  return local ? local->ValueTree() : JsonValue();
}

std::string Vesk::GetVeskPrefString(std::string_view key) {
  // The fallback is the first timestamp, whichever key is asked for.
  return Run::Current().Preferences().GetString(key, Run::Current().Settings().Text("vesk_first_timestamp"));
}

void Vesk::SetVeskPrefString(std::string_view key, std::string value) {
  VeskDataSaveWrapper::SetString(key, std::move(value));
}

bool Vesk::IsNewAppVersion() {
  // `TakeAnswer` stores the version after a full answer with an update, so until then each full
  // request after an app update starts from the first timestamp again.
  return Run::Current().Preferences().GetString(KeyLastUpdatedAppVersion) != Run::Current().Platform().AppVersion;
}

void Vesk::ForgetLastUpdate() {
  SetVeskPrefString(KeyLastUpdatedTimestamp, Run::Current().Settings().Text("vesk_first_timestamp"));
}

std::string_view Vesk::GetPlatform() {
  switch (Run::Current().Platform().Platform) {
    case Platform::Android:
      return "android";
    case Platform::Ios:
      return "ios";
    default:
      return "editor";
  }
}

void Vesk::GetFeatures(FeaturesRequest request, FeaturesCallback result) {
  if (!*instance) {
    // Here the callback runs at once, inside the call.
    if (result) result(nullptr);
    VeskLogger::LogWarningAll("GetFeatures: instance null");
    VeskExceptionHandler::LogFirebaseEvent(VeskSDKErrorName::GetFeatures, "GetFeatures instance null");
    return;
  }
  // A partial request asks for values of any age anyway, and resetting the timestamp for it would
  // only make the next full request larger.
  if (IsNewAppVersion() && !request.IsPartial) ForgetLastUpdate();
  Fetch(*instance, std::move(request), std::move(result));
}

Task<> Vesk::Fetch(std::shared_ptr<Vesk> self, FeaturesRequest request, FeaturesCallback result) {
  // A stored text that is no number counts as 0. A partial request with the suffix "shop" ends in
  // "/1/shop", a full one after timestamp 500 in "/500".
  const std::int64_t since =
      request.IsPartial ? SinceEver : ParseNumber<std::int64_t>(GetVeskPrefString(KeyLastUpdatedTimestamp)).value_or(0);
  std::string url = JoinText(self->Url, "/", since);
  if (!request.Suffix.empty()) url += "/" + request.Suffix;
  WebAnswer answer = co_await VeskSDKRestClient::FetchFeatures(std::move(url), self->Timeout);

  bool isSuccess = false;
  try {
    // An answer that failed on the way, or has no update, leaves `isSuccess` false. The waiting
    // callback is served all the same, with the features held so far.
    if (answer.IsSuccess()) isSuccess = co_await TakeAnswer(self, std::move(request), std::move(answer.Body));
  } catch (const std::exception& error) {
    VeskLogger::LogWarningAll("FetchFeatures exception ", error.what());
    VeskExceptionHandler::LogFirebaseEvent(VeskSDKErrorName::FetchFeatureProcess, error.what());
  }
  // Whoever waits for the features gets them, whatever the listener does.
  Boundary([] { return "the listener to new features"; },
           [&] {
             if (self->OnVeskRestClientResult) self->OnVeskRestClientResult(isSuccess);
           });
  // The pointer leads into the library itself, which `self` keeps alive only until this coroutine
  // ends.
  if (result) result(&self->Features);
  if (isSuccess) VeskStatusHandler::FinalizeAllStatus();
}

/// The features in an answer, as JSON.
static Task<std::string> ReadFeatures(FeaturesAnswer answer, std::string decryptionKey) {
  // Plain features are taken only when there are no encrypted ones. An answer with neither is an
  // error, which `Fetch` catches.
  if (answer.EncryptedFeatures.empty()) {
    if (answer.Features.IsNull()) throw std::runtime_error("the answer has no features");
    VeskStatusHandler::ReportDone(VeskStatus::NonEncryptedParseFeatures);
    co_return co_await TakeStep(VeskStatus::FormatFeaturesRaw,
                                [features = std::move(answer.Features)] { return ToJson(features); });
  }
  std::string text = co_await TakeStep(VeskStatus::EncryptedDecryptData,
                                       [encrypted = std::move(answer.EncryptedFeatures), key = decryptionKey] {
                                         return FeaturesAnswer::Decrypt(encrypted, key);
                                       });
  try {
    co_return co_await TakeStep(VeskStatus::EncryptedDecompressedText,
                                [text = std::move(text)] { return FeaturesAnswer::Decompress(text); });
  } catch (const std::exception& error) {
    VeskLogger::LogWarningAll("Error during decompression: ", error.what());
    VeskExceptionHandler::LogFirebaseEvent(VeskSDKErrorName::DecompressGzip, error.what());
    // Reported here as a decompression error, then passed on so that `Fetch` counts the answer as
    // failed.
    throw;
  }
}

/// Whether the answer brought features. Throws, and has changed nothing, if it is damaged.
Task<bool> Vesk::TakeAnswer(std::shared_ptr<Vesk> self, FeaturesRequest request, std::string text) {
  FeaturesAnswer answer =
      co_await Run::Current().Workers().Do([text = std::move(text)] { return FeaturesAnswer::Read(text); });
  if (!answer.HasUpdate) co_return false;
  // Emptying the field sends `ReadFeatures` down the plain path and makes `isEncrypted` false
  // below.
  if (request.DecryptionKey.empty()) answer.EncryptedFeatures.clear();  // nobody asked for them
  std::string timestamp = Utilities::TextOf(answer.LastUpdatedTimestamp);
  // `Fetch` reads this text back as a number.
  std::erase(timestamp, ' ');
  // Worked out before the answer is moved away. A plain answer never counts as dated, so it leaves
  // the stored timestamp alone.
  const bool isEncrypted = !answer.EncryptedFeatures.empty(), isDated = isEncrypted && !timestamp.empty();
  std::string features = co_await ReadFeatures(std::move(answer), request.DecryptionKey);

  // They came as text, which is only parsed when it is saved.
  if (isEncrypted) VeskStatusHandler::ReportDone(VeskStatus::EncryptedParseFeatures);
  if (isDated) VeskStatusHandler::ReportDone(VeskStatus::EncryptedResponseLast);
  if (isEncrypted) VeskStatusHandler::ReportDone(VeskStatus::FormatFeaturesRaw);
  VeskStatusHandler::OnStatusChanged(VeskStatus::SaveFeaturesTotal, StatusState::Start);
  VeskFeature::Saved saved = co_await VeskFeature::SaveFeatures(std::move(features), KeysOf(self->Features));
  VeskStatusHandler::OnStatusChanged(VeskStatus::SaveFeaturesTotal, StatusState::Finish);
  std::string keys;
  for (const auto& [key, feature] : saved.Fetched) keys += "\n" + key;
  VeskLogger::Log("Vesk Response Features:\n", keys);

  // The first change to the features in memory. Whatever throws before this line leaves them as
  // they were.
  self->Features.Update(saved.Features);
  if (!request.IsPartial) SetVeskPrefString(KeyLastUpdatedAppVersion, Run::Current().Platform().AppVersion);
  // The timestamp moves on only when the values were saved; otherwise the next request would skip
  // changes that the cache doesn't hold. A partial answer doesn't move it either, because other
  // features may have changed since.
  if (saved.IsSaved) {
    if (isDated && !request.IsPartial) SetVeskPrefString(KeyLastUpdatedTimestamp, timestamp);
    VeskDataSaveWrapper::SetInt("vesk_local_save_system_save", 1);
  }
  co_return true;
}

}  // namespace quillon
