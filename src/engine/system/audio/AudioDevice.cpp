#include "engine/system/audio/AudioDevice.h"

#include <SDL2/SDL.h>
#include <SDL2/SDL_mixer.h>
#include <sndfile.h>

#include <algorithm>
#include <stdexcept>
#include <vector>

#include "engine/core/Log.h"
#include "engine/system/LateLibrary.h"

namespace quillon {

static constexpr int SampleRate = 44100;
static constexpr int Sides = 2;

/// SDL_mixer reads every kind of music there is, and brings a library for each.
struct AudioDevice::Mixer : LateLibrary {
  Mixer() : LateLibrary("libSDL2_mixer-2.0.so.0") {}
  decltype(&Mix_OpenAudioDevice) OpenAudioDevice = Find("Mix_OpenAudioDevice");
  decltype(&Mix_QuerySpec) QuerySpec = Find("Mix_QuerySpec");
  decltype(&Mix_CloseAudio) CloseAudio = Find("Mix_CloseAudio");
  decltype(&Mix_AllocateChannels) AllocateChannels = Find("Mix_AllocateChannels");
  decltype(&Mix_QuickLoad_RAW) QuickLoad = Find("Mix_QuickLoad_RAW");
  decltype(&Mix_FreeChunk) FreeChunk = Find("Mix_FreeChunk");
  decltype(&Mix_PlayChannel) PlayChannel = Find("Mix_PlayChannel");
  decltype(&Mix_Playing) Playing = Find("Mix_Playing");
  decltype(&Mix_Volume) Volume = Find("Mix_Volume");
  decltype(&Mix_Pause) Pause = Find("Mix_Pause");
  decltype(&Mix_Resume) Resume = Find("Mix_Resume");
  decltype(&Mix_HaltChannel) HaltChannel = Find("Mix_HaltChannel");
  decltype(&Mix_FadeOutChannel) FadeOutChannel = Find("Mix_FadeOutChannel");

  void Close() {
    while (QuerySpec(nullptr, nullptr, nullptr)) CloseAudio();
  }

