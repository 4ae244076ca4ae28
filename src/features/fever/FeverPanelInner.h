#pragma once
#include <cstdint>
#include <functional>
#include <optional>
#include <vector>

#include "config/models/events/FeverCheckpoint.h"
#include "engine/core/Task.h"
#include "engine/scene/Object.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "features/checkpoints/EventIcons.h"
#include "features/fever/FeverClimb.h"
#include "features/fever/FeverParts.h"
#include "features/fever/FeverScreens.h"
#include "framework/widgets/MorvelProgressBar.h"

namespace quillon {

/// What home shows of a fever: a bar that fills towards the next reward, and the time that is left. After a win the
/// level's points fly into it; each time it runs full, a reward is presented. The event sleeps.
class FeverPanelInner : public BaseHomeIconInner {
 public:
  Ref<Text> ProgressText;
  Ref<Text> CountdownText;
  Ref<MorvelProgressBar> ProgressBar;
  // Templates.
  Ref<FeverToken> Token;
  Ref<Object> TokenParticle, TokenAppearParticle, X2Particle;
  Ref<Image> TokenBackground;  ///< dims home behind the token
  Ref<Image> X2Token;
  Ref<Object> TokenTarget;
  Ref<FeverRewardController> RewardController;
  Ref<FeverChestPopup> ChestController;
  Ref<quillon::FeverBarReward> FeverBarReward;
  Ref<FeverChestDisplay> ChestRewardPopup;
  Ref<Image> ChestButtonImage;
  using Self = FeverPanelInner;
  using Members = Fields<Field<&Self::ProgressText>, Field<&Self::CountdownText>, Field<&Self::ProgressBar>,
                         Field<&Self::Token>, Field<&Self::TokenParticle>, Field<&Self::TokenAppearParticle>,
                         Field<&Self::X2Particle>, Field<&Self::TokenBackground>, Field<&Self::X2Token>,
                         Field<&Self::TokenTarget>, Field<&Self::RewardController>, Field<&Self::ChestController>,
                         Field<&Self::FeverBarReward>, Field<&Self::ChestRewardPopup>, Field<&Self::ChestButtonImage>>;

  void SetName() override { IconName = "Fever"; }

  /// The bar is shown as it was before a win whose points are still to fly in.
  void Initialize(const FeverClimb& climb);

  /// Once it was told of an end, its words stay.
  void SetCountdown(std::int64_t seconds, ClimbEnding ending);

  // After a win.

  /// Ends when it has landed. There is none without points, nor on the level at which the fever begins.
  Task<> AnimateToken(std::function<void()> startCallback = {});
  /// If checkpoints were reached, the bar runs through them and their screen opens.
  bool IsFeverRewardPopupShown(bool initialLoad);
  enum class From : bool { LastLevel, Zero };  ///< from zero comes with a new reward
  void FillProgressBar(From from);
  /// Something was reached, and waits for its screen.
  bool HasRewardsToShow() const { return !earnedCheckpointList_.empty(); }
  /// A token or a reward is in front.
  bool IsPresenting() const;

  void ClickActionIcon() override {}
  void ClickActionSteps();
  void ClickActionChest();
  using Actions = Methods<BaseHomeIconInner::Actions, Method<&Self::ClickActionSteps>, Method<&Self::ClickActionChest>>;

 private:
  /// Takes what was reached out of the record. False if the player's step has no checkpoint.
  bool GetGoalAndProgress();
  void ShowOnMarker(const FeverCheckpoint& checkpoint, quillon::FeverBarReward::Change change);
  Task<> DoubleToken(Ref<FeverToken> token);
  Task<> TokenMove(Ref<FeverToken> token, std::function<void()> startCallback);
  Task<> ShowRewardsOnProgressBar(bool initialLoad);
  void DisplayReward(bool initialLoad);

  FeverClimb climb_;
  std::optional<FeverClimb::Goal> goal_;
  std::vector<FeverCheckpoint> earnedCheckpointList_;  ///< reached, and not shown yet
  ClimbEnding ending_;
};

}  // namespace quillon
