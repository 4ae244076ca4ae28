#pragma once
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "events/CommonEvents.h"
#include "events/FirebaseEvents.h"
#include "events/MetaEvents.h"
#include "framework/core/MorvelSubscriber.h"
#include "services/analytics/EventNames.h"
#include "services/analytics/LevelInfoBundle.h"
#include "services/analytics/MyEvent.h"

namespace quillon {

class AnalyticsPlatform;
class NotificationPermissionHandler;
struct AnalyticsEntity;

enum class FirebaseStatus : std::int32_t { WAITING, INIT_SUCCESS, INIT_FAILED };

/// Takes the game's events to their two readers: the maker's own collector, which gets every one, and the analytics
/// platform, which gets them once it has started. Which record of the bus becomes which event is in the catalogue
/// beside this file.
///
/// Each event goes with what is known of the player and the level at that moment. While the level is still being loaded
/// events wait in one queue, and while the platform starts in another; nobody who raises one ever waits.
class FirebaseController : public MorvelSubscriber,
                           public EventNames,
                           public IEventReceiver<CommonEvents::EntitiesLoaded>,
                           public IEventReceiver<FirebaseEvents::ScreenView>,
                           public IEventReceiver<FirebaseEvents::ScreenLoadFinished>,
                           public IEventReceiver<MetaEvents::LevelBundleLoaded> {
 public:
  /// Whether the platform is to hear what each ad pays.
  bool IsFirebaseEnabled = false;

  // The start.
  void Initialize(std::shared_ptr<AnalyticsEntity> analytics);
  /// Once the ad service is up too: consent, the first events, the advertising id, the question about notifications.
  void FinalizeFirebaseInitialization();
  FirebaseStatus Status() const { return status_; }
  bool IsFirebaseInitSuccess() const { return status_ == FirebaseStatus::INIT_SUCCESS; }
  /// Nothing in this game calls it.
  bool IsFirebaseInitFailed() const { return status_ == FirebaseStatus::INIT_FAILED; }
  /// Does something as soon as the platform has started, and never if it can't.
  void WhenInitialized(std::function<void()> action);

  // Events.
  enum class Urgency { Normal, Critical };
  void SendEventToFirebase(MyEvent event, Urgency urgency = Urgency::Normal);
  /// For an event that speaks of the level: it is made when the level is known, and may turn out to be none.
  using EventMaker = std::function<std::optional<MyEvent>(const LevelInfoBundle&)>;
  void SendWithLevel(EventMaker make, Urgency urgency = Urgency::Normal);
  /// To the platform alone, as it stands.
  void LogToPlatform(std::string name, JsonValue parameters);
  static Task<LevelInfoBundle> GetLevelInfo() { return LevelInfo::Fetch(); }

  // The player.
  /// None before the start.
  AnalyticsEntity* Record() const { return analyticsEntity_.get(); }
  /// Nothing for a blank key or value.
  void SetUserProperty(const std::string& key, const std::string& value);

  // Messages from outside.
  void EnableFcmAndGetToken();
  void GetTokenAsync();  ///< nothing in this game calls it
  void OnTokenReceived(const std::string& token);

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  struct Unsent {
    EventMaker Make;
    FirebaseController::Urgency Urgency;
  };

  void OnEvent(CommonEvents::EntitiesLoaded) override;
  void OnEvent(FirebaseEvents::ScreenView e) override;
  void OnEvent(FirebaseEvents::ScreenLoadFinished e) override { ReportSceneLoad(e.Duration); }
  void OnEvent(MetaEvents::LevelBundleLoaded) override { LevelInfo::NoteEndOfBundleLoad(); }

  void SetFirebaseStatus(FirebaseStatus status);
  Task<> MimicFirebaseInitForEditor();
  Task<> ProcessAdvertisingIDAndInitEvents();
  void SendInitEvents();
  void SendScreenView(const std::string& name);
  void ReportSceneLoad(std::int64_t milliseconds);
  bool SendFirstAppLoadTime(std::int64_t milliseconds);
  void SendIosIDFAResponse();
  void SendMissingABEventFix();

  Task<> FetchLevelAndSend();
  void SendUnsent(const LevelInfoBundle& level);
  void Deliver(MyEvent event, Urgency urgency);
  Task<> InitUserProperties(bool firstSession);
  void UpdateProperties(const LevelInfoBundle& level);
  Task<> EnablePush();

  std::shared_ptr<AnalyticsPlatform> platform_;
  std::shared_ptr<AnalyticsEntity> analyticsEntity_;
  std::shared_ptr<NotificationPermissionHandler> notificationPermissionHandler_;
  std::vector<std::unique_ptr<IEventReceiverBase>> catalogue_;

  FirebaseStatus status_ = FirebaseStatus::WAITING;
  std::vector<std::function<void()>> afterStart_;
  std::deque<Unsent> unsent_;
  bool isSending_ = false;                         ///< or waiting for the level in order to
  std::map<std::string, std::string> properties_;  ///< as the platform knows them
  bool isFirstSceneNameWaiting_ = false;
  bool tokenReceived_ = false;
};

}  // namespace quillon
