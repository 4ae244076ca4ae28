#pragma once
#include <cstdint>
#include <memory>
#include <string>

#include "engine/core/Ref.h"
#include "engine/draw/Art.h"
#include "events/EventPayload.h"

namespace quillon {

class BaseFeaturePopup;
class BaseHomeIconOuter;
class FALoopList;
class FAScrollRect;
class LeaderboardProfileChanger;
class Object;
class SkeletonCharacterController;
enum class FeatureID : std::int32_t;
enum class GameScreenType : std::int32_t;
enum class MetaEditType : std::int32_t;
enum class SeasonPassGenericContent : std::int32_t;
enum class SpecialOfferPopupLabel : std::int32_t;
enum class TriggerPoint : std::int32_t;
struct ActiveSeason;
struct MetaData;
struct MetaEditSetting;
struct MetaTaskItem;
struct MetaTaskItemEntity;
struct PiggyBankEntity;
struct RewardOfferData;
struct ScreenTypeObjectModel;

/// What happens at home: its pages, its character, its icons, and the popups that belong to them.
struct MetaEvents {
  // The home screen.
  struct MetaDataInitialized {
    std::shared_ptr<quillon::MetaData> MetaData;
    bool ChecksSkipped = false;  ///< nobody reads it
  };
  struct MetaSceneDestroyed {};
  struct MainPageInitialized {};
  struct AllPagesInitialized {};
  struct InitializeMetaScrollViews {};
  struct ContentFirstInit {
    std::int32_t Index = 0;  ///< of the page that was shown for the first time
  };
  /// Home is shown again after a level.
  struct MetaPageEnabled {};
  struct SetMainSceneType {
    GameScreenType OldScreenType{};
    GameScreenType ScreenType{};
    bool Animate = false;
  };
  struct SetUIElementTransition {
    bool Hide = false;
    bool Instant = false;
    float Delay = 0;
    EventCallback<> Callback;  ///< called when everything has arrived
  };
  /// The main page passes a transition on to its bars. Nobody calls back.
  struct MetaSetUIElementTransition {
    bool Hide = false;
    bool Instant = false;
    float Delay = 0;
    EventCallback<> Callback;
  };
  struct AddObjectToUITransitionList {
    std::shared_ptr<quillon::ScreenTypeObjectModel> ScreenTypeObjectModel;
  };
  struct AutoHidingContentVisibilityChange {
    bool IsVisible = false;
    std::int32_t Index = 0;
  };
  /// Where things fly to.
  struct SetAnimationTransforms {
    Ref<Object> PlayButtonTarget;
    Ref<Object> AnimationArea;
    Ref<Object> StarTarget;
  };
  struct SetCoinUISorting {
    bool Forward = false;  ///< in front of popups
  };
  /// Nobody hears it.
  struct RegisterSettingsButton {
    Ref<Object> SettingsButton;
  };
  struct GoToHomePage {};

  // The pages' scrolling.
  struct TabScrollStart {};  ///< nobody hears it
  struct TabScrolling {
    std::int32_t Index1 = 0;  ///< the lower of the two tabs between which it is
    std::int32_t Index2 = 0;
  };
  struct TabScrollEnd {
    std::int32_t Index = 0;
  };
  /// Nothing raises it: no layout has a list of that kind.
  struct SetInnerScroll {
    Ref<FAScrollRect> ScrollRect;
  };
  struct SetInnerLoopScroll {
    Ref<FALoopList> LoopList;
  };

  // The way into a level.
  struct LevelBundleLoaded {
    bool ProcessLevelData = false;  ///< nobody reads it
  };
  struct SetPlayButton {
    bool IsWin = false;
  };
  struct InitialCheckSequence {};
  struct OpenLevelStartPopup {
    bool Restart = false;
    bool NextLevel = false;
    bool Crush = false;
  };
  struct CloseLevelStartPopup {};  ///< nobody raises it
  struct StartGameplay {
    std::int32_t Level = 0;
    bool IsDailyChallenge = false;
    FeatureID LevelEnterFromFeature{};
    bool Intro = false;
  };
  struct DailyChallengeDaySelected {
    std::int32_t Day = 0;
  };
  struct PlayDailyChallenge {
    bool PreviousDay = false;  ///< a past day, unlocked by an ad
    std::int64_t DateToPlay = 0;
  };

