#include "Inventor.h"

#include <algorithm>
#include <string_view>

#include "engine/core/Text.h"

namespace quillon {
namespace {

using enum Inventor::Kind;

/// How often each comes, in percent.
constexpr std::pair<Inventor::Kind, int> Kinds[] = {{Picture, 50},      {Ornament, 14}, {OnPlate, 14}, {Framed, 2},
                                                    {FourPictures, 10}, {Word, 6},      {Letter, 2},   {Pyramid, 2}};

constexpr std::string_view Words[] = {
    "LOVE", "GAME", "PLAY", "STAR", "HOME", "CAKE", "FISH", "BIRD", "MOON", "SNOW", "RAIN", "WIND", "TREE", "ROSE",
    "LEAF", "LAKE", "SAND", "SHIP", "BOAT", "KITE", "DRUM", "SONG", "JAZZ", "TUNE", "KING", "DUKE", "HERO", "GOLD",
    "RUBY", "OPAL", "BEAR", "DEER", "WOLF", "FROG", "TOAD", "DUCK", "SWAN", "LION", "PLUM", "PEAR", "LIME", "KIWI",
    "MINT", "MILK", "RICE", "SOUP", "TACO", "COZY", "WARM", "CALM", "NICE", "COOL", "GLOW", "FIRE", "WAVE", "SURF",
    "GIFT", "WISH", "HOPE", "YEAH", "WINK", "JUMP", "SPIN", "ZOOM", "QUIZ", "MAZE", "LUCK", "BLUE", "PINK", "LILY",
    "IRIS", "FERN", "MOSS", "HILL", "PARK", "TOWN", "ROAD", "TRIP", "YOGA", "GOAL", "RACE", "CHEF", "BAKE", "TOYS",
    "YOYO", "DICE", "CARD", "BOOK", "POEM", "TALE", "PUFF", "NEST", "ECHO", "BEES", "CATS", "DOGS"};

}  // namespace

Album::Album(const Shapes& shapes) {
  for (const auto& [name, shape] : shapes.Drawn()) {
    if (name.size() == 1) continue;  // a letter
    (name.starts_with("small-") ? smallPictures_ : pictures_).push_back(name);
  }
}

void Album::Add(const Design& design) {
  seen_.insert(PartsOf(design));
  for (const Part& part : design.Parts) levels_.emplace(part.Shape, design.Level);
}

bool Album::IsNear(int level, const std::string& shape) const {
  constexpr int farEnough = 70;
  const auto [first, last] = levels_.equal_range(shape);
  return std::any_of(first, last, [&](const auto& entry) { return std::abs(entry.second - level) < farEnough; });
}

std::string Album::PartsOf(Design design) {
  design.Level = design.Faces = 0;
  design.Type = LevelData::LevelType::Default;
  return WriteDesign(design);
}

std::string Inventor::Draw(const std::vector<std::string>& names) {
  for (int i = 0;; i++) {
    const std::string& name = names[std::size_t(random_.Int(0, std::int32_t(names.size())))];
    if (i > 50 || !album_.IsNear(level_, name)) return name;
  }
}

std::vector<Part> Inventor::WriteNumber(int layers) const {
  std::vector<std::string> digits;
  for (char digit : std::to_string(level_)) digits.emplace_back(1, digit);
  return Group(digits, layers, false);
}

Inventor::Kind Inventor::DrawKind() {
  int chance = random_.Int(0, 100);
  return std::ranges::find_if(Kinds, [&](auto entry) { return (chance -= entry.second) < 0; })->first;
}

std::vector<Part> Inventor::Invent(Kind kind) {
  switch (kind) {
    case Picture:
      return {Thicken({Draw(album_.Pictures())})};
    case Ornament:
      return {Thicken({JoinText("ornament-", random_.Int(0, 5000))})};
    case OnPlate: {
      const int height = random_.Int(9, 15);
      const std::string plate = JoinText(random_.Int(0, 2) ? "disc-" : "box-", random_.Int(5, 7) * 2, 'x', height);
      const std::string picture = Draw(random_.Int(0, 3) ? album_.Pictures() : album_.SmallPictures());
      // Half a tile off the plate, the picture stands out.
      const int y = shapes_.Find(picture).Height() % 2 == height % 2;
      return {{plate}, {picture, random_.Int(1, 3), random_.Int(0, 3), 100, 0, y}};
    }
    case Framed: {
      const std::string picture = Draw(album_.SmallPictures());
      const Shape shape = shapes_.Find(picture);
      return {{JoinText("frame-", shape.Width() + 4, 'x', shape.Height() + 4), random_.Int(2, 5)},
              {picture, random_.Int(2, 7)}};
    }
    case FourPictures: {
      const std::string first = Draw(album_.SmallPictures()),
                        second = random_.Int(0, 2) ? first : Draw(album_.SmallPictures());
      return Group({first, first, second, second}, random_.Int(2, 7), true);
    }
    case Word: {
      const std::string_view word = Words[std::size_t(random_.Int(0, std::size(Words)))];
      const auto letter = [&](std::size_t i) { return std::string(1, word[i]); };
      return Group({letter(0), letter(1), letter(2), letter(3)}, random_.Int(2, 5), false);
    }
    case Letter: {
      constexpr std::string_view Letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZ23456789";
      return {Thicken({JoinText("big-", Letters[std::size_t(random_.Int(0, std::size(Letters)))])})};
    }
    case Pyramid:
      return {{JoinText(random_.Int(0, 2) ? "disc-" : "box-", random_.Int(7, 13), 'x', random_.Int(7, 14)), 1,
               random_.Int(2, 7)}};
  }
  return {};
}

/// Mostly a rim stays in the shadow, so that the shape is seen at once. What is drawn inside of it shows best
/// without.
Part Inventor::Thicken(Part part) {
  const std::vector<std::string> rows = shapes_.Find(part.Shape).Rows;
  const bool hasFeatures = std::ranges::any_of(rows, [](auto& row) { return row.find_first_of("o+") != row.npos; });
  if (hasFeatures && random_.Int(0, 3) > 0) {
    part.Layers = random_.Int(2, 5);
  } else {
    part.Layers = random_.Int(1, 4);
    part.Rise = part.Layers == 3 ? random_.Int(0, 2) : random_.Int(0, 5) ? random_.Int(1, 4) : 0;
  }
  if (part.Layers > 1) part.Fullness = 100 - 20 * random_.Int(0, 4);
  return part;
}

/// Four shapes in a square; with three, the first one stands alone above the others.
std::vector<Part> Inventor::Group(const std::vector<std::string>& names, int layers, bool mirrors) const {
  int height = 0;
  for (const std::string& name : names) height = std::max(height, shapes_.Find(name).Height());
  std::vector<Part> parts;
  for (std::size_t i = 4 - names.size(); i < 4; i++) {
    const bool isAlone = i == 1 && names.size() == 3, isRight = i % 2 == 1 && !isAlone;
    const int x = isAlone ? 0 : isRight ? 6 : -6, y = i / 2 ? height + 1 : -height - 1;
    parts.push_back({names[i + names.size() - 4], layers, 0, 100, x, y, mirrors && isRight});
  }
  return parts;
}

}  // namespace quillon
