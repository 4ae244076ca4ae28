#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "engine/draw/Art.h"
#include "framework/popups/BasePopup.h"

namespace quillon {

class ParticleSystem;
class SkeletonView;
class Text;
class WarningText;
struct VeskDailyGiftConfig;

/// The gift of the day. Three boxes beg to be picked, and all hold the same. It is booked with the pick; then the
/// player takes it, or watches an ad and gets it twice.
class DailyGiftPopup : public BasePopup {
 public:
  enum class GiftBoxColor : std::int32_t { Green, Pink, Purple };

  Ref<Object> BaseParent;          ///< all that is seen before the pick
  Ref<Object> Stage;               ///< and what lies behind all that comes after it
  std::vector<Ref<Object>> Gifts;  ///< by their colours
  Ref<SkeletonView> GiftBoxAnimation;
  Ref<Text> MainText;
  Ref<Object> RewardImageContainer;
  Ref<Image> RewardImage;
  Ref<Object> BoosterPlate;  ///< under the picture of a booster
  Ref<Text> RewardText;
  SpriteRef CoinSprite;
  Ref<ParticleSystem> RewardParticle;
  Ref<Object> ClaimButton;
  Ref<Object> RewardedButton;
  Ref<quillon::WarningText> WarningText;
  using Members = Fields<BasePopup::Members, Field<&DailyGiftPopup::BaseParent>, Field<&DailyGiftPopup::Stage>,
                         Field<&DailyGiftPopup::Gifts>, Field<&DailyGiftPopup::GiftBoxAnimation>,
                         Field<&DailyGiftPopup::MainText>, Field<&DailyGiftPopup::RewardImageContainer>,
                         Field<&DailyGiftPopup::RewardImage>, Field<&DailyGiftPopup::BoosterPlate>,
                         Field<&DailyGiftPopup::RewardText>, Field<&DailyGiftPopup::CoinSprite>,
                         Field<&DailyGiftPopup::RewardParticle>, Field<&DailyGiftPopup::ClaimButton>,
                         Field<&DailyGiftPopup::RewardedButton>, Field<&DailyGiftPopup::WarningText>>;

  std::string GetName() const override { return "daily_gift"; }
  void Initialize(const std::shared_ptr<const VeskDailyGiftConfig>& config);
  void SetUpSample() override;

  void GiftClicked(std::int32_t index);
  void ClaimClicked(bool x2);
  void RewardedClicked();
  /// After the pick, leaving is claiming.
  void ClosePopupClick(bool checkMute) override;
  using Actions = Methods<BasePopup::Actions, Method<&DailyGiftPopup::GiftClicked>,
                          Method<&DailyGiftPopup::ClaimClicked>, Method<&DailyGiftPopup::RewardedClicked>>;

 private:
  enum class Step { Choosing, Picked, Claimed };

  void PulseEffect();
  void ChooseGift(std::int32_t index);
  void SetUpRewardScreen(GiftBoxColor color);
  void OpenBox();
  void ShowButtons();

  std::shared_ptr<const VeskDailyGiftConfig> config_;
  Step step_ = Step::Choosing;
  /// Books the gift; none if the configuration has nothing that can be given.
  std::function<void(bool rewarded)> rewardAction_;
};

}  // namespace quillon
