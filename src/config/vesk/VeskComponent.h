#pragma once
#include "engine/scene/Component.h"
#include "engine/system/HearsPause.h"

namespace quillon {

/// Drives the configuration library's clock, and tells it and the event collector of pauses. It stays through all
/// scenes.
class VeskComponent : public Component, public HearsPause {
 public:
  void OnCreated() override;
  void OnStep() override;
  void OnPause(bool isPaused) override;
  void OnPaused() override;
};

}  // namespace quillon
