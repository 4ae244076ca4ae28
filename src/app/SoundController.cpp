/*
 * Turns sound events into playback on two sources, one for the music and one for the ambience, and
 * plays short sounds through Audio. Requests stay silent until EntitiesLoaded has brought the
 * player's settings, and OnStep does nothing before the splash screen has opened. Play events
 * choose the clip; FadeTo and FadeIn share fade_ and isLeaving_ to change it softly. The music
 * source's Mute serves both the player's switch and the silence during a change of scenes, which
 * TransitionMuted tells apart.
 */
#include "app/SoundController.h"

#include "data/Game.h"
#include "data/assets/SFXConfig.h"
#include "data/records/UserEntity.h"
#include "engine/core/Time.h"
#include "engine/draw/Camera.h"
#include "engine/tween/Tweens.h"
#include "framework/core/LogManager.h"
#include "framework/core/MorvelBase.h"

namespace quillon {

constexpr float FadeSeconds = 1;
constexpr float RiseSeconds = 6;  ///< within which a sound follows itself closely

void SoundController::OnCreated() {
  MorvelSubscriber::OnCreated();
  camera_ = MorvelBase::GetMainCamera();
  Audio::DeviceChanged = [self = Ref(this)] {
    if (self) self->OnAudioConfigurationChanged();
  };
}

/// Another device has taken over, such as headphones. An ambience that had ended doesn't come back.
void SoundController::OnAudioConfigurationChanged() {
  if (!settings_ || settings_->IsMusicMuted) return;
  GameMusicSource->Stop();
  if (SecondaryMusicSource->IsPlaying()) SecondaryMusicSource->Play();
  GameMusicSource->Play();
}

// The music of scenes.

void SoundController::PlaySceneMusic(const MorvelScene& scene) { PlaySceneMusicIndex(scene.IndexGetter()); }

void SoundController::PlaySceneMusicIndex(SceneName scene) {
  if (scene != SceneName::GameplayScene && scene != SceneName::MetaScene) return;
  LogManager::Log("Play");
  EventBus<SoundEvents::Play>::Raise({.Sound = scene == SceneName::GameplayScene ? Sounds::Gameplay : Sounds::Meta});
}

void SoundController::OnEvent(CommonEvents::OpenSplashScreen) {
  if (!std::exchange(isInitialized_, true)) PlaySceneMusicIndex(SceneName::GameplayScene);
}

void SoundController::OnStep() {
  const MorvelScene* scene = MorvelBase::CurrentScene();
  if (!isInitialized_ || !scene || !GameMusicSource) return;
  // The splash scene stands for no scene at all. Going back to it lets the toggle happen once;
  // otherwise the mute would flip at each step spent in the scene.
  if (waitingScene_ != SceneName::SplashScene && waitingScene_ == scene->IndexGetter()) {
    ToggleTransitionMute();
    waitingScene_ = SceneName::SplashScene;
  }
  if (!camera_ && MorvelBase::GetMainCamera()) FindCamera();
}

/// A scene that was loaded brings another camera. Its music begins, and what could not be heard meanwhile.
void SoundController::FindCamera() {
  LogManager::Log("Camera null");
  // Has to be set before the waiting sound is tried, as PlayOneShot is heard only with a camera.
  camera_ = MorvelBase::GetMainCamera();
  if (waitingSound_ != Sounds::Default) OnEvent(SoundEvents::PlayOneShot{.Sound = waitingSound_});
  PlaySceneSound();
}

void SoundController::PlaySceneSound() {
  if (!camera_) return LogManager::Log("Camera still null");
  EventBus<SoundEvents::Stop>::Raise({});
  if (const MorvelScene* scene = MorvelBase::CurrentScene()) PlaySceneMusic(*scene);
}

// Music and ambience.

void SoundController::OnEvent(SoundEvents::Play e) {
  // What is asked for while the music is off is dropped, not kept; ToggleMusic asks again when the
  // player switches it on.
  if (!settings_ || settings_->IsMusicMuted || *TransitionMuted) return;
  const std::shared_ptr<SfxItem> item = e.SoundFile ? e.SoundFile : SFXConfig::GetSfxItem(e.Sound);
  if (!item || !item->Clip) return;

  AudioSource& music = *GameMusicSource;
  // FadeTo changes the clip at the end of its fade. If home's music is wanted and half a second
  // later the level's again, the level's clip is still here, and the fade turns round.
  if (music.Clip == item->Clip) {
    if (isLeaving_) FadeIn(item->Volume);  // it stays after all
    if (!music.IsPlaying()) music.Play();
    return;
  }
  const bool isOfScene = e.Sound == Sounds::Gameplay || e.Sound == Sounds::Meta;
  if (item->SecondarySound && !isOfScene) {
    SecondaryMusicSource->Volume = item->Volume;
    SecondaryMusicSource->Clip = item->Clip;
    SecondaryMusicSource->Play();
    return;
  }
  if (!item->SecondarySound) music.Stop();
  if (isOfScene) return FadeTo(*item);
  // A fade still running would go on changing the volume and in the end put its own clip in place
  // of this one.
  fade_.Kill();
  isLeaving_ = false;
  music.Volume = item->Volume;
  music.Clip = item->Clip;
  music.Play();
}

static Tween FadeVolume(Ref<AudioSource> source, float volume) {
  // It starts from the present volume, so a fade broken off halfway goes on without a jump.
  return Tweens::Number(source, source->Volume, volume, FadeSeconds, [source](float now) { source->Volume = now; })
      .Ease(Ease::InOutQuad);
}

void SoundController::FadeTo(const SfxItem& item) {
  fade_.Kill();
  isLeaving_ = true;
  // Clip and volume are copied, because the item may be gone when the fade ends a second later.
  fade_ = FadeVolume(GameMusicSource, 0)
              .OnCompleted(
                  [this, clip = item.Clip, volume = item.Volume] {
                    GameMusicSource->Clip = clip;
                    GameMusicSource->Play();
                    FadeIn(volume);
                  },
                  this);
}

void SoundController::FadeIn(float volume) {
  fade_.Kill();
  isLeaving_ = false;
  fade_ = FadeVolume(GameMusicSource, volume);
}

void SoundController::OnEvent(SoundEvents::Stop e) {
  if (e.StopSecondaryMusic) {
    SecondaryMusicSource->Stop();
  } else {
    GameMusicSource->Pause();
  }
}

void SoundController::OnEvent(SoundEvents::MuteSource e) {
  if (e.Primary) GameMusicSource->Mute = e.Mute;
  if (e.Secondary) SecondaryMusicSource->Mute = e.Mute;
}

// Sounds.

ClipRef SoundController::NextClipOf(const SfxItem& item) {
  if (item.Rising.empty()) return item.Clip;
  // The six seconds count from the last rising sound of whatever item, so a run goes on as long as
  // no pause reaches six.
  const bool follows = Time::Now() - lastRise_ < RiseSeconds;
  lastRise_ = Time::Now();
  rise_ = follows ? rise_ + 1 : 0;
  // A quick player would hear nothing but the highest, so from there it climbs the upper half again.
  if (rise_ > item.Rising.size()) rise_ = (item.Rising.size() + 1) / 2;
  // With four rising clips, quick repeats give rise_ 0, 1, 2, 3, 4, 2, 3, 4: zero is the plain
  // clip, and n is Rising[n - 1].
  return rise_ == 0 ? item.Clip : item.Rising[rise_ - 1];
}

void SoundController::OnEvent(SoundEvents::PlayOneShot e) {
  if (settings_ && !settings_->IsSoundMuted && camera_) {
    const std::shared_ptr<SfxItem> item = SFXConfig::GetSfxItem(e.Sound);
    if (!item || !item->Clip) return;
    Audio::PlayOnce(NextClipOf(*item), item->Volume);
    waitingSound_ = Sounds::Default;
  } else if (e.Delayed) {
    waitingSound_ = e.Sound;
  }
}

void SoundController::OnEvent(CoreEvents::MorvelButtonPressed e) {
  if (e.PlaySound) OnEvent(SoundEvents::PlayOneShot{.Sound = Sounds::ButtonPress});
}

// What is switched off.

void SoundController::OnEvent(CommonEvents::EntitiesLoaded) {
  if (settings_) return;
  const auto& player = PlayedGame().UserEntity;
  // Shares ownership with the whole user record, so the settings inside stay alive as long as they
  // are held here.
  settings_ = {player, &player->SettingsEntity};
  GameMusicSource->Mute = settings_->IsMusicMuted;
  if (Camera* camera = MorvelBase::GetMainCamera()) camera_ = camera;
}

void SoundController::OnEvent(SoundEvents::SfxSettings) {
  if (!settings_) return;
  settings_->IsSoundMuted = !settings_->IsSoundMuted;
  SaveManager::SaveUserEntity();
}

void SoundController::OnEvent(SoundEvents::MusicSettings e) {
  if (!MorvelBase::Instance()) return;
  if (!e.SkipSave) return ToggleMusic();
  // ToggleTransitionMute sets Mute to its own flag, so after a change of scenes and back it would
  // switch on music that the player had switched off.
  const bool isMutedByPlayer = GameMusicSource->Mute && !*TransitionMuted;
  if (isMutedByPlayer) return;
  const MorvelScene* scene = MorvelBase::CurrentScene();
  if (e.WaitForScene == SceneName::SplashScene || (scene && scene->IndexGetter() == e.WaitForScene)) {
    ToggleTransitionMute();
  } else {
    waitingScene_ = e.WaitForScene;
  }
}

void SoundController::ToggleMusic() {
  if (!settings_) return;
  settings_->IsMusicMuted = GameMusicSource->Mute = !GameMusicSource->Mute;
  SaveManager::SaveUserEntity();
  if (!settings_->IsMusicMuted && !*TransitionMuted) PlaySceneMusicIndex(SceneName::GameplayScene);
}

void SoundController::ToggleTransitionMute() { GameMusicSource->Mute = *TransitionMuted = !*TransitionMuted; }

}  // namespace quillon
