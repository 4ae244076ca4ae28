#pragma once
#include <array>
#include <atomic>
#include <condition_variable>
#include <deque>
#include <filesystem>
#include <memory>
#include <mutex>
#include <string>
#include <thread>

struct Mix_Chunk;
union SDL_Event;

namespace quillon {

/// A sound on the disk, and in memory once the device has read it.
struct AudioClip {
  std::string Name;
  std::filesystem::path File;
  double Seconds = 0;
  bool IsWanted = false;
  std::atomic<Mix_Chunk*> Samples = nullptr;
};

/// What is really heard. Opening the sound card and reading clips happen on a thread of its own; until they are done,
/// or when there is no card, calls are harmless and silent.
class AudioDevice {
 public:
  static constexpr int NoChannel = -1;

  AudioDevice();
  ~AudioDevice();
  AudioDevice(const AudioDevice&) = delete;
  AudioDevice& operator=(const AudioDevice&) = delete;

  /// Reads a clip, once. It has to outlive the device.
  void Load(AudioClip& clip);

  /// A clip that is not read yet stays unheard: late would be worse.
  void PlayOnce(AudioClip& clip, float volume);

  /// Starts a clip on a channel that is kept for it until `End`. Gives none while the clip is not read yet.
  int Begin(AudioClip& clip, float volume, bool loops);
  void Adjust(int channel, float volume, bool isPlaying);
  void End(int channel);

  void PauseAll();
  void ResumeAll();

  /// Whether a device came or went since the last call. All channels are then gone, and the best device is opened.
  bool TakeChange();

 private:
  /// The mixer belongs to the worker while it opens, and to the main thread afterwards.
  enum class State { Opening, Open, None };
  struct Mixer;
  static constexpr int KeptChannels = 8;
  static constexpr int AllChannels = 40;

  bool IsOpen() const { return state_ == State::Open; }
  void Work(std::stop_token stop);
  void Open();
  /// Throws when there is nothing to hear the game with.
  void OpenMixer();
  void Read(AudioClip& clip);
  static int NoticeChange(void* device, SDL_Event* event);

  std::array<bool, KeptChannels> isKept_{};
  std::atomic<State> state_ = State::Opening;
  std::unique_ptr<Mixer> mixer_;  ///< none until the first device is opened
  std::atomic<bool> hasChanged_ = false;
  std::deque<AudioClip*> known_;  ///< all that were ever wanted, in order

  std::mutex mutex_;  ///< guards what follows
  std::condition_variable_any hasWork_;
  std::deque<AudioClip*> wanted_;
  std::jthread worker_;
};

}  // namespace quillon
