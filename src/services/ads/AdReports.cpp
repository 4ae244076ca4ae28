/*
 * Builds the player data that goes out with an ad, and reports a paid impression. The data takes
 * the level from one asynchronous source and the rest from the player's records, so it is put
 * together only after a bounded wait. The impression goes to two receivers with the same
 * parameters, the second built from the first.
 */
#include "services/ads/AdReports.h"

#include "config/vesk/collect/EventCollectorService.h"
#include "data/records/CurrencyEntity.h"
#include "data/records/MetaEntity.h"
#include "data/records/UserEntity.h"
#include "engine/Run.h"
#include "engine/core/json/Json.h"
#include "framework/core/LogManager.h"
#include "services/SDKController.h"
#include "services/analytics/BasicInfo.h"
#include "services/analytics/FirebaseController.h"

namespace quillon {

Task<std::string> GetAdCustomData(std::string trigger, AdKind kind) {
  // Asked before the wait as well, so that a missing player gives the empty answer at once.
  if (!GetBasicInfo()) co_return "";
  const Task<LevelInfoBundle> level = FirebaseController::GetLevelInfo();
  // The limit is in real time because game time almost stands still before an interstitial.
  co_await Until([level, end = Time::RealNow() + 1] { return !level.IsRunning() || Time::RealNow() >= end; });
  // Fetched again, since the records may have changed or gone during the wait. A level task still
  // running at the limit gives an empty text here.
  const std::optional<BasicInfo> player = GetBasicInfo();
  if (!level.IsDone() || !player) co_return "";

  JsonValue data = JsonValue::Object({{"level", std::to_string(player->User->Level)},
                                      {"trigger", trigger},
                                      {"version", Run::Current().Platform().AppVersion},
                                      {"coin_balance", std::to_string(player->Currency->Coins)},
                                      {"star_balance", std::to_string(player->Currency->Stars)},
                                      {"LDS", level.Result().Version},
                                      {"meta_level", std::to_string(player->Meta->MetaLevel)}});
  // Rewarded ads and banners go without this key.
  if (kind == AdKind::Interstitial) data.Set("is_rewarded", "0");
  data.Set("meta_task_max", player->MetaTaskMax);
  co_return ToJson(data);
}

void SendFirebaseAdImpressionEvent(const AdInfo& ad) {
  const JsonValue parameters = JsonValue::Object({{"ad_platform", "AppLovin"},
                                                  {"ad_source", ad.Network},
                                                  {"ad_unit_name", ad.AdUnitId},
                                                  {"ad_format", ad.Format},
                                                  {"value", ad.Revenue},
                                                  {"currency", "USD"}});
  const SDKController* hub = SDKController::Instance();
  if (hub && hub->FirebaseController && hub->FirebaseController->IsFirebaseEnabled) {
    hub->FirebaseController->LogToPlatform("ad_impression", parameters);
  } else {
    LogManager::Log("Firebase events disabled. Not sending ad_imression event with parameters ", ToJson(parameters));
  }
  // The collector hears of the impression even when Firebase is off or its controller is missing.
  std::vector<VeskEventParam> list;
  for (const auto& [key, value] : parameters.Members()) list.emplace_back(key, value);
  EventCollectorService::LogEvent("ad_impression", std::move(list));
}

}  // namespace quillon
