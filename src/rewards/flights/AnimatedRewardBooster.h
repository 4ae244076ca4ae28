#pragma once
#include <cstdint>
#include <functional>

#include "events/kinds/BoosterTypes.h"
#include "rewards/flights/AnimatedRewardCurrency.h"

namespace quillon {

class Text;

/// The way of a single icon.
struct BoosterFlight {
  Asset<AnimationLoop> Arrival1, Arrival2, Move;
  SpriteRef Sprite;  ///< none keeps that of its layout
  Ref<Object> Target;
  float Delay = 0;
  Ref<Object> ArrivalParticle;
  std::function<void()> Callback;  ///< when it lands
  bool LastInTier = false;         ///< it starts the next one
  bool NoX = false;                ///< "3" instead of "x3"
};

/// A booster, a star or a life, with how many or for how long: it pops up, shows itself, and flies to its place.
class AnimatedRewardBooster : public MorvelSubscriber {
 public:
  Ref<TweenSequenceController> SequenceController;
  Ref<Text> QuantityText;
  Ref<Image> ObjectImage;
  Ref<Image> InfinityImage;      ///< on unlimited lives
  Ref<Image> MiniInfinityImage;  ///< on the others that work for a time
  using Members = Fields<Field<&AnimatedRewardBooster::SequenceController>, Field<&AnimatedRewardBooster::QuantityText>,
                         Field<&AnimatedRewardBooster::ObjectImage>, Field<&AnimatedRewardBooster::InfinityImage>,
                         Field<&AnimatedRewardBooster::MiniInfinityImage>>;

  void Initialize(BoosterFlight flight, std::int32_t quantity);
  void Initialize(BoosterFlight flight, TimedBoosterType type, std::int64_t seconds);

 protected:
  virtual void Animate(bool hasQuantity);
  /// As its picture does when it arrives.
  void FadeIn(Ref<HasColor> thing) const;
  void MoveToTarget(float delay);

  BoosterFlight flight_;

 private:
  void SetVariablesAndComponents(BoosterFlight flight);
  void FixTextSize(float size);
  void ShowItself();
};

/// The same with a second picture on the first. It starts no next tier. Only the gallery shows one.
class AnimatedRewardObject : public AnimatedRewardBooster {
 public:
  Ref<Image> SecondaryImage;
  using Members = Fields<AnimatedRewardBooster::Members, Field<&AnimatedRewardObject::SecondaryImage>>;

  void Initialize(BoosterFlight flight, SpriteRef secondarySprite, std::int32_t quantity);
};

/// A booster out of a chest: it springs to its place in the fan, and waits there for the player's tap.
class AnimatedEpisodeRewardBooster : public AnimatedRewardBooster,
                                     public IEventReceiver<AnimationEvents::MoveEpisodeRewards>,
                                     public IEventReceiver<MetaEvents::LadderOfFameChestScreenDismissed> {
 public:
  /// Before it is initialized.
  void SetFanPlace(FanPlace place) { place_ = place; }

 private:
  void Animate(bool hasQuantity) override;
  void OnEvent(AnimationEvents::MoveEpisodeRewards) override;
  void OnEvent(MetaEvents::LadderOfFameChestScreenDismissed) override;

  FanPlace place_;
  Tween appearing_;
  bool isMoving_ = false;
};

}  // namespace quillon
