#pragma once
#include <cstdint>
#include <memory>
#include <vector>

#include "engine/core/ClassState.h"
#include "engine/core/Task.h"
#include "engine/scene/References.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "events/CommonEvents.h"
#include "events/GameplayEvents.h"
#include "events/kinds/BoosterTypes.h"
#include "framework/core/MorvelSubscriber.h"
#include "popups/WarningText.h"

namespace quillon {

struct BoosterData;
struct VeskGameplayBoosterItemModel;

/// A booster's button. It shows how many the player has, or what one more costs, and turns grey while the booster can't
/// help. A tap uses one; if there is none left, it buys one first.
class GameplayBooster : public MorvelSubscriber,
                        public IEventReceiver<CommonEvents::BoosterUpdated>,
                        public IEventReceiver<GameplayEvents::LevelInitialized>,
                        public IEventReceiver<CommonEvents::TutorialCompleted>,
                        public IEventReceiver<GameplayEvents::CheckBoosterUsability>,
                        public IEventReceiver<GameplayEvents::InitializeGameplay> {
 public:
  using TileList = std::vector<Ref<TileItem>>;

  /// How one gets more of a booster.
  enum class BoosterUseTypeEnum : std::int32_t {
    Disabled,
    RV,      ///< for watching an ad
    CoinRV,  ///< for coins, or for an ad when there are too few
  };

  Ref<quillon::Mask> Mask;
  Ref<Image> BoosterImage;
  Ref<Object> LockImage;
  Ref<quillon::WarningText> WarningText;
  Ref<Object> QuantityBadge;
  Ref<Text> QuantityText;
  Ref<Object> FreeBadge;
  std::vector<Ref<ColorShift>> GreyscaleEffectList;
  Ref<Image> PurchaseBadge;
  Ref<Image> CoinImage;
  Ref<Image> AdImage;
  Ref<Text> PurchaseText;
  Ref<Image> BoosterBackground;
  Ref<Image> BoosterInner;
  Ref<Image> BoosterBorder;
  Ref<Image> ButtonInside;  ///< nobody reads it
  Ref<Image> ButtonTop;
  std::int32_t AnimationOrder = 0;  ///< nobody reads it
  using Members = Fields<Field<&GameplayBooster::Mask>, Field<&GameplayBooster::BoosterImage>,
                         Field<&GameplayBooster::LockImage>, Field<&GameplayBooster::WarningText>,
                         Field<&GameplayBooster::QuantityBadge>, Field<&GameplayBooster::QuantityText>,
                         Field<&GameplayBooster::FreeBadge>, Field<&GameplayBooster::GreyscaleEffectList>,
                         Field<&GameplayBooster::PurchaseBadge>, Field<&GameplayBooster::CoinImage>,
                         Field<&GameplayBooster::AdImage>, Field<&GameplayBooster::PurchaseText>,
                         Field<&GameplayBooster::BoosterBackground>, Field<&GameplayBooster::BoosterInner>,
                         Field<&GameplayBooster::BoosterBorder>, Field<&GameplayBooster::ButtonInside>,
                         Field<&GameplayBooster::ButtonTop>, Field<&GameplayBooster::AnimationOrder>>;

  GameplayBoosterType Type() const { return type; }  ///< nothing in this game calls it
  virtual void ClickActionBooster();
  using Actions = Methods<Method<&GameplayBooster::ClickActionBooster>>;

  /// False for one that the game doesn't have. It has no button then, not even a locked one.
  virtual bool IsInGame() const { return true; }
  /// It pops up, or goes, when a level is entered or left.
  void AnimateBooster(float duration, bool isQuit);
  void SetPurchaseBadge(bool active);

  /// Another level begins: what it offers for an ad is reported once more.
  static void ResetRewardedOpportunityTracking() { *trackedRewardedOpportunity_ = false; }

  void OnCreated() override;
  void OnEnabled() override;
  void OnEvent(CommonEvents::BoosterUpdated) override;
  void OnEvent(GameplayEvents::LevelInitialized e) override;
  void OnEvent(CommonEvents::TutorialCompleted e) override;
  void OnEvent(GameplayEvents::CheckBoosterUsability e) override;
  void OnEvent(GameplayEvents::InitializeGameplay e) override;

 protected:
  explicit GameplayBooster(GameplayBoosterType type) : type(type) {}

  /// Whether it could do something now. `tiles` are those of the board, `heldTiles` those in the tray.
  virtual bool CheckUsability(const TileList& tiles, const TileList& heldTiles) const = 0;

  /// False once there is no use for another one in this level.
  virtual bool IsOnOffer() const { return true; }

  /// Unusable, it is grey, and tells why when it is tapped.
  void SetUnusable(bool unusable);

  const GameplayBoosterType type;
  bool lastMoveAvailable = false;

 private:
  /// False for all boosters, for a second after each use of one.
  static inline ClassState<bool> boosterCanBeUsed_{true};
  static inline ClassState<bool> trackedRewardedOpportunity_{true};

  bool IsUnlocked() const;
  std::int32_t Count() const;
  /// None is left, and none is sold.
  bool IsOutOfReach() const { return Count() < 1 && !boosterModel_; }
  void Warn(const std::string& text) const;

  void SetInitialUI();
  void UpdateBadges();
  /// Whether one more is to be had for an ad, and not for coins.
  bool IsForAd() const;
  void SetPurchaseState();
  void ReportRewardedOpportunity() const;
  Task<> CheckUsabilityRoutine(std::shared_ptr<TileList> heldTiles);

  void Use();
  static Task<> CoolDown();
  void Purchase();
  Task<> PurchaseSuccess(bool forCoins);

  std::shared_ptr<BoosterData> boosterData_;
  /// Its price; none for a booster that the economy doesn't know, which then can't be bought.
  std::shared_ptr<const VeskGameplayBoosterItemModel> boosterModel_;
  Ref<TileGenerator> tileGenerator_;
  Vec2 initialBoosterSpritePosition_;
  Vec3 defaultScale_;
  bool unusable_ = false;
};

}  // namespace quillon
