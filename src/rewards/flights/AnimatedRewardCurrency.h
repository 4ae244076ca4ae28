#pragma once
#include <functional>

#include "engine/core/Task.h"
#include "engine/draw/Art.h"
#include "engine/scene/Assets.h"
#include "engine/scene/References.h"
#include "engine/tween/Tween.h"
#include "events/AnimationEvents.h"
#include "events/MetaEvents.h"
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

class AnimationLoop;
class FlipBook;
class Image;
class TweenSequenceController;

/// The way of one coin, or of one icon of another currency.
struct CurrencyFlight {
  Asset<AnimationLoop> Arrival, Move;
  Ref<Object> Target;
  float Delay = 0;
  std::int32_t Worth = 0;          ///< of a heart: the likes that it brings
  std::function<void()> Callback;  ///< when it lands
  bool LastInSorting = false;      ///< the last of its reward; it starts the next tier
  bool LevelWin = false;           ///< which then needn't wait for the landing
  bool SendMoveEvent = false;      ///< it bursts out at once, and then sends all on their way
  bool ScattersDown = false;       ///< else to the left, since something else stands beside it
};

/// One of a handful of coins: it bursts out with the others, hangs for a moment, and rushes to the counter.
class AnimatedRewardCurrency : public MorvelSubscriber, public IEventReceiver<AnimationEvents::MoveDispersedCurrency> {
 public:
  Ref<TweenSequenceController> SequenceController;
  Ref<Image> CurrencyImage;
  Ref<FlipBook> Animator;  ///< takes the image's place while it turns; only coins have one
  float Burst = 0;         ///< how far from the others it may be thrown, in units of the canvas
  using Members =
      Fields<Field<&AnimatedRewardCurrency::SequenceController>, Field<&AnimatedRewardCurrency::CurrencyImage>,
             Field<&AnimatedRewardCurrency::Animator>, Field<&AnimatedRewardCurrency::Burst>>;

  void Initialize(CurrencyFlight flight);

 protected:
  virtual void Animate();
  /// From where it waits to the counter.
  virtual void Leave();
  void StartTurning();
  void StartLevelWinWait() const;
  void Land();

  CurrencyFlight flight_;
  bool isMoving_ = false;

 private:
  void OnEvent(AnimationEvents::MoveDispersedCurrency) override;
};

/// Where an icon from a chest waits, in the world.
struct FanPlace {
  Vec3 Spot;
  Vec3 DirectionalVector;  ///< a little beyond: it is thrown there first
};

/// The same out of a chest: it springs to its place in the fan, and waits there for the player's tap. The icons of one
/// reward lie on top of each other, and are seen as one until they leave.
class AnimatedEpisodeRewardCurrency : public AnimatedRewardCurrency,
                                      public IEventReceiver<MetaEvents::LadderOfFameChestScreenDismissed> {
 public:
  void Initialize(CurrencyFlight flight, FanPlace place, float alpha);
  void ChangeSprite(SpriteRef sprite);

 protected:
  void Leave() override;
  void StopAppearing();

 private:
  void Animate() override;
  void OnEvent(MetaEvents::LadderOfFameChestScreenDismissed) override;
  void Settle();

  FanPlace place_;
  Tween appearLoop_;
};

/// Likes out of a chest. Their counter fetches them itself.
class AnimatedEpisodeLikeReward : public AnimatedEpisodeRewardCurrency {
 private:
  void Leave() override;
  Task<> HandOver();
};

}  // namespace quillon
