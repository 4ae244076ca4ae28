#pragma once
#include "engine/core/Fields.h"
#include "engine/scene/Component.h"
#include "engine/system/audio/SoundSource.h"

namespace quillon {

/// A sound source that belongs to an object and falls silent with it.
class AudioSource : public Component, public SoundSource {
 public:
  bool PlayOnStart = false;
  using Members = Fields<Field<&AudioSource::Clip>, Field<&AudioSource::Volume>, Field<&AudioSource::Loop>,
                         Field<&AudioSource::PlayOnStart>>;

  void OnStarted() override {
    if (PlayOnStart) Play();
  }
  void OnDisabled() override { Stop(); }
};

}  // namespace quillon
