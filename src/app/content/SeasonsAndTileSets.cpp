/*
 * Brings the packs of seasons and tile sets to the device and keeps them loaded, in one map for
 * each kind, keyed by id. Both kinds pass through DownloadThenLoad, which downloads only what is
 * outstanding. For seasons, GetAvailableSeasons first brings the saved state in line with the
 * configuration, and CheckAndDownloadSeasons then fetches what a list still lacks; for tile sets
 * the player's choice gives the index. Failures of a pack are caught and logged by the callers of
 * DownloadThenLoad, so one missing pack doesn't stop the rest.
 */
#include "app/content/SeasonsAndTileSets.h"

#include <algorithm>

#include "app/content/DownloadProgress.h"
#include "config/models/events/VeskSeasonPassConfig.h"
#include "data/Game.h"
#include "data/assets/SeasonPassSeasonContent.h"
#include "data/assets/TileData.h"
#include "data/persistence/SaveManager.h"
#include "data/records/UserEntity.h"
#include "data/records/shop/SeasonPassEntity.h"
#include "engine/Run.h"
#include "engine/core/Time.h"
#include "framework/core/LogManager.h"

namespace quillon {

static Task<> Download(std::string label) {
  ContentPacks& packs = Run::Current().ContentPacks();
  // Measured before the download, as afterwards nothing would be outstanding. For example,
  // 3,145,728 bytes give 3 MB.
  const double megabytes = double(packs.DownloadSize({label})) / (1 << 20);
  const DownloadReport report(label, DownloadType::Background);
  LogManager::Log("Download of ", label, " started.");
  const ContentOperation download = packs.Download({label});
  co_await download.Wait();
  LogManager::Log("Download of ", label, " completed with success, ", megabytes, " MB.");
  report.Finish();
}

template <class T>
Task<> SeasonsAndTileSets::DownloadThenLoad(std::string label, std::map<std::int32_t, Content<T>>* handlers,
                                            std::int32_t id) {
  ContentPacks& packs = Run::Current().ContentPacks();
  if (packs.DownloadSize({label}) > 0) {
    // Asked before the download begins, since that may change the answer. Without an older copy
    // there is nothing to show, so the wait has no limit and a failure goes to the caller. With
    // one, the wait ends after LongestWait at the latest, and what is on the device is loaded; a
    // failed update isn't rethrown, because only IsDone is asked.
    const bool hasOlderCopy = packs.IsOnDevice(label);
    const Task<> download = Download(label);
    if (!hasOlderCopy) co_await download;
    const double latest = Time::RealNow() + LongestWait;
    co_await Until([download, latest] { return download.IsDone() || Time::RealNow() > latest; });
  }
  // The entry is made before the load has ended, so its presence alone doesn't prove that the
  // content is there. A caller that goes by presence has to erase it after a failure.
  const Content<T> load = (*handlers)[id] = packs.Load<T>(label);
  co_await load.Wait();
}

// Seasons.

static std::string SeasonLabel(std::int32_t id) { return JoinText(SeasonsAndTileSets::SEASONPASS_PREFIX, "_", id); }

/// Whether the player has anything to do in it. A season that is over ends here, or begins anew.
static bool SettleSeason(SeasonPassItemEntity& saved) {
  if (saved.SetAndCheckIfInterval() || (saved.IsFinished && !saved.Removed)) return true;
  if (saved.CountUnclaimedRewards(nullptr, WaitingPoints::Counted) == 0) {
    if (!saved.IsIdle()) saved.ResetSeason();  // between two rounds there is nothing to clear, and nothing to save
    return false;
  }
  // Rewards are still unclaimed, so the season stays available as finished. From the next call on,
  // the test at the top lets it through until Removed is set.
  saved.IsFinished = true;
  SaveManager::SaveSeasonPassEntity();
  return true;
}

// Gives two answers: the parameter receives the season that is switched on, and the result holds
// it only if the player has something to do in it. The parameter is filled before the saved data
// is looked at, so without that data it holds the season while the result is empty.
SeasonsAndTileSets::Seasons SeasonsAndTileSets::GetAvailableSeasons(Seasons& enabledSeasonList) {
  enabledSeasonList.clear();
  const auto config = VeskSeasonPassConfig::GetSeasonConfig();
  if (!config || !config->SeasonPassItem.IsOn()) return {};
  const VeskSeasonPassItem& season = config->SeasonPassItem;  // the configuration knows one at a time
  enabledSeasonList = {season};

  const Game& game = PlayedGame();
  if (!game.SeasonPassEntity) return {};
  game.SeasonPassEntity->SettleOthers(season.ID);
  std::shared_ptr<SeasonPassItemEntity> saved = game.SeasonPassEntity->GetSeason(season.ID);
  if (!saved) {
    saved = game.SeasonPassEntity->AddSeason(*season.JsonData, /*showEligible=*/false);
    SaveManager::SaveSeasonPassEntity();
  }
  return SettleSeason(*saved) ? enabledSeasonList : Seasons();
}

// Joins both lists by id, the active ones first: {7} and {7, 8} give {7, 8}. The list is taken by
// value, so the caller's own stays as it was.
SeasonsAndTileSets::Seasons SeasonsAndTileSets::AddUpcomingDownloadRequiredSeasons(Seasons activeSeasons,
                                                                                   const Seasons& seasonList) {
  for (const VeskSeasonPassItem& season : seasonList) {
    if (!std::ranges::count(activeSeasons, season.ID, &VeskSeasonPassItem::ID)) activeSeasons.push_back(season);
  }
  return activeSeasons;
}

Task<> SeasonsAndTileSets::CheckAndDownloadSeasons(std::optional<Seasons> availableSeasons) {
  // No list at all isn't the same as an empty one: the first marks the content as checked, the
  // second merely finds nothing required and returns.
  if (!availableSeasons) co_return SetContentChecked();
  // A pack can be on the device without being loaded in this run, so a missing handler counts as
  // much as missing bytes.
  auto isRequired = [this](const VeskSeasonPassItem& season) {
    return Run::Current().ContentPacks().DownloadSize({SeasonLabel(season.ID)}) > 0 ||
           !seasonPassHandlers_.contains(season.ID);
  };
  if (std::ranges::none_of(*availableSeasons, isRequired)) co_return;
  LogManager::Log("Seasons have to be downloaded: ", availableSeasons->size());
  co_await DownloadSeasons(*availableSeasons);
}

// The list is taken by value because the coroutine is suspended between seasons, when a reference
// to the caller's list might no longer hold.
Task<> SeasonsAndTileSets::DownloadSeasons(Seasons seasons) {
  for (const VeskSeasonPassItem& season : seasons) {
    if (seasonPassHandlers_.contains(season.ID)) continue;
    // Caught for each season separately, so that the next still gets its turn.
    try {
      co_await DownloadThenLoad(SeasonLabel(season.ID), &seasonPassHandlers_, season.ID);
    } catch (const std::exception& failure) {
      seasonPassHandlers_.erase(season.ID);  // the next call tries again
      LogManager::LogWarning("Season ", season.ID, " can't be shown without its pack: ", failure.what());
    }
  }
}

std::shared_ptr<SeasonPassSeasonContent> SeasonsAndTileSets::GetSeasonPassContent(std::int32_t id) const {
  // Looked up with find, because operator[] would add an empty entry that contains() then takes
  // for a loaded season.
  const auto load = seasonPassHandlers_.find(id);
  return load == seasonPassHandlers_.end() ? nullptr : load->second.Result();
}

// Tile sets.

static std::int32_t ChosenTileSet() {
  const Ref<Game> game = Game::Instance();
  // 0 stands for no set to fetch, and is also the answer while there is no game or user;
  // CheckTileSets then does nothing.
  return game && game->UserEntity ? game->UserEntity->CosmeticSettingsEntity->SelectedTileSet : 0;
}

Task<> SeasonsAndTileSets::CheckTileSets() {
  if (const std::int32_t index = ChosenTileSet()) co_await CheckAndDownloadTileSet(index);
}

// True once the set has been loaded, false if its label is unknown or a step failed. After the
// wait the player's choice is read again, since it may have changed meanwhile, and only the set
// chosen now is given to the game.
Task<bool> SeasonsAndTileSets::CheckAndDownloadTileSet(std::int32_t index) {
  // An entry without content doesn't end here, so a set whose load failed earlier is tried again
  // and its entry replaced.
  if (GetTileSetContent(index)) co_return true;
  const std::string label = JoinText(TILESET_PREFIX, "_", index);
  if (!Run::Current().ContentPacks().Knows(label)) co_return false;  // that is how the last set is found
  try {
    co_await DownloadThenLoad(label, &tileSetHandlers_, index);
  } catch (const std::exception& failure) {
    LogManager::LogWarning("CheckAndDownloadTileSet fail, id ", index, ", exception: ", failure.what());
    co_return false;
  }
  // The start may have had no network for it.
  if (const auto faces = GetTileSetContent(index); faces && index == ChosenTileSet()) PlayedGame().TileData = faces;
  co_return true;
}

std::shared_ptr<TileData> SeasonsAndTileSets::GetTileSetContent(std::int32_t index) const {
  const auto load = tileSetHandlers_.find(index);
  return load == tileSetHandlers_.end() ? nullptr : load->second.Result();
}

}  // namespace quillon
