/*
 * Plays clips through SDL_mixer, while a worker thread opens the device and reads the files so
 * that frames don't wait for either. `Load` queues a clip, and the worker hands the finished
 * samples over through `Samples`; until then the clip is silent. `Begin` and `End` manage the
 * channels marked in `isKept_`, and `PlayOnce` uses those from `KeptChannels` up. When the outputs
 * change, `TakeChange` sends the worker back to opening.
 */
#include "engine/system/AudioDevice.h"

#include <SDL2/SDL.h>
#include <SDL2/SDL_mixer.h>
#include <sndfile.h>

#include <algorithm>
#include <vector>

#include "engine/core/Log.h"

namespace quillon {

static constexpr int SampleRate = 44100;
static constexpr int Sides = 2;

// Rounds to the mixer's steps, of which 128 is the loudest: 0.8 becomes 102. Anything above 1
// counts as 1.
static int MixerVolume(float volume) { return volume > 0 ? int(std::min(volume, 1.f) * MIX_MAX_VOLUME + 0.5f) : 0; }

/// Memory that the mixer plays from: both sides in turn.
static Mix_Chunk* ToChunk(const std::vector<short>& samples, int channels) {
  std::size_t frames = samples.size() / std::size_t(channels);
  std::size_t size = frames * Sides * sizeof(short);
  // Taken from SDL's allocator, because `Mix_FreeChunk` gives it back there.
  auto* memory = static_cast<short*>(SDL_malloc(size));
  for (std::size_t i = 0; i < frames; ++i) {
    memory[i * Sides] = samples[i * std::size_t(channels)];
    // The last channel of the frame: for mono it is the same sample as on the left, for stereo
    // frame 3 reads samples 6 and 7.
    memory[i * Sides + 1] = samples[(i + 1) * std::size_t(channels) - 1];
  }
  // Takes the memory as it is, without conversion, so rate and format must already be those of the
  // device.
  Mix_Chunk* chunk = Mix_QuickLoad_RAW(reinterpret_cast<Uint8*>(memory), Uint32(size));
  chunk->allocated = 1;  // it frees the memory with itself
  return chunk;
}

AudioDevice::AudioDevice() : worker_([this](std::stop_token stop) { Work(stop); }) {}

AudioDevice::~AudioDevice() {
  // The worker goes first, since it opens the mixer and fills in samples. The mixer is closed
  // before the chunks are freed, so nothing plays from them any more.
  worker_.request_stop();
  worker_.join();
  SDL_DelEventWatch(NoticeChange, this);
  while (Mix_QuerySpec(nullptr, nullptr, nullptr)) Mix_CloseAudio();
  for (AudioClip* clip : known_) {
    Mix_FreeChunk(clip->Samples.exchange(nullptr));
    clip->IsWanted = false;
  }
  if (SDL_WasInit(SDL_INIT_AUDIO)) SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

void AudioDevice::Load(AudioClip& clip) {
  // Keeps a clip from being queued twice. Only its address is stored, so it must outlive the
  // device.
  if (clip.IsWanted || clip.File.empty()) return;
  clip.IsWanted = true;
  known_.push_back(&clip);
  std::lock_guard lock(mutex_);
  wanted_.push_back(&clip);
  hasWork_.notify_one();
}

void AudioDevice::PlayOnce(AudioClip& clip, float volume) {
  Load(clip);
  Mix_Chunk* samples = clip.Samples;
  // The first call for an unread clip merely has it read. If all channels are busy, the sound is
  // dropped.
  if (!samples || !IsOpen()) return;
  for (int channel = KeptChannels; channel < AllChannels; ++channel) {
    if (Mix_Playing(channel)) continue;
    Mix_Volume(channel, MixerVolume(volume));
    Mix_PlayChannel(channel, samples, 0);
    return;
  }
}

int AudioDevice::Begin(AudioClip& clip, float volume, bool loops) {
  Load(clip);
  Mix_Chunk* samples = clip.Samples;
  auto free = std::find(isKept_.begin(), isKept_.end(), false);
  if (!samples || !IsOpen() || free == isKept_.end()) return NoChannel;
  *free = true;
  int channel = int(free - isKept_.begin());
  Mix_HaltChannel(channel);  // the last sound may still be fading
  Mix_Volume(channel, MixerVolume(volume));
  return Mix_PlayChannel(channel, samples, loops ? -1 : 0);
}

void AudioDevice::Adjust(int channel, float volume, bool isPlaying) {
  if (!IsOpen()) return;
  Mix_Volume(channel, MixerVolume(volume));
  if (isPlaying)
    Mix_Resume(channel);
  else
    Mix_Pause(channel);
}

void AudioDevice::End(int channel) {
  // Free again at once, even during the fade; `Begin` halts whatever is left.
  isKept_[std::size_t(channel)] = false;
  if (!IsOpen()) return;
  constexpr int WithoutClick = 100;  // milliseconds
  // A paused channel would not get on with its fade.
  Mix_Resume(channel);
  Mix_FadeOutChannel(channel, WithoutClick);
}

void AudioDevice::PauseAll() {
  if (IsOpen()) Mix_Pause(-1);
}

void AudioDevice::ResumeAll() {
  if (IsOpen()) Mix_Resume(-1);
}

bool AudioDevice::TakeChange() {
  if (state_ == State::Opening || !hasChanged_.exchange(false)) return false;
  // Every channel ends with the old mixer, so the caller must forget its numbers when this returns
  // true.
  isKept_.fill(false);
  std::lock_guard lock(mutex_);
  state_ = State::Opening;
  hasWork_.notify_one();
  return true;
}

void AudioDevice::Work(std::stop_token stop) {
  std::unique_lock lock(mutex_);
  // Without a device the clips stay queued until a change leads to another opening.
  auto hasWork = [this] { return state_ == State::Opening || (IsOpen() && !wanted_.empty()); };
  // The wait can return true although a stop was requested, if there is work as well; hence the
  // second check.
  while (hasWork_.wait(lock, stop, hasWork) && !stop.stop_requested()) {
    AudioClip* clip = nullptr;
    if (IsOpen()) {
      clip = wanted_.front();
      wanted_.pop_front();
    }
    // Reading and opening take long, and `Load` must not wait for the lock meanwhile.
    lock.unlock();
    if (clip)
      Read(*clip);
    else
      Open();
    lock.lock();
  }
  SDL_TLSCleanup();  // SDL keeps notes on threads that it did not start
}

void AudioDevice::Open() {
  SDL_DelEventWatch(NoticeChange, this);
  while (Mix_QuerySpec(nullptr, nullptr, nullptr)) Mix_CloseAudio();
  // At 44100 a second about 23 milliseconds.
  constexpr int Delay = 1024;  // samples
  // Without a card the system's library would complain at length, so it is not even asked.
  bool hasDriver = SDL_WasInit(SDL_INIT_AUDIO) || SDL_InitSubSystem(SDL_INIT_AUDIO) == 0;
  // SDL answers -1 when it cannot list the devices; that still counts as worth a try.
  bool hasCard = hasDriver && SDL_GetNumAudioDevices(0) != 0;
  bool isOpen = hasCard && Mix_OpenAudioDevice(SampleRate, AUDIO_S16SYS, Sides, Delay, nullptr, 0) == 0;
  if (isOpen)
    Mix_AllocateChannels(AllChannels);
  else
    Log::Info("The game is silent: ", hasCard ? Mix_GetError() : "there is no sound device");

  // Only now: opening itself reports every device that is there.
  hasChanged_ = false;
  SDL_AddEventWatch(NoticeChange, this);
  // Set last, when the channels are allocated, since the playing methods go by it.
  state_ = isOpen ? State::Open : State::None;
}

/// The mixer could read files too, but holds up all sound, and the frames that ask for some, until it is done.
void AudioDevice::Read(AudioClip& clip) {
  // Ten minutes, or 26,460,000 frames.
  constexpr sf_count_t LongestClip = 600 * SampleRate;
  SF_INFO format{};
  SNDFILE* file = sf_open(clip.File.c_str(), SFM_READ, &format);
  std::vector<short> samples;
  if (file && format.samplerate == SampleRate && format.channels <= Sides && format.frames <= LongestClip) {
    samples.resize(std::size_t(format.frames * format.channels));
    // Cut to what was really read, which is less if the file ends early.
    samples.resize(std::size_t(sf_read_short(file, samples.data(), sf_count_t(samples.size()))));
  }
  if (samples.empty()) {
    Log::Warning("A sound is silent: ", clip.File.string(), ": ",
                 file ? "it has to be short, with 44100 samples a second" : sf_strerror(nullptr));
  } else {
    // Stored only when the chunk is complete, so a player sees either nothing or all of it.
    clip.Samples = ToChunk(samples, format.channels);
  }
  if (file) sf_close(file);
}

// SDL may call this from another thread, so it only sets a flag, and `TakeChange` does the rest.
int AudioDevice::NoticeChange(void* device, SDL_Event* event) {
  bool isOutput = event->type == SDL_AUDIODEVICEADDED || event->type == SDL_AUDIODEVICEREMOVED;
  if (isOutput && !event->adevice.iscapture) static_cast<AudioDevice*>(device)->hasChanged_ = true;
  return 0;
}

}  // namespace quillon
