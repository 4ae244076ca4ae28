/*
 * Counts a clip's position by elapsed time; busy_ holds raw pointers, so a source must leave it
 * before it is gone.
 */
#include "engine/system/audio/SoundSource.h"

#include <algorithm>

namespace quillon {

std::vector<SoundSource*> SoundSource::busy_;

SoundSource::~SoundSource() {
  Audio::Silence(*this);
  std::erase(busy_, this);
}

void SoundSource::Play() {
  if (state_ != State::Paused || playing_ != Clip) {
    playing_ = Clip;
    loops_ = Loop;
    position_ = 0;
    startsAgain_ = true;
  }
  state_ = State::Playing;
  // Stop leaves the source listed, so a restart must not add it twice.
  if (std::find(busy_.begin(), busy_.end(), this) == busy_.end()) busy_.push_back(this);
}

void SoundSource::Pause() {
  if (state_ == State::Playing) state_ = State::Paused;
}

void SoundSource::Advance(double seconds) {
  if (state_ != State::Playing) return;
  position_ += seconds;
  bool isOver = position_ >= playing_.Seconds() && !loops_;
  if (isOver || !playing_) Stop();
}

}  // namespace quillon
