#pragma once
#include <memory>
#include <vector>

#include "config/models/events/FeverData.h"
#include "data/records/RewardMechanicEntity.h"
#include "engine/draw/animation/SkeletonView.h"
#include "engine/scene/References.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "events/CommonEvents.h"
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

/// A step of the ladder of fame, filled once it is climbed.
class LevelStartLadderDiamond : public Component {
 public:
  Ref<Text> StepText;
  Ref<Object> Diamond;
  using Members = Fields<Field<&LevelStartLadderDiamond::StepText>, Field<&LevelStartLadderDiamond::Diamond>>;

  void Initialize(bool isReached, std::int32_t step);
};

/// Lies on top of the start of a level while the ladder of fame runs: the steps to the next checkpoint, its reward, and
/// the time that is left. The event sleeps, and nothing opens the popup.
class LevelStartLadderPopup : public MorvelSubscriber, public IEventReceiver<CommonEvents::UpdateTickSecond> {
 public:
  Ref<Object> Background;
  Ref<Text> CountdownText;
  Ref<SkeletonView> ClockAnimator;
  Ref<LevelStartLadderDiamond> Diamond;  ///< a template
  Ref<Object> DiamondLayout;
  Ref<Image> RewardImage;
  Ref<Text> CoinCount, BoosterCount, LifeDuration, PreBoosterDuration;
  Ref<Object> LifeInfinityIcon, PreBoosterInfinityIcon;
  SpriteRef CoinSprite, HeartSprite;
  std::vector<SpriteRef> ChestClosedSprites;
  using Members =
      Fields<Field<&LevelStartLadderPopup::Background>, Field<&LevelStartLadderPopup::CountdownText>,
             Field<&LevelStartLadderPopup::ClockAnimator>, Field<&LevelStartLadderPopup::Diamond>,
             Field<&LevelStartLadderPopup::DiamondLayout>, Field<&LevelStartLadderPopup::RewardImage>,
             Field<&LevelStartLadderPopup::CoinCount>, Field<&LevelStartLadderPopup::BoosterCount>,
             Field<&LevelStartLadderPopup::LifeDuration>, Field<&LevelStartLadderPopup::PreBoosterDuration>,
             Field<&LevelStartLadderPopup::LifeInfinityIcon>, Field<&LevelStartLadderPopup::PreBoosterInfinityIcon>,
             Field<&LevelStartLadderPopup::CoinSprite>, Field<&LevelStartLadderPopup::HeartSprite>,
             Field<&LevelStartLadderPopup::ChestClosedSprites>>;

  /// For the ladder that runs, if one does. Tells whether it is shown.
  bool Initialize();
  /// The same for any ladder.
  bool ShowLadder(std::shared_ptr<const LadderOfFameEntity> entity, std::shared_ptr<const LadderOfFameData> data);

 private:
  void OnEvent(CommonEvents::UpdateTickSecond) override { SetCountdown(); }
  void SetDiamonds(std::int32_t previous, std::int32_t next, std::int32_t current);
  void SetReward(const LadderOfFameCheckpoint& checkpoint);
  void SetTimedReward(const FeverCheckpoint::TimedBoosterReward& reward);
  void SetPicture(const SpriteRef& picture, float raisedBy = 0);
  void SetCountdown();

  std::shared_ptr<const LadderOfFameEntity> entity_;
  std::shared_ptr<const LadderOfFameData> data_;
};

}  // namespace quillon
