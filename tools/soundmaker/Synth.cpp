#include "Synth.h"

#include <algorithm>
#include <cmath>
#include <complex>
#include <numbers>
#include <random>

namespace quillon {
namespace {

/// Pitch and loudness change from block to block and run straight in between.
constexpr int BlockSize = 32;

constexpr float EffectLoudness = 0.27f;  // what the loudest tenth of a second of an effect has
constexpr float LoopLoudness = 0.066f;   // what a loop has on average, so that effects stand in front of it
constexpr float HighestPeak = 0.55f;     // leaves room for several sounds at once
constexpr float Brightest = 12000;       // hertz; above it everything is softened

float Seconds(std::size_t samples) { return float(samples) / SampleRate; }
std::size_t Samples(float seconds) { return std::size_t(std::max(0.f, seconds) * SampleRate); }

/// How much of the old value a smoothing filter keeps that lets pass what lies below a frequency.
float KeepBelow(float hertz) { return std::exp(-2 * std::numbers::pi_v<float> * hertz / SampleRate); }

/// One layer of one note, sample by sample.
class Tone {
 public:
  Tone(const Layer& layer, const Note& note, std::minstd_rand& random)
      : layer_(layer),
        random_(random),
        frequency_(note.Frequency * layer.Ratio),
        hold_(layer.Attack + (layer.Held > 0 ? note.Length : 0)),
        decay_(layer.Source == Layer::Kind::Noise ? layer.Decay : layer.Decay * std::pow(440 / note.Frequency, 0.35f)) {
    if (layer.Source == Layer::Kind::Pluck) PluckString();
  }

  float Length() const { return hold_ + decay_; }

  float Loudness(float time) const {
    float rise = layer_.Attack > 0 ? std::min(1.f, time / layer_.Attack) : 1;
    float fall = time > hold_ ? std::pow(10.f, -3 * (time - hold_) / decay_) : 1;
    return layer_.Level * rise * rise * (3 - 2 * rise) * fall;
  }

  void StartBlock(float time) {
    float bend = std::exp2(layer_.Bend * std::exp(-3 * time / layer_.Glide) / 12);
    turn_ = std::polar(1.f, 2 * std::numbers::pi_v<float> * frequency_ * bend / SampleRate);
    keepLow_ = KeepBelow(layer_.Low * bend);
    keepHigh_ = KeepBelow(layer_.High * bend);
  }

  float Next() {
    switch (layer_.Source) {
      case Layer::Kind::Sine:
        phase_ *= turn_;
        return phase_.imag();
      case Layer::Kind::Pluck:
        return NextOfString();
      case Layer::Kind::Noise:
        return NextOfNoise();
    }
    return 0;
  }

 private:
  float Hiss() { return std::uniform_real_distribution<float>(-1, 1)(random_); }

  /// A string is a wave that goes round and grows duller each time. One round takes the samples of the
  /// string, half a sample for the dulling, and what the tuning adds to be exact.
  void PluckString() {
    float round = std::max(4.f, SampleRate / frequency_ - 0.6f);
    string_.resize(std::size_t(round));
    float rest = round - std::floor(round) + 0.1f;
    tuning_ = (1 - rest) / (1 + rest);
    for (std::size_t i = 0; i < string_.size(); ++i) {  // drawn aside near one end
      float along = float(i) / float(string_.size());
      string_[i] = 2 * std::min(along / 0.2f, (1 - along) / 0.8f) - 1;
    }
  }
  float NextOfString() {
    float& sample = string_[place_];
    place_ = (place_ + 1) % string_.size();
    float now = sample;
    float dull = 0.5f * (now + before_);
    sample = tuning_ * (dull - sampleBefore_) + dullBefore_;
    before_ = now;
    dullBefore_ = dull;
    sampleBefore_ = sample;
    return now;
  }

  float NextOfNoise() {
    float hiss = Hiss();
    for (float& smooth : below_) hiss = smooth += (1 - keepHigh_) * (hiss - smooth);
    rumble_ += (1 - keepLow_) * (hiss - rumble_);
    return 2 * (hiss - rumble_);
  }

  const Layer& layer_;
  std::minstd_rand& random_;
  float frequency_, hold_, decay_;
  std::complex<float> phase_{1, 0}, turn_;
  std::vector<float> string_;
  std::size_t place_ = 0;
  float tuning_ = 0, before_ = 0, dullBefore_ = 0, sampleBefore_ = 0;
  std::array<float, 2> below_{};
  float rumble_ = 0, keepLow_ = 0, keepHigh_ = 0;
};

/// A small room: echoes that come ever denser and duller, a little different on both sides.
class Room {
 public:
  explicit Room(int side) {
    for (std::size_t i = 0; i < echoes_.size(); ++i) echoes_[i].Line.resize(Walls[i] + std::size_t(side) * 23);
    for (std::size_t i = 0; i < diffusers_.size(); ++i) diffusers_[i].Line.resize(Corners[i] + std::size_t(side) * 23);
  }

  float Next(float in) {
    float out = 0;
    for (Echo& echo : echoes_) {
      float& back = echo.Line[echo.Place];
      out += back;
      echo.Dull += 0.6f * (back - echo.Dull);
      back = in + 0.8f * echo.Dull;
      echo.Place = (echo.Place + 1) % echo.Line.size();
    }
    for (Echo& diffuser : diffusers_) {
      float& kept = diffuser.Line[diffuser.Place];
      float back = kept;
      kept = out + 0.5f * back;
      out = back - 0.5f * out;
      diffuser.Place = (diffuser.Place + 1) % diffuser.Line.size();
    }
    return out / float(echoes_.size());
  }

