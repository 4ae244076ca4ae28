/*
 * Turns game events into milestones and ad revenue for the attribution service. OnCreated fetches
 * the service, Initialize configures and starts it, and from then on the event handlers report
 * levels, ads and days of return. What was already sent is kept in the shared AnalyticsEntity,
 * which is saved after changes so that days and revenue targets aren't repeated in a later run.
 * Most names pass through SendMilestone, which adds the first-session and first-day flags.
 */
#include "services/attribution/AppsflyerController.h"

#include <algorithm>

#include "config/RemoteValues.h"
#include "config/VeskClient.h"
#include "data/assets/MainAssetHolder.h"
#include "data/persistence/SaveManager.h"
#include "data/records/services/AnalyticsEntity.h"
#include "engine/Run.h"
#include "engine/core/Presence.h"
#include "framework/core/LogManager.h"
#include "framework/utils/UtilsDate.h"
#include "framework/utils/UtilsGeneral.h"
#include "outside/OutsideServices.h"
#include "services/SDKController.h"
#include "services/attribution/PurchaseConnector.h"

namespace quillon {

// Compared with full 24-hour spans since the first session, not with calendar dates.
constexpr std::int64_t RetentionDays[] = {1, 2, 3, 4, 5, 6, 7, 14, 30};
// Must stay ascending, since SendRevenueTargets stops at the first target not reached. Its saved
// index also refers to positions in this list.
constexpr std::int32_t RevenueTargets[] = {10, 20, 30, 40, 50, 100, 150, 200, 300, 400, 500};  // in cents
// Must stay ascending for the binary search in the FirstAdSeen handler.
constexpr std::int32_t FirstAdSteps[] = {50, 75, 100, 150, 200, 250, 300};  // dollars for a thousand such ads
constexpr std::int32_t MostAdsReported = 20;                                // of one kind in a session

// The start.

void AppsflyerController::OnCreated() {
  // Has to run before Initialize or an event arrives, as those use service_ without checking it.
  MorvelSubscriber::OnCreated();
  service_ = OutsideServices::Current().Attribution;
}

/// Logs what the service tells, and keeps it if there is a place for it.
static Attribution::Notice Heard(const char* name, Ref<AppsflyerController> self = {},
                                 AppsflyerController::Values AppsflyerController::* place = nullptr) {
  // Without self and place the notice is only logged. With them the map is emptied first, so no
  // key of an earlier notice lingers. Texts are stored as they are and other values as JSON text,
  // so a number 5 becomes "5".
  return [=](const std::string& text) {
    LogManager::Log("Appsflyer ", name, " : ", text);
    if (!self) return;
    AppsflyerController::Values& values = (*self).*place = {};
    const JsonValue data = FromJson<JsonValue>(text, {.Source = name}).value_or(nullptr);
    for (const auto& [key, value] : data.Members()) {
      values[key] = value.Kind() == JsonKind::Text ? std::string(value.Text()) : ToJson(value);
    }
  };
}

void AppsflyerController::Initialize(std::shared_ptr<AnalyticsEntity> analytics) {
  // Kept even where the service doesn't start, because the ad handlers still update and save it.
  analyticsEntity_ = std::move(analytics);
  if (!UtilsGeneral::IsSupportedPlatform()) return;
  const bool isTester = VeskClient::IsTester();
  service_->SetDebug(isTester);

  const auto assets = MainAssetHolder::GetMainAssetHolder();
  // Picks the settings by game: "attribution_key" becomes "attribution_key_brastow" for that one.
  // When no assets are loaded, the plain names are used.
  const char* game = assets && assets->GetGameName() == GameName::Brastow ? "_brastow" : "";
  const Settings& settings = Run::Current().Settings();
  service_->Initialise({.DeveloperKey = settings.Text(JoinText("attribution_key", game)),
                        .AppId = settings.Text(JoinText("attribution_app_", UtilsGeneral::GetPlatformName(), game)),
                        .UserId = SDKController::GetDeviceUniqueIdentifier(),
                        .ConversionFound = Heard("onConversionDataSuccess", this, &AppsflyerController::ConversionData),
                        .ConversionFailed = Heard("onConversionDataFail"),
                        .OpeningFound = Heard("onAppOpenAttribution", this, &AppsflyerController::AttributionData),
                        .OpeningFailed = Heard("onAppOpenAttributionFailure")});
  InitializePurchaseConnector(*service_, isTester);
  service_->Start();
  // Comes after Start, and covers a day that has been reached since the previous run.
  SendRetentionEvents();
}

void AppsflyerController::ArrangeSDKStatus(bool stop) { service_->SetStopped(stop); }

void AppsflyerController::SendMilestone(const std::string& name) {
  // Without a record both flags are sent as "0".
  const AnalyticsEntity* record = analyticsEntity_.get();
  const bool isFirstDay = record && UtilsDate::IsDifferenceLessThanHours(24, record->FirstSessionStart);
  service_->LogEvent(name, {{"is_first_session", record && record->IsFirstSession ? "1" : "0"},
                            {"is_first_day", isFirstDay ? "1" : "0"}});
}

// Days and levels.

void AppsflyerController::SendRetentionEvents() {
  if (!analyticsEntity_) return;
  std::vector<std::int64_t>& sent = analyticsEntity_->RetentionSentDayList;
  const std::int64_t elapsed = UtilsDate::CurrentMillisecondUtc() - analyticsEntity_->FirstSessionStart;
  // Whole days only: 47 hours after the first session is day 1, and 48 hours is day 2. Day 0 isn't
  // in RetentionDays, so nothing is sent on the first day.
  const std::int64_t day = elapsed / UtilsDate::OneDayInMilliSeconds;
  if (!std::ranges::count(RetentionDays, day) || std::ranges::count(sent, day)) return;
  service_->LogEvent(JoinText("retention_day_", day), {});
  sent.push_back(day);

  // On day 3 this needs days 1 and 2 in the sent list; if day 2 was missed, only retention_day_3
  // goes out. Day 1 has no earlier day to check and is left out.
  bool cameEveryDay = day >= 2;
  for (std::int64_t before = 1; before < day; ++before) cameEveryDay &= std::ranges::count(sent, before) > 0;
  if (cameEveryDay) service_->LogEvent(JoinText("returning_day_", day), {});
  SaveManager::SaveAnalyticsEntity(analyticsEntity_);
}

/// A player who leaves the game open for days comes back to it without a start, and after a night's sleep of the device
/// even without the end of a pause. It is no coming back while nobody is there.
void AppsflyerController::OnEvent(CommonEvents::UpdateTickSecond) {
  // The platform is checked here because SendRetentionEvents itself only looks for a record.
  // Repeating this each second is harmless, as a day already in the sent list ends the call early.
  if (UtilsGeneral::IsSupportedPlatform() && !Presence::IsAlone()) SendRetentionEvents();
}

void AppsflyerController::OnEvent(CommonEvents::LevelAdvanced e) {
  service_->LogEvent("af_level_achieved", {{"af_level", std::to_string(e.Level)}});
  // The level event above goes out for each advance, but the milestone only for levels listed in
  // the remote config, and not at all without that config.
  const auto config = Remote<VeskAppsflyerConfig>();
  if (!config || !std::ranges::count(config->eventsToSend.levelCompleted, e.Level)) return;
  LogManager::Log("Appsflyer Level Complete : ", e.Level);
  SendMilestone(JoinText("level_completed_", e.Level));
}

// Ads.

struct AppsflyerController::AdKindReport {
  // Member pointers let ReportPaidAd serve both kinds of ad: Impressions is only read there,
  // Revenue is added to.
  const char* Prefix;
  std::int32_t AnalyticsEntity::* Impressions;
  double AnalyticsEntity::* Revenue;
};

void AppsflyerController::OnEvent(SDKEvents::InterstitialShown e) {
  ReportPaidAd({"interstitial_shown_", &AnalyticsEntity::SessionInterstitialImpression,
                &AnalyticsEntity::InterstitialRevenueUsd},
               e.AdNetwork, e.Revenue, e.LifetimeRevenue);
}

void AppsflyerController::OnEvent(SDKEvents::RewardedAdShown e) {
  ReportPaidAd({"rewarded_shown_", &AnalyticsEntity::SessionRewardedImpression, &AnalyticsEntity::RewardedRevenueUsd},
               e.AdNetwork, e.Revenue, e.LifetimeRevenue);
}

void AppsflyerController::ReportPaidAd(const AdKindReport& kind, const std::string& network, double revenue,
                                       double lifetimeRevenue) {
  // A blank network only skips the revenue report; targets, milestones and the record are still
  // handled.
  if (IsBlank(network)) {
    LogManager::LogWarning("AppsflyerController SendAllAdRevenue monetization network is empty");
  } else {
    service_->LogAdRevenue({.Network = network,
                            .Mediation = "AppLovin",
                            .Currency = "USD",
                            .Revenue = revenue,
                            .Extra = {{"af_quantity", "1"}}});
  }
  if (!analyticsEntity_) return;
  SendRevenueTargets(lifetimeRevenue);
  const std::int32_t impressions = (*analyticsEntity_).*kind.Impressions;
  // The count is included in the name, as in "rewarded_shown_3". The twentieth ad is still
  // reported, the next one isn't.
  if (impressions <= MostAdsReported) SendMilestone(JoinText(kind.Prefix, impressions));
  (*analyticsEntity_).*kind.Revenue += revenue;
  SaveManager::SaveAnalyticsEntity(analyticsEntity_);
}

void AppsflyerController::SendRevenueTargets(double lifetimeRevenue) {
  AnalyticsEntity& record = *analyticsEntity_;
  // Revenue is in dollars and targets in cents: 0.35 reaches 10, 20 and 30, then stops at 40 with
  // the index at 2. The next call starts again at that last reached target, so the sent list is
  // needed to keep it from going out twice. Saving is left to ReportPaidAd.
  for (std::int32_t index = std::max(record.AdTotalRevenueIndex, 0); index < std::ssize(RevenueTargets); ++index) {
    const std::int32_t target = RevenueTargets[index];
    if (lifetimeRevenue * 100 < target) break;
    record.AdTotalRevenueIndex = index;
    if (std::ranges::count(record.SentRevenueTargets, target)) continue;
    record.SentRevenueTargets.push_back(target);
    SendMilestone(JoinText("ad_rev_", target));
  }
}

void AppsflyerController::OnEvent(MetaEvents::FirstAdSeen e) {
  // Finds the highest step below the revenue of a thousand such ads: 0.12 gives 120, so the name
  // ends in 100. At 50 or less nothing is sent, and above 300 the step stays 300.
  const auto above = std::ranges::lower_bound(FirstAdSteps, e.Revenue * 1000);
  if (above == std::begin(FirstAdSteps)) return;
  SendMilestone(JoinText(e.Rewarded ? "rewarded_firstcpm_" : "interstitial_firstcpm_", *std::prev(above)));
}

}  // namespace quillon
