/*
 * Plays the mixer's sound through SDL and reads the clips' files, on a thread of its own, because
 * a sound server can be slow or hang. The calling side leaves its wishes under `Lock` and signals
 * `HasNews`; `Work` takes them up one at a time and lets go of the lock for each slow step. SDL in
 * turn calls `Fill` for more sound, and the time of its last call tells whether anybody listens.
 * The thread shares ownership of the worker, which therefore outlives the `AudioDevice` if the
 * thread has to be left behind.
 */
#include "engine/system/audio/AudioDevice.h"

#include <SDL2/SDL.h>
#include <sndfile.h>

#include <chrono>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <stdexcept>
#include <utility>

#include "engine/core/Log.h"

namespace quillon {
namespace {

using Clock = std::chrono::steady_clock;

constexpr std::chrono::seconds BetweenTries{3};
constexpr std::chrono::milliseconds Patience{500};  ///< with a sound server that doesn't answer

}  // namespace

struct AudioDevice::Worker {
  void Work();
  void TryToOpen();
  /// Throws when there is nothing to hear the game with.
  void Open();
  void Close();
  void Read(const std::filesystem::path& file, AudioClip::Memory& clip);

  static void Fill(void* worker, Uint8* bytes, int size);
  static int NoticeChange(void* worker, SDL_Event* event);

  quillon::Mixer Mixer;
  // Set by the sound callback and read by `CanBeHeard`, both without `Lock`, hence atomic.
  std::atomic<Clock::rep> LastFilled = 0;
  std::atomic<bool> HasOtherDevice = false;

  // The thread's own.
  SDL_AudioDeviceID Device = 0;  ///< 0: none is open
  // Starts at the clock's epoch, so the first try comes at once.
  Clock::time_point NextTry;
  // The last reason for silence, so that a lasting one is logged once and not at every try.
  std::string Complaint;

