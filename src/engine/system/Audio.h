#pragma once
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/system/AudioDevice.h"

namespace quillon {

/// Plays one clip at a time, and can be asked about it: music, or an ambience beside it. Its volume may change in
/// every frame; clip and loop count from the next `Play`.
class SoundSource {
 public:
  std::string Clip;
  float Volume = 1;  ///< from 0 to 1
  bool Loop = false;
  bool Mute = false;  ///< unheard, but it plays on

  /// Goes on where a pause left the clip; otherwise starts it from the beginning.
  void Play();
  void Pause();
  void Stop() { state_ = State::Stopped; }
  bool IsPlaying() const { return state_ == State::Playing; }

 private:
  friend class Audio;
  enum class State { Stopped, Playing, Paused };

  State state_ = State::Stopped;
  std::string playing_;  ///< the clip of the last start
  bool loops_ = false;
  int starts_ = 0;
  double position_ = 0;  ///< seconds
};

/// All sound of the program. Clips are known by name, as the sound folder lists them.
///
///   audio.PlayOnce("coin", 0.8f);
///   std::shared_ptr<SoundSource> music = audio.NewSource();
///   music->Clip = "music_home";
///   music->Loop = true;
///   music->Play();
///
/// Whether something plays is told by the frame's clock alone, so the game runs the same with a sound card, without
/// one, and in tests. A clip that is missing or damaged is silence, with one message.
class Audio {
 public:
  enum class Output { Device, Silent };

  Audio(const std::filesystem::path& folder, Output output);

  void PlayOnce(std::string_view clip, float volume = 1);

  /// A source of its own; letting go of it ends its sound.
  std::shared_ptr<SoundSource> NewSource();

  /// Seconds, or 0 for a clip that is missing.
  double Length(std::string_view clip) { return Find(clip).Seconds; }

  /// Once a frame, with the real seconds since the last.
  void Update(double seconds);

  /// While the window is hidden nothing is heard and everything keeps its place.
  void Pause();
  void Resume();

  /// Called from `Update` when another device took over, such as headphones. What plays has started again there.
  std::function<void()> DeviceChanged;

 private:
  /// A source, and where on the device it is heard.
  struct Voice {
    std::weak_ptr<SoundSource> Source;
    int Start = 0;
    int Channel = AudioDevice::NoChannel;
  };

  void ReadList(const std::filesystem::path& folder);
  AudioClip& Find(std::string_view clip);
  void OpenDevice();
  void Advance(SoundSource& source, double seconds);
  void LetHear(Voice& voice, const SoundSource* source);

  Output output_;
  int frames_ = 0;
  std::map<std::string, AudioClip, std::less<>> clips_;
  std::vector<Voice> voices_;
  std::unique_ptr<AudioDevice> device_;  ///< goes before the clips it plays
};

}  // namespace quillon
