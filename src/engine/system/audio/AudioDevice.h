#pragma once
#include <atomic>
#include <filesystem>
#include <future>
#include <memory>
#include <string>
#include <thread>

#include "engine/system/audio/Mixer.h"

namespace quillon {

/// A sound on the disk, and in memory once the device has read it.
struct AudioClip {
  struct Memory : Recording {
    std::atomic<bool> IsRead = false;
  };

  std::string Name;
  std::filesystem::path File;
  double Seconds = 0;
  std::shared_ptr<Memory> Samples;  ///< none until it is wanted
};

/// What is really heard. Opening the sound card, closing it and reading clips happen on a thread of its own, for which
/// nobody waits: a sound server that hangs would hold up the game. Without a card calls are harmless and silent, and it
/// is looked for again every few seconds.
class AudioDevice {
 public:
  AudioDevice();
  ~AudioDevice();
  AudioDevice(const AudioDevice&) = delete;
  AudioDevice& operator=(const AudioDevice&) = delete;

  /// Reads a clip, once.
  void Load(AudioClip& clip);

  /// A clip that can't be heard at once stays unheard: late would be worse.
  void PlayOnce(AudioClip& clip, float volume);

  /// See `Mixer::Begin`; also none while the clip is not read yet, or nothing can be heard.
  int Begin(AudioClip& clip, float volume, bool loops);
  void Adjust(int voice, float volume, bool isPlaying) { MixerOf().Adjust(voice, volume, isPlaying); }
  void End(int voice) { MixerOf().End(voice); }

  /// Gives the sound card back, and takes it again. Everything goes on where it was.
  void Pause() { Want(false); }
  void Resume() { Want(true); }

  /// Whether another device has taken over since the last call, such as headphones.
  bool TakeChange();

 private:
  struct Worker;

  Mixer& MixerOf();
  void Want(bool isWanted);
  bool CanBeHeard(const AudioClip& clip) const;

  std::shared_ptr<Worker> worker_;  ///< the thread has it too, and may be the last
  std::future<void> end_;
  std::thread thread_;
};

}  // namespace quillon
