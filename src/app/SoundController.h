#pragma once
#include <memory>

#include "engine/core/ClassState.h"
#include "engine/scene/References.h"
#include "engine/system/audio/AudioSource.h"
#include "engine/tween/Tween.h"
#include "events/CommonEvents.h"
#include "events/CoreEvents.h"
#include "events/SoundEvents.h"
#include "events/kinds/SceneName.h"
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

class Camera;
class MorvelScene;
struct SettingsEntity;

/// Plays all music and sounds of the game. Whoever wants to hear something raises one of the `SoundEvents`.
///
/// There is one piece of music at a time, and an ambience beside it. The player may switch off music or sounds; apart
/// from that, a change of scenes may silence the music for a while.
class SoundController : public MorvelSubscriber,
                        public IEventReceiver<SoundEvents::Play>,
                        public IEventReceiver<SoundEvents::PlayOneShot>,
                        public IEventReceiver<SoundEvents::Stop>,
                        public IEventReceiver<SoundEvents::MuteSource>,
                        public IEventReceiver<SoundEvents::MusicSettings>,
                        public IEventReceiver<SoundEvents::SfxSettings>,
                        public IEventReceiver<CoreEvents::MorvelButtonPressed>,
                        public IEventReceiver<CommonEvents::EntitiesLoaded>,
                        public IEventReceiver<CommonEvents::OpenSplashScreen> {
 public:
  using Sounds = quillon::Sounds;

  Ref<AudioSource> GameMusicSource;
  Ref<AudioSource> SecondaryMusicSource;
  using Members = Fields<Field<&SoundController::GameMusicSource>, Field<&SoundController::SecondaryMusicSource>>;

  /// The music is off for a change of scenes.
  static inline ClassState<bool> TransitionMuted;

  /// Home and levels have music of their own; other scenes change nothing.
  static void PlaySceneMusic(const MorvelScene& scene);
  static void PlaySceneMusicIndex(SceneName scene);
  /// Of the scene in front, once there is a camera to hear it.
  void PlaySceneSound();

  /// What is heard of a sound this time.
  ClipRef NextClipOf(const SfxItem& item);

  void OnCreated() override;
  void OnStep() override;

 private:
  void OnEvent(SoundEvents::Play e) override;
  void OnEvent(SoundEvents::PlayOneShot e) override;
  void OnEvent(SoundEvents::Stop e) override;
  void OnEvent(SoundEvents::MuteSource e) override;
  void OnEvent(SoundEvents::MusicSettings e) override;
  void OnEvent(SoundEvents::SfxSettings) override;
  void OnEvent(CoreEvents::MorvelButtonPressed e) override;
  void OnEvent(CommonEvents::EntitiesLoaded) override;
  void OnEvent(CommonEvents::OpenSplashScreen) override;

  void FadeTo(const SfxItem& item);
  void FadeIn(float volume);
  void ToggleMusic();
  void ToggleTransitionMute();
  void FindCamera();
  void OnAudioConfigurationChanged();

  Ref<Camera> camera_;                        ///< sounds are heard through it
  std::shared_ptr<SettingsEntity> settings_;  ///< the player's, once they are loaded
  Tween fade_;                                ///< of the music
  bool isLeaving_ = false;                    ///< the music fades for another one
  Sounds waitingSound_{};
  std::size_t rise_ = 0;  ///< how often the rising sound has followed itself
  double lastRise_ = -1000;
  /// Where the music is to be silenced or heard again; the splash scene: nowhere.
  SceneName waitingScene_ = SceneName::OpeningScene;
  bool isInitialized_ = false;
};

}  // namespace quillon
