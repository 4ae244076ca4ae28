#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "features/FeatureRuntimeData.h"

namespace quillon {

class BasePopup;
class FeatureGenericPopupBase;
enum class FeaturePopupTypeEnum : std::int32_t;
struct PopupOpening;

/// Leads an event that comes and goes, like the streak, through its rounds. Once a second it decides where the feature
/// stands, by the player's level and the feature's clock. It also fetches the feature's content and places its icon.
///
/// The feature itself counts the points and gives the rewards, joins a round, and says when one that is over is
/// settled. Handlers are the game controller's, and live as long as it does.
class FeatureHandler : public OutlivesItsTasks, public std::enable_shared_from_this<FeatureHandler> {
 public:
  FeatureHandler(std::shared_ptr<const FeatureVeskConfig> remoteConfig, FeatureEndType featureEndType)
      : FeatureRuntimeData(std::move(remoteConfig), featureEndType) {}
  /// None for a feature without a handler.
  static FeatureHandler* GetFeatureHandlerWithId(FeatureID id);

  quillon::FeatureRuntimeData FeatureRuntimeData;
  /// Its content has come, or is known not to. Home waits for that.
  bool ContentInitialized = false;

  // For the game controller.
  Task<> Initialize();
  /// Asks home for its icon, if there is something to show.
  Task<> InitializeFeatureOnMeta();
  void UpdateTickSecond();
  void IconInitialized(FeatureID id) { FeatureRuntimeData.IconInitialized(id); }
  /// With none it loads the content by itself. Without content the feature is off.
  void ContentCallback(std::shared_ptr<FeatureContent> downloadedObject);

  /// Looks at level and clock now, without waiting for the next second.
  void ProcessFeatureState();

  // Countdowns; below 0 once the moment has passed.
  /// Nothing in this game calls it.
  std::int64_t GetSecondsBeforeTeaser() const { return FeatureRuntimeData.TeaserStartSeconds() - Now(); }
  std::int64_t GetSecondsBeforeStart() const { return FeatureRuntimeData.StartSeconds - Now(); }
  std::int64_t GetSecondsBeforeEnd() const { return FeatureRuntimeData.EndSeconds - Now(); }

  // Points. Those that wait are for home to show, and are never saved.
  enum class AddWaiting : bool { No, Yes };
  void AddPoints(std::int32_t points, AddWaiting addWaiting);
  void AddWaitingPoints(std::int32_t points);
  void ResetPoints();  ///< nothing in this game calls it
  void ResetWaitingPoints() { FeatureRuntimeData.WaitingPoints = 0; }
  void SetAllEarnedRewardsClaimed();

  // Popups; their templates are in the content.
  static void OpenPopup(const FeatureGenericPopupBase& popupTemplate, const PopupOpening& opening,
                        const std::function<void(BasePopup&)>& callback);
  std::string GetPopupName(FeaturePopupTypeEnum type) const;  ///< nothing in this game calls it

 private:
  std::int64_t Now() const { return FeatureRuntimeData.GetFeatureCurrentTime().value_or(0); }
  FeatureState LevelState() const;
  FeatureState TimeState() const;
  void SetState();
  void CheckLoopFinished();
  Task<> ContentCallbackAsync(std::shared_ptr<FeatureContent> downloadedObject);

  std::int32_t lastSavedLevel_ = 0;  ///< at which the player was last found not eligible
  bool iconInstantiated_ = false;
};

}  // namespace quillon
