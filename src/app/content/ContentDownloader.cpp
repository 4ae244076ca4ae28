/*
 * Brings the packs that the player needs onto the device, above all those of the episodes'
 * persons, and loads them. Initialize readies the content system and hands over to
 * InitializeCallback, which updates the catalogs, waits for the player's records and has the
 * present person's pack checked. What is missing then comes through DownloadContentBundles, either
 * in front, with home waiting, or in the background. ContentDownloadStatus joins these coroutines:
 * the downloads write it, while InitializeCallback and SplashProcess wait until it is Valid or
 * Background. Once home is there, Set looks ahead to the next person.
 */
#include "app/content/ContentDownloader.h"

#include <algorithm>

#include "app/CommonPopupManager.h"
#include "app/content/DownloadPopup.h"
#include "config/models/VeskLevelConfig.h"
#include "data/Game.h"
#include "data/persistence/SaveManager.h"
#include "data/records/MetaEntity.h"
#include "data/records/UserEntity.h"
#include "engine/Run.h"
#include "engine/core/Time.h"
#include "events/FirebaseEvents.h"
#include "framework/core/LogManager.h"
#include "framework/core/MorvelBase.h"
#include "framework/utils/UtilsDate.h"

namespace quillon {

static ContentPacks& Packs() { return Run::Current().ContentPacks(); }
static bool IsAnyMissing(const ContentLabels& labels) { return Packs().DownloadSize(labels) > 0; }

/// Home can open with her. One whom no catalog knows has nothing to wait for.
static bool IsHere(std::int32_t metaLevel) {
  const std::string label = ContentDownloader::CharacterLabel(metaLevel);
  return !Packs().Knows(label) || Packs().IsOnDevice(label);
}

/// None until the player's records are loaded.
static std::shared_ptr<MetaEntity> PlayersEpisodes() { return PlayedGame().MetaEntity; }

/// None until the configuration has come.
static std::shared_ptr<MetaTaskData> ConfiguredTasks() {
  const std::shared_ptr<VeskMetaPaceConfig> pace = VeskMetaPaceConfig::GetConfig();
  return pace ? pace->MetaTaskData : nullptr;
}

// The start.

void ContentDownloader::OnCreated() {
  MorvelSingletonSubscriber::OnCreated();
  *quillon::MainAssetHolder::Current = MainAssetHolder.Shared();
}

constexpr std::string_view CatalogLog = "LevelBundleOperation: ";

/// Answers whether there were any to update. Throws when the host doesn't answer.
static Task<bool> UpdateChangedCatalogs() {
  Content<std::vector<std::string>> check = Packs().CheckForUpdates();
  co_await check.Wait();
  // Copied, because the handle that owns the list is released next.
  const std::vector<std::string> changed = *check.Result();
  check.Release();
  if (changed.empty()) co_return false;
  LogManager::Log(CatalogLog, "Catalog updates found. Updating catalogs.");
  ContentOperation update = Packs().UpdateCatalogs(changed);
  co_await update.Wait();
  update.Release();
  co_return true;
}

static Task<bool> CheckCatalogUpdate() {
  // The exception ends here, so a host that is silent doesn't stop the start. The answer false
  // stands for a failed check, not for catalogs that were up to date.
  try {
    Log::Info(co_await UpdateChangedCatalogs() ? "Catalogs updated." : "No catalog updates.");
  } catch (const std::exception& failure) {
    LogManager::LogWarningAll("The catalog could not be checked: ", failure.what());
    co_return false;
  }
  co_return true;
}

static Task<> UpdateCatalogsIfConnected() {
  if (!co_await Connection::CheckInternetConnection()) {
    LogManager::Log(CatalogLog, "Remote catalog couldn't be fetched. (No internet)");
    co_return LogManager::Log(CatalogLog, "Internet is not connected. Using local catalog.");
  }
  LogManager::Log(CatalogLog, "Internet is connected. Checking catalogs for updates.");
  try {
    if (co_await UpdateChangedCatalogs()) co_return;
    LogManager::Log(CatalogLog, "Catalogs don't need to be updated. Proceeding with existing catalogs.");
  } catch (const std::exception& failure) {
    LogManager::LogWarning(CatalogLog, failure.what());
  }
}

Task<> ContentDownloader::Initialize(Task<> callback, std::int64_t startTime) {
  constexpr std::int32_t mostRetries = 5;
  // Counting from zero, the sixth failure finds the count at five and is thrown on to the caller;
  // the five before it lead to another try.
  for (;; initializeRetryCount_++) {
    try {
      const ContentOperation system = Packs().Initialize();
      while (!system.IsDone()) co_await Seconds(2);
      co_await system.Wait();
      break;
    } catch (const std::exception& failure) {
      LogManager::LogAll("Content system initialize try ", initializeRetryCount_ + 1, " exception: ", failure.what());
      if (initializeRetryCount_ >= mostRetries) throw;
    }
    // C++ allows no co_await inside a catch block, so the pause stands behind it.
    co_await Seconds(0.2);
  }
  co_await CheckCatalogUpdate();
  // Not awaited: Initialize is over here, while the rest of the start runs on by itself.
  InitializeCallback(callback, startTime);
}

Task<> ContentDownloader::InitializeCallback(Task<> callback, std::int64_t startTime) {
  co_await UpdateCatalogsIfConnected();
  // Set after a failed or skipped update too; it tells that the attempt is over.
  CatalogUpdated = true;
  LogManager::Log(CatalogLog, "Completed. Proceeding with game initialization.");
  co_await callback;
  co_await Until([] { return PlayersEpisodes() != nullptr; });

  CheckTileSets().Under(MorvelBase::CancellationToken());
  // If FirstMetaContentLevel were 5, a player at 3 would need no pack yet, while one at 4 goes
  // through the check, since the next level is 5.
  if (PlayersEpisodes()->MetaLevel < FirstMetaContentLevel - 1) {
    ContentDownloadStatus = ContentStatus::Valid;
  } else {
    SplashProcess();
  }
  if (ContentDownloadStatus != ContentStatus::Valid) co_await InitialCharacterDownloadCheck();

  // The features don't wait for a download in the background, which may never succeed.
  co_await Until([this] { return IsValidOrBackground(); });
  SettleDownloadingRequests(DownloadStatus::Downloaded);
  CheckAndDownloadRequests();
  // While the status stays Background, the funnel's last step isn't raised.
  co_await Until([this] { return ContentDownloadStatus == ContentStatus::Valid; });
  EventBus<FirebaseEvents::SessionStartFunnel>::Raise({SessionStartFunnelStep::check_content,
                                                       UtilsDate::CurrentMillisecondUtc() - startTime,
                                                       SessionStartFunnelStatus::finish});
}

bool ContentDownloader::IsValidOrBackground() const {
  return ContentDownloadStatus == ContentStatus::Valid || ContentDownloadStatus == ContentStatus::Background;
}

/// Tasks go on after the fixed steps, so this has the last word on the loading bar.
Task<> ContentDownloader::SplashProcess() {
  while (!IsValidOrBackground()) {
    const Ref<MorvelBase> shell = MorvelBase::Instance();
    if (DownloadPopupActive) {
      shell->HideStatusTexts();
    } else if (ContentDownloadStatus == ContentStatus::Downloading) {
      // Done is a share of one: 0.427 fills the bar to 42, as the cast drops the rest.
      shell->ArrangeProgressBar(true, std::int32_t(100 * MorvelBase::HowFarIsTheStart().Done));
    }
    co_await NextFrame();
  }
}

/// Once home is there.
Task<> ContentDownloader::Set() {
  ClearDownloadedRequests();
  try {
    // Without the player's records the check below would return at once and fetch nobody.
    co_await Until([this] { return entitiesLoaded_; }).Under(MorvelBase::CancellationToken());
    co_await NextFrame();
    co_await RegularBackgroundCharacterCheck();
  } catch (const std::exception& failure) {
    LogManager::LogWarning(failure.what());
  }
}

// Downloads.

Task<> ContentDownloader::DownloadContentBundles(ContentLabels downloadLabels, DownloadType type,
                                                 DownloadProgressCallback callback) {
  using Outcome = quillon::ContentStatus;
  const std::int64_t size = Packs().DownloadSize(downloadLabels);
  LogManager::Log("Total download size: ", size);
  // With nothing to fetch, the callback still gets its final report, so callers needn't treat this
  // case apart.
  if (size < 1) {
    callback({.Progress = 100, .Status = Outcome::Succeeded, .IsValidToOpenApp = true});
    co_return SettleDownloadingRequests(DownloadStatus::Downloaded);
  }

  std::string name;
  for (const std::string& label : downloadLabels) name += JoinText(name.empty() ? "" : ",", label);
  const DownloadReport report(name, type);
  ContentOperation download = Packs().Download(downloadLabels);
  float progress = 0;
  co_await NextFrame();
  while (!download.IsDone()) {
    // Written again in each frame and before the callback, which may turn it into Background when
    // the wait gets long. The other way round, that would be undone before the next frame.
    if (type == DownloadType::Splash) ContentDownloadStatus = ContentStatus::Downloading;
    progress = download.Percent() * 100;
    callback({.Progress = progress});
    co_await NextFrame();
  }
  co_await NextFrame();

  const bool isValid = download.Status() == Outcome::Succeeded;
  if (!isValid) LogManager::LogWarning("The download of ", name, " has failed: ", download.Error());
  // Settled before the last report, so that whoever acts on it finds the requests up to date. The
  // handle is released at the end, as status and error are read from it.
  SettleDownloadingRequests(isValid ? DownloadStatus::Downloaded : DownloadStatus::Failed);
  callback({.Progress = progress, .Status = download.Status(), .IsValidToOpenApp = isValid});
  if (progress > 99) report.Finish();
  download.Release();
}

void ContentDownloader::TakeProgress(const DownloadProgress& report) {
  LogManager::Log("Download progress: ", report.Progress, " status: ", EnumName(report.Status));
  CurrentProgress = report.Progress;
}

Task<> ContentDownloader::ProcessContentRemoteDownloadInForeground(ContentLabels labels) {
  if (!Game::Instance()) co_return;
  ContentLabels list = GetForegroundRequestLabels(Mark::AsDownloading);
  list.insert(list.end(), labels.begin(), labels.end());
  CurrentProgress = 0;
  if (list.empty()) {
    ContentDownloadStatus = ContentStatus::Valid;
    co_return;
  }

  const bool isConnected = co_await CheckInternetConnection();
  LogManager::Log("Internet connection: ", isConnected);
  // Without a connection nothing is tried, but home still opens if the present person is on the
  // device.
  isConnected ? ProcessDownload(list) : OpenHomeOrAskAgain(list);
}

void ContentDownloader::ProcessDownload(const ContentLabels& labelsToDownload) {
  auto take = [this, labelsToDownload, start = Time::RealNow()](const DownloadProgress& report) {
    TakeProgress(report);
    // A status ends the download, whether it went well or not; OpenHomeOrAskAgain looks at the
    // device, not at the outcome. Until then, a wait longer than LongestWait lets home open if the
    // present person is there, and the download runs on.
    if (report.Status != quillon::ContentStatus::None) return OpenHomeOrAskAgain(labelsToDownload);
    const bool isLate = Time::RealNow() - start > LongestWait;
    if (isLate && IsHere(PlayersEpisodes()->MetaLevel)) ContentDownloadStatus = ContentStatus::Background;
  };
  // The coroutine takes labels and callback by value, so it can outlive this call.
  DownloadContentBundles(labelsToDownload, DownloadType::Splash, take);
}

/// An event's pack that can't be had, or the next person's, is no reason to keep the player out.
void ContentDownloader::OpenHomeOrAskAgain(const ContentLabels& labels) {
  if (IsHere(PlayersEpisodes()->MetaLevel)) {
    ContentDownloadStatus = ContentStatus::Valid;
  } else {
    savedForegroundLabelList_ = labels;
    OpenCharDownloadPopupDelayed();
  }
}

Task<> ContentDownloader::OpenCharDownloadPopupDelayed() {
  // Set before the pause, so that SplashProcess hides the status texts during that second already.
  DownloadPopupActive = true;
  co_await Seconds(1);
  Ref(CommonPopupManager::Instance())
      ->OpenDownloadPopup({.IsSplash = true, .IsForce = true, .LoadedLevel = PlayersEpisodes()->MetaLevel + 1});
}

void ContentDownloader::OnEvent(CoreEvents::RetryContentDownload) {
  ProcessContentRemoteDownloadInForeground(savedForegroundLabelList_);
}

Task<> ContentDownloader::ProcessContentRemoteDownloadInBackground(ContentLabels labels) {
  if (!Game::Instance()) co_return;
  // Set before the first wait: InitializeCallback may go on without knowing whether there is a
  // connection. If there is none, or the download fails, the status stays Background.
  ContentDownloadStatus = labels.empty() ? ContentStatus::Valid : ContentStatus::Background;
  if (labels.empty() || !co_await CheckInternetConnection()) co_return;
  DownloadContentBundles(labels, DownloadType::Background, [this](const DownloadProgress& report) {
    TakeProgress(report);
    if (report.IsValidToOpenApp) ContentDownloadStatus = ContentStatus::Valid;
  });
}

Task<> ContentDownloader::ProcessLevelBundleDownloadInBackground(ContentLabels labels) {
  if (!co_await CheckInternetConnection()) co_return;
  DownloadContentBundles(labels, DownloadType::Background, [this](const DownloadProgress& report) {
    TakeProgress(report);
    // Unlike the downloads above, this one leaves ContentDownloadStatus alone; reports on the way
    // and a failure load nothing.
    if (report.Status != quillon::ContentStatus::Succeeded) return;
    SaveManager::LoadLevelBundle({.Level = PlayedGame().UserEntity->GetLoopLevel()});
  });
}

// The people.

std::string ContentDownloader::CharacterLabel(std::int32_t metaLevel) { return JoinText("Char", metaLevel); }

/// Whoever has made a friend happy goes on to the next one as soon as she is here. Until then home offers her.
static void GoOnToNextPerson(MetaEntity& episodes, std::int32_t people) {
  // Behind the last episode the player waits until the story has grown.
  const bool hasNewTasks = episodes.CompletedMetaTaskItemEntities.size() != ConfiguredTasks()->MetaTasks.size();
  // After the last episode the number of tasks decides: with 40 done of 40 he stays, and when the
  // configuration grows to 48 he goes on. Before that, WaitingNewCharacter decides.
  const bool wantsNext = episodes.DoneLastCharacter ? hasNewTasks : episodes.WaitingNewCharacter;
  const std::int32_t next = episodes.MetaLevel + 1;
  if (wantsNext && next <= people && Packs().IsOnDevice(ContentDownloader::CharacterLabel(next)))
    episodes.AdvanceLevel();
}

/// Home waits only if the present person or an urgent request is missing.
Task<> ContentDownloader::InitialCharacterDownloadCheck() {
  // GoOnToNextPerson uses the configured tasks without a check. It runs before the labels are
  // chosen, because they are built from the MetaLevel that it may raise.
  co_await Until([] { return ConfiguredTasks() != nullptr; });
  const std::shared_ptr<MetaEntity> episodes = PlayersEpisodes();
  GoOnToNextPerson(*episodes, CharacterCount());

  ContentLabels labels = GetForegroundRequestLabels(Mark::Nothing);
  labels.push_back(CharacterLabel(episodes->MetaLevel));
  // If the present person or an urgent request is missing, the whole list is fetched in front,
  // with the next person if needed. Otherwise it is cleared and holds at most the next one, for
  // the background. Left empty, it makes the status Valid at once.
  const bool isForeground = IsAnyMissing(labels);
  if (!isForeground) labels.clear();
  const std::string next = CharacterLabel(FindRequiredBundleIndex(episodes->MetaLevel));
  if (IsAnyMissing({next})) labels.push_back(next);
  isForeground ? ProcessContentRemoteDownloadInForeground(labels) : ProcessContentRemoteDownloadInBackground(labels);
}

/// Near the end of an episode, the next person is fetched.
Task<> ContentDownloader::RegularBackgroundCharacterCheck() {
  const std::shared_ptr<MetaEntity> episodes = PlayersEpisodes();
  if (!episodes || !PlayedGame().MetaData) co_return;
  co_await Until([] { return ConfiguredTasks() != nullptr; });
  const std::int32_t metaLevel = episodes->MetaLevel;
  const auto tasks = std::ranges::count_if(ConfiguredTasks()->MetaTasks,
                                           [&](const auto& task) { return task && task->Level == metaLevel; });
  const auto done = std::ssize(episodes->GetCompletedMetaTaskItemEntitiesOfLevel(metaLevel));
  // With ten tasks in the episode and an offset of three, the pack is looked for from the seventh
  // completed task on.
  if (done < tasks - DOWNLOAD_CHECK_META_TASK_OFFSET) co_return;
  // If the pack is here already, nothing is called and ContentDownloadStatus stays as it is.
  CheckIfLabelSizeNotZero({CharacterLabel(FindRequiredBundleIndex(metaLevel))},
                          [this](const ContentLabels& labels) { ProcessContentRemoteDownloadInBackground(labels); });
}

void ContentDownloader::CheckIfLabelSizeNotZero(const ContentLabels& labels,
                                                const std::function<void(const ContentLabels&)>& notZeroAction,
                                                const std::function<void()>& zeroAction) {
  if (IsAnyMissing(labels)) {
    if (notZeroAction) notZeroAction(labels);
  } else if (zeroAction) {
    zeroAction();
  }
}

void ContentDownloader::IsValidToOpenNextCharacter(std::int32_t metaLevel, std::function<void(bool)> status) {
  // CacheCharacter calls back with the level or with -1, hence the comparison.
  CacheCharacter(metaLevel + 1, [status = std::move(status)](std::int32_t loaded) { status(loaded > 0); });
}

Task<> ContentDownloader::CacheCharacter(std::int32_t charLevel, std::function<void(std::int32_t)> callback) {
  if (!callback) callback = [](std::int32_t) {};
  const std::string label = CharacterLabel(charLevel);
  if (charLevel > CharacterCount()) co_return callback(-1);
  if (!IsHere(charLevel)) {
    LogManager::Log(label, " will not be cached, because it is not downloaded yet.");
    co_return callback(-1);
  }

  // A load that still runs serves both who ask.
  Content<CharacterContent> load = CachedMetaCharHandlers[charLevel];
  // An entry just made by the lookup holds no valid handle, and a failed one is of no more use;
  // both lead to a new load, kept in the map for those who ask next.
  if (!load.IsValid() || load.Status() == quillon::ContentStatus::Failed) {
    load = CachedMetaCharHandlers[charLevel] = Packs().Load<CharacterContent>(label);
  }
  // A handle that has become invalid ends the wait too; Result then decides.
  co_await Until([load] { return load.IsDone() || !load.IsValid(); });
  if (load.Result()) {
    LogManager::Log(label, " is cached.");
    co_return callback(charLevel);
  }
  LogManager::LogWarning(label, " can't be loaded: ", load.Error());
  // Failed loads are taken out for whichever level, so they aren't kept until somebody asks again.
  std::erase_if(CachedMetaCharHandlers,
                [](const auto& entry) { return entry.second.Status() == quillon::ContentStatus::Failed; });
  callback(-1);
}

}  // namespace quillon