 private:
  static constexpr std::size_t Walls[] = {1116, 1188, 1277, 1356, 1422, 1491};
  static constexpr std::size_t Corners[] = {556, 225};
  struct Echo {
    std::vector<float> Line;
    std::size_t Place = 0;
    float Dull = 0;
  };
  std::array<Echo, 6> echoes_;
  std::array<Echo, 2> diffusers_;
};

/// Adds one note to the sound; in a loop what rings past the end goes on at the start.
void Play(const Line& line, const Note& note, std::minstd_rand& random, Stereo& out) {
  std::size_t size = out[0].size();
  float left = line.Level * note.Level * std::min(1.f, 1 - line.Pan);
  float right = line.Level * note.Level * std::min(1.f, 1 + line.Pan);
  for (const Layer& layer : line.Instrument) {
    Tone tone(layer, note, random);
    std::size_t place = Samples(note.Start) % size;
    for (std::size_t at = 0, end = Samples(tone.Length()); at < end; at += BlockSize) {
      tone.StartBlock(Seconds(at));
      float loudness = tone.Loudness(Seconds(at));
      float change = (tone.Loudness(Seconds(at + BlockSize)) - loudness) / BlockSize;
      for (int i = 0; i < BlockSize; ++i, loudness += change) {
        float sample = tone.Next() * loudness;
        out[0][place] += sample * left;
        out[1][place] += sample * right;
        if (++place == size) place = 0;
      }
    }
  }
}

std::size_t LengthOf(const Sound& sound, std::minstd_rand& random) {
  if (sound.LoopSeconds > 0) return Samples(sound.LoopSeconds);
  float end = 0;
  for (const Line& line : sound.Lines)
    for (const Note& note : line.Notes)
      for (const Layer& layer : line.Instrument) end = std::max(end, note.Start + Tone(layer, note, random).Length());
  return Samples(end + (sound.Room > 0 ? 0.6f : 0)) + BlockSize;
}

/// Adds the room and takes the edge off. A loop goes through twice, so that its start hears the echo of its end.
void Soften(std::vector<float>& samples, int side, const Sound& sound) {
  Room room(side);
  float keep = KeepBelow(Brightest), once = 0, twice = 0;
  std::vector<float> dry = samples;
  for (int round = sound.LoopSeconds > 0 ? 2 : 1; round > 0; --round)
    for (std::size_t i = 0; i < samples.size(); ++i) {
      float wet = dry[i] + sound.Room * room.Next(dry[i]);
      once += (1 - keep) * (wet - once);
      twice += (1 - keep) * (once - twice);
      samples[i] = twice;
    }
}

/// The loudest tenth of a second of an effect, the average of a loop. Deep notes count less, as they do to the ear.
float LoudnessOf(const Stereo& out, bool loops) {
  std::size_t window = loops ? out[0].size() : SampleRate / 10;
  double sum = 0, loudest = 0;
  std::vector<float> power(out[0].size());
  float keep = KeepBelow(150);
  std::array<float, 2> deep{};
  for (std::size_t i = 0; i < power.size(); ++i) {
    for (std::size_t side : {0, 1}) {
      deep[side] += (1 - keep) * (out[side][i] - deep[side]);
      float heard = out[side][i] - deep[side];
      power[i] += heard * heard / 2;
    }
    sum += power[i];
    if (i >= window) sum -= power[i - window];
    loudest = std::max(loudest, sum);
  }
  return float(std::sqrt(loudest / double(window)));
}

/// Half the way to the highest peak nothing happens; what is louder is pressed together, ever more, and never gets
/// there.
float SoftClip(float sample) {
  constexpr float free = HighestPeak / 2;
  const float over = std::abs(sample) - free;
  return over <= 0 ? sample : std::copysign(free + free * std::tanh(over / free), sample);
}

void Level(Stereo& out, const Sound& sound) {
  bool loops = sound.LoopSeconds > 0;
  float wanted = (loops ? LoopLoudness : EffectLoudness) * std::pow(10.f, sound.Loudness / 20);
  float factor = wanted / std::max(1e-6f, LoudnessOf(out, loops));
  for (auto& side : out)
    for (float& sample : side) sample = SoftClip(factor * sample);
}

/// Cuts the silence after an effect and lets it end at nothing.
void Finish(Stereo& out) {
  constexpr float Silence = 0.0007f;
  std::size_t end = out[0].size();
  while (end > 1 && std::abs(out[0][end - 1]) < Silence && std::abs(out[1][end - 1]) < Silence) --end;
  std::size_t fade = std::min(end, Samples(0.02f));
  for (auto& side : out) {
    side.resize(end);
    for (std::size_t i = 0; i < fade; ++i) side[end - 1 - i] *= float(i) / float(fade);
  }
}

}  // namespace

Stereo Render(const Sound& sound) {
  std::minstd_rand random(7);
  Stereo out;
  out.fill(std::vector<float>(LengthOf(sound, random)));
  for (const Line& line : sound.Lines)
    for (Note note : line.Notes) {
      if (sound.LoopSeconds > 0) {  // nobody plays like a clock, and no beat falls on the seam
        std::uniform_real_distribution<float> hand(0, 1);
        note.Start += 0.05f + 0.008f * hand(random);
        note.Level *= 0.85f + 0.3f * hand(random);
      }
      Play(line, note, random, out);
    }
  for (int side : {0, 1}) Soften(out[std::size_t(side)], side, sound);
  Level(out, sound);
  if (sound.LoopSeconds == 0) Finish(out);
  return out;
}

}  // namespace quillon
