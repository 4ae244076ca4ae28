// The run of the game: its start, what the player sees and taps, and the experiments that it takes part in.
#include "data/Game.h"
#include "data/records/CurrencyEntity.h"
#include "data/records/MetaEntity.h"
#include "data/records/UserEntity.h"
#include "data/records/services/AnalyticsEntity.h"
#include "events/SDKEvents.h"
#include "events/kinds/TutorialFinishTrigger.h"
#include "services/analytics/BasicInfo.h"
#include "services/analytics/Catalogue.h"
#include "services/analytics/EventJsonModels.h"

namespace quillon {
namespace {

using Events = FirebaseEvents;

// Empty if either the analytics record or its remote config is missing, so an event can go out
// without a known country.
std::string CountryOf(const AnalyticsEntity* analytics) {
  return analytics && analytics->RemoteConfigEntity ? analytics->RemoteConfigEntity->Country : "";
}

// Reports take one of several ways: straight through Send, after a short delay, once the platform
// has started, or with the level's bundle. Those that run later refer to this object and to the
// controller, so both matter beyond the call that raised the record.
class SessionReports
    : public Reports<SessionReports, Events::ScreenStatus, Events::ClickAction, Events::ObjectShown,
                     Events::ProfilePictureChangeEvent, Events::LeaderboardSignup, Events::WeeklyLeaderboardEnter,
                     Events::RateUsPopupShown, Events::RateUsPrePopupShown, Events::TutorialStarted,
                     Events::TutorialFinished, SDKEvents::SessionSummaryEvent, Events::SplashScreenFirstOpen,
                     SDKEvents::FpsCalculated, Events::VeskFetchResult, Events::DownloadStatus,
                     Events::SessionStartFunnel, Events::ABTestEvent, Events::FeatureValueEnter,
                     Events::PreDefinedAttributes>,
      public OutlivesItsTasks {
 public:
  using Reports::Reports;

  // What the player sees and taps.

  void Report(const Events::ScreenStatus& e) {
    // Closing a screen is reported at once and with its duration; the return keeps it from also
    // being reported as shown.
    if (e.IsDismiss)
      return Send(KeyScreenDismiss, {{"type", e.Name}, {"trigger", e.Trigger}, {"duration", e.Duration}});
    // The delayed report is tied to the controller's life token, since it uses the controller
    // after this call has returned.
    SendPopupStatusEvent(e).Under(analytics_.LifeToken());
  }
  void Report(const Events::ClickAction& e) {
    Send(KeyClickAction, {{"type", EnumName(e.Type)}, {"detail", e.Detail}});
  }
  void Report(const Events::ObjectShown& e) {
    // Dropped if Firebase isn't up yet. Unlike the events that go through SendAfterStart, it isn't
    // handed over to be sent later.
    if (!analytics_.IsFirebaseInitSuccess()) return;
    Send(KeyObjectShown, {{"name", e.Name}, {"type", e.Type}, {"trigger", e.Trigger}});
  }
  void Report(const Events::ProfilePictureChangeEvent& e) {
    Send(KeyProfilePictureChange, {{"pp_selection", e.Index}});
  }
  void Report(const Events::LeaderboardSignup& e) { Send(KeyLeaderboard, {{"leaderboard_name", e.LeaderboardName}}); }
  void Report(const Events::WeeklyLeaderboardEnter& e) { Send(KeyWeeklyLeaderboardEnter, {{"weekly_group", e.Group}}); }
  void Report(const Events::RateUsPopupShown&) { Send(KeyRateUsShown); }
  void Report(const Events::RateUsPrePopupShown& e) { Send(KeyRateUsPrePopupShown, {{"answer", e.Answer}}); }
  void Report(const Events::TutorialStarted& e) {
    Send(KeyTutorialStarted, {{"tutorial_id", e.TutorialNo}, {"feature_id", e.HandlerId}});
  }
  void Report(const Events::TutorialFinished& e) {
    Send(KeyTutorialFinished,
         {{"tutorial_id", e.TutorialNo}, {"feature_id", e.HandlerId}, {"trigger", EnumName(e.Trigger)}});
  }

  // The start and the session.

  void Report(const SDKEvents::SessionSummaryEvent& e) {
    // Only the first summary record gets through. The flag is set before anything is sent, so a
    // second one is ignored even if the first still waits for the start or ends up without an
    // event.
    if (std::exchange(sessionStartEventSent_, true)) return;
    // The record is captured by value because the function may run after this call has ended.
    analytics_.WhenInitialized([this, e] { SendSessionStartEvent(e.LastSessionTime); });
  }

  void Report(const Events::SplashScreenFirstOpen& e) {
    const std::optional<BasicInfo> player = GetBasicInfo();
    if (!player) return;
    // The copied bundle shares ownership of the records, so they stay alive until the level is
    // there. Balances and levels are read at that time, whereas MetaTaskMax and the tile set were
    // already fixed when the bundle was made.
    analytics_.SendWithLevel([=, this](const LevelInfoBundle& level) {
      return MyEvent{KeySplashOpen,
                     {{"splash_duration", e.SplashDuration},
                      {"meta_level", player->Meta->MetaLevel},
                      {"level", player->User->Level},
                      {"coin_balance", player->Currency->Coins},
                      {"star_balance", player->Currency->Stars},
                      {"life_balance", player->Currency->Lives},
                      {"meta_task_max", player->MetaTaskMax},
                      {"is_tester", TesterFlag()},
                      {"last_updated_version", level.Version},
                      {"tile_set", player->TileSet}}};
    });
  }

  void Report(const SDKEvents::FpsCalculated& e) {
    const std::optional<BasicInfo> player = GetBasicInfo();
    // The measurements are held by pointer and may be missing; then, as without a player, nothing
    // is sent.
    if (!player || !e.FpsEntity) return;
    Send(KeyFps, {{"fps_mean", e.FpsEntity->FpsMean},
                  {"fps_min", e.FpsEntity->FpsMin},
                  {"fps_max", e.FpsEntity->FpsMax},
                  {"fps_40_below", e.FpsEntity->FpsBelow40},
                  {"fps_30_below", e.FpsEntity->FpsBelow30},
                  {"fps_20_below", e.FpsEntity->FpsBelow20},
                  {"level", player->User->Level},
                  {"meta_level", player->Meta->MetaLevel},
                  {"coin_balance", player->Currency->Coins},
                  {"star_balance", player->Currency->Stars},
                  {"life_balance", player->Currency->Lives},
                  {"meta_task_max", player->MetaTaskMax}});
  }

  void Report(const Events::VeskFetchResult& e) {
    SendAfterStart(KeyVeskFetchResult, {{"result", e.Result}, {"timeout_duration", e.CustomTimeout}});
  }

  void Report(const Events::DownloadStatus& e) {
    std::vector<EventParam> parameters = {{"download_name", e.DownloadName}, {"trigger", e.Trigger}};
    // Only the end of a download has a time to tell, and it is sent as text. The start goes out
    // with just the name and the trigger.
    if (!e.Start) parameters.emplace_back("total_time", std::to_string(e.DownloadTime));
    SendAfterStart(e.Start ? KeyDownloadStart : KeyDownloadEnd, std::move(parameters));
  }

  void Report(const Events::SessionStartFunnel& e) {
    // The same step goes out as its name and as its number. The rank is the value of the
    // enumerator, so reordering that enum would change what is reported.
    SendAfterStart(KeySessionStartFunnel, {{"step_name", EnumName(e.StepName)},
                                           {"step_rank", std::int32_t(e.StepName)},
                                           {"step_duration", std::to_string(e.StepDuration)},
                                           {"status", EnumName(e.Status)}});
  }

  // Experiments and remote values.

  void Report(const Events::ABTestEvent& e) { WaitAndSendABEvent(analytics_, KeyABTest, e); }

  // Sent even before the player's records are there: the level is then 1 and not left out, and the
  // country may be empty.
  void Report(const Events::FeatureValueEnter& e) {
    const Game& game = PlayedGame();
    Send(KeyFeatureValueEnter, {{"tracker_name", e.TrackerName},
                                {"value_source", e.Source},
                                {"is_tester", e.IsTester ? "True" : "False"},
                                {"level", game.UserEntity ? game.UserEntity->Level : 1},
                                {"country", CountryOf(analytics_.Record())}});
  }

  void Report(const Events::PreDefinedAttributes& e) {
    const std::optional<BasicInfo> player = GetBasicInfo();
    if (!player) return;
    std::vector<EventParam> parameters = {{"level", player->User->Level}};
    // The level comes first and the parameters of whoever raised the record follow in their own
    // order. Without such a list the level goes alone.
    if (e.EventParams) parameters.insert(parameters.end(), e.EventParams->begin(), e.EventParams->end());
    Send(KeyPreDefinedAttributes, std::move(parameters));
  }

 private:
  // Takes the record by value: a coroutine that held a reference would find it gone after the
  // wait.
  Task<> SendPopupStatusEvent(Events::ScreenStatus e) {
    co_await Seconds(0.2);
    Send(KeyScreenShown, {{"type", e.Name}, {"trigger", e.Trigger}, {"detail", e.Detail}});
  }

  /// Not even the collector hears of these unless the platform starts.
  void SendAfterStart(const char* name, std::vector<EventParam> parameters) {
    // The parameters move into the waiting function, but the name stays a bare pointer and has to
    // be a lasting constant.
    analytics_.WhenInitialized([this, name, parameters = std::move(parameters)] {
      // Asked when the function runs, not when it is handed over, because the game may no longer
      // be there by then.
      if (Game::Instance()) Send(name, parameters);
    });
  }

  void SendSessionStartEvent(std::int64_t lastSessionTime) {
    const std::optional<BasicInfo> player = GetBasicInfo();
    // Leaving here keeps the counters as they are, since they are cleared only after the summary
    // has been handed on.
    if (!player || !analytics_.Record()) return;
    AnalyticsEntity& last = *analytics_.Record();
    // The load result is six numbers, a success and a failure each for interstitials, rewarded ads
    // and banners: "5,1,2,0,3,1" means five interstitials loaded and one failed. The show result
    // has only four, as it leaves banners out.
    Send(KeySessionStartSummary,
         {{"meta_level", player->Meta->MetaLevel},
          {"level", player->User->Level},
          {"coin_balance", player->Currency->Coins},
          {"star_balance", player->Currency->Stars},
          {"meta_task_max", player->MetaTaskMax},
          {"is_tester", TesterFlag()},
          {"last_session_duration", lastSessionTime},
          {"last_session_level_start_count", last.LastSessionLevelStart},
          {"last_session_level_win_count", last.LastSessionLevelWin},
          {"last_session_level_fail_count", last.LastSessionLevelFail},
          {"last_session_interstitial_count", last.LastSessionInterstitial},
          {"last_session_rewarded_count", last.LastSessionRewarded},
          {"last_session_banner_count", last.LastSessionBanner},
          {"ad_load_result",
           JoinText(last.InterstitialLoadSuccess, ",", last.InterstitialLoadFail, ",", last.RewardedLoadSuccess, ",",
                    last.RewardedLoadFail, ",", last.BannerLoadSuccess, ",", last.BannerLoadFail)},
          {"ad_show_result", JoinText(last.InterstitialShowSuccess, ",", last.InterstitialShowFail, ",",
                                      last.RewardedShowSuccess, ",", last.RewardedShowFail)},
          {"booster_balances", EventBoosterJsonModel{.User = player->User.get(), .IgnorePlusOne = true}.ToString()},
          {"tile_set", player->TileSet}});
    // Has to come after Send: the parameters are built from these very counters, and clearing
    // first would report an empty session.
    last.ClearLastSession();
  }

  // Lives only as long as this receiver and isn't saved, so the next run sends a summary again.
  bool sessionStartEventSent_ = false;
};

}  // namespace

// Nothing is kept for later here: without the player's records the event is dropped. The tester
// flag comes from the test itself and goes out as "True" or "False", not as the number that
// TesterFlag gives.
void WaitAndSendABEvent(FirebaseController& analytics, const char* eventName, FirebaseEvents::ABTestEvent test) {
  const std::optional<BasicInfo> player = GetBasicInfo();
  if (!player) return;
  analytics.SendEventToFirebase({eventName,
                                 {{"name", test.TestName},
                                  {"group", test.TestGroup},
                                  {"is_tester", test.IsTester ? "True" : "False"},
                                  {"level", player->User->Level},
                                  {"country", CountryOf(analytics.Record())},
                                  {"variant_id", test.TestVariant}}},
                                FirebaseController::Urgency::Critical);
}

// The caller owns the receiver and has to keep the controller alive for longer than it.
std::unique_ptr<IEventReceiverBase> MakeSessionReports(FirebaseController& analytics) {
  return std::make_unique<SessionReports>(analytics);
}

}  // namespace quillon
