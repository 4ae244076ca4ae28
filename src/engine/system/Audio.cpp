/*
 * Keeps the state of sound sources by the clock and makes the device follow it. `Play`, `Pause`
 * and `Stop` only change a source; `Update` then advances each one and lets `LetHear` begin,
 * adjust or end its channel. Sources belong to their callers, and the voices here hold them
 * weakly.
 */
#include "engine/system/Audio.h"

#include <cmath>
#include <fstream>
#include <sstream>

#include "engine/core/Log.h"

namespace quillon {

/// Longer clips are read when they are first played.
static constexpr double LongestEffect = 10;

void SoundSource::Play() {
  if (state_ != State::Paused || playing_ != Clip) {
    playing_ = Clip;
    loops_ = Loop;
    position_ = 0;
    // Tells `LetHear` that a channel still playing the earlier start is out of date, even if the
    // clip is the same.
    ++starts_;
  }
  state_ = State::Playing;
}

void SoundSource::Pause() {
  if (state_ == State::Playing) state_ = State::Paused;
}

Audio::Audio(const std::filesystem::path& folder, Output output) : output_(output) { ReadList(folder); }

/// The list beside the sounds has a line for each: its file and how many seconds it lasts.
void Audio::ReadList(const std::filesystem::path& folder) {
  std::filesystem::path path = folder / "sounds.txt";
  std::ifstream list(path);
  if (!list) Log::Warning("No sounds: cannot read ", path.string());
  int number = 1;
  for (std::string line; std::getline(list, line); ++number) {
    std::istringstream words(line);
    std::string file;
    double seconds = 0;
    if (words >> file >> seconds && seconds > 0 && std::isfinite(seconds)) {
      // The name is the file's without folder and extension: "coin.wav 0.5" lists "coin". If two
      // lines share a name, the later one counts.
      AudioClip& clip = clips_[std::filesystem::path(file).stem().string()];
      clip.File = folder / file;
      clip.Seconds = seconds;
    } else {
      Log::Warning(path.string(), ":", number, ": a file and its seconds are expected");
    }
  }
}

AudioClip& Audio::Find(std::string_view name) {
  auto clip = clips_.find(name);
  if (clip != clips_.end()) return clip->second;
  if (!name.empty()) Log::Warning("There is no sound '", name, "'");
  // The empty entry is found next time, so the warning comes once. References into the map stay
  // valid as it grows, which the device's pointers to clips rely on.
  return clips_[std::string(name)];  // silence from now on
}

void Audio::PlayOnce(std::string_view name, float volume) {
  AudioClip& clip = Find(name);
  if (device_) device_->PlayOnce(clip, volume);
}

std::shared_ptr<SoundSource> Audio::NewSource() {
  auto source = std::make_shared<SoundSource>();
  voices_.push_back({.Source = source});
  return source;
}

void Audio::Update(double seconds) {
  // By the second frame the first one is on the screen, and opening the device delays nothing.
  if (output_ == Output::Device && ++frames_ == 2) OpenDevice();
  bool hasChanged = device_ && device_->TakeChange();
  for (Voice& voice : voices_) {
    // The channels went with the old device; forgetting them makes `LetHear` begin anew.
    if (hasChanged) voice.Channel = AudioDevice::NoChannel;
    std::shared_ptr<SoundSource> source = voice.Source.lock();
    if (source) Advance(*source, seconds);
    if (device_) LetHear(voice, source.get());
  }
  // Only after the loop, in which a voice without a source has its channel ended.
  std::erase_if(voices_, [](const Voice& voice) { return voice.Source.expired(); });
  if (hasChanged && DeviceChanged) DeviceChanged();
}

void Audio::OpenDevice() {
  device_ = std::make_unique<AudioDevice>();
  for (auto& [name, clip] : clips_)
    if (clip.Seconds < LongestEffect) device_->Load(clip);
}

void Audio::Advance(SoundSource& source, double seconds) {
  if (!source.IsPlaying()) return;
  double length = Length(source.playing_);
  source.position_ += seconds;
  // A clip of unknown length stops at once, even a looping one. The position of a loop is never
  // wrapped and simply grows.
  if (length == 0 || (source.position_ >= length && !source.loops_)) source.Stop();
}

void Audio::LetHear(Voice& voice, const SoundSource* source) {
  bool isOver = !source || source->state_ == SoundSource::State::Stopped;
  if (voice.Channel != AudioDevice::NoChannel && (isOver || voice.Start != source->starts_)) {
    device_->End(voice.Channel);
    voice.Channel = AudioDevice::NoChannel;
  }
  if (isOver) return;

  float volume = source->Mute ? 0 : source->Volume;
  // `Begin` gives no channel while the samples are still being read or none is free, so this is
  // tried again each frame. The sound then starts at its beginning, though `position_` has moved
  // on.
  if (voice.Channel == AudioDevice::NoChannel && source->IsPlaying()) {
    voice.Start = source->starts_;
    voice.Channel = device_->Begin(Find(source->playing_), volume, source->loops_);
  }
  if (voice.Channel != AudioDevice::NoChannel) device_->Adjust(voice.Channel, volume, source->IsPlaying());
}

void Audio::Pause() {
  if (device_) device_->PauseAll();
}

void Audio::Resume() {
  if (!device_) return;
  device_->ResumeAll();
  // Resuming wakes all channels; zero seconds advance nothing, but each voice is adjusted to its
  // state again.
  Update(0);  // what the game itself had paused stays so
}

}  // namespace quillon