  // Home icons.
  struct RegisterHomeIcon {
    Ref<BaseHomeIconOuter> HomeIconOuter;
  };
  struct InstantiateHomeIcon {
    Ref<BaseHomeIconOuter> HomeIconOuter;  ///< the template
    std::shared_ptr<quillon::ScreenTypeObjectModel> ScreenTypeObjectModel;
    bool DirectionLeft = false;
  };
  struct IconInitialized {
    FeatureID ID{};
  };
  struct ReorderBaseIcons {};
  /// The icons show one after the other what is new.
  struct ContinueHomeIconInitSequence {
    bool InitialLoad = false;
    bool AnimatedFeverRewards = false;
    bool TokenAnimated = false;
    bool LevelLose = false;
  };
  struct CheckBoosterUnlocks {
    EventCallback<> Action;  ///< to run afterwards
  };
  struct CheckLadderNotification {};  ///< the ladder of fame sleeps
  struct SetPiggyBankIcon {
    std::shared_ptr<quillon::PiggyBankEntity> PiggyBankEntity;  ///< nobody reads it: the icon has the player's record
  };
  struct SetMetaEditIcon {
    bool Active = false;
  };
  struct UpdateStreakIcon {};  ///< only the debug panel raises it

  // The character and its rooms.
  struct SetOptionPanelSkeletonReference {
    Ref<quillon::SkeletonCharacterController> SkeletonCharacterController;
  };
  struct ReInitializeCharacter {
    std::int32_t Level = 0;
    bool UseCurtain = false;
    bool PreventInterstitial = false;
  };
  struct CharacterReInitialized {};
  struct ApplyEditSettings {
    MetaEditType Type{};
    bool SetEditMode = false;    ///< a room was chosen; nobody reads it
    bool Animated = false;       ///< with a zoom
    bool Home = false;           ///< the main room, whatever the type says
    bool AnimateOnMain = false;  ///< the task about to play keeps the main room's background
    bool Visit = false;
    bool AnimEnd = false;  ///< a task has ended, so home slides back in after the zoom
  };
  struct SetBackground {
    SpriteRef BackgroundSprite;  ///< none: the one of the salon or the wardrobe
    bool Salon = false;
    bool M = false;  ///< of a man
    std::shared_ptr<MetaEditSetting> EditSetting;
    bool Animated = false;
    bool Home = false;  ///< nobody reads it
  };
  struct SwitchEditRoom {
    MetaEditType Type{};
  };
  struct VisitEditStatus {
    bool Active = false;
  };
  struct SetEditButtonState {
    bool Active = false;
    bool Sequential = false;
  };
  struct EditCategoryButtonClick {
    std::shared_ptr<MetaTaskItem> TaskItem;
    bool ReturnHome = false;
    bool Visit = false;
  };
  struct MetaOptionClick {
    EventList<std::string> PreRemovalSkins;
    EventList<std::string> SelectedOptionSkins;
    EventList<std::string> UnselectedOptionSkins;
    std::int32_t OptionIndex = 0;  ///< nobody reads it
  };
  struct DisableOptions {};
  struct ResetEditScreen {
    bool Home = false;
    bool Visit = false;
  };
  struct MetaEditBack {};  ///< nobody raises it: the button calls the screen

  // Tasks and episodes.
  // Nobody hears these two: `CombinedPopupManager` opens the popup.
  struct OpenMetaTaskPopup {};
  struct MetaTaskPopupDestroyed {};

