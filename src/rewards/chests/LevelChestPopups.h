#pragma once
#include <string>
#include <vector>

#include "config/models/VeskBalanceConfig.h"
#include "events/CommonEvents.h"
#include "framework/popups/BasePopup.h"

namespace quillon {

class AutoOpeningChest;

/// The chest that wins have filled, in a popup whose panel makes way for it. It only shows the reward: the win that
/// reached the chest has booked it. Nothing in this game opens it: `LevelChestIcon` has the chest open at home.
class LevelChestRewardPopup : public BasePopup, public IEventReceiver<CommonEvents::TutorialCompleted> {
 public:
  Ref<quillon::AutoOpeningChest> AutoOpeningChest;
  Ref<Object> InnerPopupParent;
  Ref<Object> InfoButton;
  using Members = Fields<BasePopup::Members, Field<&LevelChestRewardPopup::AutoOpeningChest>,
                         Field<&LevelChestRewardPopup::InnerPopupParent>, Field<&LevelChestRewardPopup::InfoButton>>;

  std::string GetName() const override { return "level_chest"; }
  void Initialize(const LevelChestModel& rewardData);
  void SetUpSample() override;

  void ClickActionInfo();
  void ClickActionPlay();
  using Actions = Methods<BasePopup::Actions, Method<&LevelChestRewardPopup::ClickActionInfo>,
                          Method<&LevelChestRewardPopup::ClickActionPlay>>;

 private:
  void OnEvent(CommonEvents::TutorialCompleted e) override;
  void ChestEntityAction() const;

  LevelChestModel rewardData_;
};

/// Explains a feature in a few pictures that come one after the other. Each feature has a layout of its own for it.
/// Nothing in this game opens it: the events that explain themselves so sleep.
class LevelChestInfoPopup : public BasePopup {
 public:
  std::vector<Ref<Object>> ScaleTargets;  ///< the last comes after a pause
  float DelayModifier = 0;                ///< seconds more between two of them
  using Members =
      Fields<BasePopup::Members, Field<&LevelChestInfoPopup::ScaleTargets>, Field<&LevelChestInfoPopup::DelayModifier>>;

  std::string GetName() const override { return featureName_ + "_info"; }
  void Initialize(const std::string& featureName) { featureName_ = featureName; }
  void SetUpSample() override { Initialize("level_chest"); }

  void ClosePopupClick(bool /*checkMute*/) override { ClosePopupClickNoTutorial(/*checkMute=*/true); }

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  std::string featureName_;
};

}  // namespace quillon
