/*
 * Decides what value each feature has for this user. `ActivateFeatures` sorts the features by the
 * order in their rules and evaluates them one by one; `EvalFeature` walks a feature's rules until
 * one gives a forced value or an experiment that takes the user in, and otherwise falls back to
 * the game's value. Experiments pick a variation by hashing the user with the experiment's key. On
 * the way, trackers are written as attributes, assignments are remembered and callbacks are told
 * of changes. A rule that throws costs only its own feature, which then gets the local value.
 */
#include "config/vesk/Vesk.h"
#include "config/vesk/features/Utilities.h"
#include "config/vesk/helper/VeskExceptionHandler.h"
#include "config/vesk/helper/VeskLogger.h"
#include "engine/core/ParseNumber.h"

// How the library finds the value of a feature for this user.

namespace quillon {
namespace {

/// An attribute as the text that tells users apart; empty when there is none.
std::string GetHashValue(const JsonValue& attributes, std::string_view name) {
  return Utilities::TextOf(attributes[name]);
}

/// An index that the experiment doesn't have stands for a user who takes no part.
ExperimentResult GetExperimentResult(const Experiment& experiment, std::int64_t index, const JsonValue& attributes) {
  const JsonValue::ItemList& variations = experiment.Variations.Items();
  // With variations [A, B], index 1 gives B. Index -1 or 2 gives A, but with `InExperiment` false,
  // so callers have to check that before they use the value.
  const bool isIn = index >= 0 && index < std::ssize(variations);
  const std::int32_t id = isIn ? std::int32_t(index) : 0;
  return {.InExperiment = isIn,
          .VariationId = id,
          .Value = variations.empty() ? JsonValue() : variations[std::size_t(id)],
          .HashAttribute = experiment.HashAttribute,
          .HashValue = GetHashValue(attributes, experiment.HashAttribute)};
}

/// The place that a feature's rules ask for among all others: {"custom_order": {"$ne": 3}}. The condition itself holds
/// for everybody.
std::int32_t OrderOf(const std::string& key, const Feature& feature) {
  // Stays 0 without such a condition. The last readable one wins: rules with 3 and then 5 give 5.
  // One without "$ne" counts as 0, and a text that is no number is reported and changes nothing.
  std::int32_t order = 0;
  for (const FeatureRule& rule : feature.Rules) {
    const JsonValue* place = rule.Condition.Find(VeskAttribute::CUSTOM_ORDER);
    if (!place) continue;
    const std::string text = place->Find("$ne") ? Utilities::TextOf((*place)["$ne"]) : "0";
    if (auto number = ParseNumber<std::int32_t>(text)) {
      order = *number;
    } else {
      VeskExceptionHandler::LogFirebaseEvent(VeskSDKErrorName::ProcessFeatureConditions,
                                             JoinText(key, ": \"", text, "\" is no order"));
    }
  }
  return order;
}

}  // namespace

std::pair<FeatureResult, std::string> Vesk::EvalFeature(const std::string& key) {
  const Feature* feature = Features.Find(key);
  if (!feature) return {{.Source = VeskUtils::FeatureSourceUnknown}, ""};

  // The order of the rules matters, as the first one that yields a value ends the search. A rule
  // without a condition is open to everybody.
  for (const FeatureRule& rule : feature->Rules) {
    if (!rule.Condition.IsNull() && !Utilities::EvalCondition(Attributes, rule.Condition)) continue;
    if (!rule.Force.IsNull()) {
      // A user outside the coverage isn't done with the feature; the next rules still get their
      // chance.
      if (!IsReached(rule, key)) continue;
      FeatureResult result{
          .Value = rule.Force, .Source = VeskUtils::FeatureSourceForce, .Description = rule.Description};
      return {result, TrackForcedValueChange(result, key, rule.Description)};
    }
    if (rule.Variations.IsNull()) continue;

    VeskUtils::TestDetail detail;
    // Without a key of its own, the experiment goes by the feature's key, which then also feeds
    // the hash and names the assignment.
    const Experiment experiment{rule.Key.empty() ? key : rule.Key,
                                rule.Variations,
                                rule.Weights,
                                rule.Coverage,
                                rule.Namespace,
                                rule.HashAttribute};
    ExperimentResult variation = ProcessExperiment(experiment, detail);
    // Left out here means on to the next rule, not the first variation that the result carries.
    if (!variation.InExperiment) continue;
    FeatureResult result{.Value = variation.Value,
                         .Source = VeskUtils::FeatureSourceExperiment,
                         .Experiment = experiment,
                         .ExperimentResult = variation};
    // `RunExperiment` fills the detail only when chance has decided and a tracking callback is
    // set.
    return {result, TrackForcedValueChange(result, key, detail.TestName)};
  }

  if (!HasFeature(key)) return {{.Source = VeskUtils::FeatureSourceUnknown}, ""};
  FeatureResult result{.Value = LocalValue(key), .Source = VeskUtils::FeatureSourceDefaultValue};
  return {result, TrackForcedValueChange(result, key, "local")};
}

bool Vesk::IsReached(const FeatureRule& rule, const std::string& key) const {
  // Full coverage needs no hash, so it also reaches users who lack the hash attribute. Below that
  // they are left out.
  if (rule.Coverage >= 1) return true;
  const std::string user = GetHashValue(Attributes, rule.HashAttribute);
  // The key is part of the hash, so that one user can fall differently for two features. The limit
  // counts as inside: coverage 0.25 takes in a hash of 0.25 but not one of 0.5.
  return !user.empty() && Utilities::Hash(user + key) <= rule.Coverage;
}

ExperimentResult Vesk::RunExperiment(const Experiment& experiment, VeskUtils::TestDetail& detail) {
  const auto count = std::int32_t(experiment.Variations.Items().size());
  auto variation = [&](std::int64_t index) { return GetExperimentResult(experiment, index, Attributes); };
  constexpr int nobody = -1;
  if (count < 2 || !context_.Enabled) return variation(nobody);
  // An override in the address comes before all checks on the user, even for an inactive
  // experiment. One out of range is ignored, and the normal path goes on.
  if (const auto asked = QueryOverride(Url, experiment.Key); asked && *asked >= 0 && *asked < count) {
    return variation(*asked);
  }
  // The index isn't checked here. One that the experiment doesn't have makes the user a
  // non-participant, and chance isn't asked any more.
  if (const JsonValue* forced = context_.ForcedVariations.Find(experiment.Key)) return variation(forced->Integer());

  const std::string user = GetHashValue(Attributes, experiment.HashAttribute);
  if (!experiment.Active || user.empty()) return variation(nobody);
  if (experiment.Namespace && !Utilities::InNamespace(user, *experiment.Namespace)) return variation(nobody);
  if (!experiment.Condition.IsNull() && !Utilities::EvalCondition(Attributes, experiment.Condition)) {
    return variation(nobody);
  }
  // A negative result means that the hash fell into no bucket, as can happen when the coverage is
  // below 1.
  const std::int32_t chosen =
      BucketRange::Choose(Utilities::Hash(user + experiment.Key),
                          BucketRange::Of(std::size_t(count), experiment.Coverage, experiment.Weights));
  // A forced variation holds only for users whom chance let in, and it is returned without
  // `HashUsed` and without tracking.
  if (chosen >= 0 && experiment.Force) return variation(*experiment.Force);
  // QA mode stops only the choice by chance; overrides and forced variations have returned by now.
  if (chosen < 0 || context_.QaMode) return variation(nobody);

  ExperimentResult result = variation(chosen);
  result.HashUsed = true;
  if (context_.ExperimentTrackingCallback) {
    using Status = VeskUtils::TestEnterStatus;
    detail = VeskAttribute::SetAbTest(experiment.Key, result.VariationId, result.Value);
    // Evaluating again with the same outcome stays silent. Only a first entry or a changed
    // variation reaches the callback.
    const bool isNews = detail.TestEnterStatus == Status::NEW_ENTER || detail.TestEnterStatus == Status::UPDATE;
    if (isNews) context_.ExperimentTrackingCallback(detail);
  }
  return result;
}

ExperimentResult Vesk::ProcessExperiment(const Experiment& experiment, VeskUtils::TestDetail& detail) {
  ExperimentResult result = RunExperiment(experiment, detail);
  auto known = assignments_.find(experiment.Key);
  // Same participation and same variation as last time: subscribers hear nothing. A first result
  // counts as a change even if the user takes no part.
  if (known != assignments_.end() && known->second.Result.InExperiment == result.InExperiment &&
      known->second.Result.VariationId == result.VariationId) {
    return result;
  }
  assignments_[experiment.Key] = {experiment, result};
  // Goes through a copy, so that a callback may subscribe or unsubscribe. One that is removed
  // during the round is still called in it.
  for (const auto& [id, callback] : std::map(subscriptions_)) {
    // A subscriber that throws doesn't keep the others from hearing.
    try {
      callback(experiment, result);
    } catch (const std::exception& error) {
      VeskExceptionHandler::LogFirebaseEvent(VeskSDKErrorName::ProcessExperiment, error.what());
    }
  }
  return result;
}

std::function<void()> Vesk::Subscribe(Subscription callback) {
  // Ids are not used twice, so ending an old subscription can't remove a newer one.
  const int id = subscriptionCount_++;
  subscriptions_[id] = std::move(callback);
  // The weak pointer lets the returned function outlive the library; it then does nothing.
  return [self = std::weak_ptr(*instance), id] {
    if (auto vesk = self.lock()) vesk->subscriptions_.erase(id);
  };
}

std::string Vesk::TrackForcedValueChange(const FeatureResult& result, const std::string& key,
                                         const std::string& tracker) {
  if (!context_.ForcedValueTrackingCallback) return "";
  const std::string attribute = std::string(VeskAttribute::FEATURE_VALUE_PREFIX) + key;
  // The attribute remembers the last tracker of this feature, so the callback hears of a value's
  // origin only when it changes. An empty tracker is not reported.
  if (!tracker.empty() && GetHashValue(Attributes, attribute) != tracker) {
    VeskAttribute::SetAttribute(attribute, tracker, VeskAttribute::Save::Later);
    context_.ForcedValueTrackingCallback({key, tracker, std::string(result.Source)});
  }
  // Feature "shop" from the local value gives "shop_local"; variation 1 of test "price" gives
  // "shop_price_1".
  std::string text = key + "_" + tracker;
  if (result.ExperimentResult) text += JoinText("_", result.ExperimentResult->VariationId);
  return text;
}

JsonValue Vesk::EvaluateAndGetFeatureValue(const std::string& key, VeskAttribute::Save save) {
  try {
    auto [result, tracker] = EvalFeature(key);
    // A result that isn't on leaves no tracker and gives way to the local value below.
    if (result.IsOn()) {
      featureValueTrackers_.insert(tracker);
      // The whole set is written each time, so trackers from earlier evaluations stay in the list.
      VeskAttribute::SetAttribute(VeskAttribute::FEATURE_VALUE_TRACKERS,
                                  JsonValue::List({featureValueTrackers_.begin(), featureValueTrackers_.end()}), save);
      return std::move(result.Value);
    }
  } catch (const std::exception& error) {
    // One mistake at the service must not cost more than this one value.
    VeskLogger::LogWarningAll("The rules of ", key, " are wrong: ", error.what());
    VeskExceptionHandler::LogFirebaseEvent(VeskSDKErrorName::GetFeatureValueInternal, error.what());
  }
  return LocalValue(key);
}

std::vector<std::string> Vesk::ReorderFeaturesBasedOnTargetRules() const {
  // The map sorts by order, lowest first, and equal orders keep the sequence of `Features`. With a
  // at 5, b at 0 and c at 5 the result is b, a, c.
  std::map<std::int32_t, std::vector<std::string>> keysByOrder;
  for (const auto& [key, feature] : Features) keysByOrder[OrderOf(key, feature)].push_back(key);
  std::vector<std::string> ordered;
  for (const auto& [order, keys] : keysByOrder) ordered.insert(ordered.end(), keys.begin(), keys.end());
  return ordered;
}

void Vesk::ActivateFeatures(Print print, const std::set<std::string, std::less<>>& skippedKeys) {
  // Until the loop reaches a key, `GetFeatureValueInternal` finds nothing activated for it and
  // calculates the value instead.
  FetchedStartupFeatures.Clear();
  VeskLogger::Log("ActivateFeatures called");
  for (const std::string& key : ReorderFeaturesBasedOnTargetRules()) {
    if (skippedKeys.contains(key)) {
      VeskLogger::Log("Remote value skipped for feature: ", key);
      FetchedStartupFeatures[key] = Feature(LocalValue(key));
    } else {
      // Saving is put off for each feature and done once after the loop.
      FetchedStartupFeatures[key] = Feature(EvaluateAndGetFeatureValue(key, VeskAttribute::Save::Later));
    }
  }
  VeskAttribute::SaveAttributes();
  if (print == Print::Yes) PrintFeaturesAndAttributes(*instance);
}

Task<> Vesk::PrintFeaturesAndAttributes(std::shared_ptr<Vesk> self) {
  // The values may be activated anew meanwhile.
  std::vector<std::string> keys;
  for (const auto& [key, feature] : self->FetchedStartupFeatures) keys.push_back(key);
  for (const std::string& key : keys) {
    if (const Feature* feature = self->FetchedStartupFeatures.Find(key)) {
      VeskLogger::Log("feature: ", key, " value: ", feature->ValueText());
    }
    // One feature a frame spreads the work of writing out long values. The keys were copied first
    // because the map can change during the wait.
    co_await NextFrame();
  }
  for (std::string_view name :
       {VeskAttribute::TEST_ENTERED_NAMES, VeskAttribute::TEST_ENTERED_VALUES, VeskAttribute::INSTALL_VERSION,
        VeskAttribute::APP_VERSION, VeskAttribute::USER_ID, VeskAttribute::INSTALL_DATE, VeskAttribute::COUNTRY,
        VeskAttribute::FEATURE_VALUE_TRACKERS}) {
    VeskLogger::Log("Predefined Attribute ", name, " ", Utilities::TextOf(self->Attributes[name]));
  }
}

}  // namespace quillon