  struct MetaTaskClicked {
    std::shared_ptr<MetaTaskItem> TaskItem;
  };
  struct RevealTaskClicked {};
  struct PlayMetaTaskAnimation {
    std::shared_ptr<MetaTaskItem> TaskItem;
  };
  struct MetaCompletedTaskDisappeared {
    std::int32_t Index = 0;
  };
  struct CompletedMetaTask {
    EventList<MetaTaskItemEntity> CompletedTaskItems;  ///< all of them
    // Nobody reads these.
    bool Completed = false;  ///< a new character waits
    bool Sr = false;
    bool Reveal = false;  ///< it was the last task of the episode
  };
  struct UpdateNewCharacterUI {};
  struct MetaLevelUpdate {
    std::int32_t NewLevel = 0;  ///< nobody reads it
  };
  struct SetEpisodeProgress {
    bool Animate = false;
  };
  struct OpenEpisodeChest {};
  struct RevealClosedSetCharacter {};
  struct RevealClosed {};

  // Popups that open by themselves.
  struct StartAutoPopupCheck {
    bool IsGameplay = false;
  };
  struct CheckSpecialOfferAutoPopup {
    Ref<BaseFeaturePopup> Popup;  ///< the template
    SpecialOfferPopupLabel Type{};
    quillon::TriggerPoint TriggerPoint{};  ///< nobody reads it
  };
  struct InfoPopupDismissed {};  ///< nobody hears it
  // Nothing in this game raises or hears these.
  struct AddEndlessTreasureAutoPopup {};
  struct AddStreakAutoPopup {};
  struct AddStreakEligibilityAutoPopup {};

  // Features and competitions.
  struct FeatureFinished {
    FeatureID ID{};
  };
  /// A chest of the streak has opened, and its popup closes. The ladder of fame does without.
  struct DismissLadderOfFamePopup {};
  // Nothing raises these two while the ladder of fame sleeps.
  struct LadderOfFameChestScreenDismissed {};
  struct LadderOfFameRewardScreenDismissed {};

  struct FirstAdSeen {
    bool Rewarded = false;
    double Revenue = 0;  ///< in US dollars
  };

  // Profile and leaderboard.
  struct OnChangeNameDoneClicked {
    std::string NickName;
    std::int32_t AvatarIndex = 0;
    Ref<LeaderboardProfileChanger> Popup;
    bool IsSeasonPass = false;
  };
  /// Nobody reads what it says.
  struct ChangeNamePopupDiscarded {
    std::string NickName;
    std::int32_t AvatarIndex = 0;
    bool ChangesMade = false;
  };
  struct AreYouSurePopupDiscarded {
    bool SaveChanges = false;
  };
  struct LeaderboardNameChangeSuccessful {};
  struct LeaderboardPageInitialized {};
  struct JoinWeeklyLeaderboard {
    bool Animate = false;
  };
  struct AnimateWeeklyRank {
    bool Animate = false;
  };
  struct ScoreUpdated {
    bool IsSuccess = false;
    bool IsError = false;
    bool OnlyWeekly = false;
  };

  // The season pass.
  struct OpenSeasonPassPopup {
    std::shared_ptr<quillon::ActiveSeason> ActiveSeason;
    bool IsMain = false;
    bool IsInfo = false;
  };
  struct OpenSeasonPassGenericPopup {
    std::shared_ptr<quillon::ActiveSeason> ActiveSeason;
    SeasonPassGenericContent Type{};
    bool IsMeta = false;  ///< nobody reads it
    bool IsPopup = false;
    std::string GoldPassTrigger;
  };
  struct GenericSeasonPassPopupDismissed {
    std::int32_t OldSeasonID = 0;  ///< nobody reads it
  };
  struct ActiveSeasonStatusChange {};
  struct ForceFindActiveSeason {
    std::int32_t NextSeasonID = 0;
  };
  struct SeasonFinished {};
  struct SeasonPassPhaseDividerAnimationFinished {};
  /// Nobody raises it.
  struct SeasonPassRewardUpdate {
    std::shared_ptr<RewardOfferData> Reward;
  };
  struct UpdateSeasonPassIcon {};
};

}  // namespace quillon
