#pragma once

namespace quillon {

/// The motor that makes the device tremble under the finger. Strengths go from 0 to 1.
class Haptics {
 public:
  virtual ~Haptics() = default;

  virtual bool IsSupported() const = 0;
  /// Whether patterns can be played, not only presets.
  virtual bool MeetsAdvancedRequirements() const = 0;

  virtual void Initialise() = 0;
  /// Gives the motor up, for as long as somebody else fills the screen.
  virtual void Release() = 0;

  virtual void PlayConstant(float amplitude, float frequency, float seconds) = 0;
  virtual void PlayEmphasis(float amplitude, float frequency) = 0;
  virtual void PlayPreset(int preset) = 0;
  /// What a device that can't play patterns plays instead.
  virtual void SetFallbackPreset(int preset) = 0;
};

}  // namespace quillon
