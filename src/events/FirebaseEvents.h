/*
 * Describes what is handed to analytics as plain data: one nested struct for one report, filled
 * where something happens and read by whoever listens for that type. The structs have no
 * constructors or methods, so they stay aggregates and can be filled by member name. C++ wants
 * such names in declaration order, which makes the order of members something raisers depend on.
 * Lists and maps travel behind shared pointers, so copies of an event share them. A member that a
 * raiser leaves out goes out as zero, false, empty or null.
 */
#pragma once
#include <cstdint>
#include <map>
#include <memory>
#include <string>

#include "events/EventPayload.h"
#include "events/kinds/TriggerPrefix.h"

namespace quillon {

class EventParam;
// The fixed underlying type lets these enums be held by value here without their headers. It has
// to be the same where they are defined, or the program doesn't compile.
enum class CurrencyType : std::int32_t;
enum class GameScreenType : std::int32_t;
enum class GameplayBoosterType : std::int32_t;
enum class TutorialFinishTrigger : std::int32_t;

/// The steps of the start-up, by the names under which they are reported.
enum class SessionStartFunnelStep : std::int32_t {
  // Renaming a step here also renames it in the reports, which parts the new figures from the old
  // ones.
  init_vesk,
  init_sdk_controllers,
  init_iap,
  send_init_request,
  vesk_get_features,
  check_content,
};
enum class SessionStartFunnelStatus : std::int32_t { start, finish };

/// What is reported to analytics.
struct FirebaseEvents {
  using TriggerPrefix = quillon::TriggerPrefix;
  /// How often each booster was used in the level.
  using BoosterCounts = std::shared_ptr<std::map<GameplayBoosterType, std::int32_t>>;

  // The run of the game.
  struct SessionStartFunnel {
    // Unset, this reads as init_vesk and Status as start, since both are the zero values, so a
    // raiser has to name the step it means.
    SessionStartFunnelStep StepName{};
    std::int64_t StepDuration = 0;
    SessionStartFunnelStatus Status{};
  };
  struct SplashScreenFirstOpen {
    std::int64_t SplashDuration = 0;
  };
  struct ScreenLoadFinished {
    std::int64_t Duration = 0;
  };
  struct ScreenView {
    std::string ScreenName;
  };
  struct DownloadStatus {
    // Tells the two ends of a download apart. A start that sets no DownloadTime carries 0, so look
    // here before using the time.
    bool Start = false;
    std::string DownloadName;
    std::string Trigger;
    std::int64_t DownloadTime = 0;
  };

  // Remote configuration.
  struct ABTestEvent {
    std::string TestName;
    std::string TestGroup;
    bool IsTester = false;
    std::string OldGroup;  ///< nobody reads it
    std::int32_t TestVariant = 0;
  };
  struct VeskFetchResult {
    std::string Result;
    std::int32_t CustomTimeout = 0;
  };
  struct FeatureValueEnter {
    std::string TrackerName;
    bool IsTester = false;
    std::string Source;
  };
  struct PreDefinedAttributes {
    EventList<EventParam> EventParams;
  };

  // What the player sees and taps.
  struct ScreenStatus {
    bool IsDismiss = false;
    std::string Name;
    std::int64_t Duration = 0;  ///< how long a dismissed one was open
    std::string Trigger;
    std::string Detail;
  };
  struct ObjectShown {
    std::string Name;
    std::string Type;
    std::string Trigger;
  };
  enum class ClickActionType : std::int32_t { SettingsSound, SettingsMusic, SettingsHaptic, ClickIcon };
  struct ClickAction {
    // SettingsSound is the zero value, so a click raised without a type counts as that one.
    ClickActionType Type{};
    std::string Detail;
  };
  struct RateUsPopupShown {};
  struct RateUsPrePopupShown {
    bool Answer = false;
  };
  struct TutorialStarted {
    std::int32_t HandlerId = 0;
    std::int32_t TutorialNo = 0;
  };
  struct TutorialFinished {
    std::int32_t HandlerId = 0;
    std::int32_t TutorialNo = 0;
    TutorialFinishTrigger Trigger{};
  };

  // Levels.
  struct LevelEnter {
    std::string LevelEnteredFrom;
    std::string LevelScreen;
    float Progression = 0;
    bool FirstEnter = false;
    bool RewardedEnter = false;
    std::string DailyChallengeParams;
  };
  struct LevelExit {
    // Points to the map rather than holding a copy: if the raiser goes on counting in the same
    // map, a reader that looks later sees the new numbers. Null when left out.
    BoosterCounts BoosterUseCounts;
    bool FirstEnter = false;
    std::string LevelEnteredFrom;
    std::string LevelScreen;
    float Progression = 0;
    std::int32_t LevelCount1 = 0;
    std::int32_t CollectedTilesAfterMatch = 0;
    bool RewardedEnter = false;
    std::string DailyChallengeParams;
    std::string FeatureCurrencyAmount;
  };
  struct LevelFail {
    // Stands first here but after Progression in LevelExit, so an initializer taken over from one
    // to the other has to be put in order again.
    std::int32_t LevelCount1 = 0;
    BoosterCounts BoosterUseCounts;
    std::int32_t Condition = 0;  ///< nobody reads it
    float Progression = 0;
    std::int32_t CollectedTilesAfterMatch = 0;
    bool FirstEnter = false;
    std::string LevelEnteredFrom;
    std::string LevelScreen;
    bool RewardedEnter = false;
    std::string DailyChallengeParams;
    std::string FeatureCurrencyAmount;
  };
  struct LevelWin {
    BoosterCounts BoosterUseCounts;
    bool FirstEnter = false;
    std::int32_t EarnedStar = 0;
    std::int32_t EarnedLike = 0;
    std::int32_t EarnedPiggyProgress = 0;
    std::string LevelEnteredFrom;
    std::string LevelScreen;
    std::int32_t CurrentAttempts = 0;
    std::int32_t VersionAttempts = 0;
    bool RewardedEnter = false;
    std::string DailyChallengeParams;
    std::string FeatureCurrencyAmount;
  };
  /// The player went on with a lost level.
  struct LevelEndOfferUsed {
    BoosterCounts BoosterUseCounts;
    std::int32_t Condition = 0;
    float Progression = 0;
    std::int32_t CollectedTilesAfterMatch = 0;
    std::string LevelScreen;
    std::string LeoType;
    std::string DailyChallengeParams;
    std::string FeatureCurrencyAmount;
  };

