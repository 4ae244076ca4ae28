#pragma once
#include <cstdint>

#include "engine/scene/Assets.h"

namespace quillon {

class Haptics;

/// One way to tremble.
struct HapticItem {
  enum class Type : std::int32_t { CONSTANT, EMPHASIS, PRESET };

  Type Pattern = Type::PRESET;
  std::int32_t Preset = 0;
  float Amplitude = 0;
  float Frequency = 0;
  float Duration = 0;
  std::int32_t FallbackPreset = 0;  ///< for devices that can't play the pattern
  using Members =
      Fields<Field<&HapticItem::Pattern>, Field<&HapticItem::Preset>, Field<&HapticItem::Amplitude>,
             Field<&HapticItem::Frequency>, Field<&HapticItem::Duration>, Field<&HapticItem::FallbackPreset>>;

  void Play(Haptics& device) const;
};

/// The same tremble as each kind of phone plays it.
struct HapticLevel {
  Asset<HapticItem> ItemIos;
  Asset<HapticItem> ItemAndroid;
  using Members = Fields<Field<&HapticLevel::ItemIos>, Field<&HapticLevel::ItemAndroid>>;
};

}  // namespace quillon
