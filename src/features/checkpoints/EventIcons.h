#pragma once
#include <cstdint>

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "home/icons/TokenIcon.h"

// What the icons of the events have in common.

namespace quillon {

/// An icon that counts down, and into which a token flies after a win.
class EventIconInner : public TokenIconInner {
 public:
  Ref<Text> CountdownText;
  Ref<Image> Token;           ///< waits unseen where its flight begins
  Ref<Object> TokenParticle;  ///< a template

  using Self = EventIconInner;
  using Members = Fields<Field<&Self::CountdownText>, Field<&Self::Token>, Field<&Self::TokenParticle>>;

  /// Answers its flight.
  Tween AnimateToken() { return FlyToken(Token, {.Particle = TokenParticle}); }
};

/// Why a climb goes no further; false while it does.
struct ClimbEnding {
  bool ClaimedAll = false;
  bool TimeOut = false;  ///< its window has ended before the player's eyes

  explicit operator bool() const { return ClaimedAll || TimeOut; }
  const char* TextKey() const { return ClaimedAll ? "key_completed" : "key_finished_upper"; }
};

/// Shows an event in which the player climbs from checkpoint to checkpoint, anew in each window. When a climb comes to
/// its end the icon stays, and says so.
class ClimbIconOuter : public BaseHomeIconOuter,
                       public IEventReceiver<MetaEvents::CheckLadderNotification>,
                       public IEventReceiver<MetaEvents::LadderOfFameChestScreenDismissed>,
                       public IEventReceiver<MetaEvents::LadderOfFameRewardScreenDismissed> {
 public:
  Task<IconInitResponse> InitAction(IconTurn) override { co_return IconInitResponse::Continue; }

  /// It begins hidden.
  void OnCreated() override;

 protected:
  /// Finds out whether all is claimed.
  virtual void CheckClaims() = 0;
  virtual void AfterRewardScreen() { CheckClaims(); }
  /// False if the record is in this window already.
  virtual bool StartClimbIfNew() = 0;

  /// The window that began at `startMs` is over; that becomes the start of the one that runs now or comes next.
  void MoveOnToNextWindow(std::int64_t& startMs, std::int64_t durationSeconds, std::int64_t intervalSeconds);

  ClimbEnding ending_;

 private:
  void OnEvent(MetaEvents::MetaPageEnabled) override {}
  void OnEvent(MetaEvents::CheckLadderNotification) override { CheckClaims(); }
  void OnEvent(MetaEvents::LadderOfFameChestScreenDismissed) override { AfterRewardScreen(); }
  void OnEvent(MetaEvents::LadderOfFameRewardScreenDismissed) override { AfterRewardScreen(); }
};

}  // namespace quillon
