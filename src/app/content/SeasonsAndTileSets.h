#pragma once
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Task.h"
#include "engine/system/web/ContentPacks.h"

namespace quillon {

struct SeasonPassSeasonContent;
struct TileData;
struct VeskSeasonPassItem;

/// The art of seasons and the sets of tile faces. Each is a pack of its own, which is fetched when somebody asks for
/// it, and then stays loaded.
class SeasonsAndTileSets : public OutlivesItsTasks {
 public:
  using Seasons = std::vector<VeskSeasonPassItem>;

  static constexpr const char* SEASONPASS_PREFIX = "season_pass";
  static constexpr const char* TILESET_PREFIX = "tile_sets";
  /// In seconds. Then an older copy will do, and whatever isn't needed at once comes later.
  static constexpr double LongestWait = 5;

  /// The seasons to offer: one that runs, or one whose rewards still wait. The player's record of them is brought up to
  /// date on the way. `enabledSeasonList` gets all that the configuration switches on.
  static Seasons GetAvailableSeasons(Seasons& enabledSeasonList);
  /// The active ones, then the others of the list.
  static Seasons AddUpcomingDownloadRequiredSeasons(Seasons activeSeasons, const Seasons& seasonList);
  /// What can't be had is logged and left out.
  Task<> CheckAndDownloadSeasons(std::optional<Seasons> availableSeasons);
  Task<> DownloadSeasons(Seasons seasons);
  /// None unless it is loaded.
  std::shared_ptr<SeasonPassSeasonContent> GetSeasonPassContent(std::int32_t id) const;
  void SetContentChecked() { contentChecked_ = true; }  ///< nobody asks whether it is

  /// Puts the set that the player has chosen to use. Set 0 came with the game.
  Task<> CheckTileSets();
  /// False for a set that can't be had, or doesn't exist.
  Task<bool> CheckAndDownloadTileSet(std::int32_t index);
  /// None unless it is loaded.
  std::shared_ptr<TileData> GetTileSetContent(std::int32_t index) const;

 private:
  /// Throws when either fails.
  template <class T>
  Task<> DownloadThenLoad(std::string label, std::map<std::int32_t, Content<T>>* handlers, std::int32_t id);

  // A load that has succeeded holds what it has loaded.
  std::map<std::int32_t, Content<SeasonPassSeasonContent>> seasonPassHandlers_;
  std::map<std::int32_t, Content<TileData>> tileSetHandlers_;
  bool contentChecked_ = false;
};

}  // namespace quillon
