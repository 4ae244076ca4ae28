/*
 * Plays music through audio sources that are found by channel number, and single sounds directly
 * through Audio. Initialize sets the two switches that PlayMusic and PlayOneShot obey.
 */
#include "framework/device/MorvelSound.h"

#include <algorithm>
#include <utility>

#include "engine/scene/Object.h"
#include "engine/system/audio/Audio.h"

namespace quillon {

void MorvelSound::Initialize(std::int32_t numberOfAudioSource, bool sfxEnabled, bool gameMusicEnabled) {
  // The map is emptied before the old sources are removed, so no channel still names one of them.
  for (auto& [channel, source] : std::exchange(AudioChannels, {})) {
    if (source) source->Remove();
  }
  // With zero or a negative number both switches stay off, whatever the caller asks for.
  bool hasSources = numberOfAudioSource > 0;
  sfxEnabled_ = hasSources && sfxEnabled;
  gameMusicEnabled_ = hasSources && gameMusicEnabled;
  for (std::int32_t i = 0; i < numberOfAudioSource; ++i) Owner().Add<AudioSource>().Loop = true;
}

// Null when the item has no clip, the channel is unknown or its source is gone. The clip is only
// checked, not given to the source.
AudioSource* MorvelSound::Find(std::int32_t channel, const SoundItem& soundItem) const {
  auto found = AudioChannels.find(channel);
  return soundItem.AudioClip && found != AudioChannels.end() ? found->second.Get() : nullptr;
}

void MorvelSound::PlayMusic(std::int32_t channel, const SoundItem& soundItem) {
  AudioSource* source = Find(channel, soundItem);
  if (!source || !gameMusicEnabled_) return;
  source->Stop();
  source->Play();
}

bool MorvelSound::StopMusic(std::int32_t channel, const SoundItem& soundItem) {
  // The music switch isn't asked, so a channel can be stopped even while music is off.
  AudioSource* source = Find(channel, soundItem);
  if (source) source->Stop();
  return source != nullptr;
}

void MorvelSound::PlayOneShot(const SoundItem& soundItem) {
  if (!sfxEnabled_ || !soundItem.AudioClip) return;
  // A volume of 1.5 is played as 1, and one of -0.2 as 0.
  Audio::PlayOnce(soundItem.AudioClip, std::clamp(soundItem.Volume, 0.0f, 1.0f));
}

void MorvelSound::OnDestroyed() {
  for (auto& [channel, source] : std::exchange(AudioChannels, {})) {
    if (source) source->Stop();
  }
}

}  // namespace quillon
