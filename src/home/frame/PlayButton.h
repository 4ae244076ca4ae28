#pragma once

#include <vector>

#include "engine/draw/animation/ParticleSystem.h"
#include "engine/scene/References.h"
#include "engine/tween/Sequence.h"
#include "engine/ui/Text.h"
#include "events/MetaEvents.h"
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

/// How the play button looks and moves. After a win it comes back with the number of the level that was won, and
/// changes it for the next with a bump.
class PlayButton : public MorvelSubscriber,
                   public IEventReceiver<MetaEvents::SetMainSceneType>,
                   public IEventReceiver<MetaEvents::SetPlayButton>,
                   public IEventReceiver<MetaEvents::MetaSetUIElementTransition>,
                   public IEventReceiver<MetaEvents::InitialCheckSequence> {
 public:
  Ref<Text> PlayButtonText;
  Ref<Object> Button;  ///< its `MorvelButton` leads into the level
  // Effects.
  Ref<Object> LevelIdleParticle;
  Ref<Object> LevelHitParticle;

  using Members = Fields<Field<&PlayButton::PlayButtonText>, Field<&PlayButton::Button>,
                         Field<&PlayButton::LevelIdleParticle>, Field<&PlayButton::LevelHitParticle>>;

  void ClickPlay();

  void OnCreated() override;
  void OnStarted() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  enum class Shown { NextLevel, WonLevel };

  void OnEvent(MetaEvents::SetPlayButton e) override;
  void OnEvent(MetaEvents::MetaSetUIElementTransition e) override;
  void OnEvent(MetaEvents::SetMainSceneType e) override;
  void OnEvent(MetaEvents::InitialCheckSequence) override;

  void SetLevelText(Shown shown);
  void OnShown();
  void OnBump();
  /// In place of the one before; none only takes that away.
  void SetEffect(const Ref<Object>& effect);

  Vec3 defaultScale_{1, 1, 1};
  bool isLevelWin_ = false;
  bool playClicked_ = false;
  Ref<Object> effect_;
  Tween activeTween_;
  Sequence initialCheckSequence_;
};

/// The mark on the play button while a fever pays double, with the time that is left. Nothing shows it yet.
class PlayButtonFeverParent : public Component {
 public:
  Ref<Object> BubbleX2Badge;
  Ref<Object> BalloonX2Badge;
  Ref<Text> FeverX2CountdownText;
  Ref<ParticleSystem> FeverX2Sparkle;

  using Members =
      Fields<Field<&PlayButtonFeverParent::BubbleX2Badge>, Field<&PlayButtonFeverParent::BalloonX2Badge>,
             Field<&PlayButtonFeverParent::FeverX2CountdownText>, Field<&PlayButtonFeverParent::FeverX2Sparkle>>;

  void Initialize();
  void SetCountdown(std::int64_t seconds);
};

}  // namespace quillon