  // What the player gains and spends; what is spent is negative.
  struct CurrencyGet {
    CurrencyType Type{};
    std::int32_t Amount = 0;
    std::string Trigger;
    bool IsPurchase = false;  ///< nobody reads it
  };
  struct CoinSpend {
    std::int32_t Amount = 0;
    std::string Trigger;
    bool DuringLevel = false;  ///< nobody reads it
  };
  struct StarSpend {
    std::int32_t Amount = 0;
    std::int32_t MetaTaskIndex = 0;
    std::int32_t Option = 0;
  };
  struct CosmeticCurrencySpend {
    std::string Trigger;
    std::int32_t Amount = 0;  ///< the price
  };
  struct BoosterGet {
    std::int32_t Type = 0;  ///< 0 for use in a level, 1 for use before it
    // Read it next to Type: the same number under 0 and under 1 can be two different boosters.
    std::int32_t Id = 0;
    std::int32_t Amount = 0;
    std::string Trigger;
  };
  struct BoosterUsed {
    std::int32_t Id = 0;
    GameScreenType ScreenType{};
    float Progression = 0;
  };
  struct SetShopTrigger {
    std::string Trigger;  ///< for the next purchase
  };
  struct PurchaseSuccess {
    std::string PackageID;
    EventList<std::int32_t> AmountList;
    std::string Trigger;
    std::string TransactionId;
  };

  // Gifts, features and competitions.
  struct DailyGiftGet {
    std::string Amount;
    std::int32_t Pick = 0;
    bool Rewarded = false;
  };
  struct LevelChestOpen {
    std::int32_t CoinAmount = 0;
    // The entries carry no booster type, so a number is known by its position alone, and raiser
    // and reader have to agree on the order. With {2, 0, 1} the second booster got none, and its 0
    // has to stay to keep the third in place.
    EventList<std::int32_t> BoosterAmounts;  ///< one for each booster that is used in a level
  };
  struct StreakClaim {
    std::string RewardString;
    std::int32_t RewardStep = 0;
    std::int32_t RewardRank = 0;
  };
  struct SeasonPassClaimClicked {
    std::int32_t PassRank = 0;
    bool IsPaid = false;
  };
  /// Nobody reads what it says.
  struct SeasonPassClaimFinish {
    EventList<std::int32_t> PassRanksFree;
    EventList<std::int32_t> PassRanksPaid;
    std::int32_t BankCoin = 0;
  };
  struct LeaderboardSignup {
    std::string LeaderboardName;
  };
  struct WeeklyLeaderboardEnter {
    std::string Group;
  };
  struct ProfilePictureChangeEvent {
    std::int32_t Index = 0;
  };

  // Ads.
  struct InterstitialShown {
    std::string AdNetwork;
    // 0 is also what the event holds when no revenue was given, so a reader can't tell the two
    // apart.
    double Revenue = 0;
    std::string AdId;
    std::string Trigger;
    std::string RevenuePrecision;
    std::string WaterfallName;
    std::string WaterfallTestName;
    std::string AdUnitID;
  };
  struct InterstitialDismiss {
    std::string Trigger;
    std::string AdNetwork;
    double Revenue = 0;
    std::string AdId;
    std::string AdUnitID;
  };
  struct InterstitialFailToShown {
    std::string Error;
    std::string AdNetwork;
    std::string AdId;
    std::string Trigger;
    bool IsRewarded = false;  ///< nobody reads it
    std::string AdUnitID;
  };
  struct RewardedShown {
    std::string Trigger;
    std::string AdNetwork;
    double Revenue = 0;
    std::string AdId;
    std::string RevenuePrecision;
    std::string WaterfallName;
    std::string WaterfallTestName;
    std::string AdUnitID;
  };
  struct RewardedDismiss {
    std::string Trigger;
    std::string AdNetwork;
    double Revenue = 0;
    // Stays false unless the raiser sets it, so a gained reward has to be stated.
    bool IsRewardGained = false;
    std::string AdId;
    std::string AdUnitID;
  };
  // Carries no trigger, unlike InterstitialFailToShown, so the payload alone doesn't say what
  // asked for the ad.
  struct RewardedFailToShown {
    std::string Error;
    std::string AdNetwork;
    std::string AdId;
    std::string AdUnitID;
  };
  struct RewardedNotReady {
    std::string Trigger;
  };
  struct BannerShown {
    std::string AdNetwork;
    std::string Trigger;
    double ECPM = 0;
    std::int32_t RefreshRate = 0;
    std::string RevenuePrecision;
    std::string WaterfallName;
    std::string WaterfallTestName;
  };
  struct BannerShowFailed {
    std::string ErrorMessage;
    std::string Trigger;
  };
};

}  // namespace quillon
