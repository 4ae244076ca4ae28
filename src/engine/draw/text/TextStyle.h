#pragma once
#include <map>
#include <optional>
#include <string>

#include "engine/core/Fields.h"
#include "engine/core/Math.h"

namespace quillon {

/// How letters look. Lengths are shares of the text's size, so that one style serves titles and small print.
struct TextStyle {
  std::string Font;  ///< the font that goes with it
  Color Fill = White;
  std::optional<Color> LowerFill = {};  ///< if set, letters go from Fill at their top to this at their foot
  Color OutlineColor = {0, 0, 0, 1};
  float OutlineWidth = 0;
  Color ShadowColor = {0, 0, 0, 0};
  Vec2 ShadowOffset = {};
  float ShadowBlur = 0;

  bool operator==(const TextStyle&) const = default;

  using Members =
      Fields<Field<&TextStyle::Font>, Field<&TextStyle::Fill>, Field<&TextStyle::LowerFill>,
             Field<&TextStyle::OutlineColor>, Field<&TextStyle::OutlineWidth>, Field<&TextStyle::ShadowColor>,
             Field<&TextStyle::ShadowOffset>, Field<&TextStyle::ShadowBlur>>;
};

/// The game's styles by name, as `assets/textstyles.json` lists them.
using TextStyles = std::map<std::string, TextStyle, std::less<>>;

}  // namespace quillon