  std::mutex Lock;  ///< for the rest
  std::condition_variable HasNews;
  bool IsOver = false;
  bool IsWanted = true;
  bool HasChanged = false;  ///< a device came or went, perhaps this one
  std::deque<std::pair<std::filesystem::path, std::shared_ptr<AudioClip::Memory>>> Unread;
};

// A thread cannot be joined with a time limit, so the task's future tells the destructor whether
// the work has ended.
AudioDevice::AudioDevice() : worker_(std::make_shared<Worker>()) {
  std::packaged_task<void()> work([worker = worker_] { worker->Work(); });
  end_ = work.get_future();
  thread_ = std::thread(std::move(work));
}

AudioDevice::~AudioDevice() {
  {
    // Files still queued are not read any more; a step under way is finished first.
    std::lock_guard lock(worker_->Lock);
    worker_->IsOver = true;
  }
  worker_->HasNews.notify_one();
  const bool hangs = end_.wait_for(Patience) != std::future_status::ready;
  if (hangs) Log::Info("The sound server hangs, and is left to itself");
  hangs ? thread_.detach() : thread_.join();
}

void AudioDevice::Load(AudioClip& clip) {
  // `Samples` is set as soon as the clip is queued, so each clip is queued once, and a file that
  // turned out faulty is not tried again. Whether the sound is there is told by `IsRead`.
  if (clip.Samples || clip.File.empty()) return;
  clip.Samples = std::make_shared<AudioClip::Memory>();
  std::lock_guard lock(worker_->Lock);
  worker_->Unread.emplace_back(clip.File, clip.Samples);
  worker_->HasNews.notify_one();
}

/// What is asked for while nobody listens would all come at once when somebody does.
bool AudioDevice::CanBeHeard(const AudioClip& clip) const {
  // With the last buffer filled 200 ms ago a clip can be heard, with 700 ms it is refused.
  const Clock::duration silence = Clock::now().time_since_epoch() - Clock::duration(worker_->LastFilled);
  return clip.Samples && clip.Samples->IsRead && silence < Patience;
}

// A clip that is not read yet is queued and this one playing is lost; `Begin` answers `NoVoice`
// instead, so its caller can try again.
void AudioDevice::PlayOnce(AudioClip& clip, float volume) {
  Load(clip);
  if (CanBeHeard(clip)) worker_->Mixer.PlayOnce(clip.Samples, volume);
}

int AudioDevice::Begin(AudioClip& clip, float volume, bool loops) {
  Load(clip);
  return CanBeHeard(clip) ? worker_->Mixer.Begin(clip.Samples, volume, loops) : Mixer::NoVoice;
}

Mixer& AudioDevice::MixerOf() { return worker_->Mixer; }

// Only notes the wish. The mixer belongs to the worker and not to the SDL device, so its voices
// outlast a closing.
void AudioDevice::Want(bool isWanted) {
  std::lock_guard lock(worker_->Lock);
  worker_->IsWanted = isWanted;
  worker_->HasNews.notify_one();
}

bool AudioDevice::TakeChange() { return worker_->HasOtherDevice.exchange(false); }

// On its own thread.

void AudioDevice::Worker::Work() {
  std::unique_lock lock(Lock);
  // With the lock held through a slow step, `Load` and `Want` would hold up the frame, and
  // `NoticeChange` would wait too.
  auto unlocked = [&lock](const auto& action) {
    lock.unlock();
    action();
    lock.lock();
  };
  while (!IsOver) {
    if (Device && (HasChanged || !IsWanted)) {
      unlocked([this] { Close(); });
    } else if (!Device && IsWanted && Clock::now() >= NextTry) {
      // Cleared before opening, so that news that arrives once the watch is set is not lost. When
      // headphones come, the branch above closes the device with `HasChanged` still true, this one
      // opens again, and `TakeChange` reports it. If the try fails, the flag is put back for a
      // later one. The first opening finds it false and reports nothing.
      const bool isOther = std::exchange(HasChanged, false);
      unlocked([this] { TryToOpen(); });
      if (!Device) HasChanged = isOther;
      if (Device && isOther) HasOtherDevice = true;
    } else if (Device && !Unread.empty()) {
      // Taken out before unlocking, since `Load` may add to the queue meanwhile. With one file a
      // round, a change or the end waits for one file at most.
      const auto [file, clip] = std::move(Unread.front());
      Unread.pop_front();
      unlocked([&] { Read(file, *clip); });
    } else if (!Device && IsWanted) {
      // Any news wakes this early, which does no harm: the loop checks everything again and waits
      // on until `NextTry`.
      HasNews.wait_until(lock, NextTry);
    } else {
      HasNews.wait(lock);
    }
  }
  lock.unlock();
  Close();
  SDL_TLSCleanup();  // SDL keeps notes on threads that it did not start
}

void AudioDevice::Worker::TryToOpen() {
  try {
    Open();
    Complaint.clear();
  } catch (const std::exception& reason) {
    if (Complaint != reason.what()) Log::Info("The game is silent: ", reason.what());
    Complaint = reason.what();
    NextTry = Clock::now() + BetweenTries;
    // Undoes a half-done opening, such as a driver that started but has no device. `Device` is
    // then 0, by which `Work` knows that the try failed.
    Close();
  }
}

void AudioDevice::Worker::Open() {
  // Without a card the system's library would complain at length, so it is not even asked.
  const bool hasDriver = SDL_InitSubSystem(SDL_INIT_AUDIO) == 0;
  // SDL answers -1 when it cannot list the devices; opening is then still tried.
  if (!hasDriver || SDL_GetNumAudioDevices(0) == 0) throw std::runtime_error("there is no sound device");
  SDL_AudioSpec format{};
  format.freq = Mixer::SampleRate;
  format.format = AUDIO_S16SYS;
  format.channels = Mixer::Sides;
  format.samples = 1024;
  format.callback = &Fill;
  format.userdata = this;
  // The default device, with no change of format allowed: SDL converts where the card differs, so
  // `Fill` can count on 16-bit numbers.
  Device = SDL_OpenAudioDevice(nullptr, 0, &format, nullptr, 0);
  if (!Device) throw std::runtime_error(SDL_GetError());
  // While the sound server starts anew, another driver would take the card away from it.
  SDL_SetHint(SDL_HINT_AUDIODRIVER, SDL_GetCurrentAudioDriver());
  SDL_AddEventWatch(NoticeChange, this);  // only now: opening itself reports every device that is there
  SDL_PauseAudioDevice(Device, 0);
}

/// A server that was started anew is only found by a driver that is too.
void AudioDevice::Worker::Close() {
  // The watch holds a bare pointer to this worker, so it must go before the worker does. Removing
  // one that was never set does nothing.
  SDL_DelEventWatch(NoticeChange, this);
  if (Device) SDL_CloseAudioDevice(Device);
  Device = 0;
  if (SDL_WasInit(SDL_INIT_AUDIO)) SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

void AudioDevice::Worker::Read(const std::filesystem::path& file, AudioClip::Memory& clip) {
  // Ten minutes, or 26,460,000 frames at 44100 a second.
  constexpr sf_count_t longest = 600 * Mixer::SampleRate;
  SF_INFO format{};
  SNDFILE* sound = sf_open(file.c_str(), SFM_READ, &format);
  if (sound && format.samplerate == Mixer::SampleRate && format.channels <= Mixer::Sides && format.frames <= longest) {
    clip.Sides = format.channels;
    clip.Samples.resize(std::size_t(format.frames * format.channels));
    // The second `resize` cuts the clip to what could be read, so a file that breaks off early
    // doesn't end in added silence.
    clip.Samples.resize(std::size_t(sf_read_short(sound, clip.Samples.data(), sf_count_t(clip.Samples.size()))));
  }
  if (clip.Samples.empty()) {
    Log::Warning("A sound is silent: ", file.string(), ": ",
                 sound ? "it has to be short, with 44100 samples a second" : sf_strerror(nullptr));
  } else {
    // Set last, because `CanBeHeard` lets the mixer have the samples once this is true.
    clip.IsRead = true;
  }
  if (sound) sf_close(sound);
}

void AudioDevice::Worker::Fill(void* worker, Uint8* bytes, int size) {
  auto& self = *static_cast<Worker*>(worker);
  // SDL counts bytes and the mixer 16-bit numbers: 4096 bytes are 2048 of them.
  self.Mixer.Fill({reinterpret_cast<std::int16_t*>(bytes), std::size_t(size) / sizeof(std::int16_t)});
  self.LastFilled = Clock::now().time_since_epoch().count();
}

int AudioDevice::Worker::NoticeChange(void* worker, SDL_Event* event) {
  const bool isDevice = event->type == SDL_AUDIODEVICEADDED || event->type == SDL_AUDIODEVICEREMOVED;
  // Microphones don't matter. For the rest this only leaves word, since closing and opening belong
  // to the worker's thread.
  if (!isDevice || event->adevice.iscapture) return 0;
  auto& self = *static_cast<Worker*>(worker);
  std::lock_guard lock(self.Lock);
  self.HasChanged = true;
  self.HasNews.notify_one();
  return 0;
}

}  // namespace quillon
