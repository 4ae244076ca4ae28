#pragma once
#include <cstdint>
#include <deque>
#include <future>
#include <memory>
#include <string>
#include <vector>

#include "data/levels/LevelCreateBundleData.h"
#include "engine/core/Task.h"
#include "engine/system/HearsPause.h"
#include "events/CommonEvents.h"
#include "events/kinds/BoosterTypes.h"
#include "framework/core/MorvelSubscriber.h"
#include "framework/utils/SerializableDictionary.h"
#include "framework/utils/UtilsData.h"

namespace quillon {

struct AnalyticsEntity;
struct BoosterEntity;
struct CurrencyEntity;
struct FeatureEntity;
struct GameplayStateEntity;
struct LeaderboardEntity;
struct MetaEntity;
struct RewardMechanicEntity;
struct SeasonPassEntity;
struct ShopEntity;
struct TimedBoosterEntity;
struct TutorialEntity;
struct UserEntity;

/// The one who writes and reads the player's records, and who brings the levels to play.
///
/// A save notes the record's text at once; a worker packs it. What is packed is stored once a second, and all of it
/// when the game is paused or ends. Whatever happens in between, the newest text of a record is the one that stays.
class SaveManager : public MorvelSubscriber,
                    public HearsPause,
                    public IEventReceiver<CommonEvents::UpdateTickSecond>,
                    public IEventReceiver<CommonEvents::ReturnSave> {
 public:
  // Saving. Without a record, the game controller's own is saved; without a game controller, nothing is.
  static void SaveUserEntity(const std::shared_ptr<UserEntity>& entity = nullptr);
  static void SaveMetaEntity(const std::shared_ptr<MetaEntity>& entity = nullptr);
  static void SaveCurrencyEntity(std::int32_t index);
  static void SaveBoosterEntity(const std::shared_ptr<BoosterEntity>& entity = nullptr);
  static void SaveTimedBoosterEntity(const std::shared_ptr<TimedBoosterEntity>& entity = nullptr);
  static void SaveShopEntity(const std::shared_ptr<ShopEntity>& entity = nullptr);
  static void SaveTutorialEntity(const std::shared_ptr<TutorialEntity>& entity = nullptr);
  static void SaveRewardMechanicEntity(const std::shared_ptr<RewardMechanicEntity>& entity = nullptr);
  static void SaveSeasonPassEntity(const std::shared_ptr<SeasonPassEntity>& entity = nullptr);
  static void SaveLeaderboardEntity(const std::shared_ptr<LeaderboardEntity>& entity = nullptr);
  static void SaveFeatureEntity(const std::shared_ptr<FeatureEntity>& entity);
  static void SaveAnalyticsEntity(std::shared_ptr<AnalyticsEntity> entity = nullptr);
  /// Only while the remote configuration wants boards to be kept.
  static void SaveGameplayStateEntity(const std::shared_ptr<GameplayStateEntity>& entity = nullptr);
  static void SaveAllEntities();

  /// Saves all of these records in one job. They are read before this returns.
  void SaveMap(const UtilsData::Records& records, bool skipDiskWrite);
  /// Sends all that was saved to the disk with this frame, and not only with the next second.
  void StoreNow() { Store(Jobs::All); }
  /// Returns when all that was saved is on the disk: for what must not be lost, like a purchase.
  void FinishSaving();
  /// For a wipe of the preferences: nothing is stored any more in this run.
  void StopSaving();

  // Loading. None for a record that isn't there, or is damaged beyond reading. Each takes a frame.
  static Task<std::shared_ptr<UserEntity>> LoadUser();
  static Task<std::shared_ptr<MetaEntity>> LoadMeta();
  static Task<std::shared_ptr<CurrencyEntity>> LoadCurrency(std::int32_t index);
  static Task<std::shared_ptr<BoosterEntity>> LoadBooster();
  static Task<std::shared_ptr<TimedBoosterEntity>> LoadTimedBooster();
  static Task<std::shared_ptr<ShopEntity>> LoadShop();
  static Task<std::shared_ptr<TutorialEntity>> LoadTutorial();
  static Task<std::shared_ptr<RewardMechanicEntity>> LoadRewardMechanic();
  static Task<std::shared_ptr<SeasonPassEntity>> LoadSeasonPass();
  static Task<std::shared_ptr<LeaderboardEntity>> LoadLeaderboard();
  static Task<std::shared_ptr<GameplayStateEntity>> LoadGameplayState();
  static Task<std::shared_ptr<AnalyticsEntity>> LoadAnalytics();
  static Task<std::shared_ptr<FeatureEntity>> LoadFeature(std::int32_t featureID);

  // Which levels there are.
  static std::int32_t LevelBundleSize();
  static LevelPlace GetLevelBundleIndexes(std::int32_t level);
  /// The level that is played as the player's level.
  static std::int32_t CalculateLoopLevel();

  // Bundles of levels. They come with the remote configuration, or else with the game.
  struct BundleRequest {
    std::int32_t Level = 1;
    bool ProcessLevelData = false;  ///< passed on to whoever hears that the bundle is there
    bool Debug = false;             ///< for the level editor
    std::string Group;              ///< empty: the player's
    bool ForceLocalLevels = false;  ///< those that came with the game; nobody asks for it
  };
  static inline ClassState<std::shared_ptr<LevelCreateBundleData>> LoadedBundleData;
  static inline ClassState<std::shared_ptr<LevelCreateBundleData>> LoadedDailyChallengeBundleData;
  static inline ClassState<std::shared_ptr<LevelCreateBundleData>> LoadedBundleDataDebug;
  /// If the level isn't where the remote configuration says, the game's own levels are played for the rest of the run.
  static Task<> LoadLevelBundle(BundleRequest request);
  /// There is a bundle, but this level isn't in it.
  static bool LoadedBundleLacks(std::int32_t level);
  /// By its place in the list of the daily challenge, from 0. False if there is none.
  static bool LoadDailyChallengeLevelBundle(std::int32_t bundleIndex);

  // The level to play.
  struct LoadData {
    std::shared_ptr<quillon::LevelCreateData> LevelCreateData;
    std::vector<PreBoosterType> ActivePreBoosterTypes;  ///< always empty: nothing opens `LevelStartPopup`
    bool Debug = false;

    /// Takes the form of the level that is played; the level editor's stays as it is.
    void SetLevelCreateData(std::shared_ptr<quillon::LevelCreateData> level, bool debug);
  };
  LoadData LoadedData;
  LoadData LoadedDailyChallengeData;  ///< the day's board; its number says nothing about the player's levels

  enum class Bundle { Normal, DailyChallenge, Debug };
  struct LevelRequest {
    std::int32_t Level = 1;
    bool NextLevel = false;
    bool Restart = false;
    bool Meta = false;
    SaveManager::Bundle Bundle = Bundle::Normal;
  };
  /// Takes a level out of its bundle, which must be there. False if it has no such level.
  bool LoadGameplayData(const LevelRequest& request);
  /// The same, once no bundle is being loaded any more.
  Task<bool> LoadGameplayDataAsync(LevelRequest request);

  // For the level editor, whose bundles are files of their own among the assets. They throw for a level that isn't
  // there, and for a file that can't be read or written.
  /// A copy of its own.
  static Task<std::shared_ptr<LevelCreateData>> LoadDebugGameplayData(std::int32_t level, std::string group);
  /// Brings back a level as it was last saved, with as many phases and layers as it has now. Answers how many tiles
  /// that has cost.
  static Task<std::int32_t> LoadWithCreatorPreData(std::shared_ptr<LevelCreateData> level);
  /// The other levels of its bundle stay as they are. One that can't be played is refused.
  static Task<> SaveCreatorData(std::shared_ptr<LevelCreateData> level, std::string group);
  /// Makes bundles of levels that have a file each. Nothing in this game calls it.
  static Task<> BundleOldGameplayData();
  /// Groups of tiles by name, each tile by its key.
  using TileGroups = SerializableDictionary<std::string, std::vector<std::string>>;
  static TileGroups LoadLevelCreatorSpecificLevelGroup(std::int32_t level);
  static void SaveLevelCreatorGroups(const TileGroups& groups, std::int32_t level);

  void OnPause(bool isPaused) override;
  void OnEvent(CommonEvents::UpdateTickSecond e) override;
  void OnEvent(CommonEvents::ReturnSave e) override;
  void OnDestroyed() override;

 private:
  /// Records that are being packed, or are packed and not yet stored.
  struct Job {
    std::uint64_t Frame = 0;
    std::int64_t Stamp = 0;
    bool SkipDiskWrite = false;
    std::future<UtilsData::SavedTexts> Texts;
  };
  enum class Jobs { Ended, All };
  void Store(Jobs which);

  std::deque<Job> jobs_;
  std::int64_t lastStamp_ = 0;
  bool storesAtOnce_ = false;  ///< the game is paused or ends: there may be no further second
  bool isStopped_ = false;
};

}  // namespace quillon
