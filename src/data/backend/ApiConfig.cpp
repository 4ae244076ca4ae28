/*
 * Builds the servers' addresses from the settings. One check chooses between development and
 * production for both the address and the app key, and it is made anew at each call.
 */
#include "data/backend/ApiConfig.h"

#include <cctype>

#include "config/UtilsVesk.h"
#include "config/VeskClient.h"
#include "engine/Run.h"
#include "engine/core/Text.h"
#include "framework/utils/UtilsData.h"
#include "framework/utils/UtilsGeneral.h"

namespace quillon {

static const Settings& Values() { return Run::Current().Settings(); }

/// Whether the servers in development are asked.
static bool IsInDevelopment() {
  return UtilsGeneral::IsDeviceEditor() || Run::Current().Platform().IsDeveloperBuild ||
         UtilsData::LoadString(VeskClient::PrefsKeyClientKey) == VeskClient::ClientKeyDev();
}

std::string ApiConfig::GetBaseUrl() {
  std::string_view key = IsInDevelopment() ? "api_url_development" : "api_url_production";
  // The later line wins: the new leaderboard backend replaces even localhost. Neither changes
  // which app key is sent.
  if (UtilsGeneral::IsDeviceEditor() && Values().IsOn("api_use_localhost")) key = "api_url_localhost";
  if (UtilsVesk::UseNewLeaderboardBackend()) key = "api_url_new";
  return Values().Text(key);
}

std::string ApiConfig::GetAppKey() {
  return Values().Text(IsInDevelopment() ? "api_app_key_development" : "api_app_key_production");
}

int ApiConfig::LeaderboardLimit() { return int(Values().Number("api_leaderboard_limit", 100)); }

std::string ApiConfig::LeaderboardEndpoint() {
  return JoinText(GetBaseUrl(), "/leaderboard/limit/", LeaderboardLimit());
}

std::string ApiConfig::LeaderboardCountryEndpoint(std::string countryCode) {
  // A slash left in would change the path: "u/s" becomes "us". The letter is taken as unsigned
  // because isalnum is undefined for negative values.
  std::erase_if(countryCode, [](unsigned char letter) { return !std::isalnum(letter); });
  return JoinText(GetBaseUrl(), "/leaderboard/country/", countryCode, "/limit/", LeaderboardLimit());
}

}  // namespace quillon
