/*
 * Mixes small recordings and compares the numbers that come out, sample by sample. PlayOnce starts
 * a sound that nobody has to look after, while Begin gives a voice that is adjusted and has to be
 * handed back with End. Time passes only through Fill, which Heard calls.
 */
#include <gtest/gtest.h>

#include "engine/system/audio/Mixer.h"

namespace quillon {
namespace {

/// A rising tone, so that each sample tells its place: 1, 2, 3 …
std::shared_ptr<Recording> Rising(int length, int sides = 1) {
  auto tone = std::make_shared<Recording>();
  tone->Sides = sides;
  for (int i = 0; i < length; ++i) {
    // The second side is the negative of the first, so that swapped sides would show.
    for (int side = 0; side < sides; ++side) tone->Samples.push_back(std::int16_t((i + 1) * (side == 0 ? 1 : -1)));
  }
  return tone;
}

/// What the left side gives, and the right one.
std::vector<int> Heard(Mixer& mixer, int length, int side = 0) {
  std::vector<std::int16_t> samples(std::size_t(length) * Mixer::Sides);
  mixer.Fill(samples);
  std::vector<int> heard;
  // The sides take turns in the buffer, so each is read in steps of Mixer::Sides.
  for (std::size_t i = std::size_t(side); i < samples.size(); i += Mixer::Sides) heard.push_back(samples[i]);
  return heard;
}

using Samples = std::vector<int>;

TEST(Mixer, AddsUpWhatPlaysAtTheSameTime) {
  Mixer mixer;
  mixer.PlayOnce(Rising(3), 1);
  mixer.PlayOnce(Rising(5, 2), 1);
  EXPECT_EQ(Heard(mixer, 2), (Samples{2, 4}));
  // A recording with one side is heard on both: 3 - 3 gives 0, then -4 and -5 are alone, then all
  // is over.
  EXPECT_EQ(Heard(mixer, 4, 1), (Samples{0, -4, -5, 0}));

  auto loud = std::make_shared<Recording>();
  loud->Samples = {30000, -30000};
  for (int i = 0; i < 3; ++i) mixer.PlayOnce(loud, 1);
  // Three times 30000 would be 90000, which is held at the limit of 16 bits instead of wrapping
  // round.
  EXPECT_EQ(Heard(mixer, 2), (Samples{32767, -32768}));
}

TEST(Mixer, KeepsThePlaceOfWhatIsPaused) {
  Mixer mixer;
  const int music = mixer.Begin(Rising(4), 1, /*loops=*/true);
  EXPECT_EQ(Heard(mixer, 6), (Samples{1, 2, 3, 4, 1, 2}));
  mixer.Adjust(music, 1, /*isPlaying=*/false);
  EXPECT_EQ(Heard(mixer, 4), (Samples{2, 2, 0, 0})) << "it fades away, since a jump would click";
  EXPECT_EQ(Heard(mixer, 3), (Samples{0, 0, 0}));
  mixer.Adjust(music, 1, true);
  Heard(mixer, 2);  // it comes back in the same way
  // Six samples before the pause left the tone at 3, and the four of the fade are a whole round.
  // Coming back takes 3 and 4, so 1 follows; the three silent samples moved nothing.
  EXPECT_EQ(Heard(mixer, 3), (Samples{1, 2, 3}));
}

TEST(Mixer, AVoiceIsKeptUntilItIsGivenBack) {
  Mixer mixer;
  std::vector<int> voices;
  while (true) {
    const int voice = mixer.Begin(Rising(1), 1, false);
    if (voice == Mixer::NoVoice) break;
    voices.push_back(voice);
  }
  Heard(mixer, 2);
  EXPECT_EQ(mixer.Begin(Rising(1), 1, false), Mixer::NoVoice) << "though all have ended";
  mixer.End(voices[7]);
  // The voice that was given back is asked for only after another Fill.
  Heard(mixer, 1);
  EXPECT_EQ(mixer.Begin(Rising(1), 1, false), voices[7]);
}

}  // namespace
}  // namespace quillon
