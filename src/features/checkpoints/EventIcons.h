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

/// Shows an event in which the player climbs from checkpoint to checkpoint, anew in each round. The climb's record is
/// always in the round that runs now or comes next, whatever the icon still shows of the one before. Both such events
/// sleep.
class ClimbIconOuter : public BaseHomeIconOuter,
                       public IEventReceiver<MetaEvents::CheckLadderNotification>,
                       public IEventReceiver<MetaEvents::LadderOfFameChestScreenDismissed>,
                       public IEventReceiver<MetaEvents::LadderOfFameRewardScreenDismissed> {
 public:
  Task<IconInitResponse> InitAction(IconTurn) override { co_return IconInitResponse::Continue; }

  /// It begins hidden.
  void OnCreated() override;

 protected:
  /// In each frame, with the round that the record is in, and whether the player takes part in it now.
  void FollowRounds(std::int64_t startMs, bool runs);
  /// As when home is entered: an end that the player has seen goes.
  void ShowAnew();
  /// The player takes part, and sees how far he is.
  bool IsRunning() const { return shown_.What == Stage::Running; }

  /// Fills the icon in.
  virtual void ShowClimb() = 0;
  /// Finds out whether all is claimed.
  virtual void CheckClaims() = 0;
  /// Those of an earlier round come first.
  virtual bool HasRewardsLeft() const { return false; }

  ClimbEnding ending_;

 private:
  enum class Stage : std::uint8_t { Unknown, Hidden, RewardsLeft, Running, Ended };
  struct Shown {
    Stage What = Stage::Unknown;
    std::int64_t StartMs = 0;
    bool operator==(const Shown&) const = default;
  };

  void Show(Shown shown);
  void OnEvent(MetaEvents::MetaPageEnabled) override { ShowAnew(); }
  void OnEvent(MetaEvents::CheckLadderNotification) override { CheckClaims(); }
  void OnEvent(MetaEvents::LadderOfFameChestScreenDismissed) override { CheckClaims(); }
  void OnEvent(MetaEvents::LadderOfFameRewardScreenDismissed) override { CheckClaims(); }

  Shown shown_;
};

}  // namespace quillon
