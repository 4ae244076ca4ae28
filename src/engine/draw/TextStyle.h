#pragma once
#include <string>

#include "engine/core/Math.h"

namespace quillon {

/// How letters look, apart from their font's shapes. Lengths are shares of the text's size, so that one style serves
/// titles and small print.
struct TextStyle {
  std::string Font;  ///< the font that goes with it
  Color Top = White;
  Color Bottom = White;  ///< differs from Top: the letters' colour changes from top to bottom
  Color OutlineColor = {0, 0, 0, 1};
  float OutlineWidth = 0;
  Color ShadowColor = {0, 0, 0, 0};
  Vec2 ShadowOffset;
  float ShadowBlur = 0;

  void SetColor(Color color) { Top = Bottom = color; }
};

}  // namespace quillon