  /// Memory that the mixer plays from: both sides in turn.
  Mix_Chunk* ToChunk(const std::vector<short>& samples, int channels) {
    std::size_t frames = samples.size() / std::size_t(channels);
    std::size_t size = frames * Sides * sizeof(short);
    auto* memory = static_cast<short*>(SDL_malloc(size));
    for (std::size_t i = 0; i < frames; ++i) {
      memory[i * Sides] = samples[i * std::size_t(channels)];
      memory[i * Sides + 1] = samples[(i + 1) * std::size_t(channels) - 1];
    }
    Mix_Chunk* chunk = QuickLoad(reinterpret_cast<Uint8*>(memory), Uint32(size));
    chunk->allocated = 1;  // it frees the memory with itself
    return chunk;
  }
};

static int MixerVolume(float volume) { return volume > 0 ? int(std::min(volume, 1.f) * MIX_MAX_VOLUME + 0.5f) : 0; }

AudioDevice::AudioDevice() : worker_([this](std::stop_token stop) { Work(stop); }) {}

AudioDevice::~AudioDevice() {
  worker_.request_stop();
  worker_.join();
  SDL_DelEventWatch(NoticeChange, this);
  if (mixer_) mixer_->Close();
  for (AudioClip* clip : known_) {
    if (Mix_Chunk* samples = clip->Samples.exchange(nullptr)) mixer_->FreeChunk(samples);
    clip->IsWanted = false;
  }
  if (SDL_WasInit(SDL_INIT_AUDIO)) SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

void AudioDevice::Load(AudioClip& clip) {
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
  if (!samples || !IsOpen()) return;
  for (int channel = KeptChannels; channel < AllChannels; ++channel) {
    if (mixer_->Playing(channel)) continue;
    mixer_->Volume(channel, MixerVolume(volume));
    mixer_->PlayChannel(channel, samples, 0);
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
  mixer_->HaltChannel(channel);  // the last sound may still be fading
  mixer_->Volume(channel, MixerVolume(volume));
  return mixer_->PlayChannel(channel, samples, loops ? -1 : 0);
}

void AudioDevice::Adjust(int channel, float volume, bool isPlaying) {
  if (!IsOpen()) return;
  mixer_->Volume(channel, MixerVolume(volume));
  if (isPlaying)
    mixer_->Resume(channel);
  else
    mixer_->Pause(channel);
}

void AudioDevice::End(int channel) {
  isKept_[std::size_t(channel)] = false;
  if (!IsOpen()) return;
  constexpr int WithoutClick = 100;  // milliseconds
  mixer_->Resume(channel);
  mixer_->FadeOutChannel(channel, WithoutClick);
}

void AudioDevice::PauseAll() {
  if (IsOpen()) mixer_->Pause(-1);
}

void AudioDevice::ResumeAll() {
  if (IsOpen()) mixer_->Resume(-1);
}

bool AudioDevice::TakeChange() {
  if (state_ == State::Opening || !hasChanged_.exchange(false)) return false;
  isKept_.fill(false);
  std::lock_guard lock(mutex_);
  state_ = State::Opening;
  hasWork_.notify_one();
  return true;
}

void AudioDevice::Work(std::stop_token stop) {
  std::unique_lock lock(mutex_);
  auto hasWork = [this] { return state_ == State::Opening || (IsOpen() && !wanted_.empty()); };
  while (hasWork_.wait(lock, stop, hasWork) && !stop.stop_requested()) {
    AudioClip* clip = nullptr;
    if (IsOpen()) {
      clip = wanted_.front();
      wanted_.pop_front();
    }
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
  State state = State::Open;
  try {
    OpenMixer();
  } catch (const std::exception& reason) {
    Log::Info("The game is silent: ", reason.what());
    state = State::None;
  }
  // Only now: opening itself reports every device that is there.
  hasChanged_ = false;
  SDL_AddEventWatch(NoticeChange, this);
  state_ = state;
}

void AudioDevice::OpenMixer() {
  if (mixer_) mixer_->Close();
  // Without a card the system's library would complain at length, so it is not even asked.
  bool hasDriver = SDL_WasInit(SDL_INIT_AUDIO) || SDL_InitSubSystem(SDL_INIT_AUDIO) == 0;
  if (!hasDriver || SDL_GetNumAudioDevices(0) == 0) throw std::runtime_error("there is no sound device");
  if (!mixer_) mixer_ = std::make_unique<Mixer>();
  constexpr int Delay = 1024;  // samples
  if (mixer_->OpenAudioDevice(SampleRate, AUDIO_S16SYS, Sides, Delay, nullptr, 0) != 0) {
    throw std::runtime_error(SDL_GetError());
  }
  mixer_->AllocateChannels(AllChannels);
}

/// The mixer could read files too, but holds up all sound, and the frames that ask for some, until it is done.
void AudioDevice::Read(AudioClip& clip) {
  constexpr sf_count_t LongestClip = 600 * SampleRate;
  SF_INFO format{};
  SNDFILE* file = sf_open(clip.File.c_str(), SFM_READ, &format);
  std::vector<short> samples;
  if (file && format.samplerate == SampleRate && format.channels <= Sides && format.frames <= LongestClip) {
    samples.resize(std::size_t(format.frames * format.channels));
    samples.resize(std::size_t(sf_read_short(file, samples.data(), sf_count_t(samples.size()))));
  }
  if (samples.empty()) {
    Log::Warning("A sound is silent: ", clip.File.string(), ": ",
                 file ? "it has to be short, with 44100 samples a second" : sf_strerror(nullptr));
  } else {
    clip.Samples = mixer_->ToChunk(samples, format.channels);
  }
  if (file) sf_close(file);
}

int AudioDevice::NoticeChange(void* device, SDL_Event* event) {
  bool isOutput = event->type == SDL_AUDIODEVICEADDED || event->type == SDL_AUDIODEVICEREMOVED;
  if (isOutput && !event->adevice.iscapture) static_cast<AudioDevice*>(device)->hasChanged_ = true;
  return 0;
}

}  // namespace quillon
