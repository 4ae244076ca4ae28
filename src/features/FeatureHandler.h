#pragma once
#include <cstdint>
#include <memory>
#include <string>

#include "engine/core/Task.h"
#include "events/kinds/FeatureID.h"
#include "features/FeatureEntity.h"

namespace quillon {

struct FeatureVeskConfig;
struct FireworkRainAssetHolder;

/// What becomes of a round that is over before the next one may begin.
enum class FeatureEndType : std::int32_t {
  GiveRewardsAutomatically,
  WaitForClaimOrCompensate,
  WaitForClaimDoNotCompensate,
};

enum class FeatureState : std::int32_t {
  None,
  Disabled,
  NotEligible,
  NotTime,
  EligibleTeaser,
  TimeTeaser,
  Active,
  Started,
  Finished,
};

struct FeatureRuntimeData {
  FeatureState State = FeatureState::None;
  std::int64_t StartSeconds = 0;  ///< of the round that runs now, since 1970
  std::shared_ptr<quillon::FeatureEntity> FeatureEntity = std::make_shared<quillon::FeatureEntity>();
  std::int32_t WaitingPoints = 0;  ///< that home has yet to show
  // What its content brings.
  std::string FeatureNameAbbreviation;
  std::shared_ptr<const FireworkRainAssetHolder> FireworkRainAssets;

  bool IsActiveOrStarted() const { return State == FeatureState::Active || State == FeatureState::Started; }
};

/// Leads a feature through its rounds. None are known yet.
class FeatureHandler : public OutlivesItsTasks {
 public:
  FeatureHandler(std::shared_ptr<const FeatureVeskConfig> remoteConfig, FeatureEndType /*featureEndType*/)
      : remoteConfig_(std::move(remoteConfig)) {}
  /// One of the game controller's; none for a feature without a handler.
  static FeatureHandler* GetFeatureHandlerWithId(FeatureID id);

  quillon::FeatureRuntimeData FeatureRuntimeData;
  /// Whether it is known if there is anything to show.
  bool ContentInitialized = false;

  Task<> Initialize() {
    ContentInitialized = true;
    co_return;
  }
  Task<> InitializeFeatureOnMeta() { co_return; }
  void UpdateTickSecond() {}
  void IconInitialized(FeatureID /*id*/) {}

 private:
  std::shared_ptr<const FeatureVeskConfig> remoteConfig_;
};

}  // namespace quillon
