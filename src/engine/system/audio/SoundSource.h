#pragma once
#include <vector>

#include "engine/system/audio/Audio.h"

namespace quillon {

/// Plays one clip at a time, and can be asked about it: music, or an ambience beside it.
///
///   music.Clip = "music_home";
///   music.Loop = true;
///   music.Play();
class SoundSource {
 public:
  ClipRef Clip;
  float Volume = 1;   ///< from 0 to 1; it may change in every frame
  bool Loop = false;  ///< counts, like the clip, from the next start
  bool Mute = false;  ///< unheard, but it plays on

  SoundSource() = default;
  ~SoundSource();
  SoundSource(const SoundSource&) = delete;
  SoundSource& operator=(const SoundSource&) = delete;

  /// Goes on where a pause left the clip; otherwise starts it from the beginning.
  void Play();
  void Pause();
  void Stop() { state_ = State::Stopped; }
  bool IsPlaying() const { return state_ == State::Playing; }

 private:
  friend class Audio;
  enum class State { Stopped, Playing, Paused };

  void Advance(double seconds);

  /// All that were started and not yet found to have stopped.
  static std::vector<SoundSource*> busy_;

  State state_ = State::Stopped;
  ClipRef playing_;  ///< as it was at the last start
  bool loops_ = false;
  double position_ = 0;       ///< seconds
  bool startsAgain_ = false;  ///< and the device does not know yet
  int voice_ = -1;            ///< the mixer's that plays it
};

}  // namespace quillon
