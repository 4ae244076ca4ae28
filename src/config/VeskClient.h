#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "config/vesk/Vesk.h"
#include "engine/core/ClassState.h"
#include "engine/core/Task.h"

namespace quillon {

struct AnalyticsEntity;
struct UserEntity;
struct VeskLevelBundleModel;

/// The game's way to its remote configuration: starts the library, asks the service for values, and hands them out.
/// Whoever wants a value takes `Remote<Record>()` of `RemoteValues.h`, which needs no key.
class VeskClient {
 public:
  static constexpr std::string_view LOG_TAG = " Vesk-Client ";
  static constexpr std::string_view VeskPrefsPrefix = "vesksdk_";
  // What a link has chosen; see `VeskInjector`.
  static constexpr std::string_view PrefsKeyClientKey = "vesksdk_client_key";
  static constexpr std::string_view PrefsKeyApiUrl = "vesksdk_api_url";
  static constexpr int VeskCustomTimeout = 30;  ///< seconds
  static constexpr int MAX_LEVEL_BUNDLE = 32;
  static constexpr int MAX_DAILY_CHALLANGE_BUNDLE = 4;

  // Values.
  /// The value of one of the `Features`, which all its readers share. None for one that isn't known, and before the
  /// library has begun.
  template <class T>
  static std::shared_ptr<T> GetFeatureValue(std::string_view key, Vesk::Read read = Vesk::Read::Activated) {
    return Vesk::HasFeature(key) ? Vesk::GetInstance()->GetFeatureValueInternal<T>(key, read) : nullptr;
  }
  /// Puts a record in the place of the activated value, until the next activation.
  template <class T>
  static void SetFeatureValue(std::string_view key, std::shared_ptr<T> value) {
    if (Vesk::HasFeature(key)) Vesk::GetInstance()->FetchedStartupFeatures[key] = Feature(std::move(value));
  }
  /// Whether the values of this start are in use.
  static inline ClassState<bool> GetFeaturesResponded;

  // The start.
  /// What the game remembers for its services; none until it is loaded.
  static const std::shared_ptr<quillon::AnalyticsEntity>& GetAnalyticsEntity() { return *analyticsEntity; }
  /// Whether the library begins anew. Only when it goes on do the outside services take the record over.
  enum class Start { Anew, GoOn };
  /// Loads it, or makes a new one.
  static Task<> SetAnalyticsEntity(Start start);
  static void Reset();
  /// Starts the library for the player of that record. `startTime` is when the start began, in milliseconds.
  static void InitializeVesk(std::int64_t startTime);
  static inline ClassState<bool> Initialized;

  // Asking the service. The result is always called, with what is known by then.
  /// For all values but the levels.
  static void GetFeatures(Vesk::FeaturesCallback result);
  enum class Asked { ForAll, ForSome };
  static void GetSelectedFeatures(std::string featureSuffix, Vesk::FeaturesCallback result,
                                  Asked asked = Asked::ForAll);
  /// For the levels around the player's. Only at the start are those asked for that have already come. `completed` is
  /// called once they are attached to the level configuration.
  enum class Bundles { AtStart, IfMissing };
  static void GetLevelBundles(Bundles bundles, std::function<void()> completed);
  static std::string GetBase64EncodedFeatureList(const std::vector<std::string>& features);

  // Level bundles: what the service has sent, or else what came with the game; none, with a warning, without either.
  static std::optional<VeskLevelBundleModel> FindLevelBundle(std::int32_t number, Vesk::Read read);
  static std::optional<VeskLevelBundleModel> FindDailyChallengeBundle(std::int32_t number);

  // Which service, and with which key. Testers can choose others.
  static std::string ClientKeyProd();
  static std::string ClientKeyDev();
  static std::string DomainProxy();  ///< answers from its memory
  static std::string DomainRaw();
  /// When the library next starts, it asks the service itself, not the one that answers from its memory.
  static void ChooseService(std::string clientKey);
  static std::string CurrentClientKey();
  static std::string CurrentApiUrl();
  static std::string CurrentDecryptionKey();

  // Testers.
  static bool IsTester();
  /// Looks the device up in the list of testers by its advertising id, which is returned.
  static std::string ArrangeTesterStatusWithIDFA();
  static void ArrangeTesterStatus(const std::string& idfa);
  static void SetIDFA(const std::string& idfa);

  // What is known of the player.
  static void SetInitAttributes();
  static void SendPredefinedAttributeEvent();
  /// Notes where and when the game was installed.
  static void FillDeviceRelatedData(UserEntity* userEntity);
  /// In milliseconds since 1970. Nothing in this game asks.
  static std::int64_t GetInstallDateOfBoardEntity();

  // The client's own memory. The game only writes texts into it.
  static void SetVeskPrefInt(std::string_view key, std::int32_t value);
  static void SetVeskPrefString(std::string_view key, std::string value);
  static std::int32_t GetVeskPrefInt(std::string_view key);
  static std::string GetVeskPrefString(std::string_view key);

 private:
  // What the library has to tell.
  static void ExperimentTrackingCallback(const VeskUtils::TestDetail& testDetail);
  static void FeatureValueTrackingCallback(const VeskUtils::ForcedValueTrackingDetail& testDetail);
  static void VeskFetchCallback(bool success);

  static inline ClassState<std::shared_ptr<quillon::AnalyticsEntity>> analyticsEntity;
  static inline ClassState<std::int64_t> initStartTime;
  static inline ClassState<std::string> sdkKeyInUse;
};

}  // namespace quillon
