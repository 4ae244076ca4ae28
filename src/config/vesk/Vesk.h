#pragma once
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "config/vesk/features/Experiment.h"
#include "config/vesk/features/FeatureMap.h"
#include "config/vesk/features/VeskAttribute.h"
#include "engine/core/ClassState.h"
#include "engine/core/Task.h"

namespace quillon {

/// Remote configuration: features whose values a service decides, for each user by rules and experiments. It knows
/// nothing of the game, which says which features there are, and brings a value for each.
///
///     Vesk& vesk = Vesk::Init(address, clientKey, userId, {.StaticFeatures = {{"shop", Feature(shop)}}}, 30);
///     vesk.GetFeatures({.DecryptionKey = key}, [](FeatureMap*) { Vesk::GetInstance()->ActivateFeatures(); });
///     std::shared_ptr<Shop> shop = vesk.GetFeatureValueInternal<Shop>("shop");
///
/// Until the service has answered, and without it, the values of the last answer hold, or else those of the game.
class Vesk {
 public:
  static constexpr std::string_view Version = "3.3.6";

  struct Context {
    /// All features that the game knows. What the service says of others is passed over.
    FeatureMap StaticFeatures;
    /// Experiments run.
    bool Enabled = true;
    /// Nobody is put into an experiment by chance.
    bool QaMode = false;
    /// Variations that hold for this user in any case, by the names of the experiments.
    JsonValue ForcedVariations = JsonValue::Object();
    std::function<void(const VeskUtils::TestDetail&)> ExperimentTrackingCallback;
    std::function<void(const VeskUtils::ForcedValueTrackingDetail&)> ForcedValueTrackingCallback;
  };

  // One library a run. A second start while it runs changes nothing.
  static Vesk& Init(const std::string& domain, const std::string& clientKey, const std::string& userId, Context context,
                    int timeoutSeconds);
  /// None before the start and after the end.
  static Vesk* GetInstance() { return instance->get(); }
  static void Destroy() { instance->reset(); }

  // What the game brought.
  static bool HasFeature(std::string_view key) { return GetDefaultFeatureValue(key) != nullptr; }
  static const Feature* GetDefaultFeatureValue(std::string_view key);

  struct FeaturesRequest {
    std::string Suffix = {};         ///< names the features that are wanted, as the service expects it in the address
    std::string DecryptionKey = {};  ///< in Base64; without one the answer comes unencrypted
    /// Only the features that the suffix names are wanted, whatever their age. The next full request still asks for
    /// all that has changed since the last one.
    bool IsPartial = false;
  };
  /// Is called once, in a later frame, with all features as they are now; inside the call, with none, when the library
  /// hasn't started.
  using FeaturesCallback = std::function<void(FeatureMap*)>;
  static void GetFeatures(FeaturesRequest request, FeaturesCallback result);

  /// Told of each answer: whether it brought anything new.
  std::function<void(bool isSuccess)> OnVeskRestClientResult;

  // Reading values. An activated value stays the same until the next activation, and all its readers share one record.
  enum class Read { Activated, Calculated };
  /// The activated value, or the one that the rules give now. What the service sent in another form gives way to the
  /// game's own. None for an unknown feature.
  template <class T>
  std::shared_ptr<T> GetFeatureValueInternal(std::string_view key, Read read = Read::Activated) {
    if (Feature* activated = read == Read::Activated ? FetchedStartupFeatures.Find(key) : nullptr) {
      std::shared_ptr<T> value = activated->Value<T>(key);
      if (value || activated->CacheValue) return value;
      *activated = Feature(LocalValue(key));
      return activated->Value<T>(key);
    }
    std::shared_ptr<T> value = Feature::Make<T>(ToJson(EvaluateAndGetFeatureValue(std::string(key))), key);
    return value ? value : Feature::Make<T>(ToJson(LocalValue(key)), key);
  }
  /// The same for plain numbers and texts.
  template <class T>
  T GetFeatureValueInternalStruct(std::string_view key, Read read = Read::Activated) {
    std::shared_ptr<T> value = GetFeatureValueInternal<T>(key, read);
    return value ? *value : T();
  }

  /// Evaluates all features, in the order that their rules ask for, and keeps the values.
  enum class Print { No, Yes };
  void ActivateFeatures(Print print = Print::No, const std::set<std::string, std::less<>>& skippedKeys = {});

  /// The rules' word on one feature, and the text that reports it. Throws for a rule of the wrong form.
  std::pair<FeatureResult, std::string> EvalFeature(const std::string& key);

  // Experiments.
  /// Where this user ends up. `detail` is filled when chance decides and somebody tracks it.
  ExperimentResult RunExperiment(const Experiment& experiment, VeskUtils::TestDetail& detail);
  /// The same, noted among all results.
  ExperimentResult ProcessExperiment(const Experiment& experiment, VeskUtils::TestDetail& detail);
  using Subscription = std::function<void(const Experiment&, const ExperimentResult&)>;
  /// Hears when the user comes into another variation. The result ends the subscription. Nothing in this game calls it.
  std::function<void()> Subscribe(Subscription callback);
  const std::map<std::string, ExperimentAssignment>& GetAllResults() const { return assignments_; }

  // The service's memory of what it has sent.
  static std::string GetVeskPrefString(std::string_view key);
  static void SetVeskPrefString(std::string_view key, std::string value);
  static bool IsNewAppVersion();
  /// The next request asks for everything.
  static void ForgetLastUpdate();
  /// "android", "ios" or "editor".
  static std::string_view GetPlatform();

  std::string Url;
  int Timeout = 0;
  JsonValue Attributes;               ///< see `VeskAttribute`
  FeatureMap Features;                ///< the game's, overlaid by all that the service has sent
  FeatureMap FetchedStartupFeatures;  ///< the activated values; the game may put others in their place

 private:
  Vesk() = default;

  static Task<> LoadCachedFeatures(std::shared_ptr<Vesk> self);
  static Task<> Fetch(std::shared_ptr<Vesk> self, FeaturesRequest request, FeaturesCallback result);
  static Task<bool> TakeAnswer(std::shared_ptr<Vesk> self, FeaturesRequest request, std::string answer);
  static Task<> PrintFeaturesAndAttributes(std::shared_ptr<Vesk> self);

  static JsonValue LocalValue(std::string_view key);
  JsonValue EvaluateAndGetFeatureValue(const std::string& key, VeskAttribute::Save save = VeskAttribute::Save::Now);
  bool IsReached(const FeatureRule& rule, const std::string& key) const;
  std::string TrackForcedValueChange(const FeatureResult& result, const std::string& key, const std::string& tracker);
  std::vector<std::string> ReorderFeaturesBasedOnTargetRules() const;

  static inline ClassState<std::shared_ptr<Vesk>> instance;

  Context context_;
  std::map<std::string, ExperimentAssignment> assignments_;
  std::map<int, Subscription> subscriptions_;
  int subscriptionCount_ = 0;  ///< that were ever made
  std::set<std::string> featureValueTrackers_;
};

}  // namespace quillon
