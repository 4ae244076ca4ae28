#pragma once
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "app/content/CharacterContent.h"
#include "app/content/Connection.h"
#include "app/content/ContentRequests.h"
#include "app/content/DownloadProgress.h"
#include "app/content/SeasonsAndTileSets.h"
#include "data/assets/MainAssetHolder.h"
#include "engine/scene/Assets.h"
#include "events/CommonEvents.h"
#include "events/CoreEvents.h"
#include "events/MetaEvents.h"
#include "framework/core/MorvelSingletonSubscriber.h"

namespace quillon {

/// Brings what doesn't come with the game. It decides what must be on the device before home may open and what can
/// follow behind the player's back, and keeps the people of the episodes ready. Its bases look after the features'
/// requests, and after seasons and tile sets.
class ContentDownloader : public MorvelSingletonSubscriber<ContentDownloader>,
                          public Connection,
                          public ContentRequests,
                          public SeasonsAndTileSets,
                          public IEventReceiver<CoreEvents::RetryContentDownload>,
                          public IEventReceiver<CommonEvents::EntitiesLoaded>,
                          public IEventReceiver<MetaEvents::CompletedMetaTask> {
 public:
  enum class ContentStatus : std::int32_t {
    Empty,        ///< nothing is decided yet
    Downloading,  ///< home waits for it
    Valid,        ///< all that home needs is there
    Background,   ///< home need not wait for the rest
  };
  using DownloadProgressCallback = std::function<void(const DownloadProgress&)>;
  /// The next person is fetched when so few tasks are left.
  static constexpr std::int32_t DOWNLOAD_CHECK_META_TASK_OFFSET = 5;

  /// The way to all art that designers exchange.
  Asset<quillon::MainAssetHolder> MainAssetHolder;
  /// The people there are, one for each episode.
  std::vector<std::string> MetaCharacterTemplates;
  /// Those of earlier episodes come with the game.
  std::int32_t FirstMetaContentLevel = 0;
  using Members =
      Fields<MorvelSingletonSubscriber::Members, Field<&ContentDownloader::MainAssetHolder>,
             Field<&ContentDownloader::MetaCharacterTemplates>, Field<&ContentDownloader::FirstMetaContentLevel>>;

  ContentStatus ContentDownloadStatus = ContentStatus::Empty;
  float CurrentProgress = 0;         ///< of the running download, from 0 to 100
  bool DownloadPopupActive = false;  ///< the one that can't be closed is open, or about to open
  bool CatalogUpdated = false;       ///< or it was tried

  /// The start's step for content. It decides nothing before `callback` has ended, and reports how long it took since
  /// `startTime`.
  Task<> Initialize(Task<> callback, std::int64_t startTime);
  bool IsValidOrBackground() const;

  // Downloads.
  /// One download of all these labels. The callback hears of it in every frame, and once more at its end.
  Task<> DownloadContentBundles(ContentLabels downloadLabels, DownloadType type, DownloadProgressCallback callback);
  /// With the urgent requests. If home can't do without them and they don't come, the player is asked to try again.
  Task<> ProcessContentRemoteDownloadInForeground(ContentLabels labels);
  Task<> ProcessContentRemoteDownloadInBackground(ContentLabels labels);
  /// The player's levels are loaded anew afterwards. Nothing in this game calls it: all levels come with the game.
  Task<> ProcessLevelBundleDownloadInBackground(ContentLabels labels);

  // The people, by the number of their episode.
  static std::string CharacterLabel(std::int32_t metaLevel);
  static std::int32_t FindRequiredBundleIndex(std::int32_t metaLevel) { return metaLevel + 1; }
  std::int32_t CharacterCount() const { return std::int32_t(MetaCharacterTemplates.size()); }
  /// From the start of a load on, unless it fails.
  std::map<std::int32_t, Content<CharacterContent>> CachedMetaCharHandlers;

  /// Loads one that is on the device. The callback is told the number, or -1.
  Task<> CacheCharacter(std::int32_t charLevel, std::function<void(std::int32_t)> callback = nullptr);
  /// Whether the person of the episode after this one can come in. If she is on the device, she is loaded first.
  void IsValidToOpenNextCharacter(std::int32_t metaLevel, std::function<void(bool)> status);
  /// Calls the first action if anything of these is still to be downloaded, else the second.
  static void CheckIfLabelSizeNotZero(const ContentLabels& labels,
                                      const std::function<void(const ContentLabels&)>& notZeroAction,
                                      const std::function<void()>& zeroAction = nullptr);

  void OnCreated() override;
  void OnStarted() override { Set(); }

 private:
  void OnEvent(CoreEvents::RetryContentDownload) override;
  void OnEvent(CommonEvents::EntitiesLoaded) override { entitiesLoaded_ = true; }
  /// In a long sitting, several people follow each other.
  void OnEvent(MetaEvents::CompletedMetaTask) override { RegularBackgroundCharacterCheck(); }

  Task<> Set();
  Task<> InitializeCallback(Task<> callback, std::int64_t startTime);
  Task<> SplashProcess();

  void ProcessDownload(const ContentLabels& labelsToDownload);
  void OpenHomeOrAskAgain(const ContentLabels& labels);
  void TakeProgress(const DownloadProgress& report);
  Task<> OpenCharDownloadPopupDelayed();

  Task<> InitialCharacterDownloadCheck();
  Task<> RegularBackgroundCharacterCheck();

  ContentLabels savedForegroundLabelList_;  ///< what didn't come, for the next try
  bool entitiesLoaded_ = false;
  std::int32_t initializeRetryCount_ = 0;
};

}  // namespace quillon
