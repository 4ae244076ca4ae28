#pragma once
#include <cstdint>
#include <exception>
#include <memory>
#include <string>
#include <utility>

#include "engine/core/Math.h"
#include "engine/core/Ref.h"
#include "events/EventPayload.h"

namespace quillon {

class BasePopup;
class MorvelScene;
class Object;
class TileItem;
enum class GameplayBoosterType : std::int32_t;
enum class PreBoosterType : std::int32_t;
enum class SceneName : std::int32_t;
struct GridData;
struct TutorialStepData;

/// What many parts of the game have to know of.
struct CommonEvents {
  // The run of the game.
  struct CurrentSceneSet {
    Ref<MorvelScene> CurrentScene;
  };
  struct BackButtonPressed {
    SceneName Scene{};
  };
  /// The player's records are there.
  struct EntitiesLoaded {
    bool IsFirstSession = false;  ///< nobody reads it
  };
  struct UpdateTickSecond {};
  struct UpdateTickMinute {};
  struct OpenSplashScreen {};
  /// A saving job has come back from its worker.
  struct ReturnSave {
    std::exception_ptr Exception;
    EventList<std::pair<std::string, std::string>> Tmp;  ///< the texts to store, each behind its key
    std::int64_t TimeToWrite = 0;
    bool SkipDiskWrite = false;
  };

  // Levels.
  /// The level to play is chosen.
  struct DataLoaded {
    bool NextLevel = false;
    bool Continue = false;
    bool Restart = false;
    bool Meta = false;
  };
  struct OpenLevel {
    std::int32_t Level = 0;
  };
  struct LevelAdvanced {
    std::int32_t Level = 0;
  };
  /// Only the level editor hears it.
  struct TileGenerated {
    Ref<quillon::TileItem> TileItem;
  };
  struct TileRemoved {
    std::shared_ptr<quillon::GridData> GridData;  ///< nobody reads it
  };
  struct ResetScene {};

  // What the player owns. A number is the new balance, or, with `Increment`, what is added to the number shown.
  struct CoinUpdated {
    std::int32_t Coins = 0;
    bool Increment = false;
  };
  struct StarUpdated {
    std::int32_t Stars = 0;
    bool Increment = false;
  };
  struct LikesUpdated {
    std::int32_t Likes = 0;
    bool Increment = false;
    bool UpdateLeaderboard = false;  ///< nobody reads it
  };
  struct WeeklyLikesUpdated {
    std::int32_t WeeklyLikes = 0;  ///< the change
    bool UpdateLeaderboard = false;
  };
  /// Likes that are shown later than they are granted.
  struct SetDelayedLikes {
    std::int32_t Likes = 0;
  };
  struct AnimateLikeCount {
    std::int32_t Amount = 0;  ///< that the icon of a reward brings, or that a reveal is about to book
    bool SkipParams = false;  ///< nobody asks for it
    EventCallback<> Callback;
    EventCallback<> CallbackMetaTask;
    bool IsMetaTask = false;
    bool IsReveal = false;
    bool IsFeature = false;
    Ref<Object> LikeIcon;
  };
  /// Nobody hears it: whatever shows gems reads the wallet when it opens.
  struct CosmeticCurrencyUpdated {
    std::int32_t CosmeticCurrency = 0;
  };
  /// Never raised in this game: nobody wins or spends a life.
  struct LifeUpdated {
    std::int32_t Lives = 0;
  };
  struct BoosterUpdated {};
  /// Nobody hears it: the buttons go by `BoosterUpdated`.
  struct GameplayBoosterPurchaseSuccess {
    GameplayBoosterType Type{};
  };
  // Nothing raises these two: no booster can be bought or chosen for the next level.
  struct PreBoosterPurchaseSuccess {
    PreBoosterType Type{};
  };
  /// The player tapped the switch of a booster for the next level.
  struct PreBoosterUsed {
    PreBoosterType Type{};
  };

  // Popups.
  struct DismissBasePopup {
    Ref<BasePopup> Popup;
    bool DoNotSetBackground = false;  ///< the dim stays as it is
    bool CheckMute = false;           ///< music that a scene change has muted may play again
  };
  struct SetPopupBackground {
    bool Active = false;
  };
  struct SetPopupBackgroundOrderInLayer {
    std::int32_t Order = 0;
  };
  struct OpenPrivacyPolicyPopup {};
  struct OpenTermsOfServicesPopup {};
  struct OpenRateUsNativePopup {
    bool IsAfterPrePopup = false;
  };
  struct PurchaseSuccessContinueClicked {};
  // Nothing in this game opens the popups that raise these two.
  struct PurchaseFailDismissed {};
  struct SeasonPurchaseSuccessDismissed {};
  /// The offer of the gold pass was closed without a purchase.
  struct SeasonGenericPurchaseDismissed {};

  // Tutorials.
  struct InitializeTutorial {
    std::shared_ptr<TutorialStepData> StepData;
    std::int32_t HandlerId = 0;
  };
  struct TutorialCompleted {
    std::int32_t Index = 0;
    bool Finished = false;  ///< false when only its presentation is cleared
    std::int32_t HandlerId = 0;
  };

  /// The banner is gone; what made room for it moves back.
  struct BannerDestroyed {
    Vec3 BannerOffsetVector;
  };
};

}  // namespace quillon
