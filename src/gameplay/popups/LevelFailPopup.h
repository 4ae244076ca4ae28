#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "engine/draw/animation/SkeletonView.h"
#include "engine/ui/Text.h"
#include "engine/ui/arranging/LayoutGroup.h"
#include "events/CommonEvents.h"
#include "events/ShopEvents.h"
#include "framework/popups/BasePopup.h"
#include "gameplay/LevelResult.h"
#include "popups/WarningText.h"

namespace quillon {

/// The level is lost. The player can play on, for coins or for an ad, try again, or go home. It shows which tiles would
/// return to the board, and warns of a row of wins that would end.
class LevelFailPopup : public BasePopup,
                       public IEventReceiver<CommonEvents::CoinUpdated>,
                       public IEventReceiver<CommonEvents::PurchaseSuccessContinueClicked>,
                       public IEventReceiver<CommonEvents::PurchaseFailDismissed>,
                       public IEventReceiver<ShopEvents::PurchaseResult> {
 public:
  Ref<Object> Dim;
  Ref<Text> BannerText;
  Ref<Text> TitleText;
  Ref<Text> ContinueText;
  Ref<Text> PriceText;
  Ref<Text> PlayerCoinText;
  Ref<Text> StreakFailText;
  Ref<quillon::WarningText> WarningText;
  Ref<SkeletonView> StreakSkeleton;
  Ref<LineGroup> VerticalLayout;
  Ref<Object> PlayOnOffer;  ///< tells what playing on would do
  Ref<Object> PlayOnButtonRV;
  Ref<Object> PlayOnButtonCoin;
  std::vector<Ref<Image>> TileFaces;  ///< of the tiles that would return to the board
  using Members = Fields<BasePopup::Members, Field<&LevelFailPopup::Dim>, Field<&LevelFailPopup::BannerText>,
                         Field<&LevelFailPopup::TitleText>, Field<&LevelFailPopup::ContinueText>,
                         Field<&LevelFailPopup::PriceText>, Field<&LevelFailPopup::PlayerCoinText>,
                         Field<&LevelFailPopup::StreakFailText>, Field<&LevelFailPopup::WarningText>,
                         Field<&LevelFailPopup::StreakSkeleton>, Field<&LevelFailPopup::VerticalLayout>,
                         Field<&LevelFailPopup::PlayOnOffer>, Field<&LevelFailPopup::PlayOnButtonRV>,
                         Field<&LevelFailPopup::PlayOnButtonCoin>, Field<&LevelFailPopup::TileFaces>>;

  std::string GetName() const override { return "level_fail"; }
  void SetUpSample() override;
  bool IsDimmedAlone() const override { return false; }
  /// The stars are shown nowhere.
  void Initialize(const LevelResult& result, std::int32_t starCount);

  void ClickActionPlay();
  void ClickActionReplay();
  void ClickActionHome();
  void CoinUIClickAction();
  /// Goes home too.
  void ClosePopupClick(bool checkMute) override;
  using Actions =
      Methods<BasePopup::Actions, Method<&LevelFailPopup::ClickActionPlay>, Method<&LevelFailPopup::ClickActionReplay>,
              Method<&LevelFailPopup::ClickActionHome>, Method<&LevelFailPopup::CoinUIClickAction>>;

  /// Goes on for nothing: the season pass was bought.
  void PlayOnSeason();

  void OnStep() override;
  void OnEvent(CommonEvents::CoinUpdated e) override { ShowCoins(e.Coins, e.Increment); }
  void OnEvent(CommonEvents::PurchaseSuccessContinueClicked) override;
  void OnEvent(CommonEvents::PurchaseFailDismissed) override { SetVisible(true); }
  void OnEvent(ShopEvents::PurchaseResult e) override;

 private:
  enum class Paid { Coins, Ad, Season };

  void ShowCoins(std::int32_t coins, bool increment) const;
  void ShowTiles();
  Task<> DimLate();
  bool IsPlayingOnOffered() const;
  /// As long as the round runs in which it was won.
  void ShowStreak();
  void ShowRewardedOffer();
  void RewardedResult(bool isEarned);
  void Continue(Paid paid);
  bool HasRoomAgain() const;
  void PlayOnInExtraSlot();
  void SendOfferEvent(Paid paid) const;
  static void SendFailEvent();
  void OpenShop(bool isCoinInsufficient);
  void SetVisible(bool isVisible) { Owner().SetActive(isVisible); }

  LevelResult result_;
  bool buttonClicked_ = false;       ///< the player goes on, or tries again
  bool shopManuallyOpened_ = false;  ///< not to play on with what is bought there
  bool specialOfferPurchased_ = false;
  bool trackedRewardedOpportunity_ = false;
  bool streakActive_ = false;
  std::int64_t streakRound_ = 0;  ///< when the round began in which the level was lost
  float otherSpacing_ = 90;       ///< of the choices, when the streak is there; else when it isn't
};

}  // namespace quillon
