/*
 * Keeps the table of the game's clips and, once a frame, moves each busy source's clock before it
 * brings the device in line with it. `Open` fills the table, `Update` opens the device on its
 * third call, and `Close` lets go of both. Until there is a device the clocks run all the same,
 * and what would be heard is dropped. `ClipRef` is a bare pointer into the table, looked up by
 * name once.
 */
#include "engine/system/audio/Audio.h"

#include <algorithm>
#include <cmath>
#include <fstream>
#include <map>
#include <set>
#include <sstream>

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/system/audio/AudioDevice.h"
#include "engine/system/audio/SoundSource.h"

namespace quillon {

/// Longer clips are read when they are first played.
static constexpr double LongestEffect = 10;

/// A loop starts amid what still rings from its end, so the first time it comes in within this many seconds.
static constexpr double LoopRise = 0.1;

struct Audio::State {
  Output Kind;
  int Frames = 0;
  // A map never moves its entries, so the pointers that `Find` hands to each `ClipRef` hold until
  // `Close`.
  std::map<std::string, AudioClip, std::less<>> Clips;
  std::set<std::string, std::less<>> Missing;
  std::unique_ptr<AudioDevice> Device;
};

std::unique_ptr<Audio::State> Audio::state_;
std::function<void()> Audio::DeviceChanged;

void Audio::Open(const std::filesystem::path& folder, Output output) {
  Close();
  state_ = std::make_unique<State>();
  state_->Kind = output;
  ReadList(folder);
}

void Audio::Close() {
  // The voices belong to the device that goes with the state. A source that kept its number would
  // seem to have a voice already, and `LetHear` would not begin one on the next device.
  for (SoundSource* source : std::exchange(SoundSource::busy_, {})) {
    source->Stop();
    source->voice_ = Mixer::NoVoice;
  }
  DeviceChanged = nullptr;
  state_.reset();
}

/// The list has a line for each clip: its file, and how many seconds it lasts.
void Audio::ReadList(const std::filesystem::path& folder) {
  std::filesystem::path path = folder / "sounds.txt";
  std::ifstream list(path);
  if (!list) Log::Warning("The game has no sounds: ", path.string(), " cannot be read");
  int number = 1;
  for (std::string line; std::getline(list, line); ++number) {
    std::istringstream words(line);
    std::string file;
    double seconds = 0;
    // The name is the file's stem: "music/theme.ogg 92.5" gives the clip "theme" of 92.5 seconds.
    // A second file with the same stem takes over the first one's entry. An empty line counts as a
    // faulty one.
    if (words >> file >> seconds && seconds > 0 && std::isfinite(seconds)) {
      std::string name = std::filesystem::path(file).stem().string();
      AudioClip& clip = state_->Clips[name];
      clip.Name = name;
      clip.File = folder / file;
      clip.Seconds = seconds;
    } else {
      Log::Warning(path.string(), ":", number, ": a file and its seconds are expected");
    }
  }
}

AudioClip* Audio::Find(std::string_view name) {
  if (!state_) return nullptr;
  auto clip = state_->Clips.find(name);
  return clip == state_->Clips.end() ? nullptr : &clip->second;
}

AudioClip* Audio::Expect(std::string_view name) {
  AudioClip* clip = Find(name);
  // `emplace` succeeds only for a name that is not in the set yet, which limits the message to one
  // for each name. An empty name means no sound and is no mistake.
  if (!clip && !name.empty() && state_ && state_->Missing.emplace(name).second)
    Log::Warning("There is no sound \"", name, "\"");
  return clip;
}

void Audio::PlayOnce(ClipRef clip, float volume) {
  if (clip && state_ && state_->Device) state_->Device->PlayOnce(*clip.clip_, volume);
}

void Audio::Update(double seconds) {
  if (!state_) return;
  // The first frame has nothing to show yet. By the third one there is a picture, and opening the device delays
  // nothing.
  if (state_->Kind == Output::Device && ++state_->Frames == 3) OpenDevice();
  // Advancing comes first, so a source that ends in this frame still passes through `LetHear`,
  // which ends its voice, before it is taken off the list below.
  for (SoundSource* source : SoundSource::busy_) {
    source->Advance(seconds);
    if (state_->Device) LetHear(*source);
  }
  std::erase_if(SoundSource::busy_, [](auto* source) { return source->state_ == SoundSource::State::Stopped; });
  // `TakeChange` uses the news up even when nobody has set `DeviceChanged`.
  if (state_->Device && state_->Device->TakeChange() && DeviceChanged) DeviceChanged();
}

void Audio::OpenDevice() {
  state_->Device = std::make_unique<AudioDevice>();
  for (auto& [name, clip] : state_->Clips)
    if (clip.Seconds < LongestEffect) state_->Device->Load(clip);
}

/// Brings the device in line with what a source does.
void Audio::LetHear(SoundSource& source) {
  bool isStopped = source.state_ == SoundSource::State::Stopped;
  // Ending the old voice here makes `mustBegin` true below, so a source that starts again gets its
  // new voice in the same call.
  if (isStopped || source.startsAgain_) Silence(source);
  source.startsAgain_ = false;
  if (isStopped) return;

  // While the clip is unread or the device is not running, `Begin` gives no voice, and this is
  // tried again each frame. A loop goes back to 0 each time, so that it is heard from its
  // beginning.
  bool mustBegin = source.voice_ == Mixer::NoVoice && source.IsPlaying();
  if (mustBegin && source.loops_) source.position_ = 0;
  float volume = source.Mute ? 0 : source.Volume;
  // At position 0 a loop is mute, at 0.05 it has half its volume, and from 0.1 on all of it.
  if (source.loops_) volume *= std::min(1.f, float(source.position_ / LoopRise));
  if (mustBegin) source.voice_ = state_->Device->Begin(*source.playing_.clip_, volume, source.loops_);
  // A source that is neither stopped nor playing keeps its voice, and the device is told that it
  // rests.
  if (source.voice_ != Mixer::NoVoice) state_->Device->Adjust(source.voice_, volume, source.IsPlaying());
}

void Audio::Silence(SoundSource& source) {
  if (source.voice_ != Mixer::NoVoice) state_->Device->End(source.voice_);
  source.voice_ = Mixer::NoVoice;
}

// This reaches the device alone; the sources' clocks move with `Update`.
void Audio::Pause() {
  if (state_ && state_->Device) state_->Device->Pause();
}

void Audio::Resume() {
  if (state_ && state_->Device) state_->Device->Resume();
}

// The name is looked up here and not again, so a reference made while the sounds are not open
// stays empty.
ClipRef::ClipRef(std::string_view name) : clip_(Audio::Expect(name)) {}

double ClipRef::Seconds() const { return clip_ ? clip_->Seconds : 0; }

std::string_view ClipRef::Name() const { return clip_ ? std::string_view(clip_->Name) : std::string_view(); }

bool TypeTrait<ClipRef>::Read(JsonReader& reader, JsonNode json, ClipRef& value) {
  std::string name;
  if (!TypeOf<std::string>().Read(reader, json, &name)) return false;
  // `Find` instead of `Expect`, because the reader reports a missing sound itself. An empty name
  // is read as no sound.
  value.clip_ = Audio::Find(name);
  return value || name.empty() || reader.Report("there is no sound \"" + name + "\"");
}

void TypeTrait<ClipRef>::Write(JsonWriter& writer, const ClipRef& value) { writer.Text(value.Name()); }

}  // namespace quillon
