#pragma once
#include "framework/core/MorvelBase.h"
#include "popups/CombinedPopupManager.h"

namespace quillon {

struct BoosterData;
struct FeverClimb;
struct LadderClimb;

/// The popups of a scene that is nothing but home. No scene is today: home lives in the combined one, and asks
/// `GetInstance` for that scene's manager, which has openers of the same names.
class MetaPopupManager : public CommonPopupManager,
                         public IEventReceiver<CommonEvents::EntitiesLoaded>,
                         public IEventReceiver<MetaEvents::MetaPageEnabled>,
                         public IEventReceiver<MetaEvents::MetaDataInitialized>,
                         public IEventReceiver<CommonEvents::InitializeTutorial>,
                         public IEventReceiver<MetaEvents::OpenSeasonPassPopup> {
 public:
  static CombinedPopupManager* GetInstance() { return CombinedPopupManager::GetInstance(); }

  // Home and its characters.
  void OpenMetaTaskPopup(bool reveal);
  void ShowStarPopup(bool insufficient);
  void ShowReveal(const Reveal& reveal);
  void OpenNewCharacterPopup(bool finished);
  /// Has her fetched first, if she isn't on the device.
  void OpenCharacterEdit(std::int32_t metaLevel);
  void OpenNewLevelPopup();
  /// In whatever scene is there, one at a time.
  static void ShowBoosterUnlockPopup(const std::shared_ptr<BoosterData>& boosterData);

  // Settings and the player.
  void OpenMetaSettingsPopup();
  void OpenMetaQuitPopup();
  void ShowProfilePopup();
  /// The two steps of the tutorial that lead here can be counted as done.
  void ShowNamePopup(bool forceComplete40, bool forceComplete41);
  void ShowAreYouSurePopup();
  /// Asks for a rating, in the game or in the store, if it is time for that. Tells whether it will.
  bool CheckRateUsPopup();

  // Features.
  void OpenLevelChestInfoPopup();
  void ShowSeasonPassMainPopup(const std::shared_ptr<ActiveSeason>& activeSeason);
  void ShowSeasonPassInfoPopup(const std::shared_ptr<ActiveSeason>& activeSeason);

  // The events that sleep. These open in whatever scene is there, so that the gallery can play them.
  static void ShowEndlessOfferPopup(std::int64_t endTimeMs, bool vertical, const std::vector<RewardOfferData>& offers,
                                    bool isUserClick);
  static void ShowFeverPopup(const FeverClimb& climb);
  static void ShowLadderOfFamePopup(const LadderClimb& climb, bool unclaimedRewards);
  static void OpenLadderOfFameInfoPopup();
  static void OpenFeverInfoPopup();
  static void OpenFeverBalloonInfoPopup();

 private:
  bool IsHomeDuringLevel() const override { return MorvelBase::IsGameplay(); }
  void OnEvent(CommonEvents::EntitiesLoaded) override { CheckSpecialOffers(); }
  void OnEvent(MetaEvents::MetaPageEnabled) override { CheckSpecialOffers(); }
  void OnEvent(MetaEvents::MetaDataInitialized e) override { metaData_ = e.MetaData; }
  void OnEvent(CommonEvents::InitializeTutorial e) override;
  void OnEvent(MetaEvents::OpenSeasonPassPopup e) override;

  std::shared_ptr<MetaData> metaData_;
};

}  // namespace quillon
