#pragma once
#include "gameplay/popups/LevelWinPopup.h"
#include "popups/WarningText.h"

namespace quillon {

/// The same in another design: it counts the coins that the level gave, and offers to double them for an ad.
/// Nothing in this game opens it either.
class LevelWinPopupV2 final : public LevelWinPopup {
 public:
  Ref<SkeletonView> Ribbon;
  Ref<Text> TitleText;
  Ref<Object> CoinPanel;
  Ref<Text> CoinText;
  Ref<MorvelButton> RewardedButton;
  Ref<quillon::WarningText> WarningText;
  std::vector<float> curve{0, 1};  ///< how buttons appear
  using Members = Fields<LevelWinPopup::Members, Field<&LevelWinPopupV2::Ribbon>, Field<&LevelWinPopupV2::TitleText>,
                         Field<&LevelWinPopupV2::CoinPanel>, Field<&LevelWinPopupV2::CoinText>,
                         Field<&LevelWinPopupV2::RewardedButton>, Field<&LevelWinPopupV2::WarningText>,
                         Field<&LevelWinPopupV2::curve>>;

  void Initialize(const std::shared_ptr<LevelCreateData>& level) override;
  void ClaimLuckyChart();
  using Actions = Methods<LevelWinPopup::Actions, Method<&LevelWinPopupV2::ClaimLuckyChart>>;

 private:
  std::string StarAnimation() const override;
  float IdleParticleGrowth() const override { return earnedStarCount_ == 3 ? 2.1f : earnedStarCount_ == 2 ? 2 : 1; }
  float StarParticleSeconds() const override { return 2; }
  void PlayStarsSound() const override;
  void OnStarsShown() override;
  Tween ShowContinueButton() override;
  void CountOffers() override;
  void OnRewardedAdEnd(bool isPaid) override;

  Task<> CountCoins(std::int32_t from, std::int32_t to);
  Task<> ShowCoins();
  void OfferLuckyChart();

  std::int32_t earnedCoinCount_ = 0;
  bool animateLuckyChart_ = false;
};

}  // namespace quillon
