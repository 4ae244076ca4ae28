#pragma once
#include <memory>

#include "app/CommonPopupManager.h"
#include "events/GameplayEvents.h"
#include "popups/tutorial/TutorialController.h"

namespace quillon {

class FeatureHandler;
class LeaderboardController;
class OfferManager;
struct BoosterData;
struct ChestOpening;
struct FeverClimb;
struct GiftModel;
struct LadderClimb;
struct LeaderboardRequest;
struct LevelResult;
struct Reveal;
struct ShopPiggyBankPackage;
struct VeskDailyGiftConfig;

/// The popups of the combined scene: those of home, and those of levels. The body of each opener stands beside its
/// popup.
class CombinedPopupManager : public CommonPopupManager,
                             public IEventReceiver<CommonEvents::EntitiesLoaded>,
                             public IEventReceiver<MetaEvents::MetaDataInitialized>,
                             public IEventReceiver<CommonEvents::InitializeTutorial>,
                             public IEventReceiver<MetaEvents::OpenSeasonPassPopup>,
                             public IEventReceiver<MetaEvents::StartAutoPopupCheck>,
                             public IEventReceiver<MetaEvents::CheckBoosterUnlocks> {
 public:
  /// The scene's offer manager enters itself here.
  Ref<quillon::OfferManager> OfferManager;

  /// None while another scene is there.
  static CombinedPopupManager* GetInstance() { return dynamic_cast<CombinedPopupManager*>(PopupManager::Instance()); }

  // What opens by itself: `SelfOpening.cpp` tells which, and when.
  using Opener = std::function<void(CombinedPopupManager& popups)>;
  /// Has the popup wait for the moment at which the remote queue lists its feature; without one it stays away. With
  /// `oncePerRun` it also does once it has opened by itself since the start of the game.
  static void LetOpenByItself(BaseFeaturePopup* popup, const Opener& open, bool oncePerRun = false);

  // Levels.
  /// Called once when a level is lost or won; a lost one ends with a popup.
  Task<> OpenGameResultPopup(LevelResult result);
  /// Opens the settings next to their button, or closes them.
  void OpenGameplaySettings(Ref<Object> button);
  Task<> ShowGameplayTutorialPopup(Ref<GameplayScene> gameplayScene);
  /// Sells a booster of which the player has none left. Nothing in this game does: the button under the board sells it.
  void OpenGameplayBoosterPopup(GameplayBoosterType type);
  void ShowLevelGift(const std::shared_ptr<const GiftModel>& gift);
  /// Asks whether the player wants to lose what is at stake. Nothing in this game does.
  void OpenLevelQuitPopup(std::int32_t starCount, bool spentLifeToEnter, Ref<GameplayScene> gameplayScene);

  // Home and its characters.
  void OpenMetaTaskPopup(bool reveal);
  void OpenNewCharacterPopup(bool finished);
  void OpenNewLevelPopup();  ///< nothing in this game does
  void ShowStarPopup(bool insufficient);
  void ShowReveal(const Reveal& reveal);
  void OpenCosmeticSettingsPopup(bool tutorial, std::int32_t handlerId);
  /// Has her fetched first, if she isn't on the device. The visits of this game call `CharacterEdit::Open` instead.
  /// Nothing in this game calls it.
  void OpenCharacterEdit(std::int32_t metaLevel);

  // Settings and the player.
  void OpenMetaSettingsPopup();
  void OpenMetaQuitPopup();
  void ShowProfilePopup();
  void ShowNamePopup();
  void ShowAreYouSurePopup();
  /// Answers the popup's controller; none if it didn't open.
  LeaderboardController* OpenLeaderboardPopup(const LeaderboardRequest& request);

  // Rewards and features. What is added opens when its turn comes.
  void OpenChestAnimPopup(const ChestOpening& opening, FeatureID id);
  void AddChestAnimPopup(std::int32_t priority, const std::function<void()>& openCallback, const ChestOpening& opening,
                         FeatureID id);
  /// One at a time.
  void ShowBoosterUnlockPopup(const std::shared_ptr<BoosterData>& boosterData);
  void AddBoosterUnlockPopup(const std::shared_ptr<BoosterData>& boosterData);
  void OpenLevelChestInfoPopup();  ///< nothing in this game does
  void ShowDailyGift(const std::shared_ptr<const VeskDailyGiftConfig>& config);
  void ShowDailyChallengePopup(bool isWin, const std::function<void()>& action, bool fromButtonClick);
  void ShowPiggyBank(const std::shared_ptr<ShopPiggyBankPackage>& package);
  void AddPiggyBankToAutoPopup(const std::shared_ptr<ShopPiggyBankPackage>& package,
                               const std::shared_ptr<PiggyBankEntity>& piggyBank, bool isMin);
  struct StreakOpening {
    bool IsUserClick = false;
    bool AutoScroll = false;
    bool AnimateRewards = false;
  };
  void ShowStreakPopup(const BasePopup& popupTemplate, const std::shared_ptr<FeatureHandler>& handler,
                       const StreakOpening& opening);
  void AddStreakRewardPopup(BasePopup& popupTemplate, const std::shared_ptr<FeatureHandler>& handler);
  void ShowStreakEligibilityPopup(const BasePopup& popupTemplate, bool isUserClick);

  // The events that sleep. These open in whatever scene is there, so that the gallery can play them.
  static void ShowEndlessOfferPopup(std::int64_t endTimeMs, bool vertical, const std::vector<RewardOfferData>& offers,
                                    bool isUserClick);
  static void ShowFeverPopup(const FeverClimb& climb);
  static void ShowLadderOfFamePopup(const LadderClimb& climb, bool unclaimedRewards);
  static void OpenLadderOfFameInfoPopup();
  static void OpenFeverInfoPopup();
  static void OpenFeverBalloonInfoPopup();

  using CommonPopupManager::ShowShopPopup;
  void ShowShopPopup(bool isMeta);

  /// Asks for a rating, in the game or in the store, if it is time for that. Tells whether it will.
  bool CheckRateUsPopup();

  void OnEnabled() override;

 protected:
  void GoBack(SceneName scene) override;

  void OnEvent(CommonEvents::EntitiesLoaded) override;
  void OnEvent(MetaEvents::MetaDataInitialized e) override { metaData_ = e.MetaData; }
  void OnEvent(CommonEvents::InitializeTutorial e) override;
  void OnEvent(MetaEvents::OpenSeasonPassPopup e) override;
  void OnEvent(MetaEvents::StartAutoPopupCheck e) override;
  void OnEvent(MetaEvents::CheckBoosterUnlocks e) override;

 private:
  void OnHomeIsBack();
  void OnLevelBegins();
  void ShowLevelFail(const LevelResult& result);

  std::shared_ptr<MetaData> metaData_;  ///< the episodes, once home knows them
};

}  // namespace quillon
