#pragma once
#include "data/levels/LevelCreateData.h"
#include "engine/draw/pixels/Bitmap.h"

namespace quillon {

/// What a level looks like when it begins, with faces dealt from a seed.
Bitmap PaintLevel(const LevelCreateData& level, std::uint64_t seed, int width = 720, int height = 900);

}  // namespace quillon
