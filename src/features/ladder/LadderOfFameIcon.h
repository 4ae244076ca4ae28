#pragma once
#include <cstdint>

#include "engine/core/Task.h"
#include "engine/scene/Object.h"
#include "engine/ui/Image.h"
#include "events/CommonEvents.h"
#include "events/MetaEvents.h"
#include "features/checkpoints/EventIcons.h"
#include "features/ladder/LadderClimb.h"
#include "framework/core/EventBus.h"
#include "framework/widgets/MorvelCircularProgressBar.h"
#include "home/icons/NotificationBadge.h"

namespace quillon {

/// What home shows of the ladder of fame, which sleeps: a ring that closes towards the next reward, and the time that
/// is left.
class LadderOfFameIconInner : public EventIconInner {
 public:
  Ref<MorvelCircularProgressBar> ProgressBar;
  Ref<Image> IconImage;
  SpriteRef DefaultSprite, ClaimSprite;
  Ref<Object> Particle;  ///< a template, for a ring that closes
  using Self = LadderOfFameIconInner;
  using Members = Fields<EventIconInner::Members, Field<&Self::ProgressBar>, Field<&Self::IconImage>,
                         Field<&Self::DefaultSprite>, Field<&Self::ClaimSprite>, Field<&Self::Particle>>;

  void SetName() override { IconName = "LadderOfFame"; }

  /// The step whose gem is still to fly in is left for `FillProgressBar`.
  void Initialize(const LadderClimb& climb);
  /// It stands for the rewards of a climb that is over.
  void SetClaimText();
  void SetCountdown(std::int64_t seconds, ClimbEnding ending);
  void SetClaimable(bool claimable);

  /// After a win, when its gem has landed.
  void FillProgressBar();

  void ClickActionIcon() override;

 private:
  void SetRing(std::int32_t step);

  LadderClimb climb_;
  ClimbEnding ending_;
  bool unclaimedRewards_ = false;
  bool claimable_ = false;
};

/// Decides whether home shows the ladder of fame. Rewards that were left when a round ended come first; wins count for
/// the next one meanwhile. It stays hidden while the ladder's switch is off, as it is in the game.
class LadderOfFameIconOuter : public ClimbIconOuter,
                              public IEventReceiver<MetaEvents::MetaDataInitialized>,
                              public IEventReceiver<CommonEvents::TutorialCompleted> {
 public:
  Ref<quillon::NotificationBadge> NotificationBadge;
  using Members = Fields<BaseHomeIconOuter::Members, Field<&LadderOfFameIconOuter::NotificationBadge>>;

  /// As when home is entered. A ladder that was climbed to its top is hidden until the next round.
  void FindWindow();
  /// The gem of the level that was just won flies in, and the ring follows.
  Task<> ShowWin();
  void CheckNotification();
  /// Holds input while the tokens of other icons land, and then lets new boosters introduce themselves. Nothing in this
  /// game calls it.
  static Task<> SendCheckBoosterUnlocksEventDelayed(bool otherTokensAnimated);

  void OnCreated() override;
  void OnStep() override;

 private:
  void OnEvent(MetaEvents::MetaDataInitialized) override { FindWindow(); }
  void OnEvent(CommonEvents::TutorialCompleted e) override;

  LadderOfFameIconInner& Inner() const { return dynamic_cast<LadderOfFameIconInner&>(*InnerParent); }
  void ShowClimb() override;
  void CheckClaims() override;
  bool HasRewardsLeft() const override { return !climb_.Entity->UnclaimedCheckpoints.empty(); }

  LadderClimb climb_;
  bool isDone_ = false;  ///< nothing is left to see of this round
};

}  // namespace quillon
