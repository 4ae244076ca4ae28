#pragma once
#include <array>
#include <vector>

#include "Recipe.h"

namespace quillon {

inline constexpr int SampleRate = 44100;

/// Left and right, of equal length.
using Stereo = std::array<std::vector<float>, 2>;

/// Plays a recipe: all notes, the room around them, then the loudness that all sounds share.
Stereo Render(const Sound& sound);

}  // namespace quillon
