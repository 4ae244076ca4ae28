#pragma once
#include <cstdint>

#include "engine/core/Task.h"
#include "engine/scene/Object.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "events/CommonEvents.h"
#include "events/MetaEvents.h"
#include "features/ladder/LadderClimb.h"
#include "framework/core/EventBus.h"
#include "framework/widgets/MorvelCircularProgressBar.h"
#include "home/icons/BaseHomeIcon.h"
#include "home/icons/NotificationBadge.h"

namespace quillon {

/// What home shows of the ladder of fame: a ring that closes towards the next reward, and the time that is left.
class LadderOfFameIconInner : public BaseHomeIconInner {
 public:
  Ref<Text> CountdownText;
  Ref<MorvelCircularProgressBar> ProgressBar;
  Ref<Image> Token;  ///< the gem of a win
  Ref<Image> IconImage;
  SpriteRef DefaultSprite, ClaimSprite;
  Ref<Object> TokenParticle, Particle;  ///< templates
  using Self = LadderOfFameIconInner;
  using Members = Fields<Field<&Self::CountdownText>, Field<&Self::ProgressBar>, Field<&Self::Token>,
                         Field<&Self::IconImage>, Field<&Self::DefaultSprite>, Field<&Self::ClaimSprite>,
                         Field<&Self::TokenParticle>, Field<&Self::Particle>>;

  void SetName() override { IconName = "LadderOfFame"; }

  /// The step of a level that was just won is left for `FillProgressBar`.
  void Initialize(const LadderClimb& climb);
  /// It stands for the rewards of a climb that is over.
  void SetClaimText();
  struct Ending {
    bool ClaimedAll = false;
    bool TimeOut = false;
  };
  void SetCountdown(std::int64_t seconds, Ending ending);
  void SetClaimable(bool claimable);

  // After a win.
  Task<> AnimateToken();
  void FillProgressBar();

  void ClickActionIcon() override;
  void OnCreated() override;

 private:
  void SetRing(std::int32_t step);

  LadderClimb climb_;
  Ending ending_;
  bool unclaimedRewards_ = false;
  bool claimable_ = false;
  Vec2 tokenDefaultPosition_;
};

/// Decides whether home shows the ladder of fame, and begins a new climb with each window. Rewards that were left when
/// a window ended keep it there until they are taken. It stays hidden while the ladder's switch is off, as it is in the
/// game.
class LadderOfFameIconOuter : public BaseHomeIconOuter,
                              public IEventReceiver<MetaEvents::MetaDataInitialized>,
                              public IEventReceiver<CommonEvents::TutorialCompleted>,
                              public IEventReceiver<MetaEvents::CheckLadderNotification>,
                              public IEventReceiver<MetaEvents::LadderOfFameChestScreenDismissed>,
                              public IEventReceiver<MetaEvents::LadderOfFameRewardScreenDismissed> {
 public:
  Ref<quillon::NotificationBadge> NotificationBadge;
  using Members = Fields<BaseHomeIconOuter::Members, Field<&LadderOfFameIconOuter::NotificationBadge>>;

  /// As when home is entered.
  void FindWindow();
  /// The gem of the level that was just won flies in, and the ring follows.
  Task<> ShowWin();
  void CheckNotification();
  /// Holds input while the tokens of other icons land, and then lets new boosters introduce themselves.
  static Task<> SendCheckBoosterUnlocksEventDelayed(bool otherTokensAnimated);

  Task<IconInitResponse> InitAction(IconTurn) override { co_return IconInitResponse::Continue; }
  void Enable() override;
  /// One that has come to its end, or has rewards left, stays and says so.
  void Disable() override;

  void OnCreated() override;
  void OnStep() override;

 private:
  void OnEvent(MetaEvents::MetaPageEnabled) override {}
  void OnEvent(MetaEvents::MetaDataInitialized) override { FindWindow(); }
  void OnEvent(CommonEvents::TutorialCompleted e) override;
  void OnEvent(MetaEvents::CheckLadderNotification) override { CheckClaims(); }
  void OnEvent(MetaEvents::LadderOfFameChestScreenDismissed) override { AfterRewardScreen(); }
  void OnEvent(MetaEvents::LadderOfFameRewardScreenDismissed) override { AfterRewardScreen(); }

  LadderOfFameIconInner& Inner() const { return dynamic_cast<LadderOfFameIconInner&>(*InnerParent); }
  bool IsUnlocked() const;
  /// False if the record is in this window already.
  bool StartClimbIfNew();
  void MoveOnToNextWindow();
  void CheckClaims();
  void AfterRewardScreen();

  LadderClimb climb_;
  bool claimedAll_ = false;
  bool unclaimedRewards_ = false;
  bool timeOut_ = false;  ///< a window has ended before the player's eyes
};

}  // namespace quillon
