#pragma once
#include <cstdint>
#include <map>

#include "engine/system/audio/AudioSource.h"

namespace quillon {

/// A clip, and how loud it is played.
struct SoundItem {
  ClipRef AudioClip;
  float Volume = 1;
};

/// Music on numbered channels, and sounds beside it. Nothing in this game plays on it:
/// `SoundController` does it all.
class MorvelSound : public Component {
 public:
  std::map<std::int32_t, Ref<AudioSource>> AudioChannels;

  /// Without a source there is neither music nor sound.
  void Initialize(std::int32_t numberOfAudioSource, bool sfxEnabled, bool gameMusicEnabled);
  /// From the start, with the clip that the channel has.
  void PlayMusic(std::int32_t channel, const SoundItem& soundItem);
  /// False if there is no such channel.
  bool StopMusic(std::int32_t channel, const SoundItem& soundItem);
  void PlayOneShot(const SoundItem& soundItem);

  void OnDestroyed() override;

 private:
  AudioSource* Find(std::int32_t channel, const SoundItem& soundItem) const;

  bool sfxEnabled_ = false;
  bool gameMusicEnabled_ = false;
};

}  // namespace quillon
