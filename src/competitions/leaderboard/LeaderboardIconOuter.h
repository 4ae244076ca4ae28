#pragma once
#include "competitions/leaderboard/LeaderboardRank.h"
#include "home/icons/FeatureIcons.h"
#include "home/icons/TutorialTrigger.h"
#include "popups/tutorial/FeatureTutorialHandler.h"

namespace quillon {

class LeaderboardKeeper;

/// The icon at home that opens the leaderboards, with the player's rank of the week on its flag.
class LeaderboardIconOuter : public MorvelSubscriber,
                             public FeatureButton,
                             public IEventReceiver<MetaEvents::MetaPageEnabled> {
 public:
  Ref<LeaderboardKeeper> Keeper;  ///< tells it what to show
  Ref<Object> InnerParent;        ///< what is seen and tapped
  Ref<LeaderboardRank> RankText;
  Ref<Image> Background;
  Ref<Image> Ribbon;
  using Self = LeaderboardIconOuter;
  using Members = Fields<Field<&Self::Keeper>, Field<&Self::InnerParent>, Field<&Self::RankText>,
                         Field<&Self::Background>, Field<&Self::Ribbon>>;

  void Show(bool isEligible);
  void SetClickable(bool isClickable) const;
  void IconClicked();
  using Actions = Methods<Method<&Self::IconClicked>>;

  // For its tutorial.
  std::string GetName() const override { return "Leaderboard"; }
  Direction GetDirection() const override { return Direction::Right; }
  void AddTutorialTriggerEvent(std::function<void(TutorialTriggerAction)> action,
                               std::function<bool()> tooltipCheck) override;

  void OnCreated() override;
  void OnEnabled() override;
  void OnDestroyed() override;

 private:
  void OnEvent(MetaEvents::MetaPageEnabled) override;

  Task<> OpenPopup();
  Task<> QueueTooltip();

  TokenSource tooltipWait_;
  TutorialTrigger tutorial_;
};

}  // namespace quillon
