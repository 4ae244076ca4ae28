#pragma once
#include <array>
#include <cstdint>
#include <memory>
#include <mutex>
#include <span>
#include <vector>

namespace quillon {

/// A sound in memory.
struct Recording {
  int Sides = 1;  ///< 2: left and right in turn
  std::vector<std::int16_t> Samples;
};

/// All sounds that play at the same time, and where each of them is. It knows no sound card: whoever has one asks for
/// the next samples, and while nobody does, everything keeps its place.
class Mixer {
 public:
  static constexpr int SampleRate = 44100;
  static constexpr int Sides = 2;
  static constexpr int NoVoice = -1;

  void PlayOnce(std::shared_ptr<const Recording> what, float volume);

  /// Plays with a voice that is kept for it until `End`; none if all are busy.
  int Begin(std::shared_ptr<const Recording> what, float volume, bool loops);
  void Adjust(int voice, float volume, bool isPlaying);
  void End(int voice);

  /// The next samples, left and right in turn. It may be called on any thread.
  void Fill(std::span<std::int16_t> samples);

 private:
  struct Voice {
    std::shared_ptr<const Recording> What;  ///< none: the voice is free
    std::size_t Next = 0;
    /// As it was last heard, and as it is to be. It gets there within one call for samples: a jump would click.
    float Volume = 0, Wanted = 0;
    bool Loops = false;
    bool IsPaused = false;
    bool IsKept = false;

    void AddTo(std::span<float> sum);
  };

  int Start(Voice voice);

  std::mutex mutex_;  ///< for all that follows
  std::array<Voice, 40> voices_;
  std::vector<float> sum_;
};

}  // namespace quillon
