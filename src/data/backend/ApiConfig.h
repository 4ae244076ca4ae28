#pragma once
#include <string>
#include <string_view>

namespace quillon {

/// Where the maker's servers are, and with which key the game speaks to them. The settings say both; testers can choose
/// the servers that are in development.
class ApiConfig {
 public:
  static std::string GetBaseUrl();
  static std::string GetAppKey();
  /// How many rows a leaderboard has.
  static int LeaderboardLimit();

  // What can be asked for.
  static std::string ProfileEndpoint() { return GetBaseUrl() + "/user/profile"; }
  static std::string CreateEndpoint() { return GetBaseUrl() + "/user/create"; }
  static std::string SaveEndpoint() { return GetBaseUrl() + "/user/info"; }
  static std::string SocialLoginEndpoint() { return GetBaseUrl() + "/user/social/login"; }
  static std::string SocialLogoutEndpoint() { return GetBaseUrl() + "/user/social/logout"; }
  static std::string ClearEndpoint() { return GetBaseUrl() + "/user/clear"; }  ///< nothing in this game asks it
  static std::string LoginEndpoint() { return GetBaseUrl() + "/user/login"; }
  static std::string ScoreEndpoint() { return GetBaseUrl() + "/user/score/submit"; }
  static std::string UpdateEndpoint() { return GetBaseUrl() + "/user/update"; }
  static std::string LeaderboardCompetitionEndpoint() { return GetBaseUrl() + "/leaderboard/competition/group"; }
  static std::string LeaderboardEndpoint();
  /// The country comes from a server: only its letters and digits count.
  static std::string LeaderboardCountryEndpoint(std::string countryCode);
};

}  // namespace quillon
