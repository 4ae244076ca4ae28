/*
 * Makes up random candidate levels as lists of parts, each with a shape, a place, a height and
 * perhaps a lean. Invent picks a size for the level, gathers parts for the kind asked for, and may
 * then slip hidden columns underneath. The Add methods share width_, height_ and parts_. The order
 * in which they append matters, since Pile::Put sets a part on top of what it overlaps. All chance
 * comes from one seeded generator, so what a call returns depends on the calls before it.
 */
#include "Inventor.h"

#include <algorithm>
#include <span>
#include <string_view>

#include "engine/core/Text.h"

namespace quillon {
namespace {

using enum Inventor::Kind;

/// Pictures and buildings alternate. Their number is a prime, so that each kind has its hard levels too.
constexpr Inventor::Kind Turns[] = {Relief,     Terraces, Silhouette, Lines,      Silhouette, Quarters, Relief, Lines,
                                    Silhouette, Stairs,   Letter,     Ornament,   Silhouette, Lines,    Relief, Ring,
                                    Silhouette, Quarters, Colonnade,  Silhouette, Pyramid,    Relief,   Bridge};
// What to try when another kind has found nothing: those that never run out of new levels.
constexpr Inventor::Kind Pictures[] = {Relief, Relief, Silhouette, Silhouette, Silhouette, Letter};
// Repeats in the list above are weights: a silhouette comes up three times in six, a relief twice,
// a letter once. Here all seven are equally likely.
constexpr Inventor::Kind Buildings[] = {Terraces, Ring, Quarters, Bridge, Stairs, Ornament, Lines};

std::string Sized(std::string_view shape, int width, int height) { return JoinText(shape, '-', width, 'x', height); }

/// A row of tiles that climbs half a tile at a time. It leans away from where its top is put.
Part Stair(int width, int height, int steps, int leanX, int leanY) {
  // Pile::LayFan lays one layer a step, the highest at the part's own place and each lower one a
  // lean further on. With 4 steps and a LeanX of 1, the lowest lies 3 cells to the right of the
  // top.
  return {.Shape = Sized("box", width, height), .Layers = steps, .LeanX = leanX, .LeanY = leanY};
}

}  // namespace

// Shapes and album are kept as references, so both must outlive the inventor.
Inventor::Inventor(int level, const Shapes& shapes, const Album& album, std::uint64_t seed)
    : level_(level), shapes_(shapes), album_(album), random_(seed) {
  // The name alone picks the list, and the first test that holds wins. Digits stay out because
  // AddNumber asks for them by name. What fits no other test is a poster.
  for (const auto& [name, shape] : shapes.Drawn()) {
    if (name.starts_with("digit-") || name.starts_with("small-")) continue;
    (name.size() == 1            ? letters_
     : name.starts_with("line-") ? lineDrawings_
     : name.starts_with("mid-")  ? silhouettes_
                                 : posters_)
        .push_back(name);
  }
}

// Level 23 wraps round to the first entry, Relief, and 24 to Terraces. The level must not be
// negative, as the cast would turn it into a huge number.
Inventor::Kind Inventor::KindInTurn() const { return Turns[std::size_t(level_) % std::size(Turns)]; }

// This may give back the very kind that failed. A pyramid or a colonnade can be replaced, but
// never comes up as a replacement.
Inventor::Kind Inventor::AnotherKind(Kind kind) {
  const std::span<const Kind> choice = IsPicture(kind) ? std::span<const Kind>(Pictures) : Buildings;
  return choice[std::size_t(random_.Int(0, std::int32_t(choice.size())))];
}

bool Inventor::IsPicture(Kind kind) {
  return kind == Relief || kind == Silhouette || kind == Letter || kind == Poster || kind == Number;
}

std::vector<Part> Inventor::Invent(Kind kind) {
  parts_.clear();
  // A part w tiles wide reaches w cells to either side of its middle, so one put at width_ - w
  // ends exactly at the edge. With width_ 8, a pile of 3 at x = 5 covers cells 2 to 8. The placing
  // below rests on this sum.
  width_ = OneIn(3) ? 7 : 8, height_ = OneIn(3) ? 9 : 10;
  switch (kind) {
    case Relief:
      AddRelief();
      break;
    case Silhouette:
      AddSilhouette();
      break;
    case Letter:
      AddLetter();
      break;
    case Ornament:
      parts_.push_back(
          {.Shape = JoinText("ornament-", Between(0, 4999)), .Layers = Between(1, 2), .Rise = Between(2, 5)});
      break;
    case Poster:
      // Both posters are returned at once, so they get no roots. In the second, a fullness of 0
      // makes Pile::Thin drop every hidden tile, and 20 keeps about a fifth of them.
      if (OneIn(4)) return {{.Shape = Draw(posters_), .OnTop = AnyEnds()}};
      // A foot as wide as this would only be cleared away, so it is hollow.
      return {
          {.Shape = Draw(posters_), .Layers = Between(1, 2), .Rise = Between(2, 5), .Fullness = 20 * Between(0, 1)}};
    case Pyramid:
      AddPyramid();
      break;
    case Ring:
      AddRing();
      break;
    case Bridge:
      AddBridge();
      break;
    case Quarters:
      AddQuarters();
      break;
    case Terraces:
      AddTerraces();
      break;
    case Stairs:
      AddStairs();
      break;
    case Lines:
      AddLines();
      break;
    case Colonnade:
      AddColonnade();
      break;
    case Number:
      AddNumber();
      return parts_;
  }
  if (kind != Lines && kind != Colonnade && !OneIn(4)) AddRoots();
  return parts_;
}

// Tries up to five random sets of columns and keeps the first that leaves the measured look
// unchanged. If none does, the pile goes back as it was.
void Inventor::AddRoots() {
  auto look = [this] { return MeasureDepth(LayOut({.Parts = parts_}, shapes_)).Look; };
  const std::vector<Part> pile = parts_;
  const std::string wanted = look();
  for (int attempt = 0; attempt < 5; attempt++) {
    const int tiles = Between(3, 8), count = Between(1, 5), lean = OneIn(2) ? 1 : -1;
    const bool takeTurns = OneIn(2);
    parts_.clear();
    // Columns stand 2 cells apart, which is one tile, and AddColumn mirrors those off the middle.
    // A count of 4 gives x = 1 and 3, so four columns; 5 gives 0, 2 and 4, so five.
    for (int x = (count - 1) % 2; x < count; x += 2) AddColumn(tiles, x, 0, takeTurns && x % 4 < 2 ? -lean : lean);
    parts_.insert(parts_.end(), pile.begin(), pile.end());
    if (look() == wanted) return;
  }
  parts_ = pile;
}

void Inventor::AddRelief() {
  const std::string picture = Draw(lineDrawings_);
  const Shape shape = shapes_.Find(picture);
  // A skirt of n reaches n cells out on each side, which makes the whole n tiles wider and higher.
  // A drawing 8 tiles high gets at most 2, to stay within 10. Each line drawing must leave room
  // for at least 1 both ways.
  const int skirt = Between(1, std::min({NarrowWidth - shape.Width(), 10 - shape.Height(), 3}));
  AddSurroundings();
  parts_.push_back({.Shape = picture,
                    .Layers = Between(1, 4),
                    .Skirt = skirt,
                    .Fullness = AnyFullness(),
                    .IsMirrored = shape.Rows != shape.Mirrored().Rows && OneIn(2)});
}

/// A ridge runs along its lines.
void Inventor::AddLetter() {
  AddSurroundings();
  parts_.push_back({.Shape = Draw(letters_),
                    .Layers = Between(1, 4),
                    .Rise = Between(1, 5),
                    .Skirt = Between(0, 1),
                    .Fullness = AnyFullness()});
}

void Inventor::AddSilhouette() {
  AddSurroundings();
  // OnTop sends the part to Pile::LayColumns, which works out its own heights and ignores Layers.
  if (OneIn(4)) {
    parts_.push_back({.Shape = Draw(silhouettes_), .OnTop = AnyEnds()});
  } else {
    parts_.push_back(
        {.Shape = Draw(silhouettes_), .Layers = Between(1, 4), .Rise = Between(1, 5), .Fullness = AnyFullness()});
  }
}

/// Piles above and below a picture, or a line of tiles on both sides. The picture covers what is in its way.
void Inventor::AddSurroundings() {
  if (OneIn(2)) return;
  if (OneIn(2)) {
    AddColumn(Between(3, 9), width_ - Between(1, 2), Between(-2, 2), -1);
  } else {
    AddFour(Heap(Between(1, 6), 1), 0, height_ - 1);
  }
}

void Inventor::AddPyramid() {
  const bool isPointed = OneIn(2);
  const int width = width_ - Between(0, 2), height = height_ - Between(0, 3);
  AddCorners(Between(1, 2));
  parts_.push_back({.Shape = Sized(isPointed ? "diamond" : "disc", width, height),
                    .Rise = Between(2, 4),
                    .Fullness = AnyFullness()});
}

void Inventor::AddRing() {
  const std::string_view ring = OneIn(2) ? "frame" : "hoop";
  if (OneIn(3)) {
    // The skirt adds the tile that the ring is short of, so both variants end at the same edge.
    parts_.push_back({.Shape = Sized(ring, width_ - 1, height_ - 1), .Layers = Between(1, 2), .Skirt = 1});
    AddPair(Heap(width_ - Between(4, 5), height_ - Between(4, 6)), 0, 0);
  } else {
    parts_.push_back({.Shape = Sized(ring, width_, height_), .Rise = Between(1, 3), .Fullness = AnyFullness()});
    AddPair(Heap(width_ - Between(3, 4), height_ - Between(3, 5)), 0, 0);
  }
  if (OneIn(3)) AddFour(Heap(Between(1, 2), 2), 0, height_ - 2);
  if (OneIn(3)) AddPair(Heap(2, Between(1, 2)), width_ - 2, 0);
}

void Inventor::AddBridge() {
  if (OneIn(2)) {
    const int width = Between(2, 3), height = Between(5, height_), spans = Between(1, 3);
    AddPair(Heap(width, height), width_ - width, 0);
    // The span is 1 or 2 tiles longer than the gap, so it rests on both piles. With width_ 8 and
    // piles 3 wide the gap is 2; a span of 3 lies half a tile on each side, one of 4 a whole tile.
    const Part span{.Shape = Sized("box", width_ - 2 * width + Between(1, 2), spans == 1 ? Between(2, 3) : 1),
                    .Rise = Between(0, 2)};
    if (spans != 2) AddPair(span, 0, 0);
    if (spans != 1) AddFour(span, 0, height - Between(1, 3));
    // The bars take the outermost tile above and below, so they are added only where the piles end
    // at least 2 cells short of the edge.
    if (height <= height_ - 2) AddFour(Heap(Between(2, 5), 1), 0, height_ - 1);
  } else {
    const int width = Between(5, width_), height = Between(2, 4);
    AddFour(Heap(width, height), 0, height_ - height);
    const bool isDouble = OneIn(2);
    const Part span{.Shape = Sized("box", Between(1, isDouble ? 2 : 3), height_ - 2 * height + Between(1, 2)),
                    .Rise = Between(0, 2)};
    AddPair(span, isDouble ? width - Between(2, 3) : 0, 0);
    // A gap of at least 2 keeps the height of these side piles at 1 or more.
    if (!isDouble && height_ - 2 * height >= 2) AddPair(Heap(2, height_ - 2 * height - 1), width_ - 2, 0);
  }
}

void Inventor::AddQuarters() {
  const int width = Between(2, width_ / 2), height = Between(3, height_ / 2);
  if (OneIn(3)) {
    AddPair(Heap(width, height), width_ - width, height - height_);
    AddPair(Heap(width, height), width_ - width, height_ - height);
  } else {
    AddFour(Heap(width, height), width_ - width, height_ - height);
  }
  // Like the span of a bridge, the middle pile is larger than the gap both ways, so it lies on the
  // inner corners of all four.
  if (!OneIn(4)) AddPair(Heap(width_ - 2 * width + Between(1, 2), height_ - 2 * height + Between(1, 2)), 0, 0);
}

void Inventor::AddTerraces() {
  // The gap is in cells, on each side of the middle. With height_ 10, outer 2 and gap 1, rest is
  // 5: the middle row covers -5 to 5 and the outer rows begin at 6.
  const int outer = Between(1, 3), gap = Between(0, 1), rest = height_ - 2 * outer - gap;
  AddRow(outer, height_ - outer, /*isTwice=*/true);
  if (rest >= 5 && OneIn(2)) {
    const int inner = (rest - gap) / 2;
    AddRow(inner, rest - inner, /*isTwice=*/true);
  } else {
    AddRow(rest, 0, /*isTwice=*/false);
  }
}

/// One, two or three piles side by side.
void Inventor::AddRow(int height, int y, bool isTwice) {
  auto add = [&](int width, int x) {
    isTwice ? AddFour(Heap(width, height), x, y) : AddPair(Heap(width, height), x, y);
  };
  const int piles = Between(1, 3);
  if (piles == 1) return add(Between(3, width_), 0);
  const int side = piles == 2 ? Between(2, (width_ - 1) / 2) : Between(1, 2);
  add(side, piles == 2 && OneIn(2) ? side + 1 : width_ - side);
  // This leaves half a tile free on both sides. With width_ 8 and side 2, the outer piles begin at
  // cell 4 and the middle one, 3 wide, ends at 3.
  if (piles == 3) add(width_ - 2 * side - 1, 0);
}

void Inventor::AddStairs() {
  const int width = Between(2, 4), height = Between(2, 5);
  // Stairs end at the pile in the middle, or turn their backs on it.
  const int lean = OneIn(3) ? -1 : 1;
  auto steps = [](int room) { return std::min(room - 1, 6); };
  const int across = steps(width_ - width), down = steps(height_ - height);
  // Both leans cover the same cells and differ only in which end is high. With width_ 8 and a pile
  // 3 wide, across is 4: the tops lie at 4 and step out to 7, or lie at 7 and step in to 4.
  const int x = lean > 0 ? width_ - across : width_ - 1, y = lean > 0 ? height_ - down : height_ - 1;
  AddPair(Stair(1, Between(1, height), across, lean, 0), x, 0);
  AddFour(Stair(Between(1, width), 1, down, 0, lean), 0, y);
  if (OneIn(2)) {
    const int slant = std::min(across, down);
    AddFour(Stair(1, 1, slant, 1, 1), width_ - slant, height_ - slant);
  } else {
    AddCorners(2);
  }
  AddPair(Heap(width, height), 0, 0);
}

void Inventor::AddLines() {
  if (OneIn(4)) {
    const std::string_view shape = OneIn(2) ? "disc" : OneIn(2) ? "diamond" : "hoop";
    parts_.push_back({.Shape = Sized(shape, width_ - Between(0, 2), Between(4, height_)), .OnTop = AnyEnds()});
  } else {
    for (int lines = Between(2, 3); lines > 0; lines--) {
      // One of the two must differ from zero, or Pile::Put would stack the tiles straight up
      // instead of fanning them out. Lines may run off the board, where Pile::Layer::Add drops
      // their tiles.
      const int leanX = Between(-1, 1), leanY = leanX == 0 ? 1 : Between(-1, 1);
      const Part line = Stair(1, 1, Between(3, 8), leanX, leanY);
      const int x = Between(1, width_ - 1), y = Between(0, height_ - 1);
      OneIn(3) ? AddPair(line, x, y) : AddFour(line, x, y);
    }
    if (OneIn(2)) AddPair(Heap(Between(1, 4), Between(1, 6)), 0, 0);
  }
}

void Inventor::AddColonnade() {
  const int count = Between(5, width_);
  const bool takeTurns = OneIn(2);
  for (int x = (count - 1) % 2; x < count; x += 2) AddColumn(Between(4, 10), x, 0, takeTurns && x % 4 < 2 ? 1 : -1);
  if (OneIn(2)) AddFour(Heap(Between(1, count - 1), 1), 0, height_ - 1);
}

void Inventor::AddColumn(int tiles, int x, int y, int lean) {
  // Moves the top back by half the column's length, so that y is about its middle. For 8 tiles, y
  // = 0 and lean 1, the top is at -4 and the lowest at 3.
  AddPair(Stair(1, 1, tiles, 0, lean), x, y - tiles / 2 * lean);
}

/// Three digits stand in a row, four in a square.
void Inventor::AddNumber() {
  const std::string digits = std::to_string(level_);
  // One part serves for all digits, so that they share height, skirt and fullness. The places are
  // made for three or four digits: level 1500 puts 1 and 5 at y = -6, and both zeros at y = 6.
  Part part{.Layers = Between(1, 5), .Rise = Between(2, 4), .Skirt = Between(0, 1), .Fullness = 10 * Between(2, 10)};
  for (int i = 0; i < std::ssize(digits); i++) {
    part.Shape = JoinText("digit-", digits[std::size_t(i)]);
    part.X = digits.size() < 4 ? 8 * i - 8 : i % 2 * 8 - 4;
    part.Y = digits.size() < 4 ? 0 : i / 2 * 12 - 6;
    parts_.push_back(part);
  }
}

void Inventor::AddCorners(int size) {
  const int height = size + Between(0, 1);
  AddFour(Heap(size, height), width_ - size, height_ - height);
}

Part Inventor::Heap(int width, int height) {
  const int narrow = std::min(width, height);
  // A pile cannot rise on a single tile, so its height has to come from its layers.
  if (width * height == 1) return {.Shape = "box-1x1", .Layers = Between(2, 4)};
  if (narrow >= 3 && OneIn(4)) {
    // The box shrinks by as much as the skirt adds, so the size asked for holds: 5x3 with a skirt
    // of 2 is a box of 3x1. The limit of narrow - 1 keeps at least one tile.
    const int skirt = Between(1, std::min(narrow - 1, 3));
    return {.Shape = Sized("box", width - skirt, height - skirt), .Layers = Between(1, 3), .Skirt = skirt};
  }
  const std::string_view shape = narrow < 4 || OneIn(2) ? "box" : OneIn(2) ? "disc" : "diamond";
  return {.Shape = Sized(shape, width, height), .Layers = Between(1, 2), .Rise = Between(1, 4)};
}

void Inventor::AddPair(Part part, int x, int y) {
  part.X = x, part.Y = y;
  parts_.push_back(part);
  // In the middle, a part is its own mirror image, and a second would be stacked on the first.
  if (x == 0) return;
  part.X = -x, part.LeanX = -part.LeanX;
  parts_.push_back(part);
}

// With x = 0 this adds two parts instead of four. With y = 0 the second pair lands in the same
// place as the first, its vertical lean turned round.
void Inventor::AddFour(Part part, int x, int y) {
  AddPair(part, x, y);
  part.LeanY = -part.LeanY;
  AddPair(part, x, -y);
}

std::string Inventor::Draw(const std::vector<std::string>& names) {
  for (int i = 0;; i++) {
    const std::string& name = names[std::size_t(random_.Int(0, std::int32_t(names.size())))];
    // Gives up on the album at the 52nd draw and takes any name, or the loop might not end when
    // all names are near. The list must not be empty.
    if (i > 50 || !album_.IsNear(level_, name)) return name;
  }
}

}  // namespace quillon
