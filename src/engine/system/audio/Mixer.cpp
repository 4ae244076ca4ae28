/*
 * Mixes the voices into one stereo stream. Callers set what a voice should do, under the lock.
 * Fill then moves it on, fades its volume and frees it once it is over.
 */
#include "engine/system/audio/Mixer.h"

#include <algorithm>

namespace quillon {

void Mixer::PlayOnce(std::shared_ptr<const Recording> what, float volume) {
  Start({.What = std::move(what), .Volume = volume, .Wanted = volume});
}

int Mixer::Begin(std::shared_ptr<const Recording> what, float volume, bool loops) {
  return Start({.What = std::move(what), .Volume = volume, .Wanted = volume, .Loops = loops, .IsKept = true});
}

int Mixer::Start(Voice voice) {
  std::lock_guard lock(mutex_);
  const auto free = std::ranges::find(voices_, nullptr, &Voice::What);
  if (free == voices_.end()) return NoVoice;
  *free = std::move(voice);
  return int(free - voices_.begin());
}

void Mixer::Adjust(int voice, float volume, bool isPlaying) {
  std::lock_guard lock(mutex_);
  voices_[std::size_t(voice)].Wanted = volume;
  voices_[std::size_t(voice)].IsPaused = !isPlaying;
}

// The next Fill fades the voice out and frees it, so its number may then belong to another sound.
void Mixer::End(int voice) {
  std::lock_guard lock(mutex_);
  voices_[std::size_t(voice)].IsPaused = true;
  voices_[std::size_t(voice)].IsKept = false;
}

void Mixer::Fill(std::span<std::int16_t> samples) {
  std::lock_guard lock(mutex_);
  sum_.assign(samples.size(), 0);
  for (Voice& voice : voices_) {
    if (voice.What) voice.AddTo(sum_);
  }
  std::ranges::transform(sum_, samples.begin(),
                         [](float sample) { return std::int16_t(std::clamp(sample, -32768.f, 32767.f)); });
}

void Mixer::Voice::AddTo(std::span<float> sum) {
  // Half a stereo pair at the end is dropped: 7 samples end at 6, which Next meets exactly.
  const std::size_t sides = std::size_t(What->Sides), end = What->Samples.size() / sides * sides;
  const float target = IsPaused ? 0 : Wanted;
  const float step = (target - Volume) / float(sum.size() / Sides);
  const bool rests = IsPaused && Volume == 0;
  for (std::size_t i = 0; i < sum.size() && !rests; i += Sides) {
    if (Next == end && Loops) Next = 0;
    // Also ends a loop over an empty recording, where end is 0.
    if (Next == end) break;
    Volume += step;
    sum[i] += float(What->Samples[Next]) * Volume;
    sum[i + 1] += float(What->Samples[Next + sides - 1]) * Volume;
    Next += sides;
  }
  // Rounded steps may miss the target, and rests needs an exact 0.
  Volume = target;
  const bool isOver = IsPaused || (Next == end && !Loops);
  if (isOver && !IsKept) *this = {};
}

}  // namespace quillon
