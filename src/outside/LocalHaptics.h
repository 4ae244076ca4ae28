/*
 * Turns each order to the motor into one entry in StandIn's list of calls, with its numbers as
 * they came, so that Calls() and CountOf() can tell what would have been felt.
 */
#pragma once
#include "outside/Haptics.h"
#include "outside/StandIn.h"

namespace quillon {

/// A desktop has no motor: what would tremble is noted down.
class LocalHaptics final : public Haptics, public StandIn {
 public:
  explicit LocalHaptics(Answers& answers) : StandIn(answers) {}

  // Both questions get a yes although nothing trembles here, so callers that ask first still go on
  // to play, and their calls are noted.
  bool IsSupported() const override { return true; }
  bool MeetsAdvancedRequirements() const override { return true; }

  void Initialise() override { Note("initialise"); }
  void Release() override { Note("release"); }
  void PlayConstant(float amplitude, float frequency, float seconds) override {
    Note("constant", JsonValue::Object({{"amplitude", amplitude}, {"frequency", frequency}, {"seconds", seconds}}));
  }
  void PlayEmphasis(float amplitude, float frequency) override {
    Note("emphasis", JsonValue::Object({{"amplitude", amplitude}, {"frequency", frequency}}));
  }
  void PlayPreset(int preset) override { Note("preset", preset); }
  void SetFallbackPreset(int preset) override { Note("fallback", preset); }
};

}  // namespace quillon
